import type { ConsultationProposal, Question, QuestionAnswer } from '../records/question';
import type { ConsultationDate, TimeSlotInterval } from '../records/video-meeting';
import { MINUTE } from '../tables/durations';
import { VIDEO_MEETING_TIME_SLOT_LENGTH } from '../tables/limits';
import { isWaitingFor } from './awaited-answers';
import { consultationMoment } from './consultation-dates';
import { asInterval, slotOf } from './video-meeting-slots';
import { isClosed, paymentIsRefunded, paymentIsSuccessful } from './payments';

/** How far the call of a question has come, be it a consultation that was asked for or a video meeting. */
export type CallStage =
  /** Nobody has said yet when it could take place. */
  | 'requested'
  /** The doctor has proposed times; the patient has yet to take one. */
  | 'proposed'
  /** Its hour lies ahead, or isn't over. */
  | 'agreed'
  /** Its hour has passed, and nobody has said that it didn't take place. */
  | 'held'
  /** Its hour has passed without it: another one is to be agreed on. */
  | 'missed'
  /** It was called off before its hour. */
  | 'off'
  /** The patient got the money back after its hour. */
  | 'refunded';

/** Its times are those at which it takes place, or was to. */
export interface Call extends Partial<TimeSlotInterval> {
  questionId: string;
  stage: CallStage;
  /** Who holds it comes first, then those who could take it over. All of them keep the time free. */
  doctorIds: readonly string[];
}

/** A call whose hour is known. */
export type TimedCall = Call & TimeSlotInterval;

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

interface Appointment {
  isAgreed: boolean;
  /** Some records hold a time that can't be read: it compares with none. */
  interval?: TimeSlotInterval;
  doctorIds: readonly string[];
}

function consultationOf(question: Question): Appointment {
  const { doctorId, remoteConsultation } = standingProposal(question) ?? {};
  const agreed = remoteConsultation?.finalConsultationDate;
  return {
    isAgreed: !!agreed,
    interval: agreed && asInterval(consultationInterval(agreed, question)),
    doctorIds: doctorId ? [doctorId] : [],
  };
}

/**
 * Whoever writes once the meeting has begun has held it; until then it is theirs who had accepted it by its end, or else the
 * chosen doctor's, unless somebody else has it. Once its doctor was taken off it, it is nobody's.
 */
function meetingOf(question: Question): Appointment {
  const { chosenDoctor = '', acceptedBy, acceptedAt, formerDoctors = [] } = question;
  const { assignedDoctors = [{ doctorId: chosenDoctor }] } = question;
  const interval = slotOf(question);
  // Whoever has written about a meeting before it went to a colleague no longer has it.
  const answers = question.answers?.filter(({ doctorId }) => !formerDoctors.includes(doctorId)) ?? [];
  const known = [...assignedDoctors, ...answers].map(({ doctorId }) => doctorId);
  const asked = acceptedBy ? [acceptedBy, ...known] : known;
  const isAccepted = interval && acceptedAt && acceptedAt <= interval.endingTime;
  const expected = (isAccepted && acceptedBy) || chosenDoctor;
  const holder =
    answers.find(({ createdAt }) => interval && createdAt && createdAt > interval.startingTime)?.doctorId ??
    (asked.includes(expected) ? expected : asked[0]);
  return { isAgreed: true, interval, doctorIds: holder ? [...new Set([holder, ...asked])] : [] };
}

/** A doctor has written since the call began: it has taken place, whoever gets the question next. */
export const isCallProven = ({ answers = [] }: Question, { startingTime }: TimeSlotInterval): boolean =>
  answers.some(
    ({ createdAt, remoteConsultation }) => !remoteConsultation && !!createdAt && createdAt > startingTime,
  );

/** After its hour somebody was asked to take the call over: it hasn't taken place. */
const wasPassedOn = (question: Question, interval: TimeSlotInterval): boolean =>
  !isCallProven(question, interval) &&
  !!question.assignedDoctors?.some(({ assignedAt }) => assignedAt && assignedAt > interval.endingTime);

/** It is known that the call at that time didn't take place, or won't. */
export const hasFailed = (
  { failedCalls = [] }: Question,
  { endingTime }: Partial<TimeSlotInterval>,
): boolean => failedCalls.some((failed) => failed.endingTime.getTime() === endingTime?.getTime());

/**
 * The call that belongs to a paid question, whichever way it is agreed on. All that depends on how far it has come goes by
 * this: what people can do, read and are told, when a doctor is free, and who is paid.
 */
export function callOf(question: Question, now: Date): Call | undefined {
  const { _id: questionId, remoteConsultation, videoMeetingDetails } = question;
  const isRefunded = paymentIsRefunded(question);
  if (!remoteConsultation && !videoMeetingDetails) return undefined;
  if (!paymentIsSuccessful(question) && !isRefunded) return undefined;
  const { isAgreed, interval, doctorIds } = remoteConsultation
    ? consultationOf(question)
    : meetingOf(question);
  const isOver = !!interval && now > interval.endingTime;
  const isMissed =
    hasFailed(question, { ...interval }) ||
    (isOver && (!doctorIds.length || wasPassedOn(question, interval)));
  const stage = (): CallStage => {
    if (isOver && !isMissed) return isRefunded ? 'refunded' : 'held';
    if (isClosed(question)) return 'off';
    if (isMissed) return 'missed';
    if (isAgreed) return 'agreed';
    return doctorIds.length && remoteConsultation ? 'proposed' : 'requested';
  };
  return { ...interval, questionId, stage: stage(), doctorIds };
}

/** Patient and doctor can meet right now. */
export const isUnderWay = ({ stage, startingTime, endingTime }: Call, now: Date): boolean =>
  stage === 'agreed' && startingTime! < now && now < endingTime!;

export const isTimed = (call: Call | undefined): call is TimedCall => !!call?.startingTime;

/** The call that patient and doctor still have ahead of them, or are in. */
export function callAhead(question: Question, now: Date): TimedCall | undefined {
  const call = callOf(question, now);
  return call?.stage === 'agreed' && isTimed(call) ? call : undefined;
}

/** A colleague holds the call, or has held it, and nothing more is asked of this doctor. */
export function isColleagues(question: Question, doctorId: string, now: Date): boolean {
  const holder = callOf(question, now)?.doctorIds[0];
  return !!holder && holder !== doctorId && !isWaitingFor(question, doctorId);
}

/**
 * The place of the answer that the patient has an opinion of: the first one, or that of whoever holds the call, which is
 * negative until there is one.
 */
export function ratedAnswer(question: Question, now: Date): number {
  const holder = callOf(question, now)?.doctorIds[0];
  return holder ? (question.answers ?? []).findLastIndex(({ doctorId }) => doctorId === holder) : 0;
}
