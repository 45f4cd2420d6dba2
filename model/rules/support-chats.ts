import type { Chat } from '../records/chat';
import { newestFirst, sortedBy, SortOrder } from './sort-order';

/** Returns the time of the latest message. Without messages, the time when the chat was created. */
export function latestMessageTime({ messages = [], createdAt }: Chat): Date | undefined {
  const times = messages.flatMap((message) => message.createdAt?.getTime() ?? []);
  return times.length ? new Date(Math.max(...times)) : createdAt;
}

/** Sorts chats that need a support agent's attention before other chats, and older chats before newer ones. */
export function attentionFirst(agentId: string | null | undefined): SortOrder<Chat> {
  const isWaiting = ({ read, messages }: Chat) =>
    !read || !!messages?.some((message) => !message.read && message.userId !== agentId);
  return (chat) => [isWaiting(chat) ? 0 : 1, Number(chat.createdAt ?? 0)];
}

/** Returns the support chat that a user sees: the newest of the chats that the user hasn't ended. */
export function currentChatOf(chats: Iterable<Chat>, userId: string | null): Chat | undefined {
  const current = [...chats].filter(({ ownerId, ownerClosed }) => ownerId === userId && !ownerClosed);
  return sortedBy(current, newestFirst)[0];
}

/** Returns the support chat that a user sees, unless an agent has closed it. */
export function unclosedChatOf(chats: Iterable<Chat>, userId: string): Chat | undefined {
  const chat = currentChatOf(chats, userId);
  return chat?.closed ? undefined : chat;
}
