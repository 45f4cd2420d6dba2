import { PlatformError } from '../../model/ddp/messages';
import type { DoctorProfile, VirtualPracticeSettings } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { canBeAsked, goesOnInPractice, isDoctorOf } from '../../model/rules/question-doctors';
import { meanResponseTime } from '../../model/rules/response-time';
import { settings } from '../../model/tables/limits';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { dynamicDoctor } from '../../model/tables/pseudo-doctors';
import { userEnvironment, visitSource } from '../accounts/user-env';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';
import { refused } from '../ddp/shapes';
import type { CheckedAsker } from './question-form';

export interface QuestionRequest {
  /** As the client sent it. */
  form: unknown;
  /** A doctor's user id or a pseudo-doctor's. */
  doctorId: string;
  parentId?: string | null;
  /** Acquisition tags, joined by commas. */
  source?: unknown;
  userEnv: unknown;
}

type ToSend = Parameters<typeof canBeAsked>[1];

/** Here it is known whom the staff has verified, and which specialties have a first available doctor. */
export function canBeSentTo(backend: Backend, doctorId = '', toSend?: ToSend): boolean {
  const doctor = backend.users.get(doctorId)?.doctorProfile;
  const specialties = settingsNamed(backend, settings.DYNAMIC_QUESTIONS_CATEGORIES)?.categories;
  return canBeAsked({ doctorId, doctor: doctor && { verified: false, ...doctor }, specialties }, toSend);
}

/** Refuses what the doctor doesn't take now. */
export function requireDoctor(...asked: Parameters<typeof canBeSentTo>): void {
  if (!canBeSentTo(...asked)) throw new PlatformError(409, 'Doctorul nu mai este disponibil');
}

/** The question that the patient follows up: the own thread's last one, once it has been dealt with. */
export function followedQuestion(
  { questions }: Backend,
  owner: User,
  { parentId, doctorId }: QuestionRequest,
): Question | undefined {
  if (!parentId) return undefined;
  const parent = questions.get(parentId);
  const isDone = parent?.answers?.length || parent?.noAnswerNeeded;
  const isTheirs = parent?.owner === owner._id && !parent.childId;
  if (!isDone || !isTheirs) throw refused();
  if (parent.chosenDoctor !== doctorId && !isDoctorOf(parent, doctorId)) throw refused();
  return parent;
}

/** The doctor's practice, if the question is asked there. A thread stays where it began. */
export function practiceOf(
  doctor: DoctorProfile | undefined,
  parent: Question | undefined,
  isAskedThere: boolean,
): VirtualPracticeSettings | undefined {
  const isForPractice = parent ? goesOnInPractice(parent, doctor) : isAskedThere;
  return isForPractice ? (doctor?.virtualPractice ?? {}) : undefined;
}

/** How fast answers have come from whom the patient asks, as the screens tell before the payment. */
export function advertisedResponseTime(
  backend: Backend,
  doctorId: string,
  preference = '',
): Question['advertisedResponseTime'] {
  const times = settingsNamed(backend, settings.DYNAMIC_QUESTIONS_CATEGORIES)?.categories_response_time;
  const { badges } = backend.users.get(doctorId)?.doctorProfile ?? {};
  const initialDoctor =
    doctorId === dynamicDoctor._id
      ? meanResponseTime(times?.[preference])
      : badges?.fastResponses?.meanResponseTime;
  return initialDoctor ? { initialDoctor } : undefined;
}

/** What every request for an answer says of its patient, and of how it came here. */
export function requestedBy(
  { now }: Backend,
  owner: User,
  { doctorId, source, userEnv }: QuestionRequest,
  { nickname, age, gender, city, emotionalState, title }: CheckedAsker,
) {
  const createdAt = now();
  return {
    owner: owner._id,
    chosenDoctor: doctorId,
    createdAt,
    updatedAt: createdAt,
    title,
    patientDetails: { nickname, age, gender, city, emotionalState },
    source: visitSource(source),
    userSource: owner.userSource,
    userEnv: userEnvironment(userEnv),
    assignedDoctors: [],
    answers: [],
    transactions: [{ errorCode: MobilpayErrorCode.PENDING, updatedAt: createdAt }],
  } satisfies Partial<Question>;
}
