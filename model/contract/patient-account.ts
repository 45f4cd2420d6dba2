import type { PatientProfile } from '../records/user';

/** A new picture is sent as a data URL. */
export type EditedPatientProfile = Pick<
  PatientProfile,
  'sharedOnFacebook' | 'profilePicture' | 'firstName' | 'lastName' | 'phone'
>;

export interface PatientAccountMethods {
  updatePatientProfile(profile: EditedPatientProfile, place: 'atEdit'): void;
  removeCard(): void;
}
