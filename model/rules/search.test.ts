import { expect, test } from 'vitest';
import type { SearchHistoryEntry, User } from '../records/user';
import { DoctorCategoriesSearch } from '../tables/specialties';
import { getNewSearchHistory, searchCategories, searchDoctors } from './search';

const names = (...asked: Parameters<typeof searchCategories>) =>
  searchCategories(...asked).map(({ categoryName }) => categoryName);

test.each([
  ['de', ['Dermatovenerologie', 'Chirurgie dento-alveolară', 'Stomatologie', 'Protetică dentară']],
  ['si', []],
  ['(', []],
  ['medicina de', ['Medicină de laborator', 'Medicină de familie', 'Medicină de urgență']],
  ['plastica-micro', ['Chirurgie plastică - microchirurgie reconstructivă']],
  ['cardio ped', []],
  ['Obstetrică-Ginecologie', ['Obstetrică-Ginecologie']],
  [' GINECOLOGIE ', ['Obstetrică-Ginecologie']],
  ['orl', ['Otorinolaringologie (ORL)']],
  ['psihiatru', ['Psihiatrie']],
  ['Reumatologie. ', ['Reumatologie']],
  ['(', []],
  ['', DoctorCategoriesSearch],
])('search %$: "%s" finds exactly the matching specialties', (text, found) => {
  expect(names(text)).toEqual(found);
});

test('every specialty is found by its full name', () => {
  for (const name of DoctorCategoriesSearch) expect(names(name)).toContain(name);
});

test('specialties are also found by their translated names', () => {
  const english = new Map([
    ['Pediatrie', 'Paediatrics'],
    ['Medicină de familie', 'Family medicine'],
  ]);
  const found = (text: string) => names(text, undefined, (name) => english.get(name) ?? name);
  expect(found('paed')).toEqual(['Pediatrie']);
  expect(found('family med')).toEqual(['Medicină de familie']);
  expect(found('pediatrie')).toEqual(names('pediatrie'));
});

test('search results include specialties that are related to a found specialty', () => {
  const mappings = {
    Stomatologie: { a: 'Parodontologie', b: 'Stomatologie', c: 'Ortodonție' },
    Ortodonție: { a: 'Farmacie' },
  };
  expect(names('stomato', { mappings })).toEqual(['Stomatologie', 'Parodontologie', 'Ortodonție']);
  expect(names('stomato', {})).toEqual(['Stomatologie']);
});

test('a doctor is found by neighbouring parts of the name, in the right order', () => {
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
  for (const text of ['', 'ana maria', 'Ana-Maria', 'maria țu', 'turcanu', 'Psih. Ana-Maria Țurcanu'])
    expect(found(text)).toEqual(['shown']);
  for (const text of ['turcanu ana', 'ana țurcanu', 'ana dr', 'aria', '(']) expect(found(text)).toEqual([]);
});

test('a repeated search moves to the front of the search history', () => {
  const now = new Date(2024, 5, 12);
  const history: SearchHistoryEntry[] = [
    { type: 'Specialty', categoryName: 'Urologie', count: 1 },
    { type: 'Doctor', doctorId: 'd1', count: 5 },
    { type: 'Specialty', categoryName: 'Pediatrie', count: 3 },
  ];
  expect(getNewSearchHistory({ type: 'Specialty', categoryName: 'Pediatrie' }, history, now)).toEqual([
    { type: 'Specialty', categoryName: 'Pediatrie', count: 4, lastUsed: now },
    history[0],
    history[1],
  ]);

  const many = Array.from({ length: 25 }, (_, i): SearchHistoryEntry => ({
    type: 'Doctor',
    doctorId: `${i}`,
  }));
  const longer = getNewSearchHistory({ type: 'Doctor', doctorId: 'new' }, many, now);
  expect(longer.map(({ doctorId }) => doctorId)).toEqual([
    'new',
    ...many.slice(0, 24).map((e) => e.doctorId),
  ]);
});
