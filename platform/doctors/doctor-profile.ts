import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { User } from '../../model/records/user';
import type { Backend } from '../backend';
import { RequestContext, notAllowed, requireOwnOrAdmin } from '../ddp/handlers';

/** The profile that a `doctorId` argument names: the caller's own, or any doctor's for an administrator. */
export function requireDoctorProfile(call: RequestContext, doctorId: string): DoctorProfile {
  const { doctorProfile } = requireOwnOrAdmin(call, doctorId);
  if (!doctorProfile) throw notAllowed();
  return doctorProfile;
}

export function changeDoctorProfile(
  call: RequestContext,
  doctorId: string,
  change: Partial<DoctorProfile>,
): void {
  call.users.update(doctorId, { doctorProfile: { ...requireDoctorProfile(call, doctorId), ...change } });
}

/** The doctor's papers hold: patients get this doctor's answers, and meet in calls. */
export const isActiveDoctor = ({ users }: Pick<Backend, 'users'>, doctorId: string): boolean =>
  !!users.get(doctorId)?.doctorProfile?.verified;

/** Whose practice has that name. */
export const practiceOwner = ({ users }: RequestContext, name: string): User | undefined =>
  users.findOne(({ doctorProfile }) => doctorProfile?.virtualPractice?.username === name);
