import type { User } from '@model/records/user';

/** What administrators have written down about a patient or a doctor. */
export const noteOf = ({ patientProfile, doctorProfile }: User) =>
  patientProfile ? patientProfile.notes : doctorProfile?.onboarding;
