import type { DoctorProfile } from '../records/doctor-profile';
import type { User } from '../records/user';
import { doctorName } from './doctor-title';
import { holds } from './word-search';

/** What people look for a doctor by: what every list shows of one. */
const searchedTexts = (doctor: DoctorProfile): (string | undefined)[] => [
  doctorName(doctor),
  doctor.category,
  doctor.titleCategory,
  doctor.supraCategory,
  doctor.about,
  doctor.summary?.specialty,
  doctor.summary?.title,
];

/**
 * Whether a doctor is meant by what was typed: the whole id, or words that stand together in what lists show, also as
 * readers of other languages see it.
 */
export const matchesDoctor = (
  term: string,
  { _id, doctorProfile }: User,
  translate: (text: string) => string = (text) => text,
): boolean =>
  _id.toLowerCase() === term.trim().toLowerCase() ||
  (!!doctorProfile &&
    searchedTexts(doctorProfile).some(
      (text) => holds([text], term) || holds([text && translate(text)], term),
    ));
