import type { Chat } from '../records/chat';
import type { ChatFeedback } from '../tables/chat';

/** In support chats, users write to support agents, who are administrators. */
export interface SupportChatMethods {
  /** Opens the user's support chat. Returns the id of the support agent to notify, if any. */
  createChat(): string | undefined;
  createChatByAdmin(userId: string): string;
  /** Only support agents send an `agentName`. */
  createMessage(chatId: string, text: string, agentName?: string | null): void;
  /** `content` is the file in Base64. */
  addFileToChat(chatId: string, content: string, type: string, agentName?: string | null): void;
  /** Deletes the file, but not the message that contained the file. */
  deleteChatFile(chatId: string, messageIndex: number, fileId: string): void;

  userIsTyping(chatId: string, text?: string): void;
  userIsOnline(chatId: string, isOnline: boolean): void;
  readMessages(chatId: string): void;
  markMessageAsRead(chatId: string, messageIndex: number): void;
  readChat(chatId: string): void;
  unreadChat(chatId: string): void;

  endChatByAdmin(chatId: string): void;
  endChatByOwner(chatId: string): void;
  addChatFeedback(chatId: string, feedback: ChatFeedback): void;

  getUserNotes(userId: string): { note: string } | undefined;
  updateUserNotes(userId: string, note: string | null, role: Chat['ownerType'], date: Date): void;
}

export interface SupportChatPublications {
  currentChat(): void;
  /** Only support agents can subscribe to `chat` and the subscriptions below it. */
  chat(chatId: string): void;
  unreadChats(): void;
  /** Chats that need a support agent's attention come first. */
  chats(
    search: string | null | undefined,
    limit: number,
    ownerType: Chat['ownerType'],
    closed: boolean,
  ): void;
  currentUsersChats(userIds: readonly string[]): void;
  connections(userIds: readonly string[]): void;
}
