/*
 * Speaks DDP with one client. Incoming messages wait in a queue and are handled one at a time,
 * except pings. Method calls get a context built from the session's sign-in state, and
 * subscriptions are stored and evaluated by a refresh. Each refresh reruns only outdated
 * subscriptions, joins all results, and sends the difference from what the client already holds. A
 * change in the data schedules a refresh, while a finished method call runs one at once.
 */
import { isEqual, parse, stringify } from '../../model/ddp/ejson';
import { ClientMessage, ErrorRecord, Fields, PlatformError, ServerMessage } from '../../model/ddp/messages';
import { userOfToken } from '../accounts/account-access';
import type { Backend } from '../backend';
import type { Data, Tables } from '../data/data';
import { leaveAllChats } from '../support-chat/presence';
import type { Language } from '../notifications/messages';
import type { RequestContext, Handler, Published } from './handlers';
import { isUpToDate, joined, Records, selection, Selection } from './selection';
import { isWithinLimits, refused } from './shapes';

export interface Platform {
  data: Data;
  services: Omit<Backend, keyof Tables>;
  backend: Backend;
  methods: Record<string, Handler>;
  fileMethods: ReadonlySet<string>;
  publications: Record<string, Handler>;
  sessions: Set<Session>;
}

/**
 * `selection` is missing until the first refresh, and `isReady` tells whether the client has been
 * told that the first records are complete.
 */
interface Subscription {
  name: string;
  select(reader: RequestContext): Published;
  isReady: boolean;
  selection?: Selection;
}

const DDP_VERSION = '1';

const MAX_SUBSCRIPTIONS = 300;
const MAX_WAITING_MESSAGES = 1000;

const yieldToEventLoop = () => new Promise<void>((resolve) => setImmediate(resolve));

/** One client connection: runs its method calls in order, and keeps its subscriptions up to date. */
export class Session {
  private userId: string | undefined;
  private loginToken: string | undefined;
  private readonly subscriptions = new Map<string, Subscription>();
  /**
   * What the client holds now. It must match the messages sent so far, because each refresh sends
   * only differences from it.
   */
  private sent: Records = new Map();
  private hasBegun = false;
  private queue: Promise<void> = Promise.resolve();
  /**
   * Messages that have arrived but aren't finished, including the one being handled.
   */
  private waiting = 0;
  private refreshing = false;
  private hasEnded = false;
  private readonly stopListening: () => void;

  constructor(
    readonly id: string,
    private readonly platform: Platform,
    private readonly socket: { send(text: string): void; close(): void },
    readonly visitor?: string,
    private readonly language: Language = 'ro',
  ) {
    platform.sessions.add(this);
    platform.data.connections.insert({ _id: id });
    this.stopListening = platform.data.onChange(() => this.refreshSoon());
  }

  receive(text: string): void {
    if (this.hasEnded) return;
    const message = readMessage(text);
    if (!message) return this.send({ msg: 'error', reason: 'Bad request' });
    // Pings are answered at once, even while a method call is running.
    if (message.msg === 'ping') return this.send({ msg: 'pong', id: message.id });
    if (++this.waiting > MAX_WAITING_MESSAGES) return void this.end();
    // The `catch` keeps the chain alive: after a rejection, `then` would skip all later messages.
    this.queue = this.queue
      .then(() => this.handle(message))
      .catch((error: unknown) => console.error('A message was not understood', error))
      .finally(() => this.waiting--);
  }

  close(): void {
    this.hasEnded = true;
    // Comes before the steps below, which change data themselves and would otherwise schedule
    // another refresh.
    this.stopListening();
    this.subscriptions.clear();
    leaveAllChats(this.platform.data, this.id);
    this.platform.data.connections.remove(this.id);
    // Keep the session until its running method calls have finished.
    void this.queue.then(() => this.platform.sessions.delete(this));
  }

