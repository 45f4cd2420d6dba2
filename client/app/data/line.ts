import { signal, untracked } from '@angular/core';
import { parse, stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';
import { runtimeConfiguration } from '@model/deployment';
import { EarlyLine } from './early-line';

export type ConnectionStatus = 'connecting' | 'connected' | 'waiting';

/** After such a silence the server is asked for a sign of life, sooner while somebody waits for an answer. */
const HEARTBEAT = 20_000;
const AWAITED_HEARTBEAT = 5000;
/** How long a sign of life may take. */
const PATIENCE = 5000;
/** The same after a pause or a change of network, which often leave a dead line behind. */
const PATIENCE_AFTER_PAUSE = 3000;
const LONGEST_PAUSE = 30_000;

/** What the line tells its one user. */
interface Listener {
  connected(): void;
  received(message: ServerMessage): void;
  /** The line broke. These messages had not left the device. */
  lost(unsent: readonly ClientMessage[]): void;
}

/**
 * The line to the platform: one socket after another. It notices when a socket has died, whatever the browser says,
 * and opens the next one after growing pauses, or at once when somebody needs it.
 */
export class Line {
  readonly state = signal<{ status: ConnectionStatus; session?: string }>({ status: 'connecting' });

  private socket: WebSocket | undefined;
  private early: EarlyLine | undefined;
  private lastSession: string | undefined;
  private attempts = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  private silence: ReturnType<typeof setTimeout> | undefined;
  /** A call has gone out since the last sign of life. */
  private isAwaited = false;
  /** While the line may be dead, what is to be sent waits here for a sign of life. */
  private held: ClientMessage[] | undefined;

  constructor(private readonly listener: Listener) {
    addEventListener('online', () => this.wake());
    document.addEventListener('visibilitychange', () => {
      if (document.visibilityState === 'visible') this.wake();
    });
  }

  private get status(): ConnectionStatus {
    return untracked(this.state).status;
  }

  connect(): void {
    clearTimeout(this.retry);
    this.state.set({ status: 'connecting' });
    const address = new URL('websocket', runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL);
    address.protocol = address.protocol.replace('http', 'ws');
    const early = (this.early = EarlyLine.take(address));
    const socket = (this.socket = early?.socket ?? new WebSocket(address));
    // The server first ends the former session, so that nothing of it is carried out later on.
    const connect = { msg: 'connect', session: this.lastSession, version: '1', support: ['1'] } as const;
    if (!early) socket.onopen = () => socket.send(stringify(connect));
    socket.onmessage = ({ data }) => {
      if (socket === this.socket) this.receive(parse(data as string) as ServerMessage);
    };
    socket.onclose = () => {
      if (socket === this.socket) this.lost();
    };
    this.listenForSilence();
    early?.received.forEach((message) => socket.onmessage!(message));
  }

  /** The id of a question that is out already, since the page has asked it. */
  earlyId(name: string, params: unknown[]): string | undefined {
    return this.early?.idOf(name, params);
  }

  /** Only while connected. */
  send(message: ClientMessage): void {
    const answers = this.early?.answersTo(message);
    if (answers) return answers.forEach((answer) => this.listener.received(answer));
    if (this.held) return void this.held.push(message);
    this.socket?.send(stringify(message));
    if (message.msg !== 'method' || this.isAwaited) return;
    this.isAwaited = true;
    this.listenForSilence();
  }

  /** Ends the session and begins another one. */
  restart(): void {
    this.giveUp();
    this.connect();
  }

  /** Somebody waits for the next connection. */
  hurry(): void {
    if (this.status !== 'waiting') return;
    this.attempts = 0;
    this.connect();
  }

  private wake(): void {
    if (this.status === 'waiting') this.hurry();
    else if (this.socket) this.doubt(PATIENCE_AFTER_PAUSE);
  }

  private receive(message: ServerMessage): void {
    this.isAwaited = false;
    this.listenForSilence();
    const held = this.held;
    this.held = undefined;
    held?.forEach((waiting) => this.send(waiting));

    if (message.msg === 'ping') return this.send({ msg: 'pong', id: message.id });
    this.early?.keep(message);
    if (message.msg !== 'connected') return this.listener.received(message);
    this.attempts = 0;
    this.lastSession = message.session;
    this.state.set({ status: 'connected', session: message.session });
    this.listener.connected();
  }

  private listenForSilence(): void {
    clearTimeout(this.silence);
    this.silence = setTimeout(() => this.doubt(PATIENCE), this.isAwaited ? AWAITED_HEARTBEAT : HEARTBEAT);
  }

  private doubt(patience: number): void {
    clearTimeout(this.silence);
    if (this.status === 'connected' && !this.held) {
      this.send({ msg: 'ping' });
      this.held = [];
    }
    const waiting = this.socket?.bufferedAmount ?? 0;
    this.silence = setTimeout(() => {
      // A large file is still going out, and the question behind it.
      if (this.socket && this.socket.bufferedAmount < waiting) this.doubt(HEARTBEAT);
      else this.giveUp();
    }, patience);
  }

  private giveUp(): void {
    const former = this.socket;
    this.socket = undefined;
    former?.close();
    this.lost();
  }

  private lost(): void {
    clearTimeout(this.silence);
    const unsent = this.held ?? [];
    this.held = undefined;
    this.early = undefined;
    this.isAwaited = false;
    this.state.set({ status: 'waiting' });
    const pause = Math.min(500 * 2 ** this.attempts++, LONGEST_PAUSE) * (0.75 + Math.random() / 2);
    this.retry = setTimeout(() => this.connect(), pause);
    this.listener.lost(unsent);
  }
}
