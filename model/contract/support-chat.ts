import type { Chat } from '../records/chat';
import type { ChatFeedback } from '../tables/chat';

/** Help from a person: users write to agents, who are administrators. Messages are named by their place in the chat. */
export interface SupportChatMethods {
  /** Opens the caller's chat, if there is none yet. Yields the agent to notify, if there is one. */
  createChat(): string | undefined;
  /** Opens a chat for the user, and yields its id. */
  createChatByAdmin(userId: string): string;
  /** Agents sign what they write. */
  createMessage(chatId: string, text: string, agentName?: string | null): void;
  /** The content comes in Base64. */
  addFileToChat(chatId: string, content: string, type: string, agentName?: string | null): void;
  /** For agents. The message stays, without its file. */
  deleteChatFile(chatId: string, messageIndex: number, fileId: string): void;

  /** What the caller has typed and not sent; nothing once it is sent or gone. */
  userIsTyping(chatId: string, text?: string): void;
  /** The caller has the chat open, until told otherwise or until the connection ends. */
  userIsOnline(chatId: string, isOnline: boolean): void;
  /** Marks as read what the other side wrote. */
  readMessages(chatId: string): void;
  markMessageAsRead(chatId: string, messageIndex: number): void;
  /** For agents: whether one of them has read the chat. */
  readChat(chatId: string): void;
  unreadChat(chatId: string): void;

  endChatByAdmin(chatId: string): void;
  /** The owner can open a new chat afterwards. */
  endChatByOwner(chatId: string): void;
  /** Ends the chat for its owner too. */
  addChatFeedback(chatId: string, feedback: ChatFeedback): void;

  /** What administrators have noted about a user, if anything. */
  getUserNotes(userId: string): { note: string } | undefined;
  updateUserNotes(userId: string, note: string | null, role: Chat['ownerType'], date: Date): void;
}

export interface SupportChatPublications {
  /** The caller's chat, until the caller ends it. */
  currentChat(): void;
  /** All others are for agents. */
  chat(chatId: string): void;
  /** The open chats that no agent has read. */
  unreadChats(): void;
  /** Those that no agent has read come first, then the oldest. */
  chats(
    search: string | null | undefined,
    limit: number,
    ownerType: Chat['ownerType'],
    closed: boolean,
  ): void;
  /** One chat of each of these users who has any: the open one, else the latest. */
  currentUsersChats(userIds: readonly string[]): void;
  connections(userIds: readonly string[]): void;
}
