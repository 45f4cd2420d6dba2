import type { User } from '@model/records/user';
import { notificationConsentsOf, notificationChannelOf } from '@model/rules/notification-consents';

/** Tells patients how they will hear about an answer. Returns `byMail` if they have allowed e-mails. */
export function answerNotice(user: User | undefined, byMail: string): string {
  if (notificationConsentsOf(user).includes('account')) return byMail;
  return notificationChannelOf(user) === 'sms'
    ? 'Te vom anunța prin SMS imediat ce primești un răspuns.'
    : 'Te vom anunța în notificările tale de pe Kelvora imediat ce primești un răspuns.';
}
