import type { Chat } from '../records/chat';
import type { SortOrder } from './sort-order';

/** When something was written last, or else when the chat began. */
export function latestMessageTime({ messages = [], createdAt }: Chat): Date | undefined {
  const times = messages.flatMap((message) => message.createdAt?.getTime() ?? []);
  return times.length ? new Date(Math.max(...times)) : createdAt;
}

/** Orders chats for an agent: those that wait for one come first, and then the older. */
export function attentionFirst(agentId: string | null | undefined): SortOrder<Chat> {
  const isWaiting = ({ read, messages }: Chat) =>
    !read || !!messages?.some((message) => !message.read && message.userId !== agentId);
  return (chat) => [isWaiting(chat) ? 0 : 1, Number(chat.createdAt ?? 0)];
}
