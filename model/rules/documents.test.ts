import { expect, test } from 'vitest';
import { doctorDocumentsComplete, documentIsExpiring, expiryDateOf } from './documents';

const verified = { verified: true };
const identity = { identityCard: verified, permit: verified, certificate: verified };

test.each([
  ['no documents', undefined, false],
  ['the verified identity documents', identity, true],
  ['a missing permit', { ...identity, permit: undefined, contractV3: verified }, false],
  ['an unverified permit', { ...identity, permit: { required: false } }, false],
  ['a required, unverified contract', { ...identity, contractV3: { required: true } }, false],
  ['a contract that is not required', { ...identity, contractV3: { required: false } }, true],
  ['a required, verified contract', { ...identity, contractV3: { required: true, verified: true } }, true],
])('%s', (_, documents, complete) => {
  expect(doctorDocumentsComplete({ documents })).toBe(complete);
});

test('a document is expiring from 20 days before its date on', () => {
  const now = new Date(2024, 4, 10, 12);
  const isExpiringOn = (day: number, hour = 12) =>
    documentIsExpiring({ expiryDate: new Date(2024, 4, day, hour) }, now);
  expect([isExpiringOn(1), isExpiringOn(30, 11), isExpiringOn(30), isExpiringOn(31)]).toEqual([
    true,
    true,
    false,
    false,
  ]);
  expect(documentIsExpiring({}, now)).toBe(false);
});

test.each([
  ['seven days ahead', [17, 5, 2024], undefined],
  ['from the eighth day on', [18, 5, 2024], new Date('2024-05-18T00:00+03:00')],
  ['the last day of a longer month', [31, 12, 2024], new Date('2024-12-31T00:00+02:00')],
  ['a day that there is not', [31, 6, 2024], undefined],
  ['a year in two digits', [1, 1, 30], undefined],
] as const)(
  'a document may expire on a day that leaves time for a reminder: %s',
  (_, [day, month, year], expected) => {
    expect(expiryDateOf(day, month, year, new Date('2024-05-10T23:00+03:00'))).toEqual(expected);
  },
);
