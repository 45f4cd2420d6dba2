/*
 * Turns a date into short Romanian or English text, either as elapsed time in the largest unit
 * that fits or as a label that gets coarser with age: clock time, yesterday, weekday, full date.
 * Callers pass the current time in, so the result depends on the arguments and the device's time
 * zone. Both formatters return empty text for a missing date.
 */
import { DAY, HOUR, MINUTE, SECOND } from '../tables/durations';
import { clockTime, dayKey, reverseDate } from './time-zones';

export interface TimeUnit {
  length: number;
  romanian: [one: string, many: string];
  english: [one: string, many: string];
}

const seconds: TimeUnit = {
  length: SECOND,
  romanian: ['o secundă', 'secunde'],
  english: ['one second', 'seconds'],
};

/**
 * Longest first, because `timeUnitOf` takes the first unit that fits. If minutes came first, they
 * would be chosen for spans of hours and years too.
 */
const longerUnits: TimeUnit[] = [
  { length: 365 * DAY, romanian: ['un an', 'ani'], english: ['one year', 'years'] },
  { length: 30 * DAY, romanian: ['o lună', 'luni'], english: ['one month', 'months'] },
  { length: DAY, romanian: ['o zi', 'zile'], english: ['one day', 'days'] },
  { length: HOUR, romanian: ['o oră', 'ore'], english: ['one hour', 'hours'] },
  { length: MINUTE, romanian: ['un minut', 'minute'], english: ['one minute', 'minutes'] },
];

export const timeUnitOf = (span: number): TimeUnit =>
  longerUnits.find(({ length }) => length <= span) ?? seconds;

/** The device's clock may be a few seconds behind the server's clock. */
const CLOCK_DIFFERENCE = 5 * SECOND;

/** Returns text like "3 hours ago" in English, or "3 ore" ("3 hours") in Romanian. */
export function getHumanRelativeTime(date: Date | null | undefined, romanian: boolean, now: Date): string {
  if (!date) return '';
  const elapsed = now.getTime() - date.getTime();
  if (elapsed < -CLOCK_DIFFERENCE) return '';
  const unit = timeUnitOf(elapsed);
  // 90 minutes give floor(1.5) = 1 and so "one hour ago". A slightly negative span, such as -3
  // seconds, also uses the singular text.
  const count = Math.floor(elapsed / unit.length);
  const [one, many] = romanian ? unit.romanian : unit.english;
  const text = count > 1 ? `${count} ${many}` : one;
  return romanian ? text : `${text} ago`;
}

const romanianWeekdays = ['Duminică', 'Luni', 'Marți', 'Miercuri', 'Joi', 'Vineri', 'Sâmbătă'];
const englishWeekdays = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** Returns a time such as "09:30", "Ieri" ("yesterday"), a weekday or a date. */
export function getRelativeDate(date: Date | null | undefined, romanian: boolean, now: Date): string {
  if (!date) return '';
  // Calendar arithmetic stays right on days when the clocks change, and a day number of 0 or less
  // rolls back into the previous month.
  const midnight = (daysAgo: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo);
  if (date >= midnight(0)) return clockTime(date);
  if (date >= midnight(1)) return romanian ? 'Ieri' : 'Yesterday';
  // On a Wednesday, `getDay()` is 3 and the limit is the start of Sunday, so Monday gets its name
  // but Saturday gets a date.
  if (date > midnight(now.getDay())) return (romanian ? romanianWeekdays : englishWeekdays)[date.getDay()];
  // `toLocaleDateString` is too slow for long lists.
  return reverseDate(dayKey(date), '/');
}
