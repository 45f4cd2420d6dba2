/*
 * Reads and changes doctor profiles on behalf of a caller. Changes go through
 * `requireDoctorProfile`, so the access check and the check that the user is a doctor come before
 * anything is written.
 */
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { User } from '../../model/records/user';
import type { Backend } from '../backend';
import { RequestContext, notAllowed, requireOwnOrAdmin } from '../ddp/handlers';

export function requireDoctorProfile(call: RequestContext, doctorId: string): DoctorProfile {
  const { doctorProfile } = requireOwnOrAdmin(call, doctorId);
  if (!doctorProfile) throw notAllowed();
  return doctorProfile;
}

/**
 * Merges at the top level only: a nested object in `change`, such as `documents`, replaces the
 * stored one and must therefore be complete.
 */
export function changeDoctorProfile(
  call: RequestContext,
  doctorId: string,
  change: Partial<DoctorProfile>,
): void {
  call.users.update(doctorId, { doctorProfile: { ...requireDoctorProfile(call, doctorId), ...change } });
}

/**
 * An unknown id, a user without a doctor profile and an unverified doctor all give false.
 */
export const isActiveDoctor = ({ users }: Pick<Backend, 'users'>, doctorId: string): boolean =>
  !!users.get(doctorId)?.doctorProfile?.verified;

export const practiceOwner = ({ users }: RequestContext, name: string): User | undefined =>
  users.findOne(({ doctorProfile }) => doctorProfile?.virtualPractice?.username === name);
