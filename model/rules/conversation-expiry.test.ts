/*
 * Checks when a conversation expires, how its expiry is worded, and which conversations are
 * exempt. The expected moments are in UTC, so Romanian midnight appears as 21:00 in summer and
 * 22:00 in winter.
 */
import { expect, test } from 'vitest';
import { conversationExpiresAt, conversationHasExpired, formatExpiry } from './conversation-expiry';

test('a conversation expires 14 days after the last change, at the end of the day in Romania', () => {
  const expiryOf = (time: string) => conversationExpiresAt(new Date(time)).toISOString();
  expect(expiryOf('2024-06-10T00:01+03:00')).toBe('2024-06-24T21:00:00.000Z');
  expect(expiryOf('2024-06-10T23:59+03:00')).toBe('2024-06-24T21:00:00.000Z');
  // The computed day is 31 + 1 + 14 = 46 December, which has to roll over to 15 January at
  // midnight.
  expect(expiryOf('2024-12-31T12:00+02:00')).toBe('2025-01-14T22:00:00.000Z');
  // Daylight saving time ends between the two dates.
  expect(expiryOf('2024-10-20T12:00+03:00')).toBe('2024-11-03T22:00:00.000Z');
});

test("the text about a conversation's expiry names the last valid day and the time zone", () => {
  // Expiry is at 00:00 on 25 January, but the text names the day of the millisecond before.
  const updatedAt = new Date('2024-01-10T12:00+02:00');
  expect([true, false].map((romanian) => formatExpiry(updatedAt, romanian))).toEqual([
    'miercuri, 24 ianuarie, la ora 24:00 (ora României)',
    'Wednesday 24 January, at 24:00 (Romanian time)',
  ]);
});

test('a conversation is still valid at its expiry time, and expired a millisecond later', () => {
  const question = { updatedAt: new Date('2024-06-10T12:00+03:00') };
  const expiry = Date.parse('2024-06-25T00:00+03:00');
  expect(conversationHasExpired(question, new Date(expiry))).toBe(false);
  expect(conversationHasExpired(question, new Date(expiry + 1))).toBe(true);
});

test("conversations on a doctor's own practice page never expire", () => {
  const practice = { updatedAt: new Date(2020, 0, 1), type: { isForVirtualPractice: true } };
  expect(conversationHasExpired(practice, new Date(2024, 0, 1))).toBe(false);
  // A question without a time of last change doesn't expire either.
  expect(conversationHasExpired({}, new Date(2024, 0, 1))).toBe(false);
});
