import type { DoctorProfile } from '../records/doctor-profile';

/** Missing fields stay unchanged. Null clears an optional field. */
export type DoctorProfileChange = { [Field in keyof DoctorProfile]?: DoctorProfile[Field] | null };

export interface DoctorEditorMethods {
  /** Ignores fields that doctors can't edit. */
  updateDoctorProfile(change: DoctorProfileChange): void;
  /** Returns true if another doctor's practice has this name. */
  virtualPracticeUsernameExists(username: string): boolean;
}
