import { computed, Injectable, signal, Signal, untracked, WritableSignal } from '@angular/core';
import type { MethodName, Methods, PublicationName, Publications } from '@model/contract/contract';
import { stringify } from '@model/ddp/ejson';
import { ClientMessage, ErrorRecord, PlatformError, ServerMessage } from '@model/ddp/messages';
import { isPartOf } from '@model/rules/same-text';
import { withoutNulls } from '@model/rules/without-nulls';
import { collections } from './collections';
import { exactlyOnce, trackSave } from './exactly-once';
import { ReconnectingSocket } from './reconnecting-socket';
import type { callChecks } from './call-conditions';
import type { ResultLookups } from './result-lookups';
import { RecordStore } from './record-store';
import {
  CONNECTION_LOST,
  NOT_SENT,
  ConnectionError,
  isTemporary,
  RETRIES_BEFORE_FAILURE,
  retryDelay,
} from './connection-errors';

export interface Subscription {
  /** True while the subscription's records are in the local collections. */
  readonly ready: Signal<boolean>;
  /** True while the server refuses the subscription. A login, a reconnect or, after a temporary error, a timer repeats it. */
  readonly isRefused: Signal<boolean>;
  stop(): void;
}

interface Call {
  id: string;
  method: string;
  /** Returns the arguments, which are read when the call is sent. */
  args: () => readonly unknown[];
  /** Queued calls wait for up-to-date records, and for earlier queued calls of the same kind: saves or read-only calls. */
  isQueued: boolean;
  /** Throws an error if the records no longer allow the request. The call waits until they are up to date. */
  check?: () => void;
  clickedAt: number;
  isSent?: boolean;
  resolve(result: unknown): void;
  reject(error: unknown): void;
  settle?: () => void;
  areRecordsWritten?: boolean;
}

interface OpenSubscription {
  message: ClientMessage & { msg: 'sub'; params: unknown[] };
  state: WritableSignal<'pending' | 'ready' | 'refused'>;
  subscriberCount: number;
  /** True after an error, until the subscription is sent again. */
  hasFailed: boolean;
  retries: number;
  retryTimer?: ReturnType<typeof setTimeout>;
}

interface Logins {
  readonly userId: Signal<string | null>;
  readonly isImpersonating: Signal<boolean>;
  resume(): Promise<unknown> | undefined;
  onLogin(hook: () => void): unknown;
  onLogout(hook: () => void): unknown;
}