  /** Closes the connection and ignores further messages. Method calls that have already arrived may still run. */
  private end(): void {
    this.hasEnded = true;
    this.socket.close();
  }

  private async handle(message: ClientMessage): Promise<void> {
    if (message.msg === 'connect') {
      // Until a `connect` with the right version has arrived, every other queued message is
      // answered with an error.
      this.hasBegun = message.version === DDP_VERSION;
      if (this.hasBegun) return this.send({ msg: 'connected', session: this.id });
      this.send({ msg: 'failed', version: DDP_VERSION });
      return this.end();
    }
    if (!this.hasBegun) {
      return this.send({ msg: 'error', reason: 'Must connect first', offendingMessage: message });
    }
    switch (message.msg) {
      case 'method':
        await this.run(message);
        // Gives other connections a turn between the calls of a long queue.
        return yieldToEventLoop();
      case 'sub':
        // After the end, a new subscription would outlive the clearing in `close`.
        if (!this.hasEnded) this.open(message);
        return;
      case 'unsub':
        this.subscriptions.delete(message.id);
        this.send({ msg: 'nosub', id: message.id });
        // Removes the records that no other subscription selects.
        return this.refresh();
    }
  }

  /**
   * Only stores the subscription. Its records and `ready` follow with the next refresh. A repeated
   * id replaces the earlier subscription.
   */
  private open({ id, name, params = [] }: ClientMessage & { msg: 'sub' }): void {
    try {
      const publish = handlerIn(this.platform.publications, name, params);
      if (!isWithinLimits(params) || this.subscriptions.size >= MAX_SUBSCRIPTIONS) throw refused();
      const select = (reader: RequestContext) => publish(reader, ...params) as Published;
      this.subscriptions.set(id, { name, select, isReady: false });
      this.refreshSoon();
    } catch (error) {
      this.send({ msg: 'nosub', id, error: reported(error, name) });
    }
  }

  private async run({ id, method, params = [] }: ClientMessage & { msg: 'method' }): Promise<void> {
    try {
      const handle = handlerIn(this.platform.methods, method, params);
      if (!isWithinLimits(params, this.platform.fileMethods.has(method))) throw refused();
      const result = await handle(this.call(), ...params);
      // Runs before the result is sent, so the client already has the changed records when its
      // call returns.
      this.refresh();
      this.send({ msg: 'result', id, result });
    } catch (error) {
      this.send({ msg: 'result', id, error: reported(error, method) });
    }
    // Sent after failures too.
    this.send({ msg: 'updated', methods: [id] });
  }

  /**
   * Builds a fresh context each time and checks the login token again, so a token that has become
   * invalid signs the session off at the next call or refresh.
   */
  call(): RequestContext {
    const { backend } = this.platform;
    if (this.userId && !userOfToken(backend, this.loginToken, 'login')) this.signOff();
    return {
      ...backend,
      connectionId: this.id,
      language: this.language,
      userId: this.userId,
      user: backend.users.get(this.userId),
      loginToken: this.loginToken,
      // Changes the session, not the context already handed out. The refresh after the method sees
      // the new user and reruns the subscriptions.
      signIn: (userId, loginToken) => {
        if (userId !== this.userId) leaveAllChats(backend, this.id);
        this.userId = userId;
        this.loginToken = loginToken;
      },
      disconnectOthers: (userId, loginToken) => {
        for (const session of this.platform.sessions) {
          if (session === this || session.userId !== userId) continue;
          if (loginToken && session.loginToken !== loginToken) continue;
          session.signOff();
        }
      },
    };
  }

  private signOff(): void {
    // Cleared before closing, so calls still waiting in the queue run without a user.
    this.userId = undefined;
    this.loginToken = undefined;
    this.socket.close();
  }

  /**
   * Joins many changes in a row into one refresh.
   */
  private refreshSoon(): void {
    if (this.refreshing) return;
    this.refreshing = true;
    setImmediate(() => {
      try {
        this.refresh();
      } catch (error) {
        console.error('The records could not be sent', error);
      }
    });
  }

