import type { Question } from '../records/question';
import type {
  AvailableIntervals,
  TimeSlotInterval,
  VideoMeetingDetails,
  VideoMeetingScheduleDay,
} from '../records/video-meeting';
import { VIDEO_MEETING_TIME_SLOT_DELAY, VIDEO_MEETING_TIME_SLOT_LENGTH } from '../tables/limits';
import { paymentIsSuccessful } from './payments';
import { HOME_ZONE, readClock } from './time-zones';

const MINUTE = 60 * 1000;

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

/** What decides whether somebody can still have a slot of a doctor's. */
export interface SlotSituation {
  now: Date;
  /** The doctor's, as it stands. */
  schedule: readonly VideoMeetingScheduleDay[];
  questions: readonly Question[];
}

/**
 * A slot can be booked and paid for while it lies ahead, the doctor offers it, and no other question that is paid for
 * has a part of it. `exceptQuestionId` names the question that asks for it.
 */
export function timeSlotIsAvailable(
  { now, schedule, questions }: SlotSituation,
  doctorId: string,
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
  const isTaken = questions.some((other) => {
    const booked = other.videoMeetingDetails?.interval;
    if (!booked || other._id === exceptQuestionId || other.chosenDoctor !== doctorId) return false;
    return paymentIsSuccessful(other) && checkIfTwoIntervalsOverlap(booked, interval);
  });
  return isOffered && !isTaken && interval.startingTime > now;
}

/** "09:30", by the device's clock. */
export const clockTime = (time: Date): string =>
  [time.getHours(), time.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');

/** "2026-03-10", by the device's calendar. */
export const dayKey = (time: Date): string =>
  [time.getFullYear(), time.getMonth() + 1, time.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-');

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

/** "Luni, 5 Februarie", by the device's calendar unless another zone is named. */
export const formatDate = (date: Date, locale = 'ro-RO', timeZone?: string): string =>
  date
    .toLocaleDateString(locale, { weekday: 'long', day: 'numeric', month: 'long', timeZone })
    .replace(/(^|\s)\p{L}/gu, (initial) => initial.toUpperCase());

/** "09:30", in Romania. */
export function formatTime(date: Date): string {
  const { hour, minute } = readClock(date, HOME_ZONE);
  return `${hour}:${minute}`;
}

/** A booked slot in print, for those whose time zone isn't known: day and hours are those of Romania. */
export interface MeetingDetailsText {
  dateStr: string;
  intervalStr: string;
}

export function generateMeetingDetails(
  question: Pick<Question, 'videoMeetingDetails'>,
): MeetingDetailsText | undefined {
  const interval = question.videoMeetingDetails?.interval;
  if (!interval) return undefined;
  const { startingTime, endingTime } = interval;
  return {
    dateStr: formatDate(startingTime, 'ro-RO', HOME_ZONE),
    intervalStr: `${formatTime(startingTime)} - ${formatTime(endingTime)}`,
  };
}
