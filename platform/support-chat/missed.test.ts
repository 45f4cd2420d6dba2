/*
 * Checks what happens to support messages that couldn't reach a user whose connection was lost.
 * Each test starts with a fresh platform, a patient and an agent who both have the same chat open,
 * and then reports one of the connections as dead. The outcome is read from the outbox and from
 * the chat's `read` mark.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Chat } from '../../model/records/chat';
import { createPlatform, LocalPlatform } from '../platform';
import { notifyOfMissedMessages } from './missed';

const SINCE = new Date('2026-05-04T10:00:00Z');
/**
 * One second before the limit, whereas the other messages are dated exactly at it and still count
 * as sent since then.
 */
const before = new Date(SINCE.getTime() - 1000);

let platform: LocalPlatform;
let chat: Chat;
const told = () => platform.services.outbox.messages.map(({ channel, to, text }) => [channel, to, text]);

beforeEach(() => {
  platform = createPlatform({ port: 0, clientFolder: 'dist/client' });
  const { users, chats, connections } = platform.data;
  users.insert({ _id: 'ana', roles: ['patient'], emails: [{ address: 'ana@example.org' }] });
  users.insert({ _id: 'agent', roles: ['admin'] });
  const message = { type: 'text' as const, read: false, createdAt: SINCE };
  // For the patient, only the question about the invoice counts as missed: the first message is
  // too old, the second is read and the last is her own.
  chat = chats.insert({
    ownerId: 'ana',
    read: true,
    closed: false,
    ownerClosed: false,
    messages: [
      { ...message, userId: 'agent', text: 'De ieri', createdAt: before },
      { ...message, userId: 'agent', text: 'Citit', read: true },
      { ...message, userId: 'agent', text: 'Ce număr are factura?' },
      { ...message, userId: 'ana', text: 'E urgent' },
    ],
  });
  // The connections have the same ids as their users, so the tests can pass 'ana' or 'agent' as
  // the connection id.
  for (const userId of ['ana', 'agent']) {
    connections.insert({ _id: userId, userId, online: true, openChats: { [chat._id]: userId } });
  }
});

test('a user who lost the connection is notified of the support messages that were sent meanwhile', () => {
  const { backend, data } = platform;
  // A second online connection means that the patient can still see the messages, so nothing is
  // sent.
  data.connections.insert({ _id: 'laptop', userId: 'ana', online: true });
  notifyOfMissedMessages(backend, 'ana', SINCE);
  expect(told()).toEqual([]);

  data.connections.remove('laptop');
  notifyOfMissedMessages(backend, 'ana', SINCE);
  const text = 'Ai un mesaj nou: Ce număr are factura?';
  expect(told()).toEqual([
    ['email', 'ana@example.org', text],
    ['push', 'ana', text],
  ]);

  // A lost connection that wasn't marked as online causes no notification.
  data.connections.update('ana', { online: undefined });
  notifyOfMissedMessages(backend, 'ana', SINCE);
  // The outbox isn't emptied within a test, so these two are the messages from the previous call.
  expect(told()).toHaveLength(2);
});

test('a support chat becomes unread if a message could not be delivered to the agent', () => {
  // The agent missed the patient's message in a chat that someone else owns, so the chat turns
  // unread, but the agent gets no message.
  notifyOfMissedMessages(platform.backend, 'agent', SINCE);
  expect(platform.data.chats.get(chat._id)!.read).toBe(false);
  expect(told()).toEqual([]);
});
