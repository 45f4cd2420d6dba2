import type { DoctorProfile } from '../records/doctor-profile';
import { TitlePrefixes } from '../tables/title-prefixes';

/** The long form of the doctor's academic title. */
export function getFullPrefixForDoctor(
  doctorProfile: Pick<DoctorProfile, 'titlePrefix'> | null | undefined,
): string | null {
  if (!doctorProfile) return null;
  return TitlePrefixes.find(({ id }) => id === doctorProfile.titlePrefix)?.prefix ?? 'Doctor';
}

/** A doctor as people address one. */
export const doctorName = (
  doctor: Pick<DoctorProfile, 'prefix' | 'firstName' | 'lastName'> | undefined,
): string => [doctor?.prefix, doctor?.firstName, doctor?.lastName].filter(Boolean).join(' ');
