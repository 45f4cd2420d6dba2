import { computed, Injectable, signal, Signal, untracked, WritableSignal } from '@angular/core';
import type { MethodName, Methods, PublicationName, Publications } from '@model/contract/contract';
import { isEqual, stringify } from '@model/ddp/ejson';
import { ClientMessage, ErrorRecord, PlatformError, ServerMessage } from '@model/ddp/messages';
import { isPartOf } from '@model/rules/same-text';
import { withoutNulls } from '@model/rules/without-nulls';
import { collections } from './collections';
import { exactlyOnce } from './exactly-once';
import { ReconnectingSocket } from './reconnecting-socket';
import type { ResultLookups } from './result-lookups';
import { RecordStore } from './record-store';
import { CONNECTION_LOST, NOT_SENT, ConnectionError } from './connection-errors';

export interface Subscription {
  /** True while the subscription's records are in the local collections. */
  readonly ready: Signal<boolean>;
  /** True while the server refuses the subscription, which is repeated after each login and reconnect. */
  readonly isRefused: Signal<boolean>;
  stop(): void;
}

interface Call {
  message: ClientMessage & { msg: 'method' };
  /** Returns true if the request may be repeated after a lost response. Set by `callFromRecords`. */
  mayRepeat?: () => boolean;
  isSent: boolean;
  isResponseLost?: boolean;
  resolve(result: unknown): void;
  reject(error: PlatformError): void;
  settle?: () => void;
  areRecordsWritten?: boolean;
}

interface OpenSubscription {
  message: ClientMessage & { msg: 'sub'; params: unknown[] };
  state: WritableSignal<'pending' | 'ready' | 'refused'>;
  hasBeenReady: boolean;
  subscriberCount: number;
}

interface Logins {
  readonly userId: Signal<string | null>;
  readonly isImpersonating: Signal<boolean>;
  resume(): Promise<unknown> | undefined;
  onLogin(hook: () => void): unknown;
  onLogout(hook: () => void): unknown;
}

const UNSENT_CALL_TIMEOUT_MS = 15_000;
const UNSUBSCRIBE_DELAY_MS = 500;

/** The server may refuse surplus arguments. */
const withoutTrailingUndefined = (args: readonly unknown[]): unknown[] =>
  args.slice(0, args.findLastIndex((arg) => arg !== undefined) + 1);

/**
 * Calls the server's methods, and subscribes to its records. After a disconnect, it reconnects, logs in again and
 * repeats the subscriptions. Screens keep the old records until the new records have arrived.
 */
@Injectable({ providedIn: 'root' })
export class PlatformConnection {
  private readonly socket = new ReconnectingSocket({
    connected: () => this.onConnected(),
    received: (message) => this.receive(message),
    lost: (unsent) => this.onDisconnected(unsent),
  });
  readonly status = computed(() => this.socket.state().status);
  /** The id of the current connection. Undefined while disconnected. */
  readonly session = computed(() => this.socket.state().session);

  private readonly store = new RecordStore(collections);
  private readonly calls = new Map<string, Call>();
  private readonly subscriptions = new Map<string, OpenSubscription>();
  private toUnsubscribe: string[] = [];
  private readonly unrestored = new Set<string>();
  private readonly complete = new Set<string>();
  private readonly restoredCallbacks: (() => void)[] = [];
  private logouts = 0;
  private wasConnected = false;
  private lastId = 0;
  private logins: Logins | undefined;
  private resultLookups: ResultLookups | undefined;

  open(logins: Logins): void {
    this.logins = logins;
    logins.onLogin(() => {
      this.repeatRefusedSubscriptions();
      this.loadResultLookups();
    });
    logins.onLogout(() => this.resetAfterLogout());
    this.socket.connect();
  }

  /**
   * Calls a method of the server. Resolves with its result, usually after the changed records have arrived. Rejects
   * with a `PlatformError`, or with a `ConnectionError` if the connection has failed. Errors are also logged, so
   * callers may ignore the promise.
   */
  call<N extends MethodName>(name: N, ...args: Parameters<Methods[N]>): Promise<ReturnType<Methods[N]>> {
    const lookUp = untracked(() => this.resultLookups?.[name]?.(...args));
    const call = () => this.callWithoutLookup(name, ...args);
    return lookUp ? (exactlyOnce(call, lookUp) as Promise<ReturnType<Methods[N]>>) : call();
  }

