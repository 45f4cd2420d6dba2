import type { ConsentKey, User } from '../records/user';
import { phoneOf } from './phone-of';

/** What the user is told outside the app. Who hasn't chosen yet hears of the own account by mail. */
export const notificationConsentsOf = (user: User | undefined): readonly ConsentKey[] =>
  user?.marketingCommunicationOptions ?? ['account'];

/** How news of the own questions reach a user outside the app, if they do: as agreed to, and where to is known. */
export function notificationChannelOf(user: User | undefined): 'email' | 'sms' | undefined {
  const consents = notificationConsentsOf(user);
  if (user?.emails?.[0]?.address && consents.includes('account')) return 'email';
  return phoneOf(user) && consents.includes('account-sms') ? 'sms' : undefined;
}
