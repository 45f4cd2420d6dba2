import type { ChatFeedback } from '../tables/chat';
import type { PictureReference } from './picture';

/** A support chat. The owner is the user who gets help. */
export interface Chat {
  _id: string;
  ownerId?: string;
  ownerType?: 'patient' | 'doctor';
  ownerName?: string;
  ownerEmail?: string;
  ownerAvatar?: PictureReference | null;
  /** User ids, including the owner's. */
  members?: string[];
  /** Oldest first. */
  messages?: ChatMessage[];
  read?: boolean;
  closed?: boolean;
  ownerClosed?: boolean;
  feedback?: ChatFeedback;
  /** The keys are the ids of users who have the chat open. */
  onlineUsers?: Partial<Record<string, boolean>>;
  /** The keys are user ids, the values the texts that these users are typing. */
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
  agentName?: string;
  chatId?: string;
}
