import { MINUTE } from '../tables/durations';
import { HOME_ZONE, momentOf, readClock } from './time-zones';

/** Returns the same day of a later month, or the last day if that month is shorter. Calculates in Romanian time. */
export function monthsAfter(time: Date, months: number): Date {
  const { date, ...clock } = readClock(time, HOME_ZONE);
  const [day, month, year] = date.split('.').map(Number) as [number, number, number];
  const lastDay = new Date(Date.UTC(year, month + months, 0)).getUTCDate();
  const later = [Math.min(day, lastDay), month + months, year].join('.');
  return new Date(momentOf({ date: later, ...clock }, HOME_ZONE).getTime() + (time.getTime() % MINUTE));
}
