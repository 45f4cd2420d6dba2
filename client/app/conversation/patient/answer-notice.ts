import type { User } from '@model/records/user';
import { hearsBy } from '@model/rules/hears-by';

/** How the patient will hear of the answer: whoever wants no mails isn't promised one. */
export function answerNotice(user: User | undefined, byMail: string): string {
  const { marketingCommunicationOptions: consents = ['account'] } = user ?? {};
  if (consents.includes('account')) return byMail;
  return hearsBy(user) === 'sms'
    ? 'Te vom anunța prin SMS imediat ce primești un răspuns.'
    : 'Te vom anunța în notificările tale de pe Kelvora imediat ce primești un răspuns.';
}
