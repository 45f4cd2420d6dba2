/*
 * Checks which search terms find a doctor, using one profile that is shared by both tests. The
 * table covers names, specialty, rank and user id with the default translation, which returns
 * texts unchanged. The last test passes a translation of its own.
 */
import { expect, test } from 'vitest';
import type { User } from '../records/user';
import { doctorSearch } from './doctor-search';

/**
 * The specialty, the rank and the summary stand in separate fields, which matters because a term
 * has to match within a single one of them.
 */
const doctor = {
  _id: 'DoctorX',
  doctorProfile: {
    prefix: 'Dr.',
    firstName: 'Ștefan',
    lastName: 'Pădureanu',
    category: 'Medicină internă',
    titleCategory: 'Medic primar',
    summary: { specialty: 'Ecografie' },
  },
} as User;

// The user id must match as a whole, apart from case, while words of the profile may be cut short:
// "ecograf" finds "Ecografie", but "doctor" doesn't find "DoctorX".
test.each([
  ['an empty search finds every doctor', '', true],
  ['a doctor is found by the last name in capital letters', 'PĂDUREANU', true],
  ['a doctor is found by a name typed without diacritics', 'padureanu', true],
  ['a doctor is found by the full name with "Dr."', 'Dr. Ștefan Pădureanu', true],
  ['a doctor is found by the last name followed by the first name', 'padureanu stefan', true],
  ['a doctor is found by one word of the specialty', 'medicina', true],
  ['a doctor is found by the beginning of a word in the profile', 'ecograf', true],
  ['a doctor is found by the professional rank', 'Medic primar', true],
  ['a doctor is found by the user id typed in lower case', 'doctorx', true],
  ["a doctor isn't found by a part of the user id", 'doctor', false],
  ["a doctor isn't found by the right first name with a wrong last name", 'stefan popescu', false],
  ["a search can't combine a name with a specialty: both together find no doctor", 'stefan ecografie', false],
])('%s', (_, term, isFound) => {
  expect(doctorSearch(term)(doctor)).toBe(isFound);
});

test('a doctor is found by the translated name of the specialty', () => {
  const translate = (text: string) => (text === 'Medicină internă' ? 'Internal medicine' : text);
  // The same term fails without the translation, which proves that the match comes from the
  // translated text.
  expect(doctorSearch('internal', translate)(doctor)).toBe(true);
  expect(doctorSearch('internal')(doctor)).toBe(false);
});
