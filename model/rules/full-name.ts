import type { User } from '../records/user';

/** First and last name, as lists of the control panel write them. */
export function fullName(user: Partial<User> | undefined): string {
  const { patientProfile, doctorProfile, adminProfile } = user ?? {};
  const { firstName, lastName } = patientProfile ?? doctorProfile ?? adminProfile ?? {};
  return [firstName, lastName].filter(Boolean).join(' ');
}
