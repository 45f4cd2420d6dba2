/*
 * Creates support chats, controls who may use them and changes their messages. The functions that
 * act for a caller get the chat through requireChat, so the access check comes before any change.
 * Each change writes a new message array to the record and leaves the old one as it was.
 */
import type { Chat, ChatMessage } from '../../model/records/chat';
import type { User } from '../../model/records/user';
import type { Backend } from '../backend';
import { sortedBy, newestFirst } from '../../model/rules/sort-order';
import { currentChatOf } from '../../model/rules/support-chats';
import { RequestContext, isAdmin, notAllowed, requireUser } from '../ddp/handlers';
import { PlatformError } from '../../model/ddp/messages';

/**
 * Prefers the user's current chat and falls back to the newest one they own. The result is
 * undefined if they have none.
 */
export const latestChatOf = ({ chats }: Pick<Backend, 'chats'>, userId: string): Chat | undefined =>
  currentChatOf(chats.find(), userId) ??
  sortedBy(
    chats.find(({ ownerId }) => ownerId === userId),
    newestFirst,
  )[0];

/**
 * A user with both profiles is treated as a doctor, in the name and picture as well as in the
 * type. A user without a profile can't open a chat.
 */
export function openChat({ chats, now }: Backend, owner: User, agentId: string | undefined): Chat {
  const profile = owner.doctorProfile ?? owner.patientProfile;
  if (!profile) throw notAllowed();
  return chats.insert({
    ownerId: owner._id,
    ownerType: owner.doctorProfile ? 'doctor' : 'patient',
    ownerName: `${profile.firstName} ${profile.lastName}`,
    ownerEmail: owner.emails?.[0]?.address,
    ownerAvatar: profile.profilePicture,
    members: agentId ? [owner._id, agentId] : [owner._id],
    messages: [],
    read: false,
    closed: false,
    ownerClosed: false,
    onlineUsers: {},
    typingUsers: {},
    createdAt: now(),
  });
}

export function requireChat(call: RequestContext, chatId: string): Chat {
  const { _id } = requireUser(call);
  const chat = call.chats.get(chatId);
  // A missing chat and a forbidden one give the same error, so a caller can't find out which ids
  // exist.
  if (!chat || (chat.ownerId !== _id && !isAdmin(call))) throw notAllowed();
  return chat;
}

export function requireOwnChat(call: RequestContext, chatId: string): Chat {
  const chat = requireChat(call, chatId);
  // Admins pass requireChat for any chat, so this second check is what limits the call to the
  // owner.
  if (chat.ownerId !== call.userId) throw notAllowed();
  return chat;
}

export function addMessage(
  call: RequestContext,
  chatId: string,
  content: Pick<ChatMessage, 'type' | 'text' | 'fileId'>,
  agentName: string | undefined,
): void {
  const { ownerId, closed, read, onlineUsers, members = [], messages = [] } = requireChat(call, chatId);
  // The id is certain here, because requireChat has already thrown if nobody is signed in.
  const userId = call.userId!;
  if (closed) throw new PlatformError(403, 'Conversația a fost încheiată');
  const isOwner = userId === ownerId;
  // Anyone in `onlineUsers` other than the owner counts as an agent.
  const isAgentHere = Object.keys(onlineUsers ?? {}).some((id) => id !== ownerId);
  const message: ChatMessage = {
    ...content,
    chatId,
    userId,
    agentName: isOwner ? undefined : agentName,
    createdAt: call.now(),
    read: false,
  };
  call.chats.update(chatId, {
    messages: [...messages, message],
    members: members.includes(userId) ? members : [...members, userId],
    // A message from the user makes the chat unread, unless a support agent has the chat open.
    read: read && (!isOwner || isAgentHere),
  });
}

/** Marks the other side's messages as read: all of them, or only the message at index `at`. */
export function markRead(call: RequestContext, chatId: string, at?: number): void {
  const { ownerId, messages = [] } = requireChat(call, chatId);
  const isOwner = call.userId === ownerId;
  // Picks the messages from the other side. For the owner, a message by anyone else qualifies,
  // while any agent marks only what the owner wrote. `at` is compared with undefined because index
  // 0 is valid.
  const isMarked = ({ userId, read }: ChatMessage, index: number) =>
    !read && (userId === ownerId) !== isOwner && (at === undefined || at === index);
  // Skips the update if nothing would change, for example if `at` is out of range.
  if (!messages.some(isMarked)) return;
  call.chats.update(chatId, {
    messages: messages.map((message, index) =>
      isMarked(message, index) ? { ...message, read: true } : message,
    ),
  });
}
