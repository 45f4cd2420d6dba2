import type { User } from '@model/records/user';

/** The query under which the users panel shows a doctor. */
export const doctorPanelQuery = (doctorId: string, doctor: User | undefined) => ({
  role: 'doctor',
  activated: doctor?.doctorProfile?.verified ?? true,
  search: doctorId,
});
