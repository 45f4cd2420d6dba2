import { expect, test } from 'vitest';
import { conversationExpiresAt, conversationHasExpired } from './conversation-expiry';

test('all changes of one day expire together, 14 days after the next midnight', () => {
  const expiry = new Date(2024, 5, 25);
  expect(conversationExpiresAt(new Date(2024, 5, 10, 0, 1))).toEqual(expiry);
  expect(conversationExpiresAt(new Date(2024, 5, 10, 23, 59))).toEqual(expiry);
  expect(conversationExpiresAt(new Date(2024, 11, 31, 12))).toEqual(new Date(2025, 0, 15));
});

test('a conversation is open up to its expiry and closed after it', () => {
  const question = { updatedAt: new Date(2024, 5, 10, 12) };
  expect(conversationHasExpired(question, new Date(2024, 5, 25))).toBe(false);
  expect(conversationHasExpired(question, new Date(2024, 5, 25, 0, 0, 0, 1))).toBe(true);
});

test('a practice conversation never expires, nor does one without a date', () => {
  const practice = { updatedAt: new Date(2020, 0, 1), type: { isForVirtualPractice: true } };
  expect(conversationHasExpired(practice, new Date(2024, 0, 1))).toBe(false);
  expect(conversationHasExpired({}, new Date(2024, 0, 1))).toBe(false);
});
