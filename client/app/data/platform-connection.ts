import { computed, Injectable, signal, Signal, untracked } from '@angular/core';
import type { MethodName, Methods, PublicationName, Publications } from '@model/contract/contract';
import { parse, stringify } from '@model/ddp/ejson';
import { ClientMessage, ErrorRecord, PlatformError, ServerMessage } from '@model/ddp/messages';
import { runtimeConfiguration } from '@model/deployment';
import { collections } from './collections';
import { RecordStore } from './record-store';

export type ConnectionStatus = 'connecting' | 'connected' | 'waiting';

export interface Subscription {
  /** The first full set of records is in the local collections. */
  readonly ready: Signal<boolean>;
  stop(): void;
}

interface Call {
  message: ClientMessage & { msg: 'method' };
  resolve(result: unknown): void;
  reject(error: PlatformError): void;
  /** A call's promise settles once its result and the records it wrote are both here. */
  settle?: () => void;
  written?: boolean;
}

interface OpenSubscription extends Subscription {
  message: ClientMessage & { msg: 'sub' };
  ready: Signal<boolean>;
  setReady(ready: boolean): void;
  holders: number;
}

const HEARTBEAT = 20_000;
const LONGEST_PAUSE = 30_000;
/** How long a call waits for a connection before it fails. */
const PATIENCE = 15_000;

export const CONNECTION_LOST = 'connection-lost';
const connectionLost = () =>
  new PlatformError(CONNECTION_LOST, 'Conexiunea cu serverul a fost întreruptă. Încearcă din nou');

/**
 * The one connection to the platform server: method calls, subscriptions and the upkeep of both. When it
 * breaks, it reconnects with growing pauses, signs in again, renews the subscriptions and lets the
 * collections change only when the new records are all here.
 */
@Injectable({ providedIn: 'root' })
export class PlatformConnection {
  private readonly state = signal<{ status: ConnectionStatus; session?: string }>({ status: 'connecting' });
  readonly status = computed(() => this.state().status);
  /** The id of the current session, while connected. */
  readonly session = computed(() => this.state().session);

  private readonly store = new RecordStore(collections);
  private readonly calls = new Map<string, Call>();
  private readonly subscriptions = new Map<string, OpenSubscription>();
  private readonly sent = new Set<string>();
  /** What must arrive before the records gathered after a reconnection are complete. */
  private readonly awaited = new Set<string>();
  /** Subscriptions whose records are here, but perhaps not yet in the collections. */
  private readonly complete = new Set<string>();
  private wasConnected = false;
  private socket: WebSocket | undefined;
  private lastId = 0;
  private attempts = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  private silence: ReturnType<typeof setTimeout> | undefined;
  private resume: (() => Promise<unknown> | undefined) | undefined;

  constructor() {
    addEventListener('online', () => this.reconnect());
    document.addEventListener('visibilitychange', () => {
      if (document.visibilityState === 'visible') this.reconnect();
    });
  }

  /** Connects; `resume` signs the stored session in at the start of every connection. */
  open(resume: () => Promise<unknown> | undefined): void {
    this.resume = resume;
    this.connect();
  }

  /** Resolves with the method's result once the records it changed are here; rejects with a `PlatformError`. */
  call<N extends MethodName>(name: N, ...args: Parameters<Methods[N]>): Promise<ReturnType<Methods[N]>> {
    return new Promise((resolve, reject) => {
      const id = this.nextId();
      const message = { msg: 'method' as const, id, method: name, params: args };
      this.calls.set(id, { message, resolve: resolve as Call['resolve'], reject });
      if (untracked(this.status) === 'connected') this.send(message);
      else setTimeout(() => this.failUnsent(id), PATIENCE);
    });
  }

  /** A call whose result nobody waits for; a failure is only logged. */
  notify<N extends MethodName>(name: N, ...args: Parameters<Methods[N]>): void {
    this.call(name, ...args).catch((error: unknown) => console.warn(`${name} failed`, error));
  }

  /** Two screens that ask for the same records share one subscription. */
  subscribe<N extends PublicationName>(name: N, ...args: Parameters<Publications[N]>): Subscription {
    const key = stringify([name, ...args]);
    const held = [...this.subscriptions.values()].find(
      ({ message }) => stringify([message.name, ...message.params]) === key,
    );
    const subscription = held ?? this.openSubscription(name, args);
    subscription.holders++;
    let stopped = false;
    return {
      ready: subscription.ready,
      stop: () => {
        if (stopped) return;
        stopped = true;
        if (--subscription.holders === 0) subscription.stop();
      },
    };
  }