  private refresh(): void {
    // Reset first, so that a change during the refresh schedules another one.
    this.refreshing = false;
    const call = this.call();
    for (const [id, subscription] of this.subscriptions) {
      if (isUpToDate(subscription.selection, call)) continue;
      try {
        subscription.selection = selection(call, subscription.select);
      } catch (error) {
        // The failed subscription is left out of the join below, so its records are removed from
        // the client unless another one selects them.
        this.subscriptions.delete(id);
        this.send({ msg: 'nosub', id, error: reported(error, subscription.name) });
      }
    }
    const selections = [...this.subscriptions.values()].flatMap(({ selection }) => selection ?? []);
    // Signed-in users get their own record without subscribing to it.
    if (call.user) selections.push(selection(call, ({ user }) => ({ users: [user!] })));
    const current = joined(selections);
    this.sendChanges(current);
    this.sent = current;
    // Comes after the records, since `ready` tells the client that the first set is complete.
    for (const [id, subscription] of this.subscriptions) {
      if (subscription.isReady) continue;
      subscription.isReady = true;
      this.send({ msg: 'ready', subs: [id] });
    }
  }

  private sendChanges(current: Records): void {
    for (const [collection, records] of current) {
      for (const [id, record] of records) {
        const known = this.sent.get(collection)?.get(id);
        if (!known) {
          this.send({ msg: 'added', collection, id, fields: withoutId(record) });
          continue;
        }
        if (known === record) continue;
        // Compares top-level fields and sends a changed one whole. From `{a: 1, b: 2}` to `{a: 1,
        // c: 3}`, `fields` is `{c: 3}` and `cleared` is `['b']`. A null is sent as a value, not
        // cleared.
        const fields = Object.fromEntries(
          Object.entries(record).filter(([key, value]) => value !== undefined && !isEqual(value, known[key])),
        );
        const cleared = Object.keys(known).filter(
          (key) => known[key] !== undefined && record[key] === undefined,
        );
        if (Object.keys(fields).length || cleared.length) {
          this.send({ msg: 'changed', collection, id, fields, cleared });
        }
      }
    }
    // Send removals last, so that lists don't flicker when one record replaces another.
    for (const [collection, records] of this.sent) {
      for (const id of records.keys()) {
        if (!current.get(collection)?.has(id)) this.send({ msg: 'removed', collection, id });
      }
    }
  }

  private send(message: ServerMessage): void {
    this.socket.send(stringify(message));
  }
}

const withoutId = ({ _id, ...fields }: Fields): Fields => fields;

/**
 * Returns undefined for malformed text as well as for a message without a textual `msg`.
 */
function readMessage(text: string): ClientMessage | undefined {
  try {
    const message = parse(text) as ClientMessage | null;
    return typeof message?.msg === 'string' ? message : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Own properties only, so a name like `toString` is not found. A handler `(call, a, b)` has length
 * 3 and takes up to two arguments.
 */
function handlerIn(handlers: Record<string, Handler>, name: string, params: readonly unknown[]): Handler {
  const handle = Object.hasOwn(handlers, name) && handlers[name];
  if (!handle) throw new PlatformError(404, `'${name}' not found`);
  // `handle.length` includes the request context. Handlers without parameters accept any arguments.
  if (handle.length && params.length >= handle.length)
    throw new PlatformError(400, `'${name}' takes fewer arguments`);
  return handle;
}

/** Returns the error for the caller. Details of unexpected errors are only logged. */
function reported(error: unknown, name: string): ErrorRecord {
  if (!(error instanceof PlatformError)) {
    console.error(`'${name}' failed`, error);
    return { error: 500, reason: 'Internal server error' };
  }
  const { error: code, reason, details, message } = error;
  return { error: code, reason, details, message };
}
