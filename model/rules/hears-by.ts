import type { User } from '../records/user';
import { phoneOf } from './phone-of';

/** How news of the own questions reach a user outside the app, if they do: as agreed to, and where to is known. */
export function hearsBy(user: User | undefined): 'email' | 'sms' | undefined {
  const { emails, marketingCommunicationOptions: consents = [] } = user ?? {};
  if (emails?.[0]?.address && consents.includes('account')) return 'email';
  return phoneOf(user) && consents.includes('account-sms') ? 'sms' : undefined;
}
