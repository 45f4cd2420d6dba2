/*
 * Works out which video call slots can be booked and puts booked ones into words. Periods are cut
 * into slots of fixed length, and a slot is then tested against the schedule, the current time and
 * the calls already promised. Intervals hold exact moments, so comparing them needs no time zone.
 * Zones matter only for display: free slots are grouped by the device's day, while meeting texts
 * use Romanian time.
 */
import type { Question } from '../records/question';
import type {
  AvailableIntervals,
  TimeSlotInterval,
  VideoMeetingDetails,
  VideoMeetingScheduleDay,
} from '../records/video-meeting';
import { MINUTE } from '../tables/durations';
import { VIDEO_MEETING_TIME_SLOT_DELAY, VIDEO_MEETING_TIME_SLOT_LENGTH } from '../tables/limits';
import { dayKey, formatDate, formatTime, HOME_ZONE, formatDayAndHours } from './time-zones';

/**
 * An invalid `Date` is still a `Date` object, so its time has to be checked as well.
 */
const isMoment = (time: unknown): boolean => time instanceof Date && !Number.isNaN(time.getTime());

/**
 * Both bounds must be real moments. One missing or invalid bound makes the whole interval
 * undefined, so callers have a single case to handle.
 */
export const asInterval = (interval: TimeSlotInterval | null | undefined): TimeSlotInterval | undefined =>
  isMoment(interval?.startingTime) && isMoment(interval?.endingTime) ? interval! : undefined;

export const slotOf = ({ videoMeetingDetails }: Pick<Question, 'videoMeetingDetails'>) =>
  asInterval(videoMeetingDetails?.interval);

/**
 * Both comparisons are strict, so a call that ends at 10:30 leaves 10:30 free for the next one.
 */
export const checkIfTwoIntervalsOverlap = (a: TimeSlotInterval, b: TimeSlotInterval): boolean =>
  a.startingTime < b.endingTime && b.startingTime < a.endingTime;

export function generateTimeSlots(start: Date, end: Date): TimeSlotInterval[] {
  const length = VIDEO_MEETING_TIME_SLOT_LENGTH * MINUTE;
  const slots: TimeSlotInterval[] = [];
  // Starts are spaced by the delay and not by the length, so the two limits can differ. A slot
  // that would pass `end` is left out, and a period shorter than one slot gives an empty list.
  for (
    let time = start.getTime();
    time + length <= end.getTime();
    time += VIDEO_MEETING_TIME_SLOT_DELAY * MINUTE
  ) {
    slots.push({ startingTime: new Date(time), endingTime: new Date(time + length) });
  }
  return slots;
}

interface PromisedTime extends TimeSlotInterval {
  questionId: string;
}

/**
 * Without `exceptQuestionId` all calls count. Doctors aren't compared here, so `calls` must
 * already be limited to those that concern the doctor.
 */
export const doctorIsFree = (
  calls: readonly PromisedTime[],
  interval: TimeSlotInterval,
  exceptQuestionId?: string,
): boolean =>
  !calls.some((call) => call.questionId !== exceptQuestionId && checkIfTwoIntervalsOverlap(call, interval));

export interface SlotSituation {
  now: Date;
  schedule: readonly VideoMeetingScheduleDay[];
  calls: readonly PromisedTime[];
}

/** Returns false if patients can't book the time slot. The call of the question `exceptQuestionId` is ignored. */
export function timeSlotIsAvailable(
  { now, schedule, calls }: SlotSituation,
  { interval }: VideoMeetingDetails,
  exceptQuestionId?: string,
): boolean {
  // Without an interval there is no time to check against the schedule or the calls.
  if (!interval) return true;
  // The slot must lie within a single window. Windows of 9:00-10:00 and 10:00-11:00 don't offer
  // 9:45-10:15, although they adjoin.
  const isOffered = schedule.some(
    ({ available, intervals }) =>
      available &&
      intervals.some(
        ({ startingTime, endingTime }) =>
          startingTime <= interval.startingTime && interval.endingTime <= endingTime,
      ),
  );
  return isOffered && interval.startingTime > now && doctorIsFree(calls, interval, exceptQuestionId);
}

/** Converts "YYYY-MM-DD" to the date as stored in records: midnight UTC. */
export const recordedDay = (key: string): Date => new Date(`${key}T00:00Z`);

export type FreeSlot = VideoMeetingDetails & { interval: TimeSlotInterval };

/** Groups future slots by day in the device's time zone. Days and slots are in order. */
export function slotsByLocalDay(
  free: AvailableIntervals,
  now: Date,
): ReadonlyMap<string, readonly FreeSlot[]> {
  // The keys are recorded UTC days, which `date` preserves for each slot. Sorting has to come
  // before grouping, because a `Map` lists its days in the order in which they were first added.
  const slots = Object.entries(free)
    .flatMap(([day, intervals = []]) => intervals.map((interval) => ({ date: recordedDay(day), interval })))
    .filter(({ interval }) => interval.startingTime > now)
    .sort((a, b) => a.interval.startingTime.getTime() - b.interval.startingTime.getTime());
  const days = new Map<string, FreeSlot[]>();
  for (const slot of slots) {
    // This day can differ from the slot's `date`, as the device may be on the day before or after.
    const day = dayKey(slot.interval.startingTime);
    days.set(day, [...(days.get(day) ?? []), slot]);
  }
  return days;
}

export interface MeetingDetailsText {
  dateStr: string;
  intervalStr: string;
}

export function generateMeetingDetails(
  question: Pick<Question, 'videoMeetingDetails'>,
  locale = 'ro-RO',
): MeetingDetailsText | undefined {
  // Questions without a valid interval have no text, so callers must expect undefined.
  const interval = slotOf(question);
  if (!interval) return undefined;
  const { startingTime, endingTime } = interval;
  // The zone is passed for the date, while `formatTime` uses Romanian time by default. Both must
  // agree, or a call near midnight would show the wrong day.
  return {
    dateStr: formatDate(startingTime, locale, HOME_ZONE),
    intervalStr: `${formatTime(startingTime)} - ${formatTime(endingTime)}`,
  };
}

/** Returns text like "luni, 5 februarie, 09:30 - 10:00 (ora României)". */
export const formatCallTime = ({ startingTime, endingTime }: TimeSlotInterval, romanian?: boolean): string =>
  formatDayAndHours(startingTime, `${formatTime(startingTime)} - ${formatTime(endingTime)}`, romanian);
