import type { RequestContext } from '../ddp/handlers';
import type { Backend } from '../backend';

type Records = Pick<Backend, 'chats' | 'connections'>;

const without = <T>(entries: Partial<Record<string, T>> | undefined, key: string) =>
  Object.fromEntries(Object.entries(entries ?? {}).filter(([name]) => name !== key));

/** Notes that the caller has the chat open, until `leaveChat`, a logout or the connection's end. */
export function enterChat(
  { chats, connections, connectionId, userId }: RequestContext,
  chatId: string,
): void {
  // A connection that has ended by now enters nothing.
  if (!userId || !chats.get(chatId) || !connections.get(connectionId)) return;
  connections.update(connectionId, ({ openChats }) => ({ openChats: { ...openChats, [chatId]: userId } }));
  chats.update(chatId, ({ onlineUsers }) => ({ onlineUsers: { ...onlineUsers, [userId]: true } }));
}

/** Whoever has the chat open in another window too is still there. */
export function leaveChat({ chats, connections }: Records, connectionId: string, chatId: string): void {
  const userId = connections.get(connectionId)?.openChats?.[chatId];
  if (!userId) return;
  connections.update(connectionId, ({ openChats }) => ({ openChats: without(openChats, chatId) }));
  if (connections.findOne(({ openChats }) => openChats?.[chatId] === userId)) return;
  chats.update(chatId, ({ onlineUsers, typingUsers }) => ({
    onlineUsers: without(onlineUsers, userId),
    typingUsers: without(typingUsers, userId),
  }));
}

export function leaveAllChats(records: Records, connectionId: string): void {
  const { openChats = {} } = records.connections.get(connectionId) ?? {};
  for (const chatId of Object.keys(openChats)) leaveChat(records, connectionId, chatId);
}

/** What someone who has the chat open has typed so far. */
export function setTyping({ chats, userId }: RequestContext, chatId: string, text: string | undefined): void {
  if (!userId || !chats.get(chatId)?.onlineUsers?.[userId]) return;
  chats.update(chatId, ({ typingUsers }) => ({
    typingUsers: text ? { ...typingUsers, [userId]: text } : without(typingUsers, userId),
  }));
}
