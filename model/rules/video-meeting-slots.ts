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

const isMoment = (time: unknown): boolean => time instanceof Date && !Number.isNaN(time.getTime());

/** Some records hold something else there, which is no time. */
export const asInterval = (interval: TimeSlotInterval | null | undefined): TimeSlotInterval | undefined =>
  isMoment(interval?.startingTime) && isMoment(interval?.endingTime) ? interval! : undefined;

/** When the video meeting of a question takes place. */
export const slotOf = ({ videoMeetingDetails }: Pick<Question, 'videoMeetingDetails'>) =>
  asInterval(videoMeetingDetails?.interval);

/** Intervals that only touch don't overlap. */
export const checkIfTwoIntervalsOverlap = (a: TimeSlotInterval, b: TimeSlotInterval): boolean =>
  a.startingTime < b.endingTime && b.startingTime < a.endingTime;

/** The bookable slots that fit wholly between two instants. */
export function generateTimeSlots(start: Date, end: Date): TimeSlotInterval[] {
  const length = VIDEO_MEETING_TIME_SLOT_LENGTH * MINUTE;
  const slots: TimeSlotInterval[] = [];
  for (
    let time = start.getTime();
    time + length <= end.getTime();
    time += VIDEO_MEETING_TIME_SLOT_DELAY * MINUTE
  ) {
    slots.push({ startingTime: new Date(time), endingTime: new Date(time + length) });
  }
  return slots;
}

/** Time that a doctor has promised to the patient of a question. */
interface PromisedTime extends TimeSlotInterval {
  questionId: string;
}

/** Whether the doctor has promised nobody else a part of that time. The question for which it is asked has its own. */
export const doctorIsFree = (
  calls: readonly PromisedTime[],
  interval: TimeSlotInterval,
  exceptQuestionId?: string,
): boolean =>
  !calls.some((call) => call.questionId !== exceptQuestionId && checkIfTwoIntervalsOverlap(call, interval));

/** What decides whether somebody can still have a slot of a doctor's. */
export interface SlotSituation {
  now: Date;
  /** The doctor's, as it stands. */
  schedule: readonly VideoMeetingScheduleDay[];
  /** All that the doctor has agreed to. */
  calls: readonly PromisedTime[];
}

/**
 * A slot can be booked and paid for while it lies ahead, the doctor offers it, and nobody else was promised a part of it.
 * `exceptQuestionId` names the question that asks for it.
 */
export function timeSlotIsAvailable(
  { now, schedule, calls }: SlotSituation,
  { interval }: VideoMeetingDetails,
  exceptQuestionId?: string,
): boolean {
  if (!interval) return true;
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

/** The day's one form in the records: 00:00 UTC. */
export const recordedDay = (key: string): Date => new Date(`${key}T00:00Z`);

/** A slot that can be booked, with the day under which the doctor offers it. */
export type FreeSlot = VideoMeetingDetails & { interval: TimeSlotInterval };

/** The free slots that still lie ahead, by the days of the reader's own calendar, in order. */
export function slotsByOwnDay(free: AvailableIntervals, now: Date): ReadonlyMap<string, readonly FreeSlot[]> {
  const slots = Object.entries(free)
    .flatMap(([day, intervals = []]) => intervals.map((interval) => ({ date: recordedDay(day), interval })))
    .filter(({ interval }) => interval.startingTime > now)
    .sort((a, b) => a.interval.startingTime.getTime() - b.interval.startingTime.getTime());
  const days = new Map<string, FreeSlot[]>();
  for (const slot of slots) {
    const day = dayKey(slot.interval.startingTime);
    days.set(day, [...(days.get(day) ?? []), slot]);
  }
  return days;
}

/** A booked slot in print, for those whose time zone isn't known: day and hours are those of Romania. */
export interface MeetingDetailsText {
  dateStr: string;
  intervalStr: string;
}

export function generateMeetingDetails(
  question: Pick<Question, 'videoMeetingDetails'>,
  locale = 'ro-RO',
): MeetingDetailsText | undefined {
  const interval = slotOf(question);
  if (!interval) return undefined;
  const { startingTime, endingTime } = interval;
  return {
    dateStr: formatDate(startingTime, locale, HOME_ZONE),
    intervalStr: `${formatTime(startingTime)} - ${formatTime(endingTime)}`,
  };
}

/** When a call takes place, as `timeInPrint` writes it. */
export const formatCallTime = ({ startingTime, endingTime }: TimeSlotInterval, romanian?: boolean): string =>
  formatDayAndHours(startingTime, `${formatTime(startingTime)} - ${formatTime(endingTime)}`, romanian);
