import type { TimeSlotInterval, VideoMeetingScheduleDay } from '../records/video-meeting';
import { clockTime, dayKey } from './time-zones';
import { checkIfTwoIntervalsOverlap, recordedDay } from './video-meeting-slots';
import { DAY, HOUR } from '../tables/durations';

export const DAYS_OF_WEEK = 7;
/** Two weeks back, the current one and two ahead. */
export const SHOWN_WEEKS = 5;
/** The current week, counted from the first one shown. What lies before it can only be read. */
export const FIRST_EDITABLE_WEEK = 2;

/** A day of a doctor's schedule as it is edited. */
export type ScheduleDay = Required<VideoMeetingScheduleDay>;

/** 00:00 UTC of the Monday with which the schedule begins. */
export function firstDayShown(now: Date): Date {
  const today = Math.floor(now.getTime() / DAY) * DAY;
  const weekday = (new Date(today).getUTCDay() + 6) % DAYS_OF_WEEK;
  return new Date(today - (weekday + FIRST_EDITABLE_WEEK * DAYS_OF_WEEK) * DAY);
}

export const dayAfter = (day: Date, days: number): Date => new Date(day.getTime() + days * DAY);

/**
 * All days on show, as the platform has them by now. One that isn't offered keeps its windows, which wait for its return:
 * those that are known here, where the platform doesn't name the day.
 */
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

/** An instant of the day, by the device's clock. The day is the one that its 00:00 UTC names, wherever the reader is. */
export const timeOn = (day: Date, hours: number, minutes = 0): Date =>
  new Date(day.getUTCFullYear(), day.getUTCMonth(), day.getUTCDate(), hours, minutes);

const sameTimeOn = (day: Date, time: Date): Date => timeOn(day, time.getHours(), time.getMinutes());

/** The window that is offered next: the working day, or an hour some time after the last window. */
export function nextWindow({ date, intervals }: ScheduleDay): TimeSlotInterval {
  const last = intervals.at(-1);
  if (!last) return { startingTime: timeOn(date, 9), endingTime: timeOn(date, 17) };
  const [start, end] = [1, 2].map((hours) =>
    sameTimeOn(date, new Date(last.endingTime.getTime() + hours * HOUR)),
  );
  return { startingTime: start!, endingTime: end! };
}

/** What is wrong with one of a day's windows. */
export function windowProblem(
  window: TimeSlotInterval,
  ofDay: readonly TimeSlotInterval[],
): 'ends before it starts' | 'overlaps' | undefined {
  if (window.startingTime > window.endingTime) return 'ends before it starts';
  const overlaps = ofDay.some((other) => other !== window && checkIfTwoIntervalsOverlap(other, window));
  return overlaps ? 'overlaps' : undefined;
}

/** Whether a day holds the saving back. What isn't on show, or can't be changed, stands in nobody's way. */
export const hasInvalidWindows = ({ available, intervals }: ScheduleDay, index: number): boolean =>
  available &&
  index >= FIRST_EDITABLE_WEEK * DAYS_OF_WEEK &&
  intervals.some((window) => windowProblem(window, intervals));

/**
 * The window with one of its bounds at another time. It stays on its own days: one that was set in another time zone may
 * lie on the next day of the device's calendar, or on two, of which the nearer one counts.
 */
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

/** The same time of the device's clock, so many weeks later. */
const weeksLater = (time: Date, weeks: number): Date =>
  sameTimeOn(dayAfter(recordedDay(dayKey(time)), weeks * DAYS_OF_WEEK), time);

/** Adds the windows of other weeks to those of one, at the same times of the same weekdays. */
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

/** "HH:mm" for every quarter of an hour of the day; on two days a year there are fewer. */
export function quartersOf(day: Date): string[] {
  const end = timeOn(day, 24).getTime();
  const quarters = new Set<string>();
  for (let time = timeOn(day, 0).getTime(); time < end; time += HOUR / 4)
    quarters.add(clockTime(new Date(time)));
  return [...quarters];
}
