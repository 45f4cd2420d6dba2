import type { TimeSlotInterval, VideoMeetingScheduleDay } from '../records/video-meeting';
import { clockTime, dayKey } from './time-zones';
import { checkIfTwoIntervalsOverlap, recordedDay } from './video-meeting-slots';
import { DAY, HOUR } from '../tables/durations';

export const DAYS_OF_WEEK = 7;
/** Two past weeks, the current week and two future weeks. */
export const SHOWN_WEEKS = 5;
/** The index of the current week. Earlier weeks are read-only. */
export const FIRST_EDITABLE_WEEK = 2;

export type ScheduleDay = Required<VideoMeetingScheduleDay>;

/** Returns midnight UTC of the first Monday displayed. */
export function firstDayShown(now: Date): Date {
  const today = Math.floor(now.getTime() / DAY) * DAY;
  const weekday = (new Date(today).getUTCDay() + 6) % DAYS_OF_WEEK;
  return new Date(today - (weekday + FIRST_EDITABLE_WEEK * DAYS_OF_WEEK) * DAY);
}

export const dayAfter = (day: Date, days: number): Date => new Date(day.getTime() + days * DAY);

export const daysShown = (
  first: Date,
  stored: readonly VideoMeetingScheduleDay[],
  known: readonly ScheduleDay[] = [],
): ScheduleDay[] =>
  Array.from({ length: SHOWN_WEEKS * DAYS_OF_WEEK }, (_, index) => {
    const date = dayAfter(first, index);
    const found = stored.find((day) => day.date.getTime() === date.getTime());
    const intervals = found?.intervals ?? known[index]?.intervals ?? [];
    return { date, intervals, available: !!found && found.available !== false };
  });

/** Returns a time on this day in the device's time zone. `day` itself is midnight UTC. */
export const timeOn = (day: Date, hours: number, minutes = 0): Date =>
  new Date(day.getUTCFullYear(), day.getUTCMonth(), day.getUTCDate(), hours, minutes);

const sameTimeOn = (day: Date, time: Date): Date => timeOn(day, time.getHours(), time.getMinutes());

export function nextWindow({ date, intervals }: ScheduleDay): TimeSlotInterval {
  const last = intervals.at(-1);
  if (!last) return { startingTime: timeOn(date, 9), endingTime: timeOn(date, 17) };
  const [start, end] = [1, 2].map((hours) =>
    sameTimeOn(date, new Date(last.endingTime.getTime() + hours * HOUR)),
  );
  return { startingTime: start!, endingTime: end! };
}

export function windowProblem(
  window: TimeSlotInterval,
  ofDay: readonly TimeSlotInterval[],
): 'ends before it starts' | 'overlaps' | undefined {
  if (window.startingTime > window.endingTime) return 'ends before it starts';
  const overlaps = ofDay.some((other) => other !== window && checkIfTwoIntervalsOverlap(other, window));
  return overlaps ? 'overlaps' : undefined;
}

/** Returns true if the day has invalid time windows. Past weeks and unavailable days are ignored. */
export const hasInvalidWindows = ({ available, intervals }: ScheduleDay, index: number): boolean =>
  available &&
  index >= FIRST_EDITABLE_WEEK * DAYS_OF_WEEK &&
  intervals.some((window) => windowProblem(window, intervals));

/** Changes the start or end of a time window, which may span midnight. */
export function withBoundAt(
  window: TimeSlotInterval,
  bound: keyof TimeSlotInterval,
  hours: number,
  minutes: number,
): TimeSlotInterval {
  const distance = (time: Date) => Math.abs(time.getTime() - window[bound].getTime());
  const [nearest] = [window.startingTime, window.endingTime]
    .map((time) => timeOn(recordedDay(dayKey(time)), hours, minutes))
    .sort((a, b) => distance(a) - distance(b));
  return { ...window, [bound]: nearest };
}

/** Returns the same time of day some weeks later, even after a clock change. */
const weeksLater = (time: Date, weeks: number): Date =>
  sameTimeOn(dayAfter(recordedDay(dayKey(time)), weeks * DAYS_OF_WEEK), time);

export const withImported = (
  days: readonly ScheduleDay[],
  sources: readonly number[],
  target: number,
): ScheduleDay[] =>
  days.map((day, index) => {
    if (Math.floor(index / DAYS_OF_WEEK) !== target) return day;
    const added = sources.flatMap((week) =>
      days[week * DAYS_OF_WEEK + (index % DAYS_OF_WEEK)]!.intervals.map(({ startingTime, endingTime }) => ({
        startingTime: weeksLater(startingTime, target - week),
        endingTime: weeksLater(endingTime, target - week),
      })),
    );
    return added.length ? { ...day, available: true, intervals: [...day.intervals, ...added] } : day;
  });

/** Returns "HH:mm" for every quarter of an hour. Hours skipped by a clock change are left out. */
export function quartersOf(day: Date): string[] {
  const end = timeOn(day, 24).getTime();
  const quarters = new Set<string>();
  for (let time = timeOn(day, 0).getTime(); time < end; time += HOUR / 4)
    quarters.add(clockTime(new Date(time)));
  return [...quarters];
}
