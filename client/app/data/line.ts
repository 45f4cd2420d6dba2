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
/** Asking whether the server is back costs little, and people wait for it. */
const LONGEST_PAUSE = 10_000;
/** So many bytes take their time. Fewer leave the device at once, whether somebody gets them or not. */
const LARGE = 50_000;

/** What a gateway says for a server that isn't there. */
const GATEWAY_ALONE = [502, 503, 504];

/** A server that takes its time may still take a socket. */
const answersOverHttp = (address: URL): Promise<boolean> =>
  Promise.race([
    fetch(address, { method: 'HEAD', mode: 'no-cors', cache: 'no-store' }).then(
      ({ status }) => !GATEWAY_ALONE.includes(status),
      () => false,
    ),
    new Promise<boolean>((resolve) => setTimeout(() => resolve(true), PATIENCE)),
  ]);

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
  /** The last socket never led to a session. */
  private hasFailed = false;
  /** Ids of the calls and subscriptions that have no answer yet. */
  private readonly awaited = new Set<string>();
  /** While the line may be dead, what is to be sent waits here for a sign of life. */
  private held: ClientMessage[] | undefined;

  constructor(private readonly listener: Listener) {
    for (const change of ['offline', 'online']) addEventListener(change, () => this.wake());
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
    if (!this.hasFailed) return this.openSocket(address);
    // Firefox holds new sockets back, longer and longer, where others have failed: it gets none before its time.
    const { attempts } = this;
    void answersOverHttp(address).then((isThere) => {
      if (this.socket || attempts !== this.attempts || this.status !== 'connecting') return;
      if (isThere) this.openSocket(address);
      else this.lost();
    });
  }

  private openSocket(address: URL): void {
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
    if (message.msg !== 'method' && message.msg !== 'sub') return;
    this.awaited.add(message.id);
    if (this.awaited.size === 1) this.listenForSilence();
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
    if (message.msg === 'result' || message.msg === 'nosub') this.awaited.delete(message.id);
    else if (message.msg === 'ready') message.subs.forEach((id) => this.awaited.delete(id));
    this.listenForSilence();
    const held = this.held;
    this.held = undefined;
    held?.forEach((waiting) => this.send(waiting));

    if (message.msg === 'ping') return this.send({ msg: 'pong', id: message.id });
    this.early?.keep(message);
    // It speaks another version of the protocol only.
    if (message.msg === 'failed') return this.giveUp();
    if (message.msg !== 'connected') return this.listener.received(message);
    this.attempts = 0;
    this.hasFailed = false;
    this.lastSession = message.session;
    this.state.set({ status: 'connected', session: message.session });
    this.listener.connected();
  }

  private listenForSilence(): void {
    clearTimeout(this.silence);
    this.silence = setTimeout(() => this.doubt(PATIENCE), this.awaited.size ? AWAITED_HEARTBEAT : HEARTBEAT);
  }

  private doubt(patience: number): void {
    clearTimeout(this.silence);
    const waiting = this.socket?.bufferedAmount ?? 0;
    if (this.status === 'connected' && !this.held) {
      this.send({ msg: 'ping' });
      this.held = [];
    }
    this.silence = setTimeout(() => {
      // A large file is still going out, and the question behind it.
      if (this.socket && waiting > LARGE && this.socket.bufferedAmount < waiting) this.doubt(HEARTBEAT);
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
    this.awaited.clear();
    this.socket = undefined;
    this.hasFailed = this.status === 'connecting';
    this.state.set({ status: 'waiting' });
    const pause = Math.min(500 * 2 ** this.attempts++, LONGEST_PAUSE) * (0.75 + Math.random() / 2);
    this.retry = setTimeout(() => this.connect(), pause);
    this.listener.lost(unsent);
  }
}
