import { PlatformError } from '../../model/ddp/messages';
import type { DoctorProfile, VirtualPracticeSettings } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { canBeAsked, isDoctorOf } from '../../model/rules/question-doctors';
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
  form: unknown;
  /** User id of a doctor, or an id such as "auto" if the doctor is chosen later. */
  doctorId: string;
  parentId?: string | null;
  /** Traffic sources such as campaigns, separated by commas. */
  source?: unknown;
  userEnv: unknown;
}

type ToSend = Parameters<typeof canBeAsked>[1];

/** True if this doctor accepts questions like `toSend` at the moment. */
export function canBeSentTo(backend: Backend, doctorId = '', toSend?: ToSend): boolean {
  const doctor = backend.users.get(doctorId)?.doctorProfile;
  const specialties = settingsNamed(backend, settings.DYNAMIC_QUESTIONS_CATEGORIES)?.categories;
  return canBeAsked({ doctorId, doctor: doctor && { verified: false, ...doctor }, specialties }, toSend);
}

export function requireAvailableDoctor(...asked: Parameters<typeof canBeSentTo>): void {
  if (!canBeSentTo(...asked)) throw new PlatformError(409, 'Doctorul nu mai este disponibil');
}

/** Returns the question that a follow-up continues. Throws if that question still waits for an answer. */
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

/**
 * Returns the doctor's practice settings, or undefined if the question doesn't belong to the practice. Throws if it
 * should, but the doctor has no practice.
 */
export function practiceOf(
  doctor: DoctorProfile | undefined,
  isForPractice: boolean,
): VirtualPracticeSettings | undefined {
  if (!isForPractice) return undefined;
  if (!doctor?.virtualPractice) throw refused();
  return doctor.virtualPractice;
}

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
