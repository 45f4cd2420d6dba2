/*
 * Covers the search for specialties and doctors and the upkeep of the search history. The
 * specialty tests run against the real tables, so a renamed or added specialty can change the
 * expected lists. The tests for doctors and history build their own small records.
 */
import { expect, test } from 'vitest';
import type { SearchHistoryEntry, User } from '../records/user';
import { DoctorCategories, DoctorCategoriesSearch } from '../tables/specialties';
import { getNewSearchHistory, searchCategories, searchDoctors } from './search';

/**
 * Takes the same arguments as `searchCategories` and keeps just the names, in the order of the
 * results.
 */
const names = (...asked: Parameters<typeof searchCategories>) =>
  searchCategories(...asked).map(({ categoryName }) => categoryName);

// The order of the names matters too, because `toEqual` compares whole lists. For "de",
// "Stomatologie" is found through its further word "dentist", not through its own name. "medicina
// de" doesn't begin with a stop word, so specialties that contain "de" stay in its results.
test.each([
  [
    'de',
    'finds "Dermatovenerologie", but not "Medicină de familie", where "de" just means "of"',
    ['Dermatovenerologie', 'Chirurgie dento-alveolară', 'Stomatologie', 'Protetică dentară'],
  ],
  ['si', 'finds nothing, because the word "și" ("and") is ignored', []],
  ['(', 'finds no specialty, because punctuation alone matches nothing', []],
  [
    'medicina de',
    'finds the specialties that begin with "Medicină de"',
    ['Medicină de laborator', 'Medicină de familie', 'Medicină de urgență'],
  ],
  ['plastica-micro', 'finds plastic microsurgery', ['Chirurgie plastică - microchirurgie reconstructivă']],
  ['cardio ped', 'finds nothing, because only the last word may be incomplete', []],
  ['Obstetrică-Ginecologie', 'finds the specialty of this name', ['Obstetrică-Ginecologie']],
  [' GINECOLOGIE ', 'finds gynaecology despite capitals and spaces', ['Obstetrică-Ginecologie']],
  ['orl', 'finds the specialty with this abbreviation', ['Otorinolaringologie (ORL)']],
  ['psihiatru', '("psychiatrist") finds the specialty psychiatry', ['Psihiatrie']],
  ['Reumatologie. ', 'finds rheumatology despite the dot and the space', ['Reumatologie']],
  ['', 'finds every specialty, because nothing is typed yet', DoctorCategoriesSearch],
])('searching "%s" %s', (text, _outcome, found) => {
  expect(names(text)).toEqual(found);
});

// Guards against a specialty whose own name is hidden by the stop words or split differently from
// the query.
test('every specialty is found by its full name', () => {
  for (const name of DoctorCategories) expect(names(name)).toContain(name);
});

test('specialties are also found by their translated names', () => {
  const english = new Map([
    ['Pediatrie', 'Paediatrics'],
    ['Medicină de familie', 'Family medicine'],
  ]);
  // Names without a translation fall back to the Romanian name, so the other specialties still
  // take part in the search.
  const found = (text: string) => names(text, undefined, (name) => english.get(name) ?? name);
  expect(found('paed')).toEqual(['Pediatrie']);
  expect(found('family med')).toEqual(['Medicină de familie']);
  // Translated words are added to the Romanian ones and don't replace them.
  expect(found('pediatrie')).toEqual(names('pediatrie'));
});

test('search results include specialties that are related to a found specialty', () => {
  // "Stomatologie" lists itself to show that duplicates are removed. "Farmacie" must not appear,
  // because relations are followed for one step only: it is related to "Ortodonție", which is
  // itself just a related result.
  const mappings = {
    Stomatologie: { a: 'Parodontologie', b: 'Stomatologie', c: 'Ortodonție' },
    Ortodonție: { a: 'Farmacie' },
  };
  expect(names('stomato', { mappings })).toEqual(['Stomatologie', 'Parodontologie', 'Ortodonție']);
  expect(names('stomato', {})).toEqual(['Stomatologie']);
});

test('a search finds a doctor by the name as written, but not with swapped or skipped words', () => {
  // `state` comes last in the profile, so each doctor differs only in the flags that decide
  // whether a doctor is listed.
  const doctor = (_id: string, state: object): User => ({
    _id,
    doctorProfile: { prefix: 'Psih.', firstName: 'Ana-Maria', lastName: 'Țurcanu', ...state },
  });
  const doctors = [
    doctor('shown', { verified: true }),
    doctor('hidden', { verified: true, hidden: true }),
    doctor('unverified', {}),
    { _id: 'patient' },
  ];
  const found = (text: string) => searchDoctors(doctors, text).map((item) => item.doctor._id);
  // The query may start at any word of the name and may be empty, but its words must follow each
  // other as in the name.
  for (const text of ['', 'ana maria', 'Ana-Maria', 'maria țu', 'turcanu', 'Psih. Ana-Maria Țurcanu'])
    expect(found(text)).toEqual(['shown']);
  // "ana țurcanu" skips "Maria", and "aria" starts in the middle of a word.
  for (const text of ['turcanu ana', 'ana țurcanu', 'ana dr', 'aria', '(']) expect(found(text)).toEqual([]);
});

test('a repeated search moves to the front of the search history', () => {
  const now = new Date(2024, 5, 12);
  const history: SearchHistoryEntry[] = [
    { type: 'Specialty', categoryName: 'Urologie', count: 1 },
    { type: 'Doctor', doctorId: 'd1', count: 5 },
    { type: 'Specialty', categoryName: 'Pediatrie', count: 3 },
  ];
  // The new entry has no count and so counts as 1, which with the earlier 3 makes 4. The other
  // entries keep their order.
  expect(getNewSearchHistory({ type: 'Specialty', categoryName: 'Pediatrie' }, history, now)).toEqual([
    { type: 'Specialty', categoryName: 'Pediatrie', count: 4, lastUsed: now },
    history[0],
    history[1],
  ]);

  const many = Array.from({ length: 25 }, (_, i): SearchHistoryEntry => ({
    type: 'Doctor',
    doctorId: `${i}`,
  }));
  // 25 old entries and a new one exceed the limit by one, so the last old entry is dropped.
  const longer = getNewSearchHistory({ type: 'Doctor', doctorId: 'new' }, many, now);
  expect(longer.map(({ doctorId }) => doctorId)).toEqual([
    'new',
    ...many.slice(0, 24).map((e) => e.doctorId),
  ]);
});
