/*
 * Makes functions that reduce a doctor to the profile fields a certain view needs. The field lists
 * build on each other, so a field added to `named` reaches all the outlines.
 */
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { User } from '../../model/records/user';
import { pick } from '../../model/rules/pick';

function outline(fields: readonly (keyof DoctorProfile)[]): (doctor: User) => User {
  // Remembers the outline per user object, so the same object gives the identical result. This
  // relies on users being replaced, not altered in place; otherwise an old outline would be
  // returned. Weak keys let replaced users be freed.
  const made = new WeakMap<User, User>();
  return (doctor) => {
    const { _id, roles, doctorProfile } = doctor;
    const known = made.get(doctor);
    if (known) return known;
    const part = {
      _id,
      roles,
      doctorProfile: doctorProfile && (pick(doctorProfile, fields) as DoctorProfile),
    };
    made.set(doctor, part);
    return part;
  };
}

const named = ['prefix', 'firstName', 'lastName', 'profilePicture', 'verified'] as const;
const listed = [...named, 'category', 'titleCategory', 'supraCategory', 'status', 'videoMeeting'] as const;
const choosable = [...listed, 'about', 'summary', 'priceSettings'] as const;

export const listedDoctor = outline(listed);
export const choosableDoctor = outline(choosable);
export const assignableDoctor = outline([...choosable, 'medicalTests']);
export const doctorWithTasks = outline([
  ...named,
  'documents',
  'activeContractDocument',
  'feeTransfers',
  'onboarding',
  'forceShowContract',
]);
