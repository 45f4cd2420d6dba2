import type { Chat } from '../records/chat';
import type { ChatFeedback } from '../tables/chat';

/** In support chats, users write to support agents, who are administrators. */
export interface SupportChatMethods {
  /** Opens a support chat, unless the user has an open one. Returns the id of the support agent to notify, if any. */
  createChat(): string | undefined;
  createChatByAdmin(userId: string): string;
  /** Only support agents send an `agentName`. */
  createMessage(chatId: string, text: string, agentName?: string | null): void;
  /** `content` is the file in Base64. */
  addFileToChat(chatId: string, content: string, type: string, agentName?: string | null): void;
  /** Deletes the file, but not the message that contained the file. */
  deleteChatFile(chatId: string, messageIndex: number, fileId: string): void;

  /** `text` is the user's unsent text, missing if the user isn't typing. */
  userIsTyping(chatId: string, text?: string): void;
  /** Sets whether the user has the chat open. */
  userIsOnline(chatId: string, isOnline: boolean): void;
  readMessages(chatId: string): void;
  markMessageAsRead(chatId: string, messageIndex: number): void;
  /** Marks the chat as read by a support agent. */
  readChat(chatId: string): void;
  unreadChat(chatId: string): void;

  endChatByAdmin(chatId: string): void;
  endChatByOwner(chatId: string): void;
  addChatFeedback(chatId: string, feedback: ChatFeedback): void;

  getUserNotes(userId: string): { note: string } | undefined;
  updateUserNotes(userId: string, note: string | null, role: Chat['ownerType'], date: Date): void;
}

export interface SupportChatPublications {
  /** The user's support chat, until the user closes the chat. */
  currentChat(): void;
  /** Only support agents can subscribe to `chat` and the subscriptions below it. */
  chat(chatId: string): void;
  /** The open chats that are marked as unread for support agents. */
  unreadChats(): void;
  /** Chats that need a support agent's attention come first. */
  chats(
    search: string | null | undefined,
    limit: number,
    ownerType: Chat['ownerType'],
    closed: boolean,
  ): void;
  /** For each user, the open chat, or else the latest chat. */
  currentUsersChats(userIds: readonly string[]): void;
  connections(userIds: readonly string[]): void;
}
