import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { User } from '../../model/records/user';
import { pick } from '../../model/rules/pick';

const outline =
  (fields: readonly (keyof DoctorProfile)[]) =>
  ({ _id, roles, doctorProfile }: User): User => ({
    _id,
    roles,
    doctorProfile: doctorProfile && (pick(doctorProfile, fields) as DoctorProfile),
  });

const named = ['prefix', 'firstName', 'lastName', 'profilePicture', 'verified'] as const;

/** What a list of doctors to choose from draws and searches, and what their answers cost. */
export const choosableDoctor = outline([
  ...named,
  'category',
  'titleCategory',
  'supraCategory',
  'about',
  'summary',
  'status',
  'videoMeeting',
  'priceSettings',
  'medicalTests',
]);

/** What the administrators' list of tasks tells of a doctor. */
export const doctorWithTasks = outline([
  ...named,
  'documents',
  'activeContractDocument',
  'feeTransfers',
  'onboarding',
  'forceShowContract',
]);
