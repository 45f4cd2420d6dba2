import type { User } from '@model/records/user';
import { hearsBy } from '@model/rules/hears-by';

/** How the patient will hear of the answer: only those who get mails are promised one. */
export function answerNotice(user: User | undefined, byMail: string): string {
  const by = hearsBy(user);
  if (by === 'email') return byMail;
  if (by === 'sms') return 'Te vom anunța prin SMS imediat ce primești un răspuns.';
  return 'Te vom anunța în notificările tale de pe Kelvora imediat ce primești un răspuns.';
}
