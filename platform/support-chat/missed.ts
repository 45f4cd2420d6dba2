import type { ChatMessage } from '../../model/records/chat';
import { currentChatOf } from '../../model/rules/support-chats';
import { MessageType } from '../../model/tables/chat';
import type { Backend } from '../backend';
import { supportNewsIn } from '../notifications/messages';
import { languageOfUser, notifyUser } from '../notifications/notify';

/** Notifies users of the chat messages that they missed. Run this before removing their dead connection. */
export function notifyOfMissedMessages(backend: Backend, connectionId: string, since: Date): void {
  const { chats, connections, users } = backend;
  const { userId, online, openChats = {} } = connections.get(connectionId) ?? {};
  const user = users.get(userId);
  if (!user || !online) return;
  const isMissed = ({ userId: writer, read, createdAt }: ChatMessage) =>
    !read && writer !== user._id && !!createdAt && createdAt >= since;

  // Mark the chat as unread, so that all support agents see that the user is waiting.
  for (const { _id, ownerId, messages } of chats.find(({ _id }) => !!openChats[_id])) {
    if (ownerId !== user._id && messages?.some(isMissed)) chats.update(_id, { read: false });
  }

  const isElsewhere = connections.findOne(
    (other) => other._id !== connectionId && other.userId === user._id && !!other.online,
  );
  if (isElsewhere) return;
  for (const { type, text } of currentChatOf(backend.chats.find(), user._id)?.messages?.filter(isMissed) ??
    []) {
    const news = type === MessageType.TEXT ? `Ai un mesaj nou: ${text}` : 'Ai un mesaj tip fișier nou';
    const notification = { text: supportNewsIn(languageOfUser(user), news), link: 'help/chat' };
    notifyUser(backend, user._id, notification, { push: true, email: true });
  }
}
