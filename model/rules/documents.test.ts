/*
 * Checks the rules for a doctor's documents: when the set is complete, when a document is about to
 * expire and which expiry dates are accepted. The current time is passed in as a fixed date, so
 * the results don't depend on the day of the test run.
 */
import { expect, test } from 'vitest';
import { doctorDocumentsComplete, documentIsExpiring, expiryDateOf } from './documents';

const verified = { verified: true };
/**
 * These three are needed even without a "required" flag. The rows below spread this object and
 * then override or add single documents.
 */
const identity = { identityCard: verified, permit: verified, certificate: verified };

test.each([
  ['incomplete if nothing was uploaded', undefined, false],
  ['complete once identity card, medical licence and membership certificate are verified', identity, true],
  ['incomplete without the medical licence', { ...identity, permit: undefined, contractV3: verified }, false],
  ['incomplete until the medical licence is verified', { ...identity, permit: { required: false } }, false],
  ['incomplete if a required contract is unverified', { ...identity, contractV3: { required: true } }, false],
  ['complete even without an optional contract', { ...identity, contractV3: { required: false } }, true],
  [
    'complete once the last required document, a contract, is verified',
    { ...identity, contractV3: { required: true, verified: true } },
    true,
  ],
])("a doctor's documents are %s", (_, documents, complete) => {
  expect(doctorDocumentsComplete({ documents })).toBe(complete);
});

test("a doctor's document is marked as expiring soon when fewer than 20 days of validity remain", () => {
  // Months count from 0 here, so this is 10 May at noon, and the limit lies 20 days later, on 30
  // May at noon. One hour before it still counts as expiring, the exact moment doesn't. A date
  // already past, such as 1 May, counts too.
  const now = new Date(2024, 4, 10, 12);
  const isExpiringOn = (day: number, hour = 12) =>
    documentIsExpiring({ expiryDate: new Date(2024, 4, day, hour) }, now);
  expect([isExpiringOn(1), isExpiringOn(30, 11), isExpiringOn(30), isExpiringOn(31)]).toEqual([
    true,
    true,
    false,
    false,
  ]);
  // A document without an expiry date isn't reported as expiring.
  expect(documentIsExpiring({}, now)).toBe(false);
});

test.each([
  ['is refused if less than a week away', [17, 5, 2024], undefined],
  ['is accepted if more than a week away', [18, 5, 2024], new Date('2024-05-18T00:00+03:00')],
  ['can be the last day of the year', [31, 12, 2024], new Date('2024-12-31T00:00+02:00')],
  ["can't be a day that doesn't exist, like 31 June", [31, 6, 2024], undefined],
  ["can't have a two-digit year", [1, 1, 30], undefined],
] as const)("a document's expiry date %s", (_, [day, month, year], expected) => {
  // A week after 10 May, 23:00 is 17 May, 23:00. Midnight at the start of 17 May comes before that
  // and is refused, while midnight of 18 May is accepted. The expected offsets differ because
  // Romania has summer time in May and winter time in December.
  expect(expiryDateOf(day, month, year, new Date('2024-05-10T23:00+03:00'))).toEqual(expected);
});
