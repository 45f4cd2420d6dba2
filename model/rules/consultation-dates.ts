import type { ConsultationDate } from '../records/video-meeting';
import { dayKey, HOME_ZONE, momentOf, readClock, turnedDay, twoDigits } from './time-zones';

/** The choices from which patients and doctors propose the times of a remote consultation. */

/** The times that one request may propose. */
export const MAX_CONSULTATION_DATES = 8;

/** The day and the six after it, as "DD.MM.YYYY". */
export function getNextWeek(start: Date): string[] {
  return Array.from({ length: 7 }, (_, day) =>
    // Calendar days, since a day on which the clocks change doesn't last 24 hours.
    turnedDay(dayKey(new Date(start.getFullYear(), start.getMonth(), start.getDate() + day)), '.'),
  );
}

/** "09" to "20". */
export const getAvailableHours = (): string[] => Array.from({ length: 12 }, (_, i) => twoDigits(9 + i));

/** "00" to "55" in steps of 5. */
export const getAvailableMinutes = (): string[] => Array.from({ length: 12 }, (_, i) => twoDigits(5 * i));

/** The moment that a proposed time means: an invalid date where it can't be read as a time, which compares with none. */
export const consultationMoment = (time: ConsultationDate, writtenIn = HOME_ZONE): Date =>
  momentOf(time, writtenIn);

/** Others have to be proposed: none of these can be taken any more. */
export const havePassed = (times: readonly ConsultationDate[] = [], now: Date): boolean =>
  times.length > 0 && times.every((time) => consultationMoment(time) <= now);

/** The same moment by the clocks of another zone. What can't be read as a time stays as it stands. */
export function consultationDateIn<Time extends ConsultationDate>(
  zone: string,
  time: Time,
  writtenIn = HOME_ZONE,
): Time {
  const moment = consultationMoment(time, writtenIn);
  return Number.isNaN(moment.getTime()) ? time : { ...time, ...readClock(moment, zone) };
}

/** "05.03.2026 18:30", or as much of it as there is. */
export const writtenTime = ({ date, hour, minute }: Partial<ConsultationDate>): string =>
  [date, [hour, minute].filter(Boolean).join(':')].filter(Boolean).join(' ');

/** Of times that mean the same moment, one. */
export const distinctTimes = <Time extends ConsultationDate>(times: readonly Time[]): Time[] => [
  ...new Map(times.map((time) => [writtenTime(time), time])).values(),
];
