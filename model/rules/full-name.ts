/*
 * Takes the name from the first profile that exists, in the order patient, doctor, admin, and
 * gives an empty text without one.
 */
import type { User } from '../records/user';

export function fullName(user: Partial<User> | undefined): string {
  const { patientProfile, doctorProfile, adminProfile } = user ?? {};
  const { firstName, lastName } = patientProfile ?? doctorProfile ?? adminProfile ?? {};
  return [firstName, lastName].filter(Boolean).join(' ');
}
