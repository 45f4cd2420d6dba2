/*
 * Keeps users' notifications and notification choices, tells doctors which questions concern them,
 * and passes messages between support and users. Methods that change a user's own data take the
 * account from the signed-in caller; where an id is sent along, it must be the caller's own unless
 * an administrator asks. Sending a message has two separate paths, one for administrators, who
 * write the text, and one for everyone else, who can only trigger a standard text.
 */
import type { NotificationMethods } from '../../model/contract/notifications';
import { PlatformError } from '../../model/ddp/messages';
import { isWaitingFor } from '../../model/rules/awaited-answers';
import { allConsentKeys } from '../../model/tables/notification-options';
import { isDoctorOf } from '../../model/rules/question-doctors';
import { Handlers, isAdmin, notAllowed, requireOwnOrAdmin, requireRole, requireUser } from '../ddp/handlers';
import { bool, optional, record, text } from '../ddp/shapes';
import { supportNewsIn } from '../notifications/messages';
import { languageOfUser, notifyUser } from '../notifications/notify';
import { agentNews } from '../support-chat/agent-news';
import { latestChatOf } from '../support-chat/chats';

export const notificationChannels = record({
  app: optional(bool),
  push: optional(bool),
  email: optional(bool),
  sms: optional(bool),
});
const optionalText = optional(text());

export const notificationMethods = {
  assignedQuestionsCount(call) {
    const { _id } = requireRole(call, 'doctor');
    return call.questions.find((question) => isWaitingFor(question, _id)).length;
  },
  acknowledgeNotifications(call) {
    const { _id, notifications } = requireUser(call);
    // With a count of zero or none there is nothing to reset, so the record isn't written.
    if (!notifications?.unAcknowledgedNotifications) return;
    call.users.update(_id, { notifications: { ...notifications, unAcknowledgedNotifications: 0 } });
  },
  viewNotification(call, index) {
    const { _id, notifications } = requireUser(call);
    const list = notifications?.notifications ?? [];
    // An item is identified by its position alone. An index outside the list matches nothing, and
    // the same items are stored again.
    const changed = list.map((each, at) => (at === index ? { ...each, viewed: true } : each));
    call.users.update(_id, { notifications: { ...notifications, notifications: changed } });
  },
  currentDoctorCanViewConversation(call, questionId) {
    const { _id } = requireRole(call, 'doctor');
    const question = call.questions.get(questionId);
    return !!question && isDoctorOf(question, _id);
  },
  getVirtualPracticeUsernameByDoctorId({ users }, doctorId) {
    const practice = users.get(doctorId)?.doctorProfile?.virtualPractice;
    // An unknown doctor, a missing practice and a disabled one all give undefined, so a caller
    // can't tell these cases apart.
    return practice?.enabled ? practice.username : undefined;
  },
  updateMarketingCommunicationOptions(call, userId, options) {
    const { _id } = requireOwnOrAdmin(call, userId);
    // The new list replaces the old one completely, so a choice that is left out is withdrawn.
    call.users.update(_id, {
      marketingCommunicationOptions: options.filter((key) => allConsentKeys.includes(key)),
    });
  },
  sendPlatformNotification(call, userId, message, link, channels, subject, linkLabel, reference) {
    const { _id } = requireUser(call);
    const user = call.users.get(userId);
    if (!isAdmin(call)) {
      const chat = latestChatOf(call, _id);
      if (!user) return;
      // The recipient must be an administrator and also a member of the caller's latest chat.
      // Membership of an older chat isn't enough.
      if (!isAdmin({ user }) || !chat?.members?.includes(user._id)) throw notAllowed();
      // Use a standard text, because the user's own text would look like an official message.
      const { notification, channels } = agentNews(chat);
      return notifyUser(call, user._id, notification, channels);
    }
    if (!user) throw new PlatformError(404, 'Contul nu mai există.');
    // The user must be known by now, because the account's language decides how the introduction
    // of the message is worded.
    const notification = {
      text: supportNewsIn(languageOfUser(user), text()(message)),
      link: optionalText(link),
      subject: optionalText(subject),
      linkLabel: optionalText(linkLabel),
      reference: optionalText(reference),
    };
    notifyUser(call, user._id, notification, notificationChannels(channels));
  },
} satisfies Handlers<NotificationMethods>;
