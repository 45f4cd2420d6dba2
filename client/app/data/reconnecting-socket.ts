import { signal } from '@angular/core';
import { parse, stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';
import { runtimeConfiguration } from '@model/deployment';
import { retryDelay } from './connection-errors';
import { EarlySocket } from './early-socket';

/** The longest time without a message before a ping is sent, in milliseconds. */
const HEARTBEAT = 20_000;
const AWAITED_HEARTBEAT = 5000;
const HEARTBEAT_TIMEOUT_MS = 5000;
const CONNECT_TIMEOUT_MS = 10_000;
const MAX_CONNECT_TIMEOUT_MS = 30_000;
/** The timeout of a ping when the connection may be dead, for example after the phone was asleep. */
const WAKE_UP_TIMEOUT_MS = 3000;
/** Messages that arrive this soon after a ping may be older than the ping. */
const OLD_MESSAGES_MS = 1000;
const MAX_RETRY_DELAY_MS = 10_000;
/** Messages with more characters may take long to upload. */
const LARGE = 50_000;
/** An upload counts as stalled after this time without progress. On weak networks, progress is reported rarely. */
export const UPLOAD_STALL_TIMEOUT_MS = 60_000;

const SERVER_DOWN = [502, 503, 504];

const answersOverHttp = (address: URL): Promise<boolean> =>
  fetch(address, { method: 'HEAD', mode: 'no-cors', cache: 'no-store' }).then(
    ({ status }) => !SERVER_DOWN.includes(status),
    () => false,
  );

interface Listener {
  connected(): void;
  /** Called when a connection that seemed dead has proved to work. */
  recovered(): void;
  received(message: ServerMessage): void;
  lost(): void;
}

export class ReconnectingSocket {
  /** 'waiting' between two attempts to connect, and while the server is silent on an open connection. */
  readonly status = signal<'connecting' | 'connected' | 'waiting'>('connecting');
  /** The id of the current connection. Undefined while disconnected. */
  readonly session = signal<string | undefined>(undefined);

  private socket: WebSocket | undefined;
  /** Tried while the server is silent on `socket`. The socket with the first message is kept. */
  private secondSocket: WebSocket | undefined;
  private early: EarlySocket | undefined;
  private lastSession: string | undefined;
  private attempts = 0;
  /** Resolves with true if the server responds over HTTP. */
  private probe: Promise<boolean> | undefined;
  private clock: ReturnType<typeof setTimeout> | undefined;
  private hasFailed = false;
  /** The length in characters of requests without a response, by the request's id. */
  private readonly awaited = new Map<string, number>();
  /** Since when the connection may be dead: a ping has no response, or an upload has stalled. Calls then wait. */
  private doubtedSince: number | undefined;

  constructor(private readonly listener: Listener) {
    for (const change of ['offline', 'online']) addEventListener(change, () => this.wake());
    document.addEventListener('visibilitychange', () => {
      if (document.visibilityState === 'visible') this.wake();
    });
  }

  isReady(): boolean {
    return !!this.session() && this.doubtedSince === undefined;
  }

  connect(): void {
    this.status.set('connecting');
    if (!this.hasFailed) return this.openSocket();
    // After a failed socket, check over HTTP first: Firefox delays new sockets after each failure.
    const probe = (this.probe = answersOverHttp(this.address()));
    void probe.then((isThere) => {
      if (probe !== this.probe) return;
      if (isThere) this.openSocket();
      else this.lost();
    });
    this.startTimer(HEARTBEAT_TIMEOUT_MS, () => this.openSocket());
  }

  private startTimer(pause: number, step: () => void): void {
    clearTimeout(this.clock);
    this.clock = setTimeout(step, pause);
  }

  private address(): URL {
    return new URL('websocket', runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL);
  }

  private socketAddress(): URL {
    const address = this.address();
    address.protocol = address.protocol.replace('http', 'ws');
    return address;
  }

  private openSocket(): void {
    this.probe = undefined;
    const early = (this.early = EarlySocket.take(this.socketAddress()));
    const socket = (this.socket = this.createSocket(early));
    // After a failure, the server may be busy, so wait longer.
    this.startTimer((this.hasFailed ? 2 : 1) * CONNECT_TIMEOUT_MS, () => this.onSilence());
    early?.received.forEach((message) => socket.onmessage!(message));
  }

  private createSocket(early?: EarlySocket): WebSocket {
    const socket = early?.socket ?? new WebSocket(this.socketAddress());
    const connect = { msg: 'connect', session: this.lastSession, version: '1', support: ['1'] } as const;
    if (!early) socket.onopen = () => socket.send(stringify(connect));
    socket.onmessage = ({ data }) => {
      if (socket === this.secondSocket) this.useSecondSocket(socket);
      if (socket === this.socket) this.receive(parse(data as string) as ServerMessage);
    };
    socket.onclose = () => {
      if (socket === this.socket) this.lost();
      // A busy server may refuse new connections, but still respond on the silent one.
      else if (socket === this.secondSocket) this.startTimer(CONNECT_TIMEOUT_MS, () => this.onSilence());
    };
    return socket;
  }

  /** Tries a second socket, but keeps the silent one: a busy server may still respond, which saves a new login. */
  private onSilence(timeout = CONNECT_TIMEOUT_MS): void {
    // During a handshake, browsers open no other WebSocket to the same server.
    if (this.socket!.readyState !== WebSocket.OPEN) return this.dropConnection();
    this.status.set('waiting');
    if (this.session()) this.doubtedSince ??= performance.now();
    this.closeSecondSocket();
    this.secondSocket = this.createSocket();
    const nextTimeout = Math.min(timeout + 5000, MAX_CONNECT_TIMEOUT_MS);
    this.startTimer(timeout, () => this.onSilence(nextTimeout));
  }

  private useSecondSocket(socket: WebSocket): void {
    this.secondSocket = undefined;
    this.dropConnection();
    this.status.set('connecting');
    this.socket = socket;
  }

  private closeSecondSocket(): void {
    const socket = this.secondSocket;
    this.secondSocket = undefined;
    socket?.close();
  }

  earlyId(name: string, params: unknown[]): string | undefined {
    return this.early?.idOf(name, params);
  }

  /** Call this only while connected. */
  send(message: ClientMessage): void {
    const responses = this.early?.responsesTo(message);
    if (responses) return responses.forEach((response) => this.listener.received(response));
    const text = stringify(message);
    this.socket?.send(text);
    if (message.msg !== 'method' && message.msg !== 'sub') return;
    this.awaited.set(message.id, text.length);
    if (this.awaited.size === 1 && this.isReady()) this.listenForSilence();
  }

  restart(): void {
    this.dropConnection();
    this.connect();
  }

  hurry(): void {
    if (this.status() !== 'waiting' || this.socket) return;
    this.attempts = 0;
    this.connect();
  }

  private wake(): void {
    if (!this.socket) this.hurry();
    else if (this.secondSocket) this.onSilence();
    else this.checkConnection(WAKE_UP_TIMEOUT_MS);
  }

  private receive(message: ServerMessage): void {
    this.closeSecondSocket();
    if (this.session()) this.status.set('connected');
    if (message.msg === 'result' || message.msg === 'nosub') this.awaited.delete(message.id);
    else if (message.msg === 'ready') message.subs.forEach((id) => this.awaited.delete(id));
    const isPingRecent = performance.now() - (this.doubtedSince ?? -Infinity) < OLD_MESSAGES_MS;
    if (isPingRecent && message.msg !== 'pong') {
      // The server may have sent this message before it received the ping, so keep waiting.
      this.checkConnection(HEARTBEAT_TIMEOUT_MS);
    } else {
      this.listenForSilence();
      if (this.doubtedSince !== undefined) {
        this.doubtedSince = undefined;
        this.listener.recovered();
      }
    }

    if (message.msg === 'ping') return this.send({ msg: 'pong', id: message.id });
    this.early?.keep(message);
    // The server doesn't support this version of the DDP protocol.
    if (message.msg === 'failed') return this.dropConnection();
    if (message.msg !== 'connected') return this.listener.received(message);
    this.attempts = 0;
    this.hasFailed = false;
    this.lastSession = message.session;
    this.status.set('connected');
    this.session.set(message.session);
    this.listener.connected();
  }

  private listenForSilence(): void {
    this.startTimer(this.awaited.size ? AWAITED_HEARTBEAT : HEARTBEAT, () =>
      this.checkConnection(HEARTBEAT_TIMEOUT_MS),
    );
  }

  private checkConnection(patience: number): void {
    const waiting = this.socket?.bufferedAmount ?? 0;
    // A large upload delays the ping, so wait longer, and don't doubt the connection.
    const isLarge = [...this.awaited.values()].some((length) => length > LARGE);
    if (this.isReady()) {
      this.send({ msg: 'ping' });
      if (!isLarge) this.doubtedSince = performance.now();
    }
    this.startTimer(isLarge ? UPLOAD_STALL_TIMEOUT_MS : patience, () => {
      if (isLarge && this.socket!.bufferedAmount < waiting) this.checkConnection(patience);
      else this.onSilence();
    });
  }

  private dropConnection(): void {
    const former = this.socket;
    this.socket = undefined;
    former?.close();
    this.lost();
  }

  private lost(): void {
    this.closeSecondSocket();
    this.doubtedSince = undefined;
    this.early = undefined;
    this.awaited.clear();
    this.socket = this.probe = undefined;
    if (!this.session()) this.hasFailed = true;
    this.status.set('waiting');
    this.session.set(undefined);
    this.startTimer(retryDelay(this.attempts++, MAX_RETRY_DELAY_MS, 500), () => this.connect());
    this.listener.lost();
  }
}
