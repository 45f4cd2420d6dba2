import type { Question } from '../records/question';
import type { TimeSlotInterval, VideoMeetingDetails } from '../records/video-meeting';
import { VIDEO_MEETING_TIME_SLOT_DELAY, VIDEO_MEETING_TIME_SLOT_LENGTH } from '../tables/limits';
import { MobilpayErrorCode } from '../tables/payment-results';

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

/**
 * Only an approved card payment holds a slot. `exceptQuestionId` names the question that asks for it. The slot's
 * own instants are compared, not its day: calendars hand that over with any time of day.
 */
export function timeSlotIsAvailable(
  questions: Question[],
  doctorId: string,
  { interval }: VideoMeetingDetails,
  exceptQuestionId?: string,
): boolean {
  if (!interval) return true;
  const isSameSlot = (other: TimeSlotInterval | null | undefined) =>
    other?.startingTime.getTime() === interval.startingTime.getTime() &&
    other.endingTime.getTime() === interval.endingTime.getTime();
  return !questions.some(
    ({ _id, chosenDoctor, videoMeetingDetails, transactions }) =>
      _id !== exceptQuestionId &&
      chosenDoctor === doctorId &&
      transactions?.[0]?.errorCode === MobilpayErrorCode.APPROVED &&
      isSameSlot(videoMeetingDetails?.interval),
  );
}

/** "Luni, 5 Februarie", in the device's time zone. */
export const formatDate = (date: Date, locale = 'ro-RO'): string =>
  date
    .toLocaleDateString(locale, { weekday: 'long', day: 'numeric', month: 'long' })
    .replace(/(^|\s)\p{L}/gu, (initial) => initial.toUpperCase());

const bucharestTime = new Intl.DateTimeFormat('ro-RO', {
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
  timeZone: 'Europe/Bucharest',
});

/** "09:30", in Bucharest. */
export const formatTime = (date: Date): string => bucharestTime.format(date);

/** A booked slot in print. */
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
    dateStr: formatDate(startingTime),
    intervalStr: `${formatTime(startingTime)} - ${formatTime(endingTime)}`,
  };
}
