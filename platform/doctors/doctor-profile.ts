import type { DoctorProfile } from '../../model/records/doctor-profile';
import { Call, notAllowed, requireOwnOrAdmin } from '../ddp/handlers';

/** The profile that a `doctorId` argument names: the caller's own, or any doctor's for an administrator. */
export function requireDoctorProfile(call: Call, doctorId: string): DoctorProfile {
  const { doctorProfile } = requireOwnOrAdmin(call, doctorId);
  if (!doctorProfile) throw notAllowed();
  return doctorProfile;
}

export function changeDoctorProfile(call: Call, doctorId: string, change: Partial<DoctorProfile>): void {
  call.users.update(doctorId, { doctorProfile: { ...requireDoctorProfile(call, doctorId), ...change } });
}
