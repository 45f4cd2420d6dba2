/*
 * Answers the support chat's calls and subscriptions, for users and for the agents who help them.
 * Methods check the caller and the input, then hand over to the chat and presence helpers or
 * update the chat record directly. Two flags carry a chat's state: `closed` ends the conversation,
 * and `ownerClosed` means that it's over for its owner as well, so a new one can take its place.
 * What only agents may do is wrapped in `forAdministrators` and merged into the exported objects.
 */
import type { SupportChatMethods, SupportChatPublications } from '../../model/contract/support-chat';
import { PlatformError } from '../../model/ddp/messages';
import type { Chat } from '../../model/records/chat';
import { isChatFile } from '../../model/rules/file-types';
import { newId } from '../../model/rules/new-id';
import { pick } from '../../model/rules/pick';
import { listedChats } from '../../model/rules/panel-lists';
import { ChatFeedbacks, MessageType } from '../../model/tables/chat';
import { sortedBy } from '../../model/rules/sort-order';
import { attentionFirst, currentChatOf } from '../../model/rules/support-chats';
import {
  RequestContext,
  forAdministrators,
  Handlers,
  isAdmin,
  notAllowed,
  PublicationHandlers,
  requireUser,
} from '../ddp/handlers';
import { date, fileContent, filledText, MEGABYTE, oneOf, optional, refused, text } from '../ddp/shapes';
import {
  addMessage,
  latestChatOf,
  markRead,
  openChat,
  requireChat,
  requireOwnChat,
} from '../support-chat/chats';
import { enterChat, leaveChat, setTyping } from '../support-chat/presence';

/**
 * Leaves out the messages and the owner's name, which nobody needs to count unread chats.
 */
const counted = (chat: Chat) => pick(chat, ['ownerType', 'closed', 'read', 'createdAt']);

const agentsName = optional(text());
const file = fileContent(10 * MEGABYTE);

/**
 * Kept apart from the users' methods so that one wrapper covers the whole group. The `Pick` at the
 * end lists the names, so that the parameters still get their types from the contract.
 */
const forAgents = forAdministrators({
  createChatByAdmin(call, userId) {
    const owner = call.users.get(userId);
    if (!owner) throw notAllowed();
    const current = currentChatOf(call.chats.find(), userId);
    if (current && !current.closed) return current._id;
    // The user's current chat was closed by an agent but not yet left by its owner. Setting
    // `ownerClosed` retires it, so that the new chat becomes the current one.
    if (current) call.chats.update(current._id, { ownerClosed: true });
    return openChat(call, owner, call.userId)._id;
  },
  deleteChatFile(call, chatId, at, fileId) {
    const { messages = [] } = requireChat(call, chatId);
    // Both index and id must match, so an outdated index can't hit another file. The check for an
    // empty `fileId` matters because a text message has none either, and two undefined values
    // would count as equal.
    if (!fileId || messages[at]?.fileId !== fileId) throw notAllowed();
    call.files.remove(`chats/${chatId}/${fileId}`);
    // The message keeps its place without the file. Removing it would shift the indexes by which
    // clients refer to later messages.
    call.chats.update(chatId, {
      messages: messages.map((message, index) =>
        index === at ? { ...message, fileId: undefined } : message,
      ),
    });
  },
  readChat({ chats }, chatId) {
    chats.update(chatId, { read: true });
  },
  unreadChat({ chats }, chatId) {
    chats.update(chatId, { read: false });
  },
  endChatByAdmin(call, chatId) {
    // Two agents may close the chat at the same time, but the user must be notified only once.
    if (requireChat(call, chatId).closed) throw new PlatformError(409, 'Chat-ul a fost închis între timp.');
    // Nothing is awaited between the check and this update, so the second of two agents finds the
    // chat closed. `ownerClosed` stays unset, which leaves the owner the chance to give feedback.
    call.chats.update(chatId, { closed: true });
  },
  getUserNotes({ users }, userId) {
    const { patientProfile, doctorProfile } = users.get(userId) ?? {};
    // A doctor's note is stored with the onboarding data, a patient's under `notes`. If an account
    // has both profiles, the doctor's counts, here and in `updateUserNotes`.
    const note = (doctorProfile ? doctorProfile.onboarding : patientProfile?.notes)?.note;
    return note ? { note } : undefined;
  },
  updateUserNotes({ users }, userId, written, _role, when) {
    const { patientProfile, doctorProfile } = users.get(userId) ?? {};
    // The input is checked before either profile is touched. The role sent by the client is
    // ignored, since the stored profile decides where the note goes.
    const notes = { note: optional(text())(written), noteUpdatedAt: date(when) };
    if (doctorProfile) {
      // Onboarding holds other data too, such as the status, so the note is merged into it. A
      // patient's `notes` are replaced as a whole.
      const onboarding = { ...doctorProfile.onboarding, ...notes };
      users.update(userId, { doctorProfile: { ...doctorProfile, onboarding } });
    } else if (patientProfile) {
      users.update(userId, { patientProfile: { ...patientProfile, notes } });
    } else throw new PlatformError(404, 'Contul nu mai există.');
  },
} satisfies Pick<
  Handlers<SupportChatMethods>,
  | 'createChatByAdmin'
  | 'deleteChatFile'
  | 'readChat'
  | 'unreadChat'
  | 'endChatByAdmin'
  | 'getUserNotes'
  | 'updateUserNotes'
>);

