import { expect, test } from 'vitest';
import { isEqual, parse, stringify } from './ejson';

test('records cross the wire as they are', () => {
  const record = {
    at: new Date(1_700_000_000_000),
    bytes: Uint8Array.of(0, 127, 255),
    endless: -Infinity,
    // Looks like a mark, but is a record of somebody's own.
    mark: { $date: 5 },
    nested: [{ list: [1, null, 'ș'] }],
  };
  expect(parse(stringify({ ...record, nothing: undefined }))).toEqual(record);
  expect(stringify({ at: record.at })).toBe('{"at":{"$date":1700000000000}}');
});

test('equality in depth', () => {
  const one = () => ({ a: [{ at: new Date(5) }], b: undefined });
  expect(isEqual(one(), { a: [{ at: new Date(5) }] })).toBe(true);
  expect(isEqual(one(), { a: [{ at: new Date(6) }] })).toBe(false);
  expect(isEqual([], {})).toBe(false);
  expect(isEqual(null, {})).toBe(false);
});
