/*
 * Finds specialties and doctors for a typed text, and maintains the list of recent searches. Names
 * and queries go through the same normalisation into lowercase words without diacritics, and one
 * matching rule serves both searches. Specialty results are then extended with related specialties
 * from the settings. The history function returns a new list and leaves storing it to the caller.
 */
import type { SpecialtiesMappings } from '../records/settings-record';
import type { SearchHistoryEntry, User } from '../records/user';
import { SEARCH_HISTORY_LIMIT_BD, searchType } from '../tables/limits';
import { DoctorCategoriesSearch } from '../tables/specialties';
import { withoutDiacritics } from './diacritics';
import { doctorName } from './doctor-title';

export interface CategoryRecommendation {
  type: typeof searchType.CATEGORY;
  categoryName: string;
}

export interface DoctorRecommendation<Doctor extends User = User> {
  type: typeof searchType.DOCTOR;
  doctor: Doctor;
}

export interface SearchRecommendations<Doctor extends User = User> {
  categories: CategoryRecommendation[];
  doctors: DoctorRecommendation<Doctor>[];
}

/** Punctuation separates words: names contain commas and hyphens, and phone keyboards add dots. */
const wordsOf = (text: string) =>
  withoutDiacritics(text, 'NFKD')
    .toLowerCase()
    .split(/[-,.()\s]+/)
    .filter(Boolean);

/** Returns the searched words. Punctuation alone, such as "(", stays unchanged, so that it finds nothing. */
const queryOf = (text: string) => wordsOf(text).join(' ') || text.trim();

/**
 * The leading spaces tie the query to the start of a word, while its last word may be incomplete:
 * "ana mar" matches "psih ana maria", but "aria" doesn't. An empty query matches everything.
 */
const matches = (words: string[], query: string) => ` ${words.join(' ')}`.includes(` ${query}`);

/**
 * These words skip `wordsOf`, so they must be written in lowercase and without diacritics.
 */
const furtherWords: Partial<Record<string, string[]>> = {
  Neurochirurgie: ['chirurgie'],
  Stomatologie: ['dentist', 'dinti'],
  Dermatovenerologie: ['dermatolog', 'dermatologie'],
  Pediatrie: ['pediatru'],
  Psihiatrie: ['psihiatru'],
};

const specialties = DoctorCategoriesSearch.map((categoryName) => ({
  categoryName,
  words: [...wordsOf(categoryName), ...(furtherWords[categoryName] ?? [])],
}));

/** While a patient types "dermatologie", the letters "de" mustn't find "Medicină de familie". */
const stopWords = ['de', 'si'];

type Translate = (name: string) => string;

export function searchCategories(
  text: string,
  specialtiesMappings?: Pick<SpecialtiesMappings, 'mappings'>,
  translate: Translate = () => '',
): CategoryRecommendation[] {
  const query = queryOf(text);
  // Tests the start of the whole query, so "dermatologie" excludes names with the separate word
  // "de", but "medicina de" doesn't.
  const ignored = stopWords.filter((word) => query.startsWith(word));
  const found = specialties
    .filter(({ categoryName, words }) => {
      // Translated words are added for each search, because the translation depends on the caller;
      // the Romanian words are prepared once.
      const isNamed = matches([...words, ...wordsOf(translate(categoryName))], query);
      return isNamed && !ignored.some((word) => words.includes(word));
    })
    .map(({ categoryName }) => categoryName);

  const mappings = specialtiesMappings?.mappings ?? {};
  // Only the first found specialty that has a mapping contributes related ones.
  const related = found.map((name) => mappings[name]).find(Boolean) ?? {};
  // The set keeps the first occurrence, so found specialties stay ahead of related ones and none
  // appears twice.
  return [...new Set([...found, ...Object.values(related)])].map((categoryName) => ({
    categoryName,
    type: searchType.CATEGORY,
  }));
}

export function searchDoctors<Doctor extends User>(
  doctors: Doctor[],
  text: string,
): DoctorRecommendation<Doctor>[] {
  const query = queryOf(text);
  return doctors
    .filter(({ doctorProfile: profile }) => {
      // Users without a doctor profile, such as patients, are dropped here, before the name is
      // read.
      const isListed = !!profile?.verified && !profile.hidden;
      return isListed && matches(wordsOf(doctorName(profile)), query);
    })
    .map((doctor) => ({ doctor, type: searchType.DOCTOR }));
}

export const getSearchRecommendations = <Doctor extends User>(
  text = '',
  doctors: Doctor[] = [],
  specialtiesMappings?: Pick<SpecialtiesMappings, 'mappings'>,
  translate?: Translate,
): SearchRecommendations<Doctor> => ({
  categories: searchCategories(text, specialtiesMappings, translate),
  doctors: searchDoctors(doctors, text),
});

export function getNewSearchHistory(
  entry: SearchHistoryEntry,
  history: SearchHistoryEntry[] | null | undefined,
  now: Date,
): SearchHistoryEntry[] {
  // Entries of the other type have no value under this key, so they neither match nor get removed.
  const key = entry.type === searchType.CATEGORY ? 'categoryName' : 'doctorId';
  const earlier = history ?? [];
  // A search without a count adds 1 to the earlier count: 1 + 3 = 4.
  const count = (entry.count ?? 1) + (earlier.find((other) => other[key] === entry[key])?.count ?? 0);
  // The earlier entry is removed before the list is cut, so repeating a search doesn't push out
  // another one.
  return [
    // In local storage, dates are strings.
    { ...entry, count, lastUsed: new Date(entry.lastUsed ?? now) },
    ...earlier.filter((other) => other[key] !== entry[key]),
  ].slice(0, SEARCH_HISTORY_LIMIT_BD);
}
