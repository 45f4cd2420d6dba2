import type { Chat } from '../records/chat';
import type { ChatFeedback } from '../tables/chat';

/** Users chat with agents, who are administrators. `messageIndex` is a message's position in the chat. */
export interface SupportChatMethods {
  /** Opens a chat for the caller, unless a chat is open. Returns the id of the agent to notify, if any. */
  createChat(): string | undefined;
  createChatByAdmin(userId: string): string;
  /** Only agents send an `agentName`. */
  createMessage(chatId: string, text: string, agentName?: string | null): void;
  /** `content` is the file in Base64. */
  addFileToChat(chatId: string, content: string, type: string, agentName?: string | null): void;
  /** Deletes the file. Its message stays in the chat. */
  deleteChatFile(chatId: string, messageIndex: number, fileId: string): void;

  /** `text` is what the caller has typed but not sent. Without `text`, the caller isn't typing. */
  userIsTyping(chatId: string, text?: string): void;
  /** Sets whether the caller has the chat open on this connection. */
  userIsOnline(chatId: string, isOnline: boolean): void;
  readMessages(chatId: string): void;
  markMessageAsRead(chatId: string, messageIndex: number): void;
  /** Marks the chat as read by an agent. */
  readChat(chatId: string): void;
  unreadChat(chatId: string): void;

  endChatByAdmin(chatId: string): void;
  endChatByOwner(chatId: string): void;
  addChatFeedback(chatId: string, feedback: ChatFeedback): void;

  getUserNotes(userId: string): { note: string } | undefined;
  updateUserNotes(userId: string, note: string | null, role: Chat['ownerType'], date: Date): void;
}

export interface SupportChatPublications {
  /** The caller's chat, until the caller closes it. */
  currentChat(): void;
  /** Only agents can subscribe to this publication and those below. */
  chat(chatId: string): void;
  /** The open chats that no agent has read. */
  unreadChats(): void;
  /** Chats that need an agent's attention come before other chats, and older chats before newer ones. */
  chats(
    search: string | null | undefined,
    limit: number,
    ownerType: Chat['ownerType'],
    closed: boolean,
  ): void;
  /** One chat for each user: the open chat, or else the latest. */
  currentUsersChats(userIds: readonly string[]): void;
  connections(userIds: readonly string[]): void;
}
