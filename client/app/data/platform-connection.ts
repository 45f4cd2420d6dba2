import { computed, Injectable, signal, Signal, untracked, WritableSignal } from '@angular/core';
import type { MethodName, Methods, PublicationName, Publications } from '@model/contract/contract';
import { isEqual, stringify } from '@model/ddp/ejson';
import { ClientMessage, ErrorRecord, PlatformError, ServerMessage } from '@model/ddp/messages';
import { isStoredAs } from '@model/rules/same-text';
import { withoutNulls } from '@model/rules/without-nulls';
import { collections } from './collections';
import { exactlyOnce } from './exactly-once';
import { ReconnectingSocket } from './reconnecting-socket';
import type { ResultLookups } from './result-lookups';
import { RecordStore } from './record-store';
import { CONNECTION_LOST, NOT_SENT, ConnectionError } from './connection-errors';

export interface Subscription {
  /** The first full set of records is in the local collections. */
  readonly ready: Signal<boolean>;
  /** The server gives no records. It is asked again after each login and on each new connection. */
  readonly isRefused: Signal<boolean>;
  stop(): void;
}

interface Call {
  message: ClientMessage & { msg: 'method' };
  /** Only for saves, which need up-to-date records. Returns whether to repeat the save after a lost response. */
  mayRepeat?: () => boolean;
  isSent: boolean;
  /** The call may have been executed, but its response is lost. */
  isLost?: boolean;
  resolve(result: unknown): void;
  reject(error: PlatformError): void;
  /** A call's promise settles once its result and the records it wrote are both here. */
  settle?: () => void;
  written?: boolean;
}

interface OpenSubscription {
  message: ClientMessage & { msg: 'sub'; params: unknown[] };
  state: WritableSignal<'asked' | 'ready' | 'refused'>;
  /** Some never are. */
  hasBeenReady: boolean;
  holders: number;
}

/** Who is signed in: each new connection has to be told. */
interface Logins {
  readonly userId: Signal<string | null>;
  readonly isImpersonating: Signal<boolean>;
  resume(): Promise<unknown> | undefined;
  onLogin(hook: () => void): unknown;
  onLogout(hook: () => void): unknown;
}

/** How long a call waits for a connection before it fails. */
const UNSENT_CALL_TIMEOUT_MS = 15_000;
/** In this time a new screen has asked for what it shows. */
const ARRIVAL = 500;

/** The arguments up to the last one that says something: the server counts them. */
const withoutAbsentEnd = (args: readonly unknown[]): unknown[] =>
  args.slice(0, args.findLastIndex((arg) => arg !== undefined) + 1);

/**
 * The one connection to the platform server: method calls, subscriptions and the upkeep of both. When it
 * breaks, it reconnects with growing pauses, signs in again, renews the subscriptions and lets the
 * collections change only when the new records are all here.
 */
@Injectable({ providedIn: 'root' })
export class PlatformConnection {
  private readonly line = new ReconnectingSocket({
    connected: () => this.connected(),
    received: (message) => this.receive(message),
    lost: (unsent) => this.lost(unsent),
  });
  readonly status = computed(() => this.line.state().status);
  /** The id of the current session, while connected. */
  readonly session = computed(() => this.line.state().session);

  private readonly store = new RecordStore(collections);
  private readonly calls = new Map<string, Call>();
  private readonly subscriptions = new Map<string, OpenSubscription>();
  /** Ended, and the server doesn't know yet. */
  private ended: string[] = [];
  /** What must arrive before the records gathered after a reconnection are complete. */
  private readonly awaited = new Set<string>();
  /** Subscriptions whose records are here, but perhaps not yet in the collections. */
  private readonly complete = new Set<string>();
  /** Those who wait until a new connection stands as the broken one did. */
  private readonly restorations: (() => void)[] = [];
  private logouts = 0;
  private wasConnected = false;
  private lastId = 0;
  private logins: Logins | undefined;
  private resultLookups: ResultLookups | undefined;

  open(logins: Logins): void {
    this.logins = logins;
    logins.onLogin(() => {
      this.askAgainForRefused();
      this.loadResultLookups();
    });
    logins.onLogout(() => this.startOver());
    this.line.connect();
  }

  /**
   * Resolves with the method's result once the records it changed are here; rejects with a `PlatformError`, which is
   * a `ConnectionError` if the connection is to blame. If the answer is lost, `resultLookups` tell what has become of the call.
   * A failure that nobody waits for is only logged.
   */
  call<N extends MethodName>(name: N, ...args: Parameters<Methods[N]>): Promise<ReturnType<Methods[N]>> {
    const find = untracked(() => this.resultLookups?.[name]?.(...args));
    const ask = () => this.ask(name, ...args);
    return find ? (exactlyOnce(ask, find) as Promise<ReturnType<Methods[N]>>) : ask();
  }

