import type { ConsultationDate } from '../records/video-meeting';
import { dayKey, HOME_ZONE, momentOf, readClock, reverseDate, twoDigits } from './time-zones';

export const MAX_CONSULTATION_DATES = 8;

/** Returns the given day and the next six days as "DD.MM.YYYY". */
export function getNextWeek(start: Date): string[] {
  return Array.from({ length: 7 }, (_, day) =>
    // Add whole days, because a day with a clock change doesn't have 24 hours.
    reverseDate(dayKey(new Date(start.getFullYear(), start.getMonth(), start.getDate() + day)), '.'),
  );
}

/** Returns "09" to "20". */
export const getAvailableHours = (): string[] => Array.from({ length: 12 }, (_, i) => twoDigits(9 + i));

/** Returns "00" to "55" in steps of 5. */
export const getAvailableMinutes = (): string[] => Array.from({ length: 12 }, (_, i) => twoDigits(5 * i));

/** Returns an invalid date if the stored time can't be parsed. */
export const consultationMoment = (time: ConsultationDate, writtenIn = HOME_ZONE): Date =>
  momentOf(time, writtenIn);

export const havePassed = (times: readonly ConsultationDate[] = [], now: Date): boolean =>
  times.length > 0 && times.every((time) => consultationMoment(time) <= now);

/** Converts a time to another time zone. An invalid time is returned unchanged. */
export function consultationDateIn<Time extends ConsultationDate>(
  zone: string,
  time: Time,
  writtenIn = HOME_ZONE,
): Time {
  const moment = consultationMoment(time, writtenIn);
  return Number.isNaN(moment.getTime()) ? time : { ...time, ...readClock(moment, zone) };
}

/** Returns text like "05.03.2026 18:30". Missing parts are left out. */
export const writtenTime = ({ date, hour, minute }: Partial<ConsultationDate>): string =>
  [date, [hour, minute].filter(Boolean).join(':')].filter(Boolean).join(' ');

export const distinctTimes = <Time extends ConsultationDate>(times: readonly Time[]): Time[] => [
  ...new Map(times.map((time) => [writtenTime(time), time])).values(),
];
