/*
 * Checks sorting by several keys, its stability and the place of undated records.
 */
import { expect, test } from 'vitest';
import { sortedBy, newestFirst } from './sort-order';

test('records are sorted by each key in turn, and equal records keep their order', () => {
  const records = ['b1', 'a2', 'b0', 'a1', 'a1'].map((name, id) => ({ name, id }));
  // "b1" becomes [98, 1]. The two "a1" records have equal keys, so ids 3 and 4 stay in that order.
  const byName = sortedBy(records, ({ name }) => [name.charCodeAt(0), Number(name[1])]);
  expect(byName.map(({ id }) => id)).toEqual([3, 4, 1, 2, 0]);
  const [older, newer, undated] = [{ createdAt: new Date(1) }, { createdAt: new Date(2) }, {}];
  expect(sortedBy([undated, older, newer], newestFirst)).toEqual([newer, older, undated]);
});
