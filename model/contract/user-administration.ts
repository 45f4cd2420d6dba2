import type { AdminProfile, UserRole } from '../records/user';

export type ContactRole = Exclude<UserRole, 'admin'>;

export interface ContactSyncResult {
  request: unknown;
  response: Record<string, unknown> & { status?: number };
}

export interface ContactExportResult {
  data: string;
  count: number;
}

export interface UserAdministrationMethods {
  deleteUser(userId: string): void;
  /** Saves whether the staff has contacted the doctor. */
  updateDoctorOnboardingStatus(doctorId: string, status: boolean): void;
  /** Sets whether the doctor is asked for the required contract documents. */
  updateForceShowContract(value: boolean, doctorId: string): void;
  /** Sets the opposite of `currentState`, and returns the new state. */
  toggleAmbassador(userId: string, currentState: boolean): boolean;
  /** Sets the date until which the patient can write longer questions for free. Null means not free. */
  toggleFreeCharactersFeature(userId: string, until: Date | string | null): boolean;
  toggleFreePriorityFeature(userId: string, until: Date | string | null): boolean;
  syncUserToBrevo(userId: string): ContactSyncResult;
  bulkSyncToBrevo(role: ContactRole): ContactExportResult;
  /** Marks the doctor's latest withdrawal as paid out. */
  commitDoctorTransfer(doctorId: string): void;
  /** A new picture is sent as a data URL. */
  updateAdminProfile(profile: AdminProfile, place: 'atEdit'): void;
}
