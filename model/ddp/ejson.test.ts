/*
 * Checks that stringify and parse restore what they were given, and that isEqual compares by
 * content.
 */
import { expect, test } from 'vitest';
import { isEqual, parse, stringify } from './ejson';

test('parsing restores the values that were stringified, such as dates and binary data', () => {
  // `mark` is a plain record shaped like an encoded date, so it survives only if the encoder
  // escapes it.
  const record = {
    at: new Date(1_700_000_000_000),
    bytes: Uint8Array.of(0, 127, 255),
    endless: -Infinity,
    mark: { $date: 5 },
    nested: [{ list: [1, null, 'ș'] }],
  };
  expect(parse(stringify({ ...record, nothing: undefined }))).toEqual(record);
  expect(stringify({ at: record.at })).toBe('{"at":{"$date":1700000000000}}');
});

test('nested records are equal if all their values are equal', () => {
  const one = () => ({ a: [{ at: new Date(5) }], b: undefined });
  expect(isEqual(one(), { a: [{ at: new Date(5) }] })).toBe(true);
  expect(isEqual(one(), { a: [{ at: new Date(6) }] })).toBe(false);
  // Neither value has keys, so only the array check tells them apart.
  expect(isEqual([], {})).toBe(false);
  expect(isEqual(null, {})).toBe(false);
});
