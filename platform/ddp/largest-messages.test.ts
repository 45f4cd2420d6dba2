/*
 * Calls every method and publication as each demo user, with arguments that just pass the message
 * limits, and collects the names of those that use over a second of CPU time. A second test checks
 * the limits themselves from both sides.
 */
import { expect, test, vi } from 'vitest';
import { addDemoData, demoLogins } from '../demo/demo-data';
import { fileMethods } from '../methods/methods';
import { createPlatform } from '../platform';
import type { RequestContext, Published } from './handlers';
import { selection } from './selection';
import { isWithinLimits, MEGABYTE } from './shapes';
import { freePort } from './test-client';

const text = 'a '.repeat(10_000);
/**
 * Indexes count as text too, so a list takes 10,000 entries + 90,000 characters + 38,890 digits =
 * 138,890. Six of them take 833,340 of the 1,048,576 allowed.
 */
const list = Array<string>(10_000).fill('Parenting');
const src = `data:image/png;base64,${'a'.repeat(20 * MEGABYTE)}`;
const file = { type: 'image/png', src, profilePicture: src, firstName: 'Ana', lastName: 'Pop' };

/** Returns lists of very large arguments. Some begin with a valid id, to get past the handlers' checks. */
const largest = (userId: string, questionId: string): unknown[][] => [
  Array(9).fill(text),
  Array(6).fill(list),
  Array(9).fill(Number.MAX_SAFE_INTEGER),
  [userId, ...Array<string>(8).fill(text)],
  [questionId, 0, ...Array<string>(8).fill(text)],
  [questionId, ...Array<string[]>(6).fill(list)],
  ['kelvora-media', `temp/${userId}/x`, text, 10_000],
];

test('the server processes even the largest allowed request within a second', async () => {
  for (const name of ['error', 'log'] as const) vi.spyOn(console, name).mockImplementation(() => undefined);
  const platform = createPlatform({ port: await freePort(), clientFolder: 'dist/client' });
  await addDemoData(platform);
  const { backend, methods, publications } = platform;
  const slow: string[] = [];
  /** Measures CPU time, which hardly depends on how busy the machine is. */
  const time = async (name: string, work: () => unknown) => {
    const before = process.cpuUsage();
    // Starting inside `then` also catches what `work` throws synchronously. A refusal is a valid
    // outcome here, because only the time matters.
    await Promise.resolve()
      .then(work)
      .catch(() => undefined);
    // `cpuUsage` counts in microseconds, so 1,000,000 is one second.
    const { user, system } = process.cpuUsage(before);
    if (user + system > 1_000_000) slow.push(name);
  };

  for (const { email } of demoLogins) {
    const user = backend.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
    const { _id: questionId } = backend.questions.findOne(({ owner }) => owner === user._id) ?? { _id: '' };
    const caller = {
      connectionId: '',
      language: 'ro' as const,
      loginToken: '',
      signIn() {},
      disconnectOthers() {},
    };
    const call: RequestContext = { ...backend, ...caller, userId: user._id, user };
    for (const args of largest(user._id, questionId)) {
      // Arguments beyond the limits would prove nothing, since a session refuses them before any
      // handler runs.
      expect(isWithinLimits(args)).toBe(true);
      for (const [name, handle] of Object.entries(methods)) {
        await time(name, () => handle(call, ...args));
      }
      for (const [name, publish] of Object.entries(publications)) {
        // Goes through `selection`, so that removing hidden fields is timed along with the
        // handler.
        await time(name, () => selection(call, (reader) => publish(reader, ...args) as Published));
      }
    }
    // Methods that take files have no limit on text length, so they are also tried with texts of
    // 20 MB.
    for (const name of fileMethods) {
      for (const args of [Array(9).fill(src), Array(9).fill(file)] as unknown[][]) {
        await time(name, () => methods[name]!(call, ...args));
      }
    }
  }
  // Comparing names instead of a count makes a failure show which handlers are slow.
  expect(slow).toEqual([]);
  vi.restoreAllMocks();
}, 300_000);

test('the server refuses a message if its texts, lists, nesting or total size are beyond the limit', () => {
  // The list around each part uses one of the 50 levels, so a depth of 48 is the deepest that
  // passes.
  const nested = (depth: number): object => (depth ? { a: nested(depth - 1) } : {});
  const taken = [text, list, Array(50).fill(text), { [text]: 1 }, nested(40), new Date(), null, 1];
  const refused = [
    `${text}a`,
    Array(10_001).fill(1),
    Array(60).fill(text),
    { [`${text}a`]: 1 },
    nested(60),
    new Uint8Array(20_000),
    Object.fromEntries(Array.from({ length: 10_001 }, (_, at) => [at, 1])),
  ];
  for (const part of taken) expect(isWithinLimits([part])).toBe(true);
  for (const part of refused) expect(isWithinLimits([part])).toBe(false);
  expect(isWithinLimits([src], true)).toBe(true);
});
