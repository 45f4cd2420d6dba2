import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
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
 * doctors may take, nobody is its doctor before the first answer.
 */
export function doctorOf({ answers, assignedDoctors, chosenDoctor }: Question): string | undefined {
  const assigned = chosenDoctor === dynamicDoctor._id ? undefined : assignedDoctors?.[0];
  return answers?.[0]?.doctorId ?? assigned?.doctorId ?? chosenDoctor;
}

/** Those who answered; before that those who were asked, or else the chosen one. */
export function doctorsOf({ answers, assignedDoctors, chosenDoctor }: Question): string[] {
  const known = answers?.length ? answers : assignedDoctors;
  if (known?.length) return known.map(({ doctorId }) => doctorId);
  return chosenDoctor ? [chosenDoctor] : [];
}

/** Whether the doctor who is asked, or has answered, takes questions now. The pseudo-doctors always do. */
export function doctorIsOnline(
  { chosenDoctor = '', type }: Question,
  profile: Pick<DoctorProfile, 'status' | 'virtualPractice'> | undefined,
): boolean {
  if (isPseudoDoctor(chosenDoctor)) return true;
  return type?.isForVirtualPractice ? !!profile?.virtualPractice?.status : profile?.status === 'green';
}
