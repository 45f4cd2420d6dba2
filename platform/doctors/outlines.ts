import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { User } from '../../model/records/user';
import { pick } from '../../model/rules/pick';

/** A record never changes, and so its outline is made once. */
function outline(fields: readonly (keyof DoctorProfile)[]): (doctor: User) => User {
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

/** What administrators see of a doctor who is online, in the list of a specialty. */
export const listedDoctor = outline(listed);

/** What a list of doctors to choose from draws and searches, and what their answers cost. */
export const choosableDoctor = outline([...listed, 'about', 'summary', 'priceSettings', 'medicalTests']);

/** What the administrators' list of tasks tells of a doctor. */
export const doctorWithTasks = outline([
  ...named,
  'documents',
  'activeContractDocument',
  'feeTransfers',
  'onboarding',
  'forceShowContract',
]);
