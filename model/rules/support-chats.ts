import type { Chat } from '../records/chat';

/** When something was written last, or else when the chat began. */
export const latestMessageTime = ({ messages, createdAt }: Chat): Date | undefined =>
  messages?.length
    ? new Date(Math.max(...messages.map((message) => Number(message.createdAt ?? 0))))
    : createdAt;

/** Orders chats for an agent: those that wait for one come first, and then the older. */
export function attentionFirst(agentId: string | null): (a: Chat, b: Chat) => number {
  const isWaiting = ({ read, messages }: Chat) =>
    !read || !!messages?.some((message) => !message.read && message.userId !== agentId);
  return (a, b) =>
    Number(isWaiting(b)) - Number(isWaiting(a)) || Number(a.createdAt ?? 0) - Number(b.createdAt ?? 0);
}
