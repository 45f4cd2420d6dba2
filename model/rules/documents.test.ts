import { expect, test } from 'vitest';
import { doctorDocumentsComplete, documentIsExpiring, expiryDateOf } from './documents';

const verified = { verified: true };
const identity = { identityCard: verified, permit: verified, certificate: verified };

test.each([
  ['no documents at all', undefined, false],
  ['the verified identity documents', identity, true],
  ['identity documents without the permit', { ...identity, permit: undefined, contractV3: verified }, false],
  ['identity documents with an unverified permit', { ...identity, permit: { required: false } }, false],
  ['a required, unverified contract', { ...identity, contractV3: { required: true } }, false],
  ['an unverified contract that is not required', { ...identity, contractV3: { required: false } }, true],
  ['a required, verified contract', { ...identity, contractV3: { required: true, verified: true } }, true],
])(
  "a doctor's documents are complete only if all required documents are verified: %s",
  (_, documents, complete) => {
    expect(doctorDocumentsComplete({ documents })).toBe(complete);
  },
);

test('a document counts as expiring less than 20 days before its expiry', () => {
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
  ['a day within a week', [17, 5, 2024], undefined],
  ['a day after more than a week', [18, 5, 2024], new Date('2024-05-18T00:00+03:00')],
  ['the 31st of December', [31, 12, 2024], new Date('2024-12-31T00:00+02:00')],
  ['the 31st of June', [31, 6, 2024], undefined],
  ['a two-digit year', [1, 1, 30], undefined],
] as const)(
  'an expiry date is accepted only if it is a real date more than a week away: %s',
  (_, [day, month, year], expected) => {
    expect(expiryDateOf(day, month, year, new Date('2024-05-10T23:00+03:00'))).toEqual(expected);
  },
);
