import type { ChatFeedback } from '../tables/chat';
import type { PictureReference } from './picture';

/** A support-chat conversation. Once an agent has closed it, the owner closes it too to open a new one. */
export interface Chat {
  _id: string;
  ownerId?: string;
  ownerType?: 'patient' | 'doctor';
  ownerName?: string;
  ownerEmail?: string;
  ownerAvatar?: PictureReference | null;
  /** User ids, the owner's among them. */
  members?: string[];
  /** Oldest first. */
  messages?: ChatMessage[];
  /** An agent has read the chat. */
  read?: boolean;
  closed?: boolean;
  ownerClosed?: boolean;
  feedback?: ChatFeedback;
  /** Who has the chat open now, by user id. */
  onlineUsers?: Partial<Record<string, boolean>>;
  /** What each member is typing now, by user id. */
  typingUsers?: Partial<Record<string, string>>;
  createdAt?: Date;
}

export interface ChatMessage {
  userId?: string;
  text?: string;
  /** "text", or the MIME type of the attached file. */
  type?: string;
  fileId?: string;
  createdAt?: Date;
  read?: boolean;
  /** The agent's chosen name; only agents' messages carry one. */
  agentName?: string;
  chatId?: string;
}
