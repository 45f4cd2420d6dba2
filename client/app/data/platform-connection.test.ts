import { TestBed } from '@angular/core/testing';
import { parse, stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';
import type { User } from '@model/records/user';
import { liveQuery } from './collection';
import { Users } from './collections';
import { CONNECTION_LOST, PlatformConnection } from './platform-connection';

/** The server's end of one connection, played by the test. */
class Socket {
  static latest: Socket;
  readonly received: ClientMessage[] = [];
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

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', Socket);
  for (const id of [...Users.ids()]) Users.write(id, undefined);
  connection = TestBed.inject(PlatformConnection);
  connection.open(() => undefined);
  Socket.latest.accept('first');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('after a reconnection the records change at once, and unchanged ones keep their identity', () => {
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

test('a call under way when the connection breaks fails and is never sent again; a waiting one is sent', async () => {
  const underWay = connection.call('latestQuestionId', 'q1');
  Socket.latest.onclose?.();
  await expect(underWay).rejects.toMatchObject({ error: CONNECTION_LOST });

  const waiting = connection.call('latestQuestionId', 'q2');
  vi.advanceTimersByTime(1000);
  Socket.latest.accept('second');
  const methods = Socket.latest.sent('method');
  expect(methods.map(({ params }) => params)).toEqual([['q2']]);
  Socket.latest.answer(
    { msg: 'result', id: methods[0]!.id, result: 'q3' },
    { msg: 'updated', methods: [methods[0]!.id] },
  );
  await expect(waiting).resolves.toBe('q3');
});

test('two holders share a subscription; it ends with the last', () => {
  const [one, other] = [connection.subscribe('user', 'a'), connection.subscribe('user', 'a')];
  expect(Socket.latest.sent('sub')).toHaveLength(1);
  one.stop();
  one.stop();
  expect(Socket.latest.sent('unsub')).toHaveLength(0);
  other.stop();
  expect(Socket.latest.sent('unsub')).toHaveLength(1);
});

test('a silent connection is given up and replaced', () => {
  const silent = Socket.latest;
  vi.advanceTimersByTime(60_000);
  expect(Socket.latest).not.toBe(silent);
});

test('a live query over ten thousand records answers without a pause after a change', () => {
  vi.useRealTimers();
  for (let n = 0; n < 10_000; n++) {
    Users.write(`u${n}`, { _id: `u${n}`, roles: [n % 2 ? 'patient' : 'doctor'] } as User);
  }
  const doctors = TestBed.runInInjectionContext(() =>
    liveQuery(Users, ({ roles }) => roles?.includes('doctor')),
  );
  expect(doctors()).toHaveLength(5000);
  const start = performance.now();
  Users.write('u0', { _id: 'u0', roles: ['patient'] } as User);
  expect(doctors()).toHaveLength(4999);
  expect(performance.now() - start).toBeLessThan(50);
});
