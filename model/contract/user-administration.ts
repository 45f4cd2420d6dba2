import type { AdminProfile, UserRole } from '../records/user';

/** Whom the e-mail service knows. */
export type ContactRole = Exclude<UserRole, 'admin'>;

/** What was sent to the e-mail service, and what it answered. */
export interface ContactSyncResult {
  request: unknown;
  /** `status` is an HTTP status code. */
  response: Record<string, unknown> & { status?: number };
}

export interface ContactExportResult {
  /** The whole file. */
  data: string;
  count: number;
}

/** What administrators do with accounts. */
export interface UserAdministrationMethods {
  deleteUser(userId: string): void;
  /** Whether the doctor has been contacted. */
  updateDoctorOnboardingStatus(doctorId: string, status: boolean): void;
  /** Whether the doctor sees the contract among the documents. */
  updateForceShowContract(value: boolean, doctorId: string): void;
  /** Turns the state that was shown into the other one, and returns the new one. */
  toggleAmbassador(userId: string, currentState: boolean): boolean;
  /** On until the date, or the day "YYYY-MM-DD"; null: off. Returns whether it is on. */
  toggleFreeCharactersFeature(userId: string, until: Date | string | null): boolean;
  toggleFreePriorityFeature(userId: string, until: Date | string | null): boolean;
  syncUserToBrevo(userId: string): ContactSyncResult;
  bulkSyncToBrevo(role: ContactRole): ContactExportResult;
  /** Approves the latest withdrawal. */
  commitDoctorTransfer(doctorId: string): void;
  /** The caller's own profile. The picture is a data address when it is new. */
  updateAdminProfile(profile: AdminProfile, place: 'atEdit'): void;
}
