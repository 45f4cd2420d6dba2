/*
 * Words ages in two languages and brings the age stored in a question up to date.
 */
import type { Question } from '../records/question';
import { monthsAfter } from './months-after';

export function inYears(count: number, romanian: boolean): string {
  if (count === 1) return romanian ? 'un an' : '1 year';
  return `${count} ${romanian ? 'ani' : 'years'}`;
}

export function ageNow({ patientDetails, createdAt }: Question, now: Date): number | undefined {
  const age = patientDetails?.age;
  // An age of 0 is kept, since only null and undefined count as missing. Without `createdAt`, the
  // stored age is returned unchanged.
  if (age == null || !createdAt) return age ?? undefined;
  let years = 0;
  // Counts full years: after two years and a day, the checks for 12 and 24 months pass and the one
  // for 36 fails, so `years` is 2.
  while (monthsAfter(createdAt, 12 * (years + 1)) <= now) years++;
  return age + years;
}