const UNSENT_CALL_TIMEOUT_MS = 15_000;
const RESTORE_TIMEOUT_MS = 10_000;
const UNSUBSCRIBE_DELAY_MS = 500;
/** Read-only methods that run before a save. A lost response is reported as `NOT_SENT`, so that users simply try again. */
const READ_ONLY_METHODS: readonly string[] = [
  'canUseCode',
  'codeExists',
  'fetchFlagState',
  'fileExistsBucket',
  'getDoctorVideoMeetingsSchedule',
  'getNewPrice',
  'timeSlotIsAvailable',
  'virtualPracticeUsernameExists',
] satisfies MethodName[];
const isReadOnly = ({ method }: Call) => READ_ONLY_METHODS.includes(method);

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
    recovered: () => this.sendCalls(),
    received: (message) => this.receive(message),
    lost: () => this.onDisconnected(),
  });
  readonly status = this.socket.status.asReadonly();
  readonly session = this.socket.session.asReadonly();

  private readonly store = new RecordStore(collections);
  private readonly calls = new Map<string, Call>();
  private readonly subscriptions = new Map<string, OpenSubscription>();
  private toUnsubscribe: string[] = [];
  private readonly unrestored = new Set<string>();
  /** The subscriptions that are ready on the current connection. */
  private readonly readyIds = new Set<string>();
  private readonly restoredCallbacks: ((isComplete: boolean) => void)[] = [];
  private restoreTimer: ReturnType<typeof setTimeout> | undefined;
  private logouts = 0;
  private hasOldRecords = false;
  private hasLoggedIn = false;
  private lastId = 0;
  private logins: Logins | undefined;
  private resultLookups: ResultLookups | undefined;
  private checkOf: ReturnType<typeof callChecks> | undefined;

  open(logins: Logins): void {
    this.logins = logins;
    logins.onLogin(() => this.afterLoginAttempt());
    logins.onLogout(() => this.resetAfterLogout());
    this.socket.connect();
  }

  /**
   * Calls a method of the server. Resolves with its result, usually after the changed records have arrived. Rejects
   * with a `PlatformError`, or with a `ConnectionError` if the connection has failed. Errors are also logged, so
   * callers may ignore the promise.
   */
  call<N extends MethodName>(name: N, ...args: Parameters<Methods[N]>): Promise<ReturnType<Methods[N]>> {
    return this.callOnce(name, args, false);
  }

  /**
   * Saves the user's changes to a record. `args(true)` returns the arguments with these changes, and `args(false)`
   * with the stored values. After a lost response, comparing both shows whether the changes were stored.
   */
  callFromRecords<N extends MethodName>(
    name: N,
    args: (withEdits: boolean) => Parameters<Methods[N]>,
  ): Promise<ReturnType<Methods[N]>> {
    // Received records are written after a short delay. Write them now, so that the request doesn't overwrite them.
    this.store.writeReceived();
    const before = args(false);
    return exactlyOnce<unknown, unknown>(
      () => this.startCall(name, () => args(true), true),
      () =>
        isPartOf(args(true), args(false), before) ||
        Promise.reject(new Error('Not stored, or changed since')),
    ) as Promise<ReturnType<Methods[N]>>;
  }

  /** Like `call`, but waits for up-to-date records, and for earlier queued calls of the same kind: saves or read-only calls. */
  callWithLatestRecords<N extends MethodName>(
    name: N,
    ...args: Parameters<Methods[N]>
  ): Promise<ReturnType<Methods[N]>> {
    return this.callOnce(name, args, true);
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

  private callOnce<N extends MethodName>(
    name: N,
    args: Parameters<Methods[N]>,
    isQueued: boolean,
  ): Promise<ReturnType<Methods[N]>> {
    // `untracked`, because the caller may be an effect.
    return untracked(() => {
      const lookUp = this.resultLookups?.[name]?.(...args);
      const call = () => this.startCall<ReturnType<Methods[N]>>(name, () => args, isQueued);
      return lookUp ? (exactlyOnce(call, lookUp) as ReturnType<typeof call>) : call();
    });
  }

  private afterLoginAttempt(): void {
    this.hasLoggedIn = true;
    // Before the login, the server may have refused subscriptions.
    this.repeatFailedSubscriptions();
    // Loaded after a login instead of at the start, so that the client starts faster.
    import('./result-lookups').then(({ callChecks, resultLookups }) => {
      const { userId } = this.logins!;
      this.checkOf ??= callChecks(userId);
      this.resultLookups ??= resultLookups(userId, {
        call: (name, ...args) => this.startCall(name, () => args),
      });
    }, console.warn);
  }

  private startCall<T>(method: string, args: Call['args'], isQueued = false): Promise<T> {
    const id = this.idFor(method, args());
    const check = this.checkOf?.(method, args());
    const result = new Promise<unknown>((resolve, reject) => {
      const call: Call = { id, method, args, isQueued, check, clickedAt: Date.now(), resolve, reject };
      this.calls.set(id, call);
      // If the server is silent, also give up checks that were sent, because nothing has been saved yet.
      const isUnsent = () => !call.isSent || (this.status() !== 'connected' && isReadOnly(call));
      setTimeout(() => isUnsent() && this.fail(call, NOT_SENT), UNSENT_CALL_TIMEOUT_MS);
      this.sendCall(call);
      this.socket.hurry();
    });
    result.catch((error: unknown) => console.warn(`${method} failed`, error));
    // While the call waits, keep the subscriptions of a closed dialog or screen, because the check reads their records.
    if (check && !this.calls.get(id)?.isSent) trackSave(result);
    return result as Promise<T>;
  }

  private resetAfterLogout(): void {
    this.store.clear();
    this.hasOldRecords = false;
    for (const { state } of this.subscriptions.values()) state.set('pending');
    this.socket.restart();
    for (const call of this.calls.values()) this.fail(call, NOT_SENT);
    // Count the logout last: requests that failed before it can't be checked any more.
    this.logouts++;
    this.restoredCallbacks.splice(0).forEach((resolve) => resolve(false));
  }

  private repeatFailedSubscriptions(): void {
    for (const subscription of this.subscriptions.values()) {
      if (!subscription.hasFailed) continue;
      if (subscription.state() === 'refused') {
        subscription.state.set('pending');
        if (this.unrestored.size) this.unrestored.add(subscription.message.id);
      }
      this.sendSubscription(subscription);
    }
  }

  private sendSubscription(subscription: OpenSubscription, retries = 0): void {
    clearTimeout(subscription.retryTimer);
    Object.assign(subscription, { hasFailed: false, retries });
    if (this.session()) this.socket.send(subscription.message);
  }

  private openSubscription(name: string, params: unknown[]): OpenSubscription {
    const id = this.idFor(name, params);
    const message = { msg: 'sub' as const, id, name, params };
    const subscription: OpenSubscription = {
      message,
      state: signal('pending'),
      subscriberCount: 0,
      hasFailed: false,
      retries: 0,
    };
    this.subscriptions.set(id, subscription);
    // Unsubscribe first, so that the former screen's records are removed before the new records are ready.
    this.sendUnsubscribes();
    this.sendSubscription(subscription);
    return subscription;
  }

  /** Unsubscribes later, because the server's messages could slow down the next screen. */
  private endSubscription({ message: { id }, retryTimer }: OpenSubscription): void {
    clearTimeout(retryTimer);
    this.subscriptions.delete(id);
    this.markRestored(id);
    if (this.toUnsubscribe.push(id) === 1) setTimeout(() => this.sendUnsubscribes(), UNSUBSCRIBE_DELAY_MS);
  }

  private sendUnsubscribes(): void {
    const ended = this.toUnsubscribe.splice(0);
    if (this.session()) ended.forEach((id) => this.socket.send({ msg: 'unsub', id }));
  }

  private sendCalls(): void {
    this.store.writeReceived();
    for (const call of this.calls.values()) this.sendCall(call);
  }

  private sendCall(call: Call): void {
    if (call.isSent || !this.socket.isReady() || !this.isItsTurn(call)) return;
    // While a device sleeps, its timers stop, so check the time too.
    if (Date.now() - call.clickedAt >= UNSENT_CALL_TIMEOUT_MS) return this.fail(call, NOT_SENT);
    const { id, method, args, check, reject } = call;
    call.isSent = true;
    try {
      check?.();
      this.socket.send({ msg: 'method', id, method, params: withoutTrailingUndefined(args()) });
    } catch (error) {
      // `check` has refused the request, or its record was deleted after the click.
      this.calls.delete(id);
      reject(error);
    }
  }

  private isItsTurn(call: Call): boolean {
    if (!call.isQueued) return !call.check || this.isRestored();
    // `calls` has the order of the clicks.
    const next = [...this.calls.values()].find(
      (other) => other.isQueued && isReadOnly(other) === isReadOnly(call),
    );
    return this.isRestored() && next === call;
  }

  private fail(call: Call, reason: typeof NOT_SENT | typeof CONNECTION_LOST): void {
    this.calls.delete(call.id);
    const { logouts } = this;
    const restored = async () => {
      const isComplete =
        this.isRestored() || (await new Promise<boolean>((resolve) => this.restoredCallbacks.push(resolve)));
      return isComplete && logouts === this.logouts;
    };
    call.reject(new ConnectionError(reason, restored));
  }

  private onDisconnected(): void {
    this.toUnsubscribe = [];
    for (const call of this.calls.values()) {
      if (call.settle) call.settle();
      else if (call.isSent) this.fail(call, isReadOnly(call) ? NOT_SENT : CONNECTION_LOST);
    }
  }

  private isRestored(): boolean {
    return !!this.session() && !this.unrestored.size;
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
          this.readyIds.add(id);
          this.markRestored(id);
        });
      case 'nosub':
        return this.onSubscriptionEnded(message.id, message.error);
    }
  }

  private onSubscriptionEnded(id: string, error?: ErrorRecord): void {
    const wasReady = this.readyIds.delete(id);
    const subscription = this.subscriptions.get(id);
    if (!subscription) return;
    console.warn('Subscription failed', error);
    const { state } = subscription;
    subscription.hasFailed = true;
    if (!isTemporary(error)) {
      state.set('refused');
      return this.markRestored(id);
    }
    const retries = wasReady ? 0 : subscription.retries;
    // Without a login, the error may be permanent. `userId` alone is set before the server has confirmed the login.
    const isLoggedIn = this.hasLoggedIn && this.logins!.userId();
    // After a reconnect, `wasReady` is false, and old records stay visible.
    if (wasReady || state() !== 'ready')
      state.set(isLoggedIn && retries < RETRIES_BEFORE_FAILURE ? 'pending' : 'refused');
    const retry = () => this.sendSubscription(subscription, retries + 1);
    subscription.retryTimer = setTimeout(retry, retryDelay(retries));
  }

  private onConnected(): void {
    this.unrestored.clear();
    this.readyIds.clear();
    if (this.hasOldRecords) this.store.startGathering();
    // Fill `unrestored` first, because some calls wait until it is empty.
    for (const { message, state } of this.subscriptions.values()) {
      if (state() === 'ready') this.unrestored.add(message.id);
      else state.set('pending');
    }
    clearTimeout(this.restoreTimer);
    // Stop waiting after a while, because some subscriptions may never become ready.
    this.restoreTimer = setTimeout(() => {
      this.unrestored.clear();
      this.finishIfRestored(false);
    }, RESTORE_TIMEOUT_MS);
    const resumed = this.logins?.resume();
    if (resumed && this.hasOldRecords) {
      const login = `login ${this.session()}`;
      this.unrestored.add(login);
      void resumed.finally(() => {
        this.afterLoginAttempt();
        this.markRestored(login);
      });
    }
    // Send calls that don't wait for records before the subscriptions, so that the new records contain their changes.
    this.sendCalls();
    for (const subscription of this.subscriptions.values()) this.sendSubscription(subscription);
    this.hasOldRecords = true;
    this.finishIfRestored();
  }

  private markRestored(id: string): void {
    this.unrestored.delete(id);
    this.finishIfRestored();
  }

  /** Shows the new records. If some are missing after a timeout, `isComplete` is false, and old records stay. */
  private finishIfRestored(isComplete = true): void {
    if (!this.isRestored()) return;
    this.store.finishGathering(isComplete);
    for (const id of this.readyIds) this.subscriptions.get(id)?.state.set('ready');
    this.sendCalls();
    this.restoredCallbacks.splice(0).forEach((resolve) => resolve(isComplete));
  }

  private onResult(id: string, result: unknown, error?: ErrorRecord): void {
    const call = this.calls.get(id);
    if (!call) return;
    call.settle = () => {
      this.calls.delete(id);
      if (error) call.reject(new PlatformError(error.error, error.reason, error.details, error.message));
      else call.resolve(withoutNulls(result));
      // Wait until the caller has undone a refused change, which the next save would send again.
      setTimeout(() => this.sendCalls());
    };
    // After an error, the server may not send the message `updated`.
    if (call.areRecordsWritten || error) call.settle();
  }

  private onUpdated(id: string): void {
    const call = this.calls.get(id);
    if (call) call.areRecordsWritten = true;
    call?.settle?.();
  }

  private idFor(name: string, args: readonly unknown[]): string {
    return this.socket.earlyId(name, withoutTrailingUndefined(args)) ?? String(++this.lastId);
  }
}
