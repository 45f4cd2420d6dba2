import type { User } from '../records/user';

/** The number at which a user gets SMS; empty when there is none. */
export const phoneOf = ({ doctorProfile, patientProfile }: Partial<User> = {}): string =>
  (doctorProfile ?? patientProfile)?.phone ?? '';
