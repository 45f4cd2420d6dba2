import type { ConsultationDate } from '../records/video-meeting';
import { HOME_ZONE, momentOf, readClock } from './time-zones';

/** The choices from which patients and doctors propose the times of a remote consultation. */

/** The times that one request may propose. */
export const MAX_CONSULTATION_DATES = 8;

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** The day and the six after it, as "DD.MM.YYYY". */
export function getNextWeek(start: Date): string[] {
  return Array.from({ length: 7 }, (_, day) =>
    // Calendar days, since a day on which the clocks change doesn't last 24 hours.
    new Date(start.getFullYear(), start.getMonth(), start.getDate() + day).toLocaleDateString('ro-RO', {
      day: '2-digit',
      month: '2-digit',
      year: 'numeric',
    }),
  );
}

/** "09" to "20". */
export const getAvailableHours = (): string[] => Array.from({ length: 12 }, (_, i) => twoDigits(9 + i));

/** "00" to "55" in steps of 5. */
export const getAvailableMinutes = (): string[] => Array.from({ length: 12 }, (_, i) => twoDigits(5 * i));

/** The moment that a proposed time means. */
export const consultationMoment = (time: ConsultationDate): Date =>
  momentOf(time, time.timezone ?? HOME_ZONE);

/** The same moment, as it is written in another zone. */
export const consultationDateIn = (timezone: string, time: ConsultationDate): ConsultationDate => ({
  ...time,
  ...readClock(consultationMoment(time), timezone),
  timezone,
});

/** Of times that mean the same moment, one. */
export const distinctTimes = <Time extends ConsultationDate>(times: readonly Time[]): Time[] => [
  ...new Map(times.map((time) => [consultationMoment(time).getTime(), time])).values(),
];
