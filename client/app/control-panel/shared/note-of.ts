/*
 * Picks the note to show; a patient profile wins over a doctor profile.
 */
import type { User } from '@model/records/user';

export const noteOf = ({ patientProfile, doctorProfile }: User) =>
  patientProfile ? patientProfile.notes : doctorProfile?.onboarding;
