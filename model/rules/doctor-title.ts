/*
 * Turns the parts of a doctor's profile into a title or a displayed name, leaving out parts of the
 * name that are missing.
 */
import type { DoctorProfile } from '../records/doctor-profile';
import { TitlePrefixes } from '../tables/title-prefixes';

export function getFullPrefixForDoctor(
  doctorProfile: Pick<DoctorProfile, 'titlePrefix'> | null | undefined,
): string | null {
  if (!doctorProfile) return null;
  // A missing or unknown title still gives "Doctor"; null is returned only when there is no
  // profile at all.
  return TitlePrefixes.find(({ id }) => id === doctorProfile.titlePrefix)?.prefix ?? 'Doctor';
}

/** Formats a name like "Dr. Ana Pop". */
export const doctorName = (
  doctor: Pick<DoctorProfile, 'prefix' | 'firstName' | 'lastName'> | undefined,
): string => [doctor?.prefix, doctor?.firstName, doctor?.lastName].filter(Boolean).join(' ');
