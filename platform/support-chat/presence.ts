/*
 * Tracks who is present and typing in a support chat. Each connection lists its open chats, and
 * each chat lists its online users, so entering and leaving have to change both records.
 */
import type { RequestContext } from '../ddp/handlers';
import type { Backend } from '../backend';

type Records = Pick<Backend, 'chats' | 'connections'>;

const without = <T>(entries: Partial<Record<string, T>> | undefined, key: string) =>
  Object.fromEntries(Object.entries(entries ?? {}).filter(([name]) => name !== key));

export function enterChat(
  { chats, connections, connectionId, userId }: RequestContext,
  chatId: string,
): void {
  // The connection may have ended before this method call ran.
  if (!userId || !chats.get(chatId) || !connections.get(connectionId)) return;
  // Stores the user's id with the chat, so that leaveChat can find out who entered from the
  // connection alone.
  connections.update(connectionId, ({ openChats }) => ({ openChats: { ...openChats, [chatId]: userId } }));
  chats.update(chatId, ({ onlineUsers }) => ({ onlineUsers: { ...onlineUsers, [userId]: true } }));
}

/** Marks the user as absent, unless the user has the chat open on another connection. */
export function leaveChat({ chats, connections }: Records, connectionId: string, chatId: string): void {
  const userId = connections.get(connectionId)?.openChats?.[chatId];
  if (!userId) return;
  connections.update(connectionId, ({ openChats }) => ({ openChats: without(openChats, chatId) }));
  // Works only after the update above. Otherwise this connection would still match and the user
  // would stay present.
  if (connections.findOne(({ openChats }) => openChats?.[chatId] === userId)) return;
  chats.update(chatId, ({ onlineUsers, typingUsers }) => ({
    onlineUsers: without(onlineUsers, userId),
    typingUsers: without(typingUsers, userId),
  }));
}

/**
 * Goes through a list of keys taken beforehand, as leaveChat changes `openChats` during the loop.
 */
export function leaveAllChats(records: Records, connectionId: string): void {
  const { openChats = {} } = records.connections.get(connectionId) ?? {};
  for (const chatId of Object.keys(openChats)) leaveChat(records, connectionId, chatId);
}

export function setTyping({ chats, userId }: RequestContext, chatId: string, text: string | undefined): void {
  // Ignores users who aren't present, so no typing entry appears after they have left. An empty
  // text removes the entry.
  if (!userId || !chats.get(chatId)?.onlineUsers?.[userId]) return;
  chats.update(chatId, ({ typingUsers }) => ({
    typingUsers: text ? { ...typingUsers, [userId]: text } : without(typingUsers, userId),
  }));
}
