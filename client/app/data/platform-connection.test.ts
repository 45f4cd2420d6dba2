import { effect, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { parse, stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';
import type { User } from '@model/records/user';
import { FlagTypes } from '@model/tables/feature-flags';
import { liveQuery } from './collection';
import { Users } from './collections';
import { exactlyOnce } from './exactly-once';
import { PlatformConnection } from './platform-connection';
import { CONNECTION_LOST, NOT_SENT } from './connection-errors';

class Socket {
  static readonly OPEN = 1;
  static latest: Socket;
  readonly received: ClientMessage[] = [];
  readyState = Socket.OPEN;
  bufferedAmount = 0;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: () => void;

  constructor() {
    Socket.latest = this;
  }
  send(text: string) {
    this.received.push(parse(text) as ClientMessage);
  }
  close() {}
  answer(...messages: ServerMessage[]) {
    messages.forEach((message) => this.onmessage?.({ data: stringify(message) }));
  }
  accept(session: string) {
    this.onopen?.();
    this.answer({ msg: 'connected', session });
  }
  sent<K extends ClientMessage['msg']>(msg: K) {
    return this.received.filter((message) => message.msg === msg) as (ClientMessage & { msg: K })[];
  }
}

const added = (id: string, lastName: string): ServerMessage => ({
  msg: 'added',
  collection: 'users',
  id,
  fields: { patientProfile: { firstName: 'Ana', lastName } },
});

let connection: PlatformConnection;
let signedIn: () => void;
let goOnline: () => void;
const isImpersonating = signal(false);
let resume: () => Promise<void> | undefined;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', Socket);
  vi.stubGlobal('fetch', () => new Promise(() => undefined));
  vi.stubGlobal('addEventListener', (_: 'online', listener: () => void) => (goOnline = listener));
  for (const id of [...Users.ids()]) Users.write(id, undefined);
  connection = TestBed.inject(PlatformConnection);
  resume = () => undefined;
  isImpersonating.set(false);
  connection.open({
    userId: signal('me'),
    isImpersonating,
    resume: () => resume(),
    onLogin: (hook) => (signedIn = hook),
    onLogout: () => undefined,
  });
  Socket.latest.accept('first');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
// The test run fails if this file ends while `result-lookups.ts` is still loading.
afterAll(() => vi.dynamicImportSettled());

test('after a reconnect, all changed records appear on the screen at the same time', () => {
  const { ready } = connection.subscribe('user');
  const { id } = Socket.latest.sent('sub')[0]!;
  Socket.latest.answer(added('a', 'Pop'), added('b', 'Ion'), added('c', 'Dan'), { msg: 'ready', subs: [id] });
  const users = TestBed.runInInjectionContext(() => liveQuery<User>(Users));
  const before = users();
  expect(ready()).toBe(true);

  Socket.latest.onclose?.();
  expect(connection.status()).toBe('waiting');
  vi.advanceTimersByTime(1000);
  Socket.latest.accept('second');
  expect(Socket.latest.sent('sub')).toMatchObject([{ id, name: 'user' }]);

  Socket.latest.answer(added('a', 'Pop'), added('b', 'Ionescu'));
  expect(users()).toBe(before);
  Socket.latest.answer({ msg: 'ready', subs: [id] });
  expect(users().map(({ patientProfile }) => patientProfile?.lastName)).toEqual(['Pop', 'Ionescu']);
  expect(users()[0]).toBe(before[0]);
});

test('records that arrive shortly after each other update the screen only once', () => {
  const seen: number[] = [];
  TestBed.runInInjectionContext(() => {
    const users = liveQuery<User>(Users);
    effect(() => void seen.push(users().length));
  });
  for (const id of ['a', 'b', 'c']) {
    Socket.latest.answer(added(id, 'Pop'));
    TestBed.tick();
  }
  vi.advanceTimersByTime(20);
  TestBed.tick();
  Socket.latest.answer(added('d', 'Pop'), updated('1'));
  TestBed.tick();
  expect(seen).toEqual([0, 3, 4]);
});

test('the client removes null fields from the data that the server sends', async () => {
  const [createdAt, profile] = [new Date(), { education: null, papers: [null, { title: 'A' }] }];
  const fields = { createdAt, emails: [{ address: 'a@b.ro' }], doctorProfile: profile };
  Socket.latest.answer({ msg: 'added', collection: 'users', id: 'a', fields });
  Socket.latest.answer({ msg: 'changed', collection: 'users', id: 'a', fields: { emails: null } });
  const answers = [connection.call('latestQuestionId', 'q1'), connection.call('getAllMedicalTests')];
  const [first, second] = Socket.latest.sent('method');
  Socket.latest.answer({ msg: 'result', id: first!.id, result: null }, updated(first!.id));
  Socket.latest.answer({ msg: 'result', id: second!.id, result: [{ name: null }] }, updated(second!.id));
  expect(Users.get('a')).toStrictEqual({ _id: 'a', createdAt, doctorProfile: { papers: [{ title: 'A' }] } });
  expect(await Promise.all(answers)).toStrictEqual([null, [{}]]);
});

function reconnect(session: string) {
  Socket.latest.onclose?.();
  vi.advanceTimersByTime(1000);
  Socket.latest.accept(session);
}
const updated = (id: string): ServerMessage => ({ msg: 'updated', methods: [id] });

test('when the connection breaks, requests without a response fail, and new requests wait for the reconnect', async () => {
  const underWay = connection.call('latestQuestionId', 'q1');
  const answered = connection.call('latestQuestionId', 'q2');
  const check = connection.call('codeExists', 'VARA');
  Socket.latest.answer({ msg: 'result', id: Socket.latest.sent('method')[1]!.id, result: 'q2' });
  Socket.latest.onclose?.();
  await expect(underWay).rejects.toMatchObject({ error: CONNECTION_LOST });
  await expect(check).rejects.toMatchObject({ error: NOT_SENT });
  await expect(answered).resolves.toBe('q2');

  // A new request triggers an immediate reconnect.
  const waiting = connection.call('latestQuestionId', 'q3');
  Socket.latest.accept('second');
  expect(Socket.latest.sent('connect')).toMatchObject([{ session: 'first' }]);
  const methods = Socket.latest.sent('method');
  expect(methods.map(({ params }) => params)).toEqual([['q3']]);
  Socket.latest.answer({ msg: 'result', id: methods[0]!.id, result: 'q4' }, updated(methods[0]!.id));
  await expect(waiting).resolves.toBe('q4');
});

describe('saving a name', () => {
  let id: string;
  const save = (edits: { firstName?: string; lastName?: string; profilePicture?: string }) => {
    const stored = () => ({ ...Users.get('a')!.patientProfile! });
    return connection
      .callFromRecords('updatePatientProfile', (withEdits) => [
        { ...stored(), ...(withEdits && edits) },
        'atEdit',
      ])
      .then(
        () => 'succeeded',
        ({ error }) => error,
      );
  };
  const restoreRecords = (lastName: string, profilePicture = '/old.png') =>
    Socket.latest.answer(
      {
        msg: 'added',
        collection: 'users',
        id: 'a',
        fields: { patientProfile: { firstName: 'Ana', lastName, profilePicture } },
      },
      { msg: 'ready', subs: [id] },
    );
  const sentCalls = () => Socket.latest.sent('method').map(({ method, params = [] }) => [method, params[0]]);

  beforeEach(() => {
    connection.subscribe('user');
    id = Socket.latest.sent('sub')[0]!.id;
    restoreRecords('Pop');
  });

  test.each([
    ['succeeds if the server has the new name after a lost response', 'Popa ', undefined, 'succeeded'],
    ['asks the user to check the result if the server has the old name', 'Pop', undefined, CONNECTION_LOST],
    [
      'asks the user to check the result if the server has neither the old nor the new name',
      'Popescu',
      undefined,
      CONNECTION_LOST,
    ],
    ['succeeds if the server has stored the new picture under a URL', 'Popa', '/new.png', 'succeeded'],
    ['asks the user to check the result if the old picture is stored', 'Popa', '/old.png', CONNECTION_LOST],
  ])('%s', async (_rule, storedName, storedPicture, expected) => {
    const outcome = save({ lastName: 'Popa', ...(storedPicture && { profilePicture: 'data:image/png,x' }) });
    reconnect('second');
    restoreRecords(storedName, storedPicture);
    await vi.advanceTimersByTimeAsync(1);
    expect(await outcome).toBe(expected);
    expect(sentCalls()).toEqual([]);
  });

  test('waits for the latest records and for the result of the previous save, while other calls are sent at once', async () => {
    Socket.latest.onclose?.();
    void save({ lastName: 'Popa' });
    void save({ firstName: 'Ioana' });
    void connection.call('updatePatientPhoneNumber', '0740 000 001', 'a');
    Socket.latest.accept('second');
    expect(Socket.latest.received.map(({ msg }) => msg)).toEqual(['connect', 'method', 'sub']);

    const phone = ['updatePatientPhoneNumber', '0740 000 001'];
    restoreRecords('Ionescu', '/new.png');
    const first = { firstName: 'Ana', lastName: 'Popa', profilePicture: '/new.png' };
    expect(sentCalls()).toEqual([phone, ['updatePatientProfile', first]]);

    restoreRecords('Popa', '/new.png');
    const call = Socket.latest.sent('method')[1]!;
    Socket.latest.answer({ msg: 'result', id: call.id }, updated(call.id));
    vi.advanceTimersByTime(0);
    expect(sentCalls()[2]).toEqual(['updatePatientProfile', { ...first, firstName: 'Ioana' }]);
  });

  test('delays no read-only calls, which only wait for each other', async () => {
    void save({ lastName: 'Popa' });
    for (let times = 0; times < 2; times++)
      void connection.callWithLatestRecords('fetchFlagState', FlagTypes.PAYMENT);
    expect(sentCalls().map(([method]) => method)).toEqual(['updatePatientProfile', 'fetchFlagState']);
  });

  test('doesn’t delay the next request if the record was deleted', async () => {
    Socket.latest.onclose?.();
    const outcome = save({ lastName: 'Popa' });
    void connection.callWithLatestRecords('latestQuestionId', 'q1');
    Socket.latest.accept('second');
    Socket.latest.answer({ msg: 'ready', subs: [id] });
    await vi.advanceTimersByTimeAsync(1);
    expect(sentCalls()).toEqual([['latestQuestionId', 'q1']]);
    expect(await outcome).toBeUndefined();
  });

  test('fails if the device has slept for a minute before the name was sent', async () => {
    Socket.latest.onclose?.();
    const outcome = save({ lastName: 'Popa' });
    // While a phone sleeps, its timers stop, but its clock continues.
    vi.setSystemTime(Date.now() + 60_000);
    Socket.latest.accept('second');
    restoreRecords('Popescu');
    expect(await outcome).toBe(NOT_SENT);
    expect(sentCalls()).toEqual([]);
  });

  test('waits for at most 10 seconds if the server never answers a subscription', async () => {
    connection.subscribe('featureFlags');
    const flags = Socket.latest.sent('sub')[1]!.id;
    Socket.latest.answer({ msg: 'ready', subs: [flags] });
    const lost = save({ lastName: 'Popa' });
    reconnect('second');
    restoreRecords('Popescu');
    const saved = save({ firstName: 'Ioana' });
    await vi.advanceTimersByTimeAsync(6000);
    Socket.latest.answer({ msg: 'pong' });
    expect(sentCalls()).toEqual([]);
    await vi.advanceTimersByTimeAsync(4000);
    expect(await lost).toBe(CONNECTION_LOST);
    expect(Users.get('a')!.patientProfile!.lastName).toBe('Popescu');
    const { id: callId, params } = Socket.latest.sent('method')[0]!;
    expect(params![0]).toMatchObject({ firstName: 'Ioana', lastName: 'Popescu' });
    Socket.latest.answer({ msg: 'result', id: callId }, updated(callId));
    expect(await saved).toBe('succeeded');
  });
});

test('if the connection breaks again while the client checks whether a request succeeded, the check is repeated', async () => {
  const create = () => connection.call('latestQuestionId', 'new');
  const lookUp = () => connection.call('latestQuestionId', 'there?');
  const created = exactlyOnce(create, lookUp);
  reconnect('second');
  await vi.advanceTimersByTimeAsync(1);
  expect(Socket.latest.sent('method').map(({ params }) => params)).toEqual([['there?']]);
  reconnect('third');
  await vi.advanceTimersByTimeAsync(1);
  const { id } = Socket.latest.sent('method')[0]!;
  Socket.latest.answer({ msg: 'result', id, result: 'q1' }, updated(id));
  expect(await created).toBe('q1');
});

test('if the response to a create request never arrives but the live data contain the new record, the client reports success', async () => {
  const { id } = connection.subscribe('user') && Socket.latest.sent('sub')[0]!;
  Socket.latest.answer({ msg: 'ready', subs: [id] });
  const created = exactlyOnce(
    () => connection.call('latestQuestionId', 'new'),
    () => Users.get('new'),
  );
  reconnect('second');
  Socket.latest.answer({ msg: 'ready', subs: [id] });
  await vi.advanceTimersByTimeAsync(1500);
  Socket.latest.onclose?.();
  await vi.advanceTimersByTimeAsync(9000);
  Socket.latest.accept('third');
  Socket.latest.answer(added('new', 'Pop'), { msg: 'ready', subs: [id] });
  await vi.advanceTimersByTimeAsync(1);
  expect(await created).toMatchObject({ _id: 'new' });
});

test('the user is asked at once to check a save if the latest records can’t tell whether it succeeded', async () => {
  const create = () => connection.call('latestQuestionId', 'new');
  const saving = exactlyOnce(create, () => Promise.reject(new Error('Changed since')));
  const outcome = expect(exactlyOnce(() => saving, vi.fn())).rejects.toMatchObject({
    error: CONNECTION_LOST,
  });
  reconnect('second');
  await vi.advanceTimersByTimeAsync(10);
  await outcome;
});

test('a server request fails at once if the server responds with an error', async () => {
  const refused = connection.call('latestQuestionId', 'q1');
  const { id } = Socket.latest.sent('method')[0]!;
  Socket.latest.answer({ msg: 'result', id, error: { error: 403 } });
  await expect(refused).rejects.toMatchObject({ error: 403 });
});

test('after a lost response, the client checks several times whether the request succeeded before it reports a failure', async () => {
  for (const { doneAfter, outcome } of [
    { doneAfter: 4000, outcome: 'q1' },
    { doneAfter: 60_000, outcome: { error: NOT_SENT } },
  ]) {
    const create = () => connection.call('latestQuestionId', 'new');
    const doneAt = Date.now() + doneAfter;
    const created = exactlyOnce(create, () => Date.now() > doneAt && 'q1').catch((error: unknown) => error);
    reconnect('next');
    await vi.advanceTimersByTimeAsync(12_000);
    expect(await created).toEqual(typeof outcome === 'string' ? outcome : expect.objectContaining(outcome));
  }
});

test('if the server never answers one data subscription, the data of the other subscriptions still appears after a reconnect', () => {
  const { ready } = connection.subscribe('user');
  connection.subscribe('featureFlags');
  const { id } = Socket.latest.sent('sub')[0]!;
  Socket.latest.answer(added('a', 'Pop'), { msg: 'ready', subs: [id] });
  reconnect('second');
  Socket.latest.answer(added('a', 'Ionescu'), { msg: 'ready', subs: [id] });
  expect(Users.get('a')?.patientProfile?.lastName).toBe('Ionescu');
  expect(ready()).toBe(true);
});

test('an unsent request fails after 15 seconds without a connection', async () => {
  Socket.latest.onclose?.();
  const lookUp = vi.fn();
  const created = exactlyOnce(() => connection.call('latestQuestionId', 'new'), lookUp);
  const outcome = expect(created).rejects.toMatchObject({ error: NOT_SENT });
  await vi.advanceTimersByTimeAsync(15_000);
  await outcome;
  expect(lookUp).not.toHaveBeenCalled();
});

test.each([
  ['ends', undefined],
  ['refuses', { error: 500 }],
])(
  'if the server %s a live data subscription, the client subscribes again after the next login or reconnect',
  (_verb, error) => {
    const { ready, isRefused } = connection.subscribe('user');
    const { id } = Socket.latest.sent('sub')[0]!;
    const refuse = () => Socket.latest.answer({ msg: 'nosub', id, error });
    refuse();
    expect([ready(), isRefused()]).toEqual([false, true]);

    signedIn();
    expect(Socket.latest.sent('sub')).toHaveLength(2);
    expect(isRefused()).toBe(false);
    refuse();

    reconnect('second');
    Socket.latest.answer({ msg: 'ready', subs: [id] });
    expect([ready(), isRefused()]).toEqual([true, false]);
  },
);

test('a subscription is refused after three temporary errors on the same connection, but still repeated', () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  signedIn();
  const { ready, isRefused } = connection.subscribe('user');
  const { id } = Socket.latest.sent('sub')[0]!;
  const fail = () => Socket.latest.answer({ msg: 'nosub', id, error: { error: 500 } });
  const succeed = () => Socket.latest.answer(added('a', 'Pop'), { msg: 'ready', subs: [id] });
  succeed();
  fail();
  for (const session of ['second', 'third']) {
    reconnect(session);
    for (const [count, delay] of [2000, 4000].entries()) {
      fail();
      vi.advanceTimersByTime(delay - 1);
      expect(Socket.latest.sent('sub')).toHaveLength(count + 1);
      vi.advanceTimersByTime(1);
      expect(Socket.latest.sent('sub')).toHaveLength(count + 2);
      expect([ready(), isRefused()]).toEqual([false, false]);
    }
  }
  fail();
  expect([ready(), isRefused()]).toEqual([false, true]);
  vi.advanceTimersByTime(7000);
  // A login repeats the subscription at once, and only once.
  signedIn();
  signedIn();
  vi.advanceTimersByTime(8000);
  expect(Socket.latest.sent('sub')).toHaveLength(4);
  for (const delay of [2000, 4000, 8000]) {
    fail();
    vi.advanceTimersByTime(delay);
  }
  expect([isRefused(), Socket.latest.sent('sub').length]).toEqual([true, 7]);
  succeed();
  expect([ready(), isRefused()]).toEqual([true, false]);
  vi.restoreAllMocks();
});

test('if a subscription fails after a reconnect, its old records stay, and a lost deletion isn’t reported as done', async () => {
  signedIn();
  const { ready } = connection.subscribe('user');
  const { id } = Socket.latest.sent('sub')[0]!;
  Socket.latest.answer(added('a', 'Pop'), { msg: 'ready', subs: [id] });
  const isDeleted = () => !Users.get('a');
  const deleted = exactlyOnce(() => connection.call('latestQuestionId', 'delete'), isDeleted);
  const outcome = expect(deleted).rejects.toMatchObject({ error: CONNECTION_LOST });
  reconnect('second');
  const failFor15Seconds = async () => {
    for (let seconds = 0; seconds < 15; seconds += 5) {
      Socket.latest.answer({ msg: 'nosub', id, error: { error: 500 } });
      await vi.advanceTimersByTimeAsync(5000);
    }
  };
  await failFor15Seconds();
  await outcome;
  reconnect('third');
  await failFor15Seconds();
  expect([ready(), Users.get('a')?._id]).toEqual([true, 'a']);
});

test('after a reconnect, private records reload as soon as the user is signed in again', async () => {
  const { ready, isRefused } = connection.subscribe('user');
  const { id } = Socket.latest.sent('sub')[0]!;
  Socket.latest.answer(added('a', 'Pop'), { msg: 'ready', subs: [id] });
  let signIn: () => void;
  resume = () => new Promise<void>((resolve) => (signIn = resolve));

  reconnect('second');
  Socket.latest.answer({ msg: 'nosub', id, error: { error: 403 } });
  signIn!();
  await vi.advanceTimersByTimeAsync(0);
  expect(Socket.latest.sent('sub')).toHaveLength(2);
  expect(Users.get('a')).toBeDefined();
  Socket.latest.answer(added('a', 'Ionescu'), { msg: 'ready', subs: [id] });
  expect([ready(), isRefused()]).toEqual([true, false]);
  expect(Users.get('a')!.patientProfile!.lastName).toBe('Ionescu');
});

test('when the device is online again, new requests wait until the server has responded to a ping', async () => {
  const call = () => connection.call('latestQuestionId', 'q1');
  goOnline();
  void call();
  // The server may have sent this message before the ping, so it doesn't prove that the connection still works.
  Socket.latest.answer(added('a', 'Pop'));
  expect(Socket.latest.sent('method')).toHaveLength(0);
  Socket.latest.answer({ msg: 'pong' });
  expect(Socket.latest.sent('method')).toHaveLength(1);
  Socket.latest.answer({ msg: 'result', id: Socket.latest.sent('method')[0]!.id }, updated('1'));

  // During a slow download, the response to the ping comes late, but the connection works.
  goOnline();
  void call();
  vi.advanceTimersByTime(1000);
  Socket.latest.answer(added('a', 'Pop'));
  expect(Socket.latest.sent('method')).toHaveLength(2);
  Socket.latest.answer({ msg: 'result', id: Socket.latest.sent('method')[1]!.id }, updated('2'));

  const dead = Socket.latest;
  goOnline();
  void call();
  // A new subscription doesn't extend the wait for the response to the ping.
  connection.subscribe('featureFlags');
  await vi.advanceTimersByTimeAsync(4000);
  expect(dead.sent('method')).toHaveLength(2);
  Socket.latest.accept('second');
  expect(Socket.latest.sent('method')).toHaveLength(1);
});

test('while an administrator acts as another user, `callUnlessImpersonating` sends nothing', () => {
  const called = () => Socket.latest.sent('method').map(({ method }) => method);
  isImpersonating.set(true);
  connection.callUnlessImpersonating('acknowledgeNotifications');
  void connection.call('createChat');
  expect(called()).toEqual(['createChat']);
  isImpersonating.set(false);
  connection.callUnlessImpersonating('acknowledgeNotifications');
  expect(called()).toEqual(['createChat', 'acknowledgeNotifications']);
});

test('components that need the same live data share one subscription until the last component unsubscribes', () => {
  const [one, other] = [connection.subscribe('user', 'a'), connection.subscribe('user', 'a')];
  expect(Socket.latest.sent('sub')).toHaveLength(1);
  one.stop();
  one.stop();
  vi.advanceTimersByTime(1000);
  expect(Socket.latest.sent('unsub')).toHaveLength(0);
  other.stop();
  vi.advanceTimersByTime(1000);
  expect(Socket.latest.sent('unsub')).toHaveLength(1);
});

test('when the user opens another screen, the old data subscriptions end just before the new ones start', () => {
  const order = () => Socket.latest.received.slice(-3).map(({ msg }) => msg);
  connection.subscribe('user', 'a').stop();
  void connection.call('tasks');
  connection.subscribe('user', 'b');
  expect(order()).toEqual(['method', 'unsub', 'sub']);
});

test('a silent connection is replaced when the server responds on a second one', () => {
  const send = vi.spyOn(Socket.prototype, 'send').mockImplementation(function (this: Socket) {
    this.bufferedAmount = 20;
    setTimeout(() => (this.bufferedAmount = 0));
  });
  for (const [seconds, begin] of [
    [26, () => undefined],
    [11, () => connection.subscribe('user')],
    [4, () => goOnline()],
  ] as const) {
    const silent = Socket.latest;
    begin();
    vi.advanceTimersByTime(seconds * 1000);
    expect(Socket.latest).not.toBe(silent);
    Socket.latest.accept('next');
  }
  send.mockRestore();
});

test('a silent connection is kept if the server responds on it first', async () => {
  const first = Socket.latest;
  const answered = connection.call('latestQuestionId', 'q1');
  const check = expect(connection.call('codeExists', 'VARA')).rejects.toMatchObject({ error: NOT_SENT });
  vi.advanceTimersByTime(11_000);
  const second = Socket.latest;
  second.onopen!();
  expect(second.received.map(({ msg }) => msg)).toEqual(['connect']);
  expect(connection.status()).toBe('waiting');
  vi.advanceTimersByTime(4000);
  // The user can repeat an action whose first step was only a check.
  await check;

  const { id } = first.sent('method')[0]!;
  first.answer({ msg: 'result', id, result: 'q2' }, updated(id));
  second.answer({ msg: 'connected', session: 'second' });
  expect(await answered).toBe('q2');
  expect([connection.status(), connection.session()]).toEqual(['connected', 'first']);
});

test('waiting requests are sent on a new connection that the server accepts late', () => {
  Socket.latest.onclose?.();
  vi.advanceTimersByTime(1000);
  const late = Socket.latest;
  late.onopen!();
  for (let seconds = 0; seconds < 30 && Socket.latest === late; seconds++) vi.advanceTimersByTime(1000);
  expect(Socket.latest).not.toBe(late);
  void connection.call('latestQuestionId', 'q1');
  late.answer({ msg: 'connected', session: 'late' });
  expect(late.sent('method')).toHaveLength(1);
});

test('after a failed connection attempt, the next attempt waits until the server responds over HTTP', async () => {
  const fetch = vi.fn(async (): Promise<Response> => Promise.reject(new TypeError('Failed to fetch')));
  vi.stubGlobal('fetch', fetch);
  Socket.latest.onclose?.();
  await vi.advanceTimersByTimeAsync(1000);
  const failed = Socket.latest;
  failed.onclose?.();
  await vi.advanceTimersByTimeAsync(60_000);
  // The gateway responds, but the server behind the gateway doesn't.
  fetch.mockImplementation(async () => new Response(null, { status: 502 }));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(Socket.latest).toBe(failed);

  fetch.mockImplementation(async () => new Response());
  for (let seconds = 0; seconds < 13 && Socket.latest === failed; seconds++) {
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(Socket.latest).not.toBe(failed);
  Socket.latest.accept('second');
  expect(connection.status()).toBe('connected');
});

test('the connection stays open during a slow upload, unless the upload stalls', () => {
  const slow = Socket.latest;
  slow.bufferedAmount = 20_000_000;
  const sending = setInterval(() => (slow.bufferedAmount -= 1_300_000), 30_000);
  void connection.call('logEvent', 'a large call', 'x'.repeat(100_000));
  for (let minutes = 0; minutes < 3; minutes++) {
    vi.advanceTimersByTime(60_000);
    expect(Socket.latest).toBe(slow);
  }
  clearInterval(sending);
  vi.advanceTimersByTime(130_000);
  expect(Socket.latest).not.toBe(slow);
  void connection.call('latestQuestionId', 'q1');
  expect(slow.sent('method')).toHaveLength(1);
  Socket.latest.accept('second');
  expect(Socket.latest.sent('method')).toHaveLength(1);
});

test('a live query of 10,000 records updates within 50 ms after a change', () => {
  vi.useRealTimers();
  for (let n = 0; n < 10_000; n++) {
    Users.write(`u${n}`, { _id: `u${n}`, roles: [n % 2 ? 'patient' : 'doctor'] } as User);
  }
  const doctors = TestBed.runInInjectionContext(() =>
    liveQuery(Users, ({ roles }) => roles?.includes('doctor')),
  );
  expect(doctors()).toHaveLength(5000);
  const pauses = [0, 2, 4, 6, 8].map((n) => {
    const start = performance.now();
    Users.write(`u${n}`, { _id: `u${n}`, roles: ['patient'] } as User);
    doctors();
    return performance.now() - start;
  });
  expect(doctors()).toHaveLength(4995);
  // Only the fastest update counts, because a busy machine slows the others.
  expect(Math.min(...pauses)).toBeLessThan(50);
});

test('the application does not repeat server requests that the script in index.html has already sent', async () => {
  Socket.latest.onclose?.();
  const socket = new Socket();
  const [tests, flag] = [
    { msg: 'method', id: 'early 0', method: 'getAllMedicalTests', params: [] },
    { msg: 'sub', id: 'early 1', name: 'supportChatFlag', params: [] },
  ] as const;
  const come = [
    { msg: 'connected', session: 'early' },
    { msg: 'result', id: tests.id, result: [] },
    updated(tests.id),
  ];
  Object.assign(socket, { url: `${location.origin.replace('http', 'ws')}/websocket`, readyState: 1 });
  const requests = [tests, flag];
  const received = come.map((message) => ({ data: stringify(message) }));
  Object.assign(window, { earlySocket: { socket, received, requests } });
  vi.advanceTimersByTime(1000);

  expect(await connection.call('getAllMedicalTests')).toEqual([]);
  const { ready } = connection.subscribe('supportChatFlag');
  expect(ready()).toBe(false);
  socket.answer({ msg: 'ready', subs: [flag.id] });
  expect(ready()).toBe(true);
  expect(socket.received).toEqual([]);
  expect(requests).toEqual([tests, flag]);
  void connection.call('getAllMedicalTests');
  expect(socket.sent('method')).toHaveLength(1);
});