  /**
   * Saves a value of which the user has changed a part. `args` reads the value from the latest records, and adds the user's
   * changes if `own` is true. After a lost response, the call is repeated only as long as an unsent call would wait, and only
   * if the stored value is the same as at the click. Otherwise it succeeds if the records contain the user's changes.
   */
  callFromRecords<N extends MethodName>(
    name: N,
    args: (own: boolean) => Parameters<Methods[N]>,
  ): Promise<ReturnType<Methods[N]>> {
    const read = (own: boolean) => untracked(() => args(own));
    const [replaced, clickedAt] = [read(false), Date.now()];
    const mayRepeat = () => Date.now() - clickedAt < UNSENT_CALL_TIMEOUT_MS && isEqual(read(false), replaced);
    const message = {
      msg: 'method' as const,
      id: this.idFor(name, []),
      method: name,
      get params() {
        return withoutAbsentEnd(read(true));
      },
    };
    return exactlyOnce<unknown, unknown>(
      () => this.begin(message, mayRepeat),
      () => isStoredAs(read(true), read(false)) || Promise.reject(new Error('Not stored, or changed since')),
    ) as Promise<ReturnType<Methods[N]>>;
  }

  /**
   * Tells what follows from looking: something was read or searched for, or somebody is here. An administrator who looks
   * around in somebody's place leaves no trace. What follows from a press is a `call`.
   */
  callUnlessImpersonating<N extends MethodName>(name: N, ...args: Parameters<Methods[N]>): void {
    if (!untracked(() => this.logins?.isImpersonating())) void this.call(name, ...args);
  }

  /** Two screens that ask for the same records share one subscription. */
  subscribe<N extends PublicationName>(name: N, ...args: Parameters<Publications[N]>): Subscription {
    const params = withoutAbsentEnd(args);
    const key = stringify([name, ...params]);
    const held = [...this.subscriptions.values()].find(
      ({ message }) => stringify([message.name, ...message.params]) === key,
    );
    const subscription = held ?? this.openSubscription(name, params);
    const { state } = subscription;
    subscription.holders++;
    let stopped = false;
    return {
      ready: computed(() => state() === 'ready'),
      isRefused: computed(() => state() === 'refused'),
      stop: () => {
        if (stopped) return;
        stopped = true;
        if (--subscription.holders === 0) this.endSubscription(subscription);
      },
    };
  }

  private ask<N extends MethodName>(
    name: N,
    ...args: Parameters<Methods[N]>
  ): Promise<ReturnType<Methods[N]>> {
    const params = withoutAbsentEnd(args);
    return this.begin({ msg: 'method', id: this.idFor(name, params), method: name, params });
  }

  /** They come after the first screen. Where they can't be had, the next connection tries again. */
  private loadResultLookups(): void {
    const ask: typeof this.ask = (...call) => this.ask(...call);
    import('./result-lookups').then(({ resultLookups }) => {
      this.resultLookups ??= resultLookups(() => untracked(this.logins!.userId), { ask });
    }, console.warn);
  }

