/*
 * Finds a user's phone, where a doctor profile takes precedence even if it has no phone.
 */
import type { User } from '../records/user';

export const phoneOf = ({ doctorProfile, patientProfile }: Partial<User> = {}): string =>
  (doctorProfile ?? patientProfile)?.phone ?? '';
