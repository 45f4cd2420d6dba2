import type { DoctorProfile } from '@model/records/doctor-profile';

/** A doctor as patients address one. */
export const doctorName = (
  doctor: Pick<DoctorProfile, 'prefix' | 'firstName' | 'lastName'> | undefined,
): string => [doctor?.prefix, doctor?.firstName, doctor?.lastName].filter(Boolean).join(' ');