  private begin<T>(message: Call['message'], mayRepeat?: Call['mayRepeat']): Promise<T> {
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
      else this.line.hurry();
    });
    answer.catch((error: unknown) => console.warn(`${message.method} failed`, error));
    return answer;
  }

  /** Nothing of the former user stays: no record, no call, no session. */
  private startOver(): void {
    this.store.clear();
    this.wasConnected = false;
    for (const { state } of this.subscriptions.values()) state.set('asked');
    this.line.restart();
    for (const call of [...this.calls.values()]) this.failUnsent(call);
    // What the former user's lost calls have brought about can't be asked any more.
    this.logouts++;
    this.restorations.splice(0).forEach((resolve) => resolve());
  }

  private askAgainForRefused(): void {
    for (const { message, state, hasBeenReady } of this.subscriptions.values()) {
      if (untracked(state) !== 'refused') continue;
      state.set('asked');
      if (this.awaited.size && hasBeenReady) this.awaited.add(message.id);
      if (this.isConnected()) this.line.send(message);
    }
  }

  private openSubscription(name: string, params: unknown[]): OpenSubscription {
    const id = this.idFor(name, params);
    const message = { msg: 'sub' as const, id, name, params };
    const subscription: OpenSubscription = {
      message,
      state: signal('asked'),
      hasBeenReady: false,
      holders: 0,
    };
    this.subscriptions.set(id, subscription);
    // When it is ready, nothing is left of what the last screen had.
    this.tellEnded();
    if (this.isConnected()) this.line.send(message);
    return subscription;
  }

  /** The server takes a list's records away one by one: what the next screen asks goes first. */
  private endSubscription({ message: { id } }: OpenSubscription): void {
    this.subscriptions.delete(id);
    this.arrived(id);
    if (this.ended.push(id) === 1) setTimeout(() => this.tellEnded(), ARRIVAL);
  }

  private tellEnded(): void {
    const ended = this.ended.splice(0);
    if (this.isConnected()) ended.forEach((id) => this.line.send({ msg: 'unsub', id }));
  }

  private isConnected(): boolean {
    return untracked(this.status) === 'connected';
  }

  private sendCall(call: Call): void {
    const isSaveWaiting = [...this.calls.values()].some(({ mayRepeat, isSent }) => mayRepeat && !isSent);
    // Calls are sent in the order of the clicks. Only a login can't wait: the records need it.
    if (call.isSent || (isSaveWaiting && this.awaited.size && call.message.method !== 'login')) return;
    if (call.isLost && !call.mayRepeat!()) return this.failUnsent(call);
    call.isSent = true;
    this.line.send(call.message);
  }

  private failUnsent(call: Call): void {
    const { id } = call.message;
    if (call.isSent || !this.calls.delete(id)) return;
    const { logouts } = this;
    const restored = async () => {
      // The line may have broken again since.
      if (logouts === this.logouts && !this.isRestored()) {
        await new Promise<void>((resolve) => this.restorations.push(resolve));
      }
      return logouts === this.logouts;
    };
    call.reject(new ConnectionError(call.isLost ? CONNECTION_LOST : NOT_SENT, restored));
  }

  private lost(unsent: readonly ClientMessage[]): void {
    this.ended = [];
    for (const call of this.calls.values()) {
      if (unsent.includes(call.message)) call.isSent = false;
      // The answer was here, only the records that belong to it were not: they come with the next connection.
      else if (call.settle) call.settle();
      else if (call.isSent) {
        call.isSent = false;
        call.isLost = true;
        if (!call.mayRepeat) this.failUnsent(call);
      }
    }
  }

  private isRestored(): boolean {
    return this.isConnected() && !this.awaited.size;
  }

  private receive(message: ServerMessage): void {
    if ('collection' in message) return this.store.receive(message);
    this.store.writeReceived();
    switch (message.msg) {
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
        // Some servers give no reason.
        if (message.error) console.warn('Subscription refused', message.error);
        this.subscriptions.get(message.id)?.state.set('refused');
        return this.arrived(message.id);
    }
  }

  private connected(): void {
    const unsent = [...this.calls.values()];
    this.awaited.clear();
    this.complete.clear();
    if (this.wasConnected) this.store.startGathering();
    const resumed = this.logins?.resume();
    if (resumed && this.wasConnected) {
      const login = `login ${untracked(this.session)}`;
      this.awaited.add(login);
      void resumed.finally(() => {
        // The server may have had a fault at first, and seen nobody here.
        this.askAgainForRefused();
        this.loadResultLookups();
        this.arrived(login);
      });
    }
    for (const { message, state, hasBeenReady } of this.subscriptions.values()) {
      if (this.wasConnected && hasBeenReady) this.awaited.add(message.id);
      if (untracked(state) === 'refused') state.set('asked');
      this.line.send(message);
    }
    unsent.forEach((call) => this.sendCall(call));
    this.wasConnected = true;
    this.showWhatIsComplete();
  }

  private arrived(id: string): void {
    this.awaited.delete(id);
    this.showWhatIsComplete();
  }

  private showWhatIsComplete(): void {
    // What a broken connection brought is a part at best.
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
    this.restorations.splice(0).forEach((resolve) => resolve());
  }

  private result(id: string, result: unknown, error?: ErrorRecord): void {
    const call = this.calls.get(id);
    if (!call) return;
    call.settle = () => {
      this.calls.delete(id);
      if (error) call.reject(new PlatformError(error.error, error.reason, error.details, error.message));
      else call.resolve(withoutNulls(result));
    };
    // Not every server tells of what a refused call has written.
    if (call.written || error) call.settle();
  }

  private written(id: string): void {
    const call = this.calls.get(id);
    if (!call) return;
    call.written = true;
    call.settle?.();
  }

  private idFor(name: string, params: unknown[]): string {
    return this.line.earlyId(name, params) ?? String(++this.lastId);
  }
}
