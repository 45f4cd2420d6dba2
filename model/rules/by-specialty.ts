/*
 * Groups doctors by the category in their profile, keeping input order within each group; doctors
 * without a category share one group.
 */
import type { User } from '../records/user';

export function bySpecialty(doctors: readonly User[]): ReadonlyMap<string, readonly User[]> {
  const groups = new Map<string, User[]>();
  for (const doctor of doctors) {
    const specialty = doctor.doctorProfile?.category ?? '';
    const group = groups.get(specialty);
    if (group) group.push(doctor);
    else groups.set(specialty, [doctor]);
  }
  return groups;
}
