import { MINUTE } from '../tables/durations';
import { HOME_ZONE, momentOf, readClock } from './time-zones';

/**
 * The same day and time so many months later, or the last day of that month. It goes by the platform's calendar, so that
 * a screen and the platform mean the same moment.
 */
export function monthsAfter(time: Date, months: number): Date {
  const { date, ...clock } = readClock(time, HOME_ZONE);
  const [day, month, year] = date.split('.').map(Number) as [number, number, number];
  const lastDay = new Date(Date.UTC(year, month + months, 0)).getUTCDate();
  const later = [Math.min(day, lastDay), month + months, year].join('.');
  return new Date(momentOf({ date: later, ...clock }, HOME_ZONE).getTime() + (time.getTime() % MINUTE));
}
