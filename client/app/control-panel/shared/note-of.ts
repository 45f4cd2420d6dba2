import type { User } from '@model/records/user';

/** Returns the administrators' note about a patient or a doctor. */
export const noteOf = ({ patientProfile, doctorProfile }: User) =>
  patientProfile ? patientProfile.notes : doctorProfile?.onboarding;
