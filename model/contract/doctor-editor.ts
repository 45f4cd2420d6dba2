import type { DoctorProfile } from '../records/doctor-profile';

/** Missing fields stay unchanged. Null clears an optional field. */
export type DoctorProfileChange = { [Field in keyof DoctorProfile]?: DoctorProfile[Field] | null };

export interface DoctorEditorMethods {
  updateDoctorProfile(change: DoctorProfileChange): void;
  virtualPracticeUsernameExists(username: string): boolean;
}