  /**
   * Saves the user's changes to a record. `args(true)` returns the arguments with these changes, and `args(false)`
   * with the stored values. After a lost response, the request is repeated only within 15 seconds of the click, and
   * only if nobody has changed the stored values since then.
   */
  callFromRecords<N extends MethodName>(
    name: N,
    args: (withEdits: boolean) => Parameters<Methods[N]>,
  ): Promise<ReturnType<Methods[N]>> {
    const read = (withEdits: boolean) => untracked(() => args(withEdits));
    const [replaced, clickedAt] = [read(false), Date.now()];
    const mayRepeat = () => Date.now() - clickedAt < UNSENT_CALL_TIMEOUT_MS && isEqual(read(false), replaced);
    const message = {
      msg: 'method' as const,
      id: this.idFor(name, []),
      method: name,
      get params() {
        return withoutTrailingUndefined(read(true));
      },
    };
    return exactlyOnce<unknown, unknown>(
      () => this.startCall(message, mayRepeat),
      () => isPartOf(read(true), read(false)) || Promise.reject(new Error('Not stored, or changed since')),
    ) as Promise<ReturnType<Methods[N]>>;
  }

  /** Calls a method without waiting for the result. Does nothing during an impersonation. */
  callUnlessImpersonating<N extends MethodName>(name: N, ...args: Parameters<Methods[N]>): void {
    if (!untracked(() => this.logins?.isImpersonating())) void this.call(name, ...args);
  }

  /** Subscribes to records, which arrive in the local collections. Equal subscriptions are shared. */
  subscribe<N extends PublicationName>(name: N, ...args: Parameters<Publications[N]>): Subscription {
    const params = withoutTrailingUndefined(args);
    const key = stringify([name, ...params]);
    const existing = [...this.subscriptions.values()].find(
      ({ message }) => stringify([message.name, ...message.params]) === key,
    );
    const subscription = existing ?? this.openSubscription(name, params);
    const { state } = subscription;
    subscription.subscriberCount++;
    let stopped = false;
    return {
      ready: computed(() => state() === 'ready'),
      isRefused: computed(() => state() === 'refused'),
      stop: () => {
        if (stopped) return;
        stopped = true;
        if (--subscription.subscriberCount === 0) this.endSubscription(subscription);
      },
    };
  }

  private callWithoutLookup<N extends MethodName>(
    name: N,
    ...args: Parameters<Methods[N]>
  ): Promise<ReturnType<Methods[N]>> {
    const params = withoutTrailingUndefined(args);
    return this.startCall({ msg: 'method', id: this.idFor(name, params), method: name, params });
  }

  /** Loads `resultLookups` after a login instead of at the start, so that the client starts faster. */
  private loadResultLookups(): void {
    const call: typeof this.callWithoutLookup = (...args) => this.callWithoutLookup(...args);
    import('./result-lookups').then(({ resultLookups }) => {
      this.resultLookups ??= resultLookups(() => untracked(this.logins!.userId), { call });
    }, console.warn);
  }

  private startCall<T>(message: Call['message'], mayRepeat?: Call['mayRepeat']): Promise<T> {
    const answer = new Promise<T>((resolve, reject) => {
      const call: Call = {
        message,
        mayRepeat,
        isSent: false,
        resolve: resolve as Call['resolve'],
        reject,
      };
      this.calls.set(message.id, call);
      setTimeout(() => this.failUnsent(call), UNSENT_CALL_TIMEOUT_MS);
      if (this.isConnected()) this.sendCall(call);
      else this.socket.hurry();
    });
    answer.catch((error: unknown) => console.warn(`${message.method} failed`, error));
    return answer;
  }

  private resetAfterLogout(): void {
    this.store.clear();
    this.wasConnected = false;
    for (const { state } of this.subscriptions.values()) state.set('pending');
    this.socket.restart();
    for (const call of [...this.calls.values()]) this.failUnsent(call);
    // After a logout, failed requests are neither checked nor repeated, so end their wait for the reconnect.
    this.logouts++;
    this.restoredCallbacks.splice(0).forEach((resolve) => resolve());
  }

  private repeatRefusedSubscriptions(): void {
    for (const { message, state, hasBeenReady } of this.subscriptions.values()) {
      if (untracked(state) !== 'refused') continue;
      state.set('pending');
      if (this.unrestored.size && hasBeenReady) this.unrestored.add(message.id);
      if (this.isConnected()) this.socket.send(message);
    }
  }

  private openSubscription(name: string, params: unknown[]): OpenSubscription {
    const id = this.idFor(name, params);
    const message = { msg: 'sub' as const, id, name, params };
    const subscription: OpenSubscription = {
      message,
      state: signal('pending'),
      hasBeenReady: false,
      subscriberCount: 0,
    };
    this.subscriptions.set(id, subscription);
    // Unsubscribe first, so that the former screen's records are removed before the new records are ready.
    this.sendUnsubscribes();
    if (this.isConnected()) this.socket.send(message);
    return subscription;
  }

  /** Unsubscribes later, because the server's messages could slow down the next screen. */
  private endSubscription({ message: { id } }: OpenSubscription): void {
    this.subscriptions.delete(id);
    this.markRestored(id);
    if (this.toUnsubscribe.push(id) === 1) setTimeout(() => this.sendUnsubscribes(), UNSUBSCRIBE_DELAY_MS);
  }

