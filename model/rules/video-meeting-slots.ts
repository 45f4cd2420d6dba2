import type { ConsultationProposal, Question, QuestionAnswer } from '../records/question';
import type {
  AvailableIntervals,
  ConsultationDate,
  TimeSlotInterval,
  VideoMeetingDetails,
  VideoMeetingScheduleDay,
} from '../records/video-meeting';
import { VIDEO_MEETING_TIME_SLOT_DELAY, VIDEO_MEETING_TIME_SLOT_LENGTH } from '../tables/limits';
import { consultationMoment } from './consultation-dates';
import { paymentIsSuccessful } from './payments';
import { HOME_ZONE, readClock, zoneName } from './time-zones';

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

/** A call that a patient and a doctor have agreed on, by video or telephone. */
export interface AgreedCall extends TimeSlotInterval {
  questionId: string;
  /** Who holds it comes first, then those who could take it over. All of them keep the time free. */
  doctorIds: readonly string[];
}

export type Proposal = QuestionAnswer & { remoteConsultation: ConsultationProposal };

/** The times proposed for a consultation that still count: whoever takes it over proposes anew. */
export const standingProposal = ({ answers }: Question): Proposal | undefined =>
  answers?.findLast((answer): answer is Proposal => !!answer.remoteConsultation);

/** What a consultation at that time takes of the doctor's day. */
export function consultationInterval(
  time: ConsultationDate,
  { remoteConsultation }: Pick<Question, 'remoteConsultation'>,
): TimeSlotInterval {
  const startingTime = consultationMoment(time);
  const minutes = remoteConsultation?.maxDuration || VIDEO_MEETING_TIME_SLOT_LENGTH;
  return { startingTime, endingTime: new Date(startingTime.getTime() + minutes * MINUTE) };
}

/** The time on which patient and doctor have agreed for a consultation that was asked for. */
export function agreedConsultation(question: Question): AgreedCall | undefined {
  const { doctorId, remoteConsultation } = standingProposal(question) ?? {};
  const agreed = remoteConsultation?.finalConsultationDate;
  if (!doctorId || !agreed) return undefined;
  return { ...consultationInterval(agreed, question), questionId: question._id, doctorIds: [doctorId] };
}

/** The call that belongs to a question, whichever way it was agreed on, once it is paid for. */
export function agreedCall(question: Question): AgreedCall | undefined {
  const { _id: questionId, chosenDoctor = '', assignedDoctors = [], formerDoctors = [] } = question;
  if (!paymentIsSuccessful(question) || question.noAnswerNeeded) return undefined;
  const slot = question.videoMeetingDetails?.interval;
  if (slot) {
    // Whoever has written about a meeting before it went to a colleague no longer has it.
    const answers = question.answers?.filter(({ doctorId }) => !formerDoctors.includes(doctorId)) ?? [];
    const asked = [...assignedDoctors, ...answers].map(({ doctorId }) => doctorId);
    const others = asked.filter((doctorId) => doctorId !== chosenDoctor);
    const isHandedOver = asked.length > 0 && others.length === asked.length;
    return { ...slot, questionId, doctorIds: isHandedOver ? asked : [chosenDoctor, ...others] };
  }
  return agreedConsultation(question);
}

/** Whether the doctor has promised nobody else a part of that time. The question for which it is asked has its own. */
export const doctorIsFree = (
  calls: readonly AgreedCall[],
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
  calls: readonly AgreedCall[];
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
  locale = 'ro-RO',
): MeetingDetailsText | undefined {
  const interval = question.videoMeetingDetails?.interval;
  if (!interval) return undefined;
  const { startingTime, endingTime } = interval;
  return {
    dateStr: formatDate(startingTime, locale, HOME_ZONE),
    intervalStr: `${formatTime(startingTime)} - ${formatTime(endingTime)}`,
  };
}

/** A day as `formatDate` writes it, within a sentence: Romanian has small letters there. */
export const inSentence = (day: string, romanian: boolean): string => (romanian ? day.toLowerCase() : day);

/** "luni, 5 februarie, 09:30 - 10:00 (ora României)" */
export function callInPrint(interval: TimeSlotInterval, romanian = true): string {
  const meeting = { videoMeetingDetails: { date: interval.startingTime, interval } };
  const { dateStr, intervalStr } = generateMeetingDetails(meeting, romanian ? 'ro-RO' : 'en-GB')!;
  return `${inSentence(dateStr, romanian)}, ${intervalStr} (${zoneName(HOME_ZONE, romanian)})`;
}
