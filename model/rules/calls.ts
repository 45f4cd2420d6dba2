import type { ConsultationProposal, Question, QuestionAnswer } from '../records/question';
import type { ConsultationDate, TimeSlotInterval } from '../records/video-meeting';
import { MINUTE } from '../tables/durations';
import { VIDEO_MEETING_TIME_SLOT_LENGTH } from '../tables/limits';
import { isWaitingFor } from './awaited-answers';
import { consultationMoment, writtenTime } from './consultation-dates';
import { asInterval, slotOf } from './video-meeting-slots';
import { isClosed, paymentIsRefunded, paymentIsSuccessful } from './payments';

export type CallStage =
  /** A doctor still has to propose a time. */
  | 'requested'
  /** A doctor has proposed times, but the patient hasn't chosen yet. */
  | 'proposed'
  | 'agreed'
  /** The agreed time has passed, and the call probably took place. */
  | 'held'
  /** The call didn't take place, and needs a new time. */
  | 'missed'
  /** The question was closed before a call took place. */
  | 'off'
  /** The agreed time has passed, and the payment was refunded. */
  | 'refunded';

export interface Call extends Partial<TimeSlotInterval> {
  questionId: string;
  stage: CallStage;
  /** The doctor responsible for the call comes first. */
  doctorIds: readonly string[];
}

export type TimedCall = Call & TimeSlotInterval;

export type Proposal = QuestionAnswer & { remoteConsultation: ConsultationProposal };

const proposalsOf = ({ answers = [] }: Question): Proposal[] =>
  answers.filter((answer): answer is Proposal => !!answer.remoteConsultation);

export const standingProposal = (question: Question): Proposal | undefined => proposalsOf(question).at(-1);

const offers = ({ consultationDates }: ConsultationProposal, time: ConsultationDate): boolean =>
  !consultationDates || consultationDates.map(writtenTime).includes(writtenTime(time));

/**
 * Returns the proposal in which the server has stored the time chosen by the patient, if the newest proposal offers this
 * time. It may be an earlier proposal, even of another doctor.
 */
export function agreedProposal(question: Question): ConsultationProposal | undefined {
  const newest = standingProposal(question);
  const isAgreed = ({ doctorId, remoteConsultation: proposal }: Proposal) => {
    const time = proposal.finalConsultationDate;
    // A time that another doctor has offered was probably agreed with that doctor.
    const isCurrent = time && (doctorId === newest!.doctorId || !offers(proposal, time));
    return isCurrent && offers(newest!.remoteConsultation, time);
  };
  return proposalsOf(question).findLast(isAgreed)?.remoteConsultation;
}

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
  /** Missing if no time is agreed, or if the stored time is invalid. */
  interval?: TimeSlotInterval;
  doctorIds: readonly string[];
}

function consultationOf(question: Question): Appointment {
  const { doctorId } = standingProposal(question) ?? {};
  const agreed = agreedProposal(question)?.finalConsultationDate;
  return {
    isAgreed: !!agreed,
    interval: agreed && asInterval(consultationInterval(agreed, question)),
    doctorIds: doctorId ? [doctorId] : [],
  };
}

function meetingOf(question: Question): Appointment {
  const { chosenDoctor = '', acceptedBy, acceptedAt, formerDoctors = [] } = question;
  const { assignedDoctors = [{ doctorId: chosenDoctor }] } = question;
  const interval = slotOf(question);
  const answers = question.answers?.filter(({ doctorId }) => !formerDoctors.includes(doctorId)) ?? [];
  const known = [...assignedDoctors, ...answers].map(({ doctorId }) => doctorId);
  const accepting = known.find((doctorId) => doctorId === acceptedBy);
  const asked = accepting ? [accepting, ...known] : known;
  const isAccepted = interval && acceptedAt && acceptedAt <= interval.endingTime;
  const expected = (isAccepted && accepting) || chosenDoctor;
  const holder =
    answers.find(({ createdAt }) => interval && createdAt && createdAt > interval.startingTime)?.doctorId ??
    (asked.includes(expected) ? expected : asked[0]);
  return { isAgreed: true, interval, doctorIds: holder ? [...new Set([holder, ...asked])] : [] };
}

export const isCallProven = ({ answers = [] }: Question, { startingTime }: TimeSlotInterval): boolean =>
  answers.some(
    ({ createdAt, remoteConsultation }) => !remoteConsultation && !!createdAt && createdAt > startingTime,
  );

const wasPassedOn = (question: Question, interval: TimeSlotInterval): boolean =>
  !isCallProven(question, interval) &&
  !!question.assignedDoctors?.some(({ assignedAt }) => assignedAt && assignedAt > interval.endingTime);

export const hasFailed = (
  { failedCalls = [] }: Question,
  { endingTime }: Partial<TimeSlotInterval>,
): boolean => failedCalls.some((failed) => failed.endingTime.getTime() === endingTime?.getTime());

/** Returns the question's phone or video call. Undefined if the call or its payment is missing. */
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

export const isUnderWay = ({ stage, startingTime, endingTime }: Call, now: Date): boolean =>
  stage === 'agreed' && startingTime! < now && now < endingTime!;

export const isTimed = (call: Call | undefined): call is TimedCall => !!call?.startingTime;

export function callAhead(question: Question, now: Date): TimedCall | undefined {
  const call = callOf(question, now);
  return call?.stage === 'agreed' && isTimed(call) ? call : undefined;
}

export function isHeldByColleague(question: Question, doctorId: string, now: Date): boolean {
  const holder = callOf(question, now)?.doctorIds[0];
  return !!holder && holder !== doctorId && !isWaitingFor(question, doctorId);
}

/** Returns the index of the answer that patients can rate. */
export function ratedAnswer(question: Question, now: Date): number {
  const holder = callOf(question, now)?.doctorIds[0];
  return holder ? (question.answers ?? []).findLastIndex(({ doctorId }) => doctorId === holder) : 0;
}
