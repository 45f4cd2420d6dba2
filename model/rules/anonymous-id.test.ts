import { expect, test } from 'vitest';
import { getAnonymousId } from './anonymous-id';

test.each([
  ['k3jx9q', 'K3JX'],
  ['k3jx', 'K3JX'],
  ['k3j', 'k3j'],
  ['', ''],
  [undefined, ''],
])('the short form of the id %o is %o', (id, reference) => {
  expect(getAnonymousId(id)).toBe(reference);
});
