import type { User } from '@model/records/user';
import { consentsOf, hearsBy } from '@model/rules/hears-by';

/** How the patient will hear of the answer: whoever wants no mails isn't promised one. */
export function answerNotice(user: User | undefined, byMail: string): string {
  if (consentsOf(user).includes('account')) return byMail;
  return hearsBy(user) === 'sms'
    ? 'Te vom anunța prin SMS imediat ce primești un răspuns.'
    : 'Te vom anunța în notificările tale de pe Kelvora imediat ce primești un răspuns.';
}
