import type { DoctorProfile } from '../records/doctor-profile';

/** What a doctor changes: a field that is absent stays as it is, null clears it. */
export type DoctorProfileChange = { [Field in keyof DoctorProfile]?: DoctorProfile[Field] | null };

/** What doctors call to edit their public profile and their practice page. */
export interface DoctorEditorMethods {
  /** Fields that only the platform sets are ignored. */
  updateDoctorProfile(change: DoctorProfileChange): void;
  /** Whether another doctor's practice has the name. */
  virtualPracticeUsernameExists(username: string): boolean;
}
