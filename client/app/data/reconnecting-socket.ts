import { signal, untracked } from '@angular/core';
import { parse, stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';
import { runtimeConfiguration } from '@model/deployment';
import { EarlySocket } from './early-socket';

type ConnectionStatus = 'connecting' | 'connected' | 'waiting';

/** After such a silence the server is asked for a sign of life, sooner while somebody waits for an answer. */
const HEARTBEAT = 20_000;
const AWAITED_HEARTBEAT = 5000;
/** How long a sign of life may take. */
const HEARTBEAT_TIMEOUT_MS = 5000;
/** The same for a whole session, from the first packet on. */
const CONNECT_TIMEOUT_MS = 10_000;
/** The same after a pause or a change of network, which often leave a dead line behind. */
const WAKE_UP_TIMEOUT_MS = 3000;
/** Asking whether the server is back costs little, and people wait for it. */
const MAX_RETRY_DELAY_MS = 10_000;
/** A message of so many characters takes its time. */
const LARGE = 50_000;
/**
 * How long it may seem to stand still. The device itself takes some megabytes at once, of which the browser knows nothing,
 * and asks for more in large steps: a weak line needs half a minute for each.
 */
export const UPLOAD_STALL_TIMEOUT_MS = 60_000;

/** What a gateway says for a server that isn't there. */
const GATEWAY_ALONE = [502, 503, 504];

const answersOverHttp = (address: URL): Promise<boolean> =>
  fetch(address, { method: 'HEAD', mode: 'no-cors', cache: 'no-store' }).then(
    ({ status }) => !GATEWAY_ALONE.includes(status),
    () => false,
  );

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
export class ReconnectingSocket {
  readonly state = signal<{ status: ConnectionStatus; session?: string }>({ status: 'connecting' });

  private socket: WebSocket | undefined;
  private early: EarlySocket | undefined;
  private lastSession: string | undefined;
  private attempts = 0;
  /** Whether the server is back, asked before the next socket opens. */
  private probe: Promise<boolean> | undefined;
  private clock: ReturnType<typeof setTimeout> | undefined;
  /** The last socket never led to a session. */
  private hasFailed = false;
  /** The calls and subscriptions that have no answer yet, with their lengths. */
  private readonly awaited = new Map<string, number>();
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
    this.state.set({ status: 'connecting' });
    if (!this.hasFailed) return this.openSocket();
    // Firefox holds new sockets back, longer and longer, where others have failed: it gets none before its time.
    const probe = (this.probe = answersOverHttp(this.address()));
    void probe.then((isThere) => {
      if (probe !== this.probe) return;
      if (isThere) this.openSocket();
      else this.lost();
    });
    // A server that takes its time may still take a socket.
    this.next(HEARTBEAT_TIMEOUT_MS, () => this.openSocket());
  }

  /** The line waits for one thing at a time: a new one takes the place of the last. */
  private next(pause: number, step: () => void): void {
    clearTimeout(this.clock);
    this.clock = setTimeout(step, pause);
  }

  private address(): URL {
    return new URL('websocket', runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL);
  }

  private openSocket(): void {
    this.probe = undefined;
    const address = this.address();
    address.protocol = address.protocol.replace('http', 'ws');
    const early = (this.early = EarlySocket.take(address));
    const socket = (this.socket = early?.socket ?? new WebSocket(address));
    const connect = { msg: 'connect', session: this.lastSession, version: '1', support: ['1'] } as const;
    if (!early) socket.onopen = () => socket.send(stringify(connect));
    socket.onmessage = ({ data }) => {
      if (socket === this.socket) this.receive(parse(data as string) as ServerMessage);
    };
    socket.onclose = () => {
      if (socket === this.socket) this.lost();
    };
    this.next(CONNECT_TIMEOUT_MS, () => this.giveUp());
    early?.received.forEach((message) => socket.onmessage!(message));
  }

  /** The id of a question that is out already, since the page has asked it. */
  earlyId(name: string, params: unknown[]): string | undefined {
    return this.early?.idOf(name, params);
  }

  /** Only while connected. */
  send(message: ClientMessage): void {
    const answers = this.early?.responsesTo(message);
    if (answers) return answers.forEach((answer) => this.listener.received(answer));
    if (this.held) return void this.held.push(message);
    const text = stringify(message);
    this.socket?.send(text);
    if (message.msg !== 'method' && message.msg !== 'sub') return;
    this.awaited.set(message.id, text.length);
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
    else if (this.socket) this.doubt(WAKE_UP_TIMEOUT_MS);
  }

  private receive(message: ServerMessage): void {
    if (message.msg === 'result' || message.msg === 'nosub') this.awaited.delete(message.id);
    else if (message.msg === 'ready') message.subs.forEach((id) => this.awaited.delete(id));
    if (this.held && message.msg !== 'pong') {
      // It may have been on its way before the line died. But where much arrives, the sign of life comes behind it.
      this.doubt(HEARTBEAT_TIMEOUT_MS);
    } else {
      const held = this.held;
      this.held = undefined;
      this.listenForSilence();
      held?.forEach((waiting) => this.send(waiting));
    }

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
    this.next(this.awaited.size ? AWAITED_HEARTBEAT : HEARTBEAT, () => this.doubt(HEARTBEAT_TIMEOUT_MS));
  }

  private doubt(patience: number): void {
    const waiting = this.socket?.bufferedAmount ?? 0;
    if (this.status === 'connected' && !this.held) {
      this.send({ msg: 'ping' });
      this.held = [];
    }
    // A large file may still be going out, and the question behind it.
    const isLarge = [...this.awaited.values()].some((length) => length > LARGE);
    this.next(isLarge ? UPLOAD_STALL_TIMEOUT_MS : patience, () => {
      if (isLarge && this.socket!.bufferedAmount < waiting) this.doubt(patience);
      else this.giveUp();
    });
  }

  private giveUp(): void {
    const former = this.socket;
    this.socket = undefined;
    former?.close();
    this.lost();
  }

  private lost(): void {
    const unsent = this.held ?? [];
    this.held = undefined;
    this.early = undefined;
    this.awaited.clear();
    this.socket = this.probe = undefined;
    if (this.status === 'connecting') this.hasFailed = true;
    this.state.set({ status: 'waiting' });
    const pause = Math.min(500 * 2 ** this.attempts++, MAX_RETRY_DELAY_MS) * (0.75 + Math.random() / 2);
    this.next(pause, () => this.connect());
    this.listener.lost(unsent);
  }
}
