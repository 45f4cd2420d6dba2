/*
 * Declares calls that serve the whole app, such as connection tracking, flags and logging,
 * together with the publications of user records and flags. The flag publications aren't written
 * out: their names come from the keys of the `flagPublications` table.
 */
import type { SearchHistoryEntry, UserEnv } from '../records/user';
import type { flagPublications, FlagType } from '../tables/feature-flags';

export interface CoreMethods {
  updateConnection(): void;
  clearConnection(userId: string | null): void;
  isUserAuthenticated(userId: string | null, userEnv: UserEnv): void;
  updateUserEnv(userId: string, userEnv: UserEnv): void;
  saveUserSource(source: string): void;
  saveSearchHistoryFromLocalStorage(history: SearchHistoryEntry[]): void;
  fetchFlagState(flag: FlagType): boolean;
  latestQuestionId(questionId: string): string | undefined;
  checkIfDoctorIsDeactivated(doctorId: string): boolean;
  removeImageByAdmin(questionId: string, fileId: string): void;
  logSlackMessage(text: string, channel: LogChannel): void;
  logEvent(category: string, action: string): void;
  logToMeta(event: MetaEvent, visitor: MetaVisitor, fbc?: string, fbp?: string): void;
}

export type LogChannel =
  'errors' | 'urgent' | 'video-calls' | 'doctor-invite-code' | 'ambassador-invite-code';

/**
 * Only `event_name` is checked. The index signature accepts further fields of whatever type, so a
 * misspelt field name still compiles.
 */
export interface MetaEvent {
  event_name: string;
  [field: string]: unknown;
}

export interface MetaVisitor {
  _id: string | null;
  userAgent: string;
}

/**
 * Turns each key of the table into a publication without arguments. `typeof` needs only the
 * table's type, so a type import is enough.
 */
type FlagPublications = Record<keyof typeof flagPublications, () => void>;

export interface CorePublications extends FlagPublications {
  /** The record of the given user, by default of the signed-in user. */
  user(userId?: string): void;
  featureFlags(): void;
}
