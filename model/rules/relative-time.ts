import { DAY, HOUR, MINUTE, SECOND } from '../tables/durations';
import { clockTime, dayKey, turnedDay } from './time-zones';

/** A unit in which people read spans of time, with its name for one and for many. */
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

const longerUnits: TimeUnit[] = [
  { length: 365 * DAY, romanian: ['un an', 'ani'], english: ['one year', 'years'] },
  { length: 30 * DAY, romanian: ['o lună', 'luni'], english: ['one month', 'months'] },
  { length: DAY, romanian: ['o zi', 'zile'], english: ['one day', 'days'] },
  { length: HOUR, romanian: ['o oră', 'ore'], english: ['one hour', 'hours'] },
  { length: MINUTE, romanian: ['un minut', 'minute'], english: ['one minute', 'minutes'] },
];

/** The longest unit that fits in the span, given in milliseconds. */
export const timeUnitOf = (span: number): TimeUnit =>
  longerUnits.find(({ length }) => length <= span) ?? seconds;

/** No two clocks are the same: what has just happened may seem to lie this much ahead. */
const CLOCK_DIFFERENCE = 5 * SECOND;

/** How long ago the date was. The Romanian text has no word for "ago": screens write "Acum" before it. */
export function getHumanRelativeTime(date: Date | null | undefined, romanian: boolean, now: Date): string {
  if (!date) return '';
  const elapsed = now.getTime() - date.getTime();
  if (elapsed < -CLOCK_DIFFERENCE) return '';
  const unit = timeUnitOf(elapsed);
  const count = Math.floor(elapsed / unit.length);
  const [one, many] = romanian ? unit.romanian : unit.english;
  const text = count > 1 ? `${count} ${many}` : one;
  return romanian ? text : `${text} ago`;
}

const romanianWeekdays = ['Duminică', 'Luni', 'Marți', 'Miercuri', 'Joi', 'Vineri', 'Sâmbătă'];
const englishWeekdays = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** A short label for lists: a time today, then "Ieri", a weekday of this week (from Sunday), or the date. */
export function getRelativeDate(date: Date | null | undefined, romanian: boolean, now: Date): string {
  if (!date) return '';
  const midnight = (daysAgo: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo);
  if (date >= midnight(0)) return clockTime(date);
  if (date >= midnight(1)) return romanian ? 'Ieri' : 'Yesterday';
  if (date > midnight(now.getDay())) return (romanian ? romanianWeekdays : englishWeekdays)[date.getDay()];
  // The browser's own words for a date take so long that a list of them is late.
  return turnedDay(dayKey(date), '/');
}
