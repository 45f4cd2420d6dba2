import type { User } from '@model/records/user';

/** Returns the URL parameters with which the users panel shows only this doctor. */
export const doctorPanelQuery = (doctorId: string, doctor: User | undefined) => ({
  role: 'doctor',
  activated: doctor?.doctorProfile?.verified ?? true,
  search: doctorId,
});