  private sendUnsubscribes(): void {
    const ended = this.toUnsubscribe.splice(0);
    if (this.isConnected()) ended.forEach((id) => this.socket.send({ msg: 'unsub', id }));
  }

  private isConnected(): boolean {
    return untracked(this.status) === 'connected';
  }

  private sendCall(call: Call): void {
    const isSaveWaiting = [...this.calls.values()].some(({ mayRepeat, isSent }) => mayRepeat && !isSent);
    // While a save waits for the latest records, other requests wait too, except logins.
    if (call.isSent || (isSaveWaiting && this.unrestored.size && call.message.method !== 'login')) return;
    if (call.isResponseLost && !call.mayRepeat!()) return this.failUnsent(call);
    call.isSent = true;
    this.socket.send(call.message);
  }

  private failUnsent(call: Call): void {
    const { id } = call.message;
    if (call.isSent || !this.calls.delete(id)) return;
    const { logouts } = this;
    const restored = async () => {
      if (logouts === this.logouts && !this.isRestored()) {
        await new Promise<void>((resolve) => this.restoredCallbacks.push(resolve));
      }
      return logouts === this.logouts;
    };
    call.reject(new ConnectionError(call.isResponseLost ? CONNECTION_LOST : NOT_SENT, restored));
  }

  private onDisconnected(unsent: readonly ClientMessage[]): void {
    this.toUnsubscribe = [];
    for (const call of this.calls.values()) {
      if (unsent.includes(call.message)) call.isSent = false;
      else if (call.settle) call.settle();
      else if (call.isSent) {
        call.isSent = false;
        call.isResponseLost = true;
        if (!call.mayRepeat) this.failUnsent(call);
      }
    }
  }

  private isRestored(): boolean {
    return this.isConnected() && !this.unrestored.size;
  }

  private receive(message: ServerMessage): void {
    if ('collection' in message) return this.store.receive(message);
    this.store.writeReceived();
    switch (message.msg) {
      case 'result':
        return this.onResult(message.id, message.result, message.error);
      case 'updated':
        return message.methods.forEach((id) => this.onUpdated(id));
      case 'ready':
        return message.subs.forEach((id) => {
          this.complete.add(id);
          this.markRestored(id);
        });
      case 'nosub':
        if (message.error) console.warn('Subscription refused', message.error);
        this.subscriptions.get(message.id)?.state.set('refused');
        return this.markRestored(message.id);
    }
  }

  private onConnected(): void {
    const unsent = [...this.calls.values()];
    this.unrestored.clear();
    this.complete.clear();
    if (this.wasConnected) this.store.startGathering();
    const resumed = this.logins?.resume();
    if (resumed && this.wasConnected) {
      const login = `login ${untracked(this.session)}`;
      this.unrestored.add(login);
      void resumed.finally(() => {
        // Before the login, the server may have refused subscriptions.
        this.repeatRefusedSubscriptions();
        this.loadResultLookups();
        this.markRestored(login);
      });
    }
    for (const { message, state, hasBeenReady } of this.subscriptions.values()) {
      if (this.wasConnected && hasBeenReady) this.unrestored.add(message.id);
      if (untracked(state) === 'refused') state.set('pending');
      this.socket.send(message);
    }
    unsent.forEach((call) => this.sendCall(call));
    this.wasConnected = true;
    this.finishRestoring();
  }

  private markRestored(id: string): void {
    this.unrestored.delete(id);
    this.finishRestoring();
  }

  private finishRestoring(): void {
    // After a reconnect, records may be missing until the subscriptions have loaded again.
    if (!this.isRestored()) return;
    this.store.finishGathering();
    for (const id of this.complete) {
      const subscription = this.subscriptions.get(id);
      if (!subscription) continue;
      subscription.hasBeenReady = true;
      subscription.state.set('ready');
    }
    this.complete.clear();
    this.calls.forEach((call) => this.sendCall(call));
    this.restoredCallbacks.splice(0).forEach((resolve) => resolve());
  }

  private onResult(id: string, result: unknown, error?: ErrorRecord): void {
    const call = this.calls.get(id);
    if (!call) return;
    call.settle = () => {
      this.calls.delete(id);
      if (error) call.reject(new PlatformError(error.error, error.reason, error.details, error.message));
      else call.resolve(withoutNulls(result));
    };
    // After an error, the server may not send the message `updated`.
    if (call.areRecordsWritten || error) call.settle();
  }

  private onUpdated(id: string): void {
    const call = this.calls.get(id);
    if (!call) return;
    call.areRecordsWritten = true;
    call.settle?.();
  }

  private idFor(name: string, params: unknown[]): string {
    return this.socket.earlyId(name, params) ?? String(++this.lastId);
  }
}
