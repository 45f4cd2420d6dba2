/*
 * Works out from a question's answers, assigned doctors and chosen doctor who is responsible for
 * it, and from a doctor's profile whether something can be sent to that doctor. The chosen doctor
 * may be a pseudo-doctor, whose id has no profile behind it, so ids are checked before profiles.
 * For follow-ups in a practice both sides meet: the state of the question decides whether the
 * practice must be open.
 */
import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import { standingProposal } from './calls';
import { awaitedDoctors, awaitsClarification } from './awaited-answers';
import type { PricingContext } from './price-lines';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '../tables/pseudo-doctors';

const pseudoDoctorIds = [autoDoctor, interpretMedicalTestDoctor, dynamicDoctor].map(({ _id }) => _id);

/** Returns true for ids such as "auto", which stand for no particular doctor. */
export const isPseudoDoctor = (doctorId: string): boolean => pseudoDoctorIds.includes(doctorId);

/**
 * Being chosen by the patient isn't enough; the user must be assigned or have answered.
 */
export const isDoctorOf = ({ assignedDoctors = [], answers = [] }: Question, userId: string): boolean =>
  [...assignedDoctors, ...answers].some(({ doctorId }) => doctorId === userId);

export const lacksDoctor = ({ assignedDoctors = [], answers = [] }: Question): boolean =>
  !assignedDoctors.length && !answers.length;

/** Returns the id of the doctor displayed to the patient. Before the first answer, this can be an id such as "auto". */
export function doctorOf(question: Question): string | undefined {
  const { answers, assignedDoctors, chosenDoctor } = question;
  // A question to the first available doctor keeps showing "dynamic" until someone answers, even
  // if a doctor is already assigned.
  const assigned = chosenDoctor === dynamicDoctor._id ? undefined : assignedDoctors?.[0];
  return (standingProposal(question) ?? answers?.[0] ?? assigned)?.doctorId ?? chosenDoctor;
}

/**
 * Answers replace the assigned doctors instead of adding to them. A doctor with two answers is
 * listed twice.
 */
export function doctorsOf({ answers, assignedDoctors, chosenDoctor }: Question): string[] {
  const known = answers?.length ? answers : assignedDoctors;
  if (known?.length) return known.map(({ doctorId }) => doctorId);
  return chosenDoctor ? [chosenDoctor] : [];
}

export function doctorToAsk(question: Question): string | undefined {
  const { answers = [], chosenDoctor } = question;
  // The assertion needs at least one answer whenever awaitsClarification is true and no awaited
  // doctor is found.
  if (awaitsClarification(question)) return awaitedDoctors(question)[0] ?? answers.at(-1)!.doctorId;
  // Prefers the first real answer; if all are requests for details, the first of those is used.
  const answer = answers.find(({ freeClarificationRequired }) => !freeClarificationRequired) ?? answers[0];
  return answer?.doctorId ?? chosenDoctor;
}

/**
 * Returns true if a follow-up to this doctor goes to the doctor's own practice. The doctor may be a colleague of the one
 * whom the patient asked.
 */
export function continuesInPractice(
  question: Question,
  { doctorId, doctor }: Pick<PricingContext, 'doctorId' | 'doctor'>,
): boolean {
  if (!question.type?.isForVirtualPractice) return false;
  // The chosen doctor, or a doctor who waits for details, can go on in a closed practice; a
  // colleague who gets a new follow-up can't.
  const mustBeOpen = doctorId !== question.chosenDoctor && !awaitsClarification(question);
  return mustBeOpen ? takesQuestions(doctor, true) : !!doctor?.virtualPractice;
}

/** Doctors loaded without the field `verified` count as verified. */
const isVerified = (doctor: Pick<DoctorProfile, 'verified'> | undefined): boolean =>
  !!doctor && doctor.verified !== false;

/**
 * The two places are independent: status "green" opens the doctor to the site, while the practice
 * needs both of its own switches and ignores that status.
 */
export function takesQuestions(
  doctor: Pick<DoctorProfile, 'verified' | 'status' | 'virtualPractice'> | undefined,
  inPractice = false,
): boolean {
  const { enabled, status } = doctor?.virtualPractice ?? {};
  return isVerified(doctor) && (inPractice ? !!enabled && !!status : doctor?.status === 'green');
}

interface ToSend {
  preference?: string | null;
  isVirtualPractice?: boolean;
  isVideoMeeting?: boolean;
  isFree?: boolean;
  isFreeClarification?: boolean;
}

/**
 * The order of the checks matters: requested details pass even without verification, and
 * pseudo-doctors must be handled before the profile is read, since they have none.
 */
export function canBeAsked(
  { doctorId, doctor, specialties }: Pick<PricingContext, 'doctorId' | 'doctor' | 'specialties'>,
  { preference, isVirtualPractice, isVideoMeeting, isFree, isFreeClarification }: ToSend = {},
): boolean {
  if (isFreeClarification) return true;
  // A specialty that is missing from the map is open; only false closes it.
  if (doctorId === dynamicDoctor._id) return specialties?.[preference ?? ''] !== false;
  if (isPseudoDoctor(doctorId)) return true;
  if (isVideoMeeting && doctor?.videoMeeting === false) return false;
  // A video meeting is judged by the doctor's status on the site, even if it is requested in the
  // practice.
  const isInPractice = isVirtualPractice && !isVideoMeeting;
  if (!isFree) return takesQuestions(doctor, isInPractice);
  // Free questions need no doctor who is online, only a verified one, and in a practice one that
  // is enabled.
  return isVerified(doctor) && (!isInPractice || !!doctor?.virtualPractice?.enabled);
}
