import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import { standingProposal } from './calls';
import { awaitedDoctors, awaitsClarification } from './awaited-answers';
import type { PricingContext } from './price-lines';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '../tables/pseudo-doctors';

const pseudoDoctorIds = [autoDoctor, interpretMedicalTestDoctor, dynamicDoctor].map(({ _id }) => _id);

/** The patient names no doctor: the platform looks for one. */
export const isPseudoDoctor = (doctorId: string): boolean => pseudoDoctorIds.includes(doctorId);

/** The question has reached the doctor, or the doctor has answered it. */
export const isDoctorOf = ({ assignedDoctors = [], answers = [] }: Question, userId: string): boolean =>
  [...assignedDoctors, ...answers].some(({ doctorId }) => doctorId === userId);

/** The one who had the question has refused it, or it was taken away, and nobody else has it yet. */
export const lacksDoctor = ({ assignedDoctors = [], answers = [] }: Question): boolean =>
  !assignedDoctors.length && !answers.length;

/**
 * Whom the patient talks to: a doctor, or a pseudo-doctor while the platform looks for one. Of a question that several
 * doctors may take, nobody is its doctor before the first answer. A consultation is held by whoever proposed its times last.
 */
export function doctorOf(question: Question): string | undefined {
  const { answers, assignedDoctors, chosenDoctor } = question;
  const assigned = chosenDoctor === dynamicDoctor._id ? undefined : assignedDoctors?.[0];
  return (standingProposal(question) ?? answers?.[0] ?? assigned)?.doctorId ?? chosenDoctor;
}

/** Those who answered; before that those who were asked, or else the chosen one. */
export function doctorsOf({ answers, assignedDoctors, chosenDoctor }: Question): string[] {
  const known = answers?.length ? answers : assignedDoctors;
  if (known?.length) return known.map(({ doctorId }) => doctorId);
  return chosenDoctor ? [chosenDoctor] : [];
}

/**
 * Whom the patient can write to next: the doctor who answered first. What a doctor has asked for goes to that one, or to the
 * colleague who has the question by now.
 */
export function doctorToAsk(question: Question): string | undefined {
  const { answers = [], chosenDoctor } = question;
  if (awaitsClarification(question)) return awaitedDoctors(question)[0] ?? answers.at(-1)!.doctorId;
  const answer = answers.find(({ freeClarificationRequired }) => !freeClarificationRequired) ?? answers[0];
  return answer?.doctorId ?? chosenDoctor;
}

/** The conversation goes on in this doctor's practice. A colleague who took it over, and has none, answers as everywhere. */
export const goesOnInPractice = (
  { type }: Pick<Question, 'type'>,
  doctor: Pick<DoctorProfile, 'virtualPractice'> | undefined,
): boolean => !!type?.isForVirtualPractice && !!doctor?.virtualPractice;

/** Patients' screens aren't always told. Whoever they are told of has been verified, unless it says no. */
const isVerified = (doctor: Pick<DoctorProfile, 'verified'> | undefined): boolean =>
  !!doctor && doctor.verified !== false;

/** The doctor takes questions now, in the practice or outside it. */
export function takesQuestions(
  doctor: Pick<DoctorProfile, 'verified' | 'status' | 'virtualPractice'> | undefined,
  inPractice = false,
): boolean {
  const { enabled, status } = doctor?.virtualPractice ?? {};
  return isVerified(doctor) && (inPractice ? !!enabled && !!status : doctor?.status === 'green');
}

/** What a patient wants to send, as far as it counts for whom it can go to. */
interface ToSend {
  preference?: string | null;
  isVirtualPractice?: boolean;
  isVideoMeeting?: boolean;
  isFree?: boolean;
  isFreeClarification?: boolean;
}

/**
 * Whether this can be sent to the doctor now. What is free needn't wait until the doctor is back, and a clarification
 * that a doctor has asked for is always taken: if need be, the platform finds another one for it. Meetings aren't held by the
 * practice, but by the doctor: they go by the doctor's own status.
 */
export function canBeAsked(
  { doctorId, doctor, specialties }: Pick<PricingContext, 'doctorId' | 'doctor' | 'specialties'>,
  { preference, isVirtualPractice, isVideoMeeting, isFree, isFreeClarification }: ToSend = {},
): boolean {
  if (isFreeClarification) return true;
  if (doctorId === dynamicDoctor._id) return specialties?.[preference ?? ''] !== false;
  if (isPseudoDoctor(doctorId)) return true;
  if (isVideoMeeting && doctor?.videoMeeting === false) return false;
  const isInPractice = isVirtualPractice && !isVideoMeeting;
  if (!isFree) return takesQuestions(doctor, isInPractice);
  return isVerified(doctor) && (!isInPractice || !!doctor?.virtualPractice?.enabled);
}