  private openSubscription(name: string, params: unknown[]): OpenSubscription {
    const id = this.nextId();
    const ready = signal(false);
    const subscription: OpenSubscription = {
      message: { msg: 'sub', id, name, params },
      holders: 0,
      ready: ready.asReadonly(),
      setReady: (value) => ready.set(value),
      stop: () => {
        this.subscriptions.delete(id);
        this.arrived(id);
        if (untracked(this.status) === 'connected') this.send({ msg: 'unsub', id });
      },
    };
    this.subscriptions.set(id, subscription);
    if (this.awaited.size) this.awaited.add(id);
    if (untracked(this.status) === 'connected') this.send(subscription.message);
    return subscription;
  }

  private connect(): void {
    clearTimeout(this.retry);
    this.state.set({ status: 'connecting' });
    const address = new URL('websocket', runtimeConfiguration.DDP_DEFAULT_CONNECTION_URL);
    address.protocol = address.protocol.replace('http', 'ws');
    const socket = (this.socket = new WebSocket(address));
    socket.onopen = () => this.send({ msg: 'connect', version: '1', support: ['1'] });
    socket.onmessage = ({ data }) => this.receive(parse(data as string) as ServerMessage);
    socket.onclose = () => {
      if (socket === this.socket) this.lost();
    };
    this.listenForSilence();
  }

  private reconnect(): void {
    if (this.socket && untracked(this.status) === 'waiting') this.connect();
  }

  private lost(): void {
    clearTimeout(this.silence);
    // What was sent may have been carried out: only its caller can know whether to send it again.
    for (const [id, call] of this.calls) {
      if (!this.sent.delete(id)) continue;
      this.calls.delete(id);
      call.reject(connectionLost());
    }
    this.state.set({ status: 'waiting' });
    const pause = Math.min(500 * 2 ** this.attempts++, LONGEST_PAUSE) * (0.75 + Math.random() / 2);
    this.retry = setTimeout(() => this.connect(), pause);
  }

  private send(message: ClientMessage): void {
    if (message.msg === 'method') this.sent.add(message.id);
    this.socket?.send(stringify(message));
  }

  private failUnsent(id: string): void {
    if (this.sent.has(id)) return;
    this.calls.get(id)?.reject(connectionLost());
    this.calls.delete(id);
  }

  /** A connection that stays silent for long is dead, whatever the browser says. */
  private listenForSilence(): void {
    clearTimeout(this.silence);
    this.silence = setTimeout(() => {
      if (untracked(this.status) === 'connected') this.send({ msg: 'ping' });
      this.silence = setTimeout(() => {
        const dead = this.socket;
        this.socket = undefined;
        dead?.close();
        this.lost();
      }, HEARTBEAT / 2);
    }, HEARTBEAT);
  }

  private receive(message: ServerMessage): void {
    this.listenForSilence();
    switch (message.msg) {
      case 'connected':
        return this.connected(message.session);
      case 'ping':
        return this.send({ msg: 'pong', id: message.id });
      case 'added':
      case 'changed':
      case 'removed':
        return this.store.apply(message);
      case 'result':
        return this.result(message.id, message.result, message.error);
      case 'updated':
        return message.methods.forEach((id) => this.written(id));
      case 'ready':
        return message.subs.forEach((id) => {
          this.complete.add(id);
          this.arrived(id);
        });
      case 'nosub':
        if (message.error) console.warn('Subscription refused', message.error);
        return this.arrived(message.id);
    }
  }

  private connected(session: string): void {
    this.attempts = 0;
    const unsent = [...this.calls.values()];
    this.state.set({ status: 'connected', session });
    this.awaited.clear();
    if (this.wasConnected) this.store.startGathering();
    const resumed = this.resume?.();
    if (resumed && this.wasConnected) {
      this.awaited.add('login');
      void resumed.finally(() => this.arrived('login'));
    }
    for (const { message } of this.subscriptions.values()) {
      if (this.wasConnected) this.awaited.add(message.id);
      this.send(message);
    }
    unsent.forEach(({ message }) => this.send(message));
    this.wasConnected = true;
    this.showWhatIsComplete();
  }

  private arrived(id: string): void {
    this.awaited.delete(id);
    this.showWhatIsComplete();
  }

  private showWhatIsComplete(): void {
    if (this.awaited.size) return;
    this.store.finishGathering();
    this.complete.forEach((id) => this.subscriptions.get(id)?.setReady(true));
    this.complete.clear();
  }

  private result(id: string, result: unknown, error?: ErrorRecord): void {
    const call = this.calls.get(id);
    if (!call) return;
    call.settle = () => {
      this.calls.delete(id);
      this.sent.delete(id);
      if (error) call.reject(new PlatformError(error.error, error.reason, error.details));
      else call.resolve(result);
    };
    if (call.written) call.settle();
  }

  private written(id: string): void {
    const call = this.calls.get(id);
    if (!call) return;
    call.written = true;
    call.settle?.();
  }

  private nextId(): string {
    return String(++this.lastId);
  }
}
