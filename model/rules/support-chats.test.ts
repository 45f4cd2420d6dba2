/*
 * Checks which chats agents see first, which time counts as a chat's latest activity, and which
 * chat a user gets to see. The times are hours of a single day, so their order can be read from
 * the numbers.
 */
import { expect, test } from 'vitest';
import { sortedBy } from './sort-order';
import { attentionFirst, currentChatOf, latestMessageTime } from './support-chats';

const at = (hour: number) => new Date(2026, 0, 1, hour);

test('unread support chats come before read chats, and older chats before newer ones', () => {
  // The first chat is the oldest, yet it must come last: its only unread message was written by
  // the agent who is looking. One chat has no `messages` at all, which must not fail.
  const chats = [
    { _id: 'own unread answer', read: true, createdAt: at(7), messages: [{ userId: 'agent', read: false }] },
    { _id: 'unread, later', read: false, createdAt: at(10), messages: [] },
    { _id: 'unread', read: false, createdAt: at(9) },
    { _id: 'unread message', read: true, createdAt: at(8), messages: [{ userId: 'owner', read: false }] },
  ];
  expect(sortedBy(chats, attentionFirst('agent')).map(({ _id }) => _id)).toEqual([
    'unread message',
    'unread',
    'unread, later',
    'own unread answer',
  ]);
});

test('a chat without messages uses its creation time as the time of the latest message', () => {
  // The latest message stands in the middle, so taking the last one would fail.
  const messages = [{ createdAt: at(3) }, { createdAt: at(5) }, { createdAt: at(4) }];
  expect(latestMessageTime({ _id: 'x', createdAt: at(1), messages })).toEqual(at(5));
  expect(latestMessageTime({ _id: 'x', createdAt: at(1), messages: [] })).toEqual(at(1));
  // A message without a time is skipped, which leaves the creation time.
  expect(latestMessageTime({ _id: 'x', createdAt: at(1), messages: [{ userId: 'a' }] })).toEqual(at(1));
});

test('a user sees the newest chat that the user hasn’t ended, even if an agent has closed it', () => {
  // Two chats are newer than the expected one, but one was ended by its owner and the other
  // belongs to someone else.
  const chats = [
    { _id: 'older', ownerId: 'me', createdAt: at(1) },
    { _id: 'newest', ownerId: 'me', createdAt: at(3), closed: true },
    { _id: 'old', ownerId: 'me', createdAt: at(2) },
    { _id: 'ended', ownerId: 'me', createdAt: at(4), ownerClosed: true },
    { _id: 'another user’s', ownerId: 'other', createdAt: at(5) },
  ];
  expect(currentChatOf(chats, 'me')?._id).toBe('newest');
});
