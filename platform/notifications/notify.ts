import type { NotificationChannels } from '../../model/contract/notifications';
import type { ConsentKey, UserNotifications } from '../../model/records/user';
import { phoneOf } from '../../model/rules/phone-of';
import {
  DEFAULT_EMAIL_NOTIFICATION_CTA_LABEL,
  DEFAULT_EMAIL_NOTIFICATION_SUBJECT,
} from '../../model/tables/limits';
import type { Backend } from '../backend';

export interface Notification {
  text: string;
  /** The app path to open. */
  link?: string | null;
  /** Of the mail. */
  subject?: string;
  /** What the mail's link reads. */
  linkLabel?: string;
  /** What it is about, for whoever reads the mail and asks. */
  reference?: string;
}

/** What a notification about a question opens. */
export const linkTo = (questionId: string) => ({
  link: `conversations/${questionId}`,
  linkLabel: 'Deschide conversația',
});

/** What users agree to be told by mail and SMS. */
export type NotificationTopic = 'dynamic' | 'account' | 'marketing';

function agreedChannels(topic: NotificationTopic, consents: ConsentKey[] = []): NotificationChannels {
  return { app: true, push: true, email: consents.includes(topic), sms: consents.includes(`${topic}-sms`) };
}

const withNewest = (
  { notifications = [], unAcknowledgedNotifications = 0 }: UserNotifications = {},
  { text, createdAt, link }: { text: string; createdAt: Date; link?: string },
): UserNotifications => ({
  notifications: [{ description: text, createdAt, viewed: false, link }, ...notifications],
  unAcknowledgedNotifications: unAcknowledgedNotifications + 1,
});

/** Tells a user something: on these channels, or on those that the user has agreed to for the topic. */
export function notifyUser(
  { users, outbox, rootUrl, now }: Backend,
  userId: string | null | undefined,
  { text, link: path, subject, linkLabel, reference }: Notification,
  by: NotificationTopic | NotificationChannels,
): void {
  const user = users.get(userId);
  if (!user) return;
  const channels = typeof by === 'string' ? agreedChannels(by, user.marketingCommunicationOptions) : by;
  const link = path?.replace(/^\//, '') || undefined;
  const address = link && rootUrl + link;
  const email = user.emails?.[0]?.address;
  const phone = phoneOf(user);

  if (channels.app) {
    const notifications = withNewest(user.notifications, { text, createdAt: now(), link });
    users.update(user._id, { notifications });
  }
  if (channels.push) outbox.send({ channel: 'push', to: user._id, text, link: address });
  if (channels.sms && phone) outbox.send({ channel: 'sms', to: phone, text, link: address });
  if (channels.email && email) {
    outbox.sendMail({
      to: email,
      subject: subject || DEFAULT_EMAIL_NOTIFICATION_SUBJECT,
      text: reference ? `${text}\n\nReferință: ${reference}` : text,
      link: address,
      linkLabel: address && (linkLabel || DEFAULT_EMAIL_NOTIFICATION_CTA_LABEL),
    });
  }
}
