import type { ConsentKey, User } from '../records/user';
import { phoneOf } from './phone-of';

/** Returns the user's consents. Until users choose, they receive e-mails about their account. */
export const notificationConsentsOf = (user: User | undefined): readonly ConsentKey[] =>
  user?.marketingCommunicationOptions ?? ['account'];

/** Returns how to send messages about the account. Undefined without the user's consent or contact details. */
export function notificationChannelOf(user: User | undefined): 'email' | 'sms' | undefined {
  const consents = notificationConsentsOf(user);
  if (user?.emails?.[0]?.address && consents.includes('account')) return 'email';
  return phoneOf(user) && consents.includes('account-sms') ? 'sms' : undefined;
}