export const supportChatMethods = {
  ...forAgents,
  createChat(call) {
    const owner = requireUser(call);
    const agent = call.users.findOne((user) => isAdmin({ user }));
    // Reuses the current chat if there is one, and otherwise opens one with the first
    // administrator found. The result is the first member who isn't the owner, or undefined if
    // there's no such member.
    const { members = [] } = currentChatOf(call.chats.find(), owner._id) ?? openChat(call, owner, agent?._id);
    return members.find((id) => id !== owner._id);
  },
  createMessage(call, chatId, written, agentName) {
    addMessage(call, chatId, { type: MessageType.TEXT, text: filledText()(written) }, agentsName(agentName));
  },
  addFileToChat(call, chatId, content, type, agentName) {
    requireChat(call, chatId);
    if (!isChatFile(String(type))) throw refused();
    const bytes = file(content);
    const fileId = newId();
    // The message is added before the file is stored, so a message that's refused, for example
    // because the chat is closed, leaves no file without a message. The key must have the same
    // form as in `deleteChatFile`.
    addMessage(call, chatId, { type, fileId }, agentsName(agentName));
    call.files.put(`chats/${chatId}/${fileId}`, { type, bytes });
  },
  userIsTyping(call, chatId, typed) {
    requireChat(call, chatId);
    setTyping(call, chatId, optional(text())(typed));
  },
  userIsOnline(call, chatId, isOnline) {
    requireChat(call, chatId);
    // Leaving needs the connection's id, because presence belongs to a connection and not just to
    // a user.
    if (isOnline) enterChat(call, chatId);
    else leaveChat(call, call.connectionId, chatId);
  },
  readMessages: (call, chatId) => markRead(call, chatId),
  markMessageAsRead: (call, chatId, at) => markRead(call, chatId, at),
  endChatByOwner(call, chatId) {
    requireOwnChat(call, chatId);
    call.chats.update(chatId, { closed: true, ownerClosed: true });
  },
  addChatFeedback(call, chatId, label) {
    requireOwnChat(call, chatId);
    // Accepts only the labels in `ChatFeedbacks`. An unknown label throws before the update, so
    // the chat doesn't get closed by a failed call.
    const feedback = oneOf(ChatFeedbacks.map(({ label }) => label))(label);
    call.chats.update(chatId, { feedback, closed: true, ownerClosed: true });
  },
} satisfies Handlers<SupportChatMethods>;

export const supportChatPublications = {
  currentChat(call) {
    // Without a signed-in user or a current chat, the subscription succeeds with an empty list.
    const chat = call.userId && currentChatOf(call.chats.find(), call.userId);
    return { chats: chat ? [chat] : [] };
  },
  ...forAdministrators({
    chat: ({ chats }, chatId) => ({ chats: chats.find(({ _id }) => _id === chatId) }),
    unreadChats: ({ chats }) => ({
      chats: { records: chats.find(({ closed, read }) => !closed && !read), part: counted },
    }),
    chats({ chats, userId }, search, limit, ownerType, closed) {
      const found = chats.find(listedChats({ ownerType, closed, search }));
      // Sorting must come before the cut, or the limit could drop chats that need attention.
      return { chats: sortedBy(found, attentionFirst(userId)).slice(0, limit) };
    },
    // Users who never had a chat add nothing to the list, because `flatMap` drops the empty
    // arrays.
    currentUsersChats: (call: RequestContext, userIds) => ({
      chats: userIds.flatMap((id) => latestChatOf(call, id) ?? []),
    }),
    // Connections on which nobody is signed in have no `userId` and are skipped.
    connections: ({ connections }, userIds) => ({
      connections: connections.find(({ userId }) => userId && userIds.includes(userId)),
    }),
  } satisfies PublicationHandlers<Omit<SupportChatPublications, 'currentChat'>>),
} satisfies PublicationHandlers<SupportChatPublications>;
