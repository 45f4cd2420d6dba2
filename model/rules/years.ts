import type { Question } from '../records/question';
import { monthsAfter } from './months-after';

/** "un an", "34 ani"; "1 year", "34 years". */
export function inYears(count: number, romanian: boolean): string {
  if (count === 1) return romanian ? 'un an' : '1 year';
  return `${count} ${romanian ? 'ani' : 'years'}`;
}

/** How old somebody is by now whose age was told with a question, as far as whole years have passed since. */
export function ageNow({ patientDetails, createdAt }: Question, now: Date): number | undefined {
  const age = patientDetails?.age;
  if (age == null || !createdAt) return age ?? undefined;
  let years = 0;
  while (monthsAfter(createdAt, 12 * (years + 1)) <= now) years++;
  return age + years;
}
