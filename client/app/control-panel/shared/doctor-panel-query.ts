/*
 * Builds list filters that find one doctor by id; an unloaded doctor counts as activated.
 */
import type { User } from '@model/records/user';

export const doctorPanelQuery = (doctorId: string, doctor: User | undefined) => ({
  role: 'doctor',
  activated: doctor?.doctorProfile?.verified ?? true,
  search: doctorId,
});
