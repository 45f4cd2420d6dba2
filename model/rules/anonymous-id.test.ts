/*
 * Checks how ids are shortened for display around the limit of four characters: from that length
 * on they are cut and capitalised, and below it even their case stays.
 */
import { expect, test } from 'vitest';
import { getAnonymousId } from './anonymous-id';

test.each([
  ['a long id is shortened to its first four characters, in capitals', 'k3jx9q', 'K3JX'],
  ['an id of four characters is displayed in capitals', 'k3jx', 'K3JX'],
  ['an id of fewer than four characters is displayed unchanged', 'k3j', 'k3j'],
  ['an empty id is displayed as an empty text', '', ''],
  ['a missing id is displayed as an empty text', undefined, ''],
])('%s', (_name, id, reference) => {
  expect(getAnonymousId(id)).toBe(reference);
});
