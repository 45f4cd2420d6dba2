/*
 * Builds a filter for lists of users from a search term. The term is prepared once, and the
 * returned function then compares it with the user's id and with the texts of the doctor's
 * profile, one text at a time. A user without a doctor's profile can be found by the id alone.
 */
import type { DoctorProfile } from '../records/doctor-profile';
import type { User } from '../records/user';
import { doctorName } from './doctor-title';
import { wordSearch } from './word-search';

const searchedTexts = (doctor: DoctorProfile): (string | undefined)[] => [
  doctorName(doctor),
  doctor.category,
  doctor.titleCategory,
  doctor.supraCategory,
  doctor.about,
  doctor.summary?.specialty,
  doctor.summary?.title,
];

export function doctorSearch(
  term: string,
  translate: (text: string) => string = (text) => text,
): (doctor: User) => boolean {
  const id = term.trim().toLowerCase();
  const isFoundIn = wordSearch(term);
  const isShownIn = (text = '') => {
    if (isFoundIn([text])) return true;
    // An empty text isn't passed to the translation, and a text that the translation leaves
    // unchanged isn't searched twice.
    const translated = text && translate(text);
    return translated !== text && isFoundIn([translated]);
  };
  return ({ _id, doctorProfile }) =>
    _id.toLowerCase() === id || (!!doctorProfile && searchedTexts(doctorProfile).some(isShownIn));
}
