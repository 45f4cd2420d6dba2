import type { NotificationMethods, NotificationPublications } from '../../model/contract/notifications';
import { isWaitingFor } from '../../model/rules/listed-questions';
import { allConsentKeys } from '../../model/tables/notification-options';
import { isDoctorOf } from '../../model/rules/question-doctors';
import { Handlers, PublicationHandlers, requireOwnOrAdmin, requireRole, requireUser } from '../ddp/handlers';

export const notificationMethods: Handlers<NotificationMethods> = {
  assignedQuestionsCount(call) {
    const { _id } = requireRole(call, 'doctor');
    return call.questions.find((question) => isWaitingFor(question, _id)).length;
  },
  acknowledgeNotifications(call) {
    const { _id, notifications } = requireUser(call);
    if (!notifications?.unAcknowledgedNotifications) return;
    call.users.update(_id, { notifications: { ...notifications, unAcknowledgedNotifications: 0 } });
  },
  viewNotification(call, index) {
    const { _id, notifications } = requireUser(call);
    const list = notifications?.notifications?.map((notification, at) =>
      at === index ? { ...notification, viewed: true } : notification,
    );
    if (list) call.users.update(_id, { notifications: { ...notifications, notifications: list } });
  },
  currentDoctorCanViewConversation(call, questionId) {
    const { _id } = requireRole(call, 'doctor');
    const question = call.questions.get(questionId);
    return !!question && isDoctorOf(question, _id);
  },
  getVirtualPracticeUsernameByDoctorId({ users }, doctorId) {
    const practice = users.get(doctorId)?.doctorProfile?.virtualPractice;
    return practice?.enabled ? practice.username : undefined;
  },
  updateMarketingCommunicationOptions(call, userId, options) {
    const { _id } = requireOwnOrAdmin(call, userId);
    call.users.update(_id, {
      marketingCommunicationOptions: options.filter((key) => allConsentKeys.includes(key)),
    });
  },
};

export const notificationPublications: PublicationHandlers<NotificationPublications> = {
  currentChat: ({ chats, userId }) => ({
    chats: chats.find(({ ownerId, ownerClosed }) => !!userId && ownerId === userId && !ownerClosed).slice(-1),
  }),
  unreadChats(call) {
    requireRole(call, 'admin');
    return { chats: call.chats.find(({ closed, read }) => !closed && !read) };
  },
};
