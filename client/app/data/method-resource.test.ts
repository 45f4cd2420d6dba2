import { computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { methodResource, methodResources } from './method-resource';
import { PlatformConnection } from './platform-connection';

let calls: { args: unknown[]; resolve(answer: unknown): void; reject(error?: unknown): void }[];
const call = (_name: string, ...args: unknown[]) =>
  new Promise((resolve, reject) => calls.push({ args, resolve, reject }));
const [session, status] = [signal('first'), signal('connected')];
const settle = async () => {
  await Promise.resolve();
  await Promise.resolve();
  TestBed.tick();
};

beforeEach(() => {
  calls = [];
  TestBed.configureTestingModule({
    providers: [{ provide: PlatformConnection, useValue: { call, session, status } }],
  });
});

test('`methodResource` returns the result of its latest request, even if an older response or error arrives later', async () => {
  const doctorId = signal<string | null>(null);
  const answer = TestBed.runInInjectionContext(() =>
    methodResource('getDoctorReferralsCount', () => (doctorId() ? [doctorId()!] : null)),
  );
  TestBed.tick();
  expect([calls.length, answer.isLoading()]).toEqual([0, false]);

  doctorId.set('a');
  expect(answer.isLoading()).toBe(true);
  TestBed.tick();
  doctorId.set('b');
  TestBed.tick();
  calls[1]!.resolve(2);
  await settle();
  calls[0]!.resolve(1);
  await settle();
  expect([answer.value(), answer.isLoading()]).toEqual([2, false]);

  doctorId.set('c');
  expect(answer.value()).toBeUndefined();
  TestBed.tick();
  calls[2]!.reject();
  await settle();
  expect([answer.hasFailed(), calls.length]).toEqual([true, 3]);
  session.set('second');
  TestBed.tick();
  calls[3]!.resolve(3);
  await settle();
  expect([answer.value(), answer.hasFailed()]).toEqual([3, false]);

  void answer.reload();
  expect([answer.value(), answer.isLoading()]).toEqual([3, true]);

  void answer.reload();
  calls[5]!.resolve(4);
  await settle();
  calls[4]!.reject();
  await settle();
  expect([answer.value(), answer.hasFailed()]).toEqual([4, false]);
});

test('`methodResource` shows a failure after three temporary errors on the same connection, and continues to retry', async () => {
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  const answer = TestBed.runInInjectionContext(() => methodResource('getPatientCount'));
  TestBed.tick();
  const reloaded = vi.fn();
  void answer.reload().then(reloaded);
  const fail = async (delay: number) => {
    const { length } = calls;
    calls.at(-1)!.reject({ error: 500 });
    await vi.advanceTimersByTimeAsync(delay - 1);
    expect(calls).toHaveLength(length);
    await vi.advanceTimersByTimeAsync(1);
    expect(calls).toHaveLength(length + 1);
  };
  await fail(2000);
  calls.at(-1)!.reject({ error: 500 });
  await vi.advanceTimersByTimeAsync(1000);
  // A reconnect repeats the call at once, and restarts the count.
  session.set('third');
  TestBed.tick();
  for (const delay of [2000, 4000]) await fail(delay);
  expect([answer.isLoading(), reloaded.mock.calls.length]).toEqual([true, 0]);
  for (const delay of [8000, 16_000, 32_000, 60_000, 60_000]) {
    await fail(delay);
    expect([answer.hasFailed(), reloaded.mock.calls.length]).toEqual([true, 1]);
  }
  calls.at(-1)!.resolve(5);
  await settle();
  expect([answer.hasFailed(), answer.value()]).toEqual([false, 5]);
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('`methodResource` calls the server again when the signal `reloadOn` changes', () => {
  const record = signal({});
  TestBed.runInInjectionContext(() => methodResource('getPatientCount', () => [], { reloadOn: record }));
  TestBed.tick();
  record.set({});
  TestBed.tick();
  expect(calls).toHaveLength(2);
});

test('`methodResources` calls the server only once for each argument, unless the call failed', async () => {
  const doctorId = signal('a');
  const counts = TestBed.runInInjectionContext(() => methodResources('getDoctorReferralsCount'));
  const count = computed(() => counts(doctorId()).value());
  const show = (id: string) => {
    doctorId.set(id);
    count();
    TestBed.tick();
  };
  show('a');
  show('b');
  calls[0]!.resolve(1);
  calls[1]!.reject();
  await settle();
  show('a');
  expect([count(), calls.length]).toEqual([1, 2]);

  session.set('next');
  TestBed.tick();
  expect(calls.slice(2).map(({ args }) => args)).toEqual([['b']]);

  calls[2]!.reject();
  await settle();
  for (const next of ['waiting', 'connected']) {
    status.set(next);
    TestBed.tick();
  }
  expect(calls).toHaveLength(4);
});
