import type { PatientProfile } from '../records/user';

/** What a patient's profile editor sends. The picture is a data address when it is new. */
export type EditedPatientProfile = Pick<
  PatientProfile,
  'sharedOnFacebook' | 'profilePicture' | 'firstName' | 'lastName' | 'phone'
>;

export interface PatientAccountMethods {
  updatePatientProfile(profile: EditedPatientProfile, place: 'atEdit'): void;
  /** The saved card pays no more. */
  removeCard(): void;
}
