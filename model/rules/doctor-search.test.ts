import { expect, test } from 'vitest';
import type { User } from '../records/user';
import { doctorSearch } from './doctor-search';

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

test.each([
  ['', true],
  ['PĂDUREANU', true],
  ['padureanu', true],
  ['Dr. Ștefan Pădureanu', true],
  ['padureanu stefan', true],
  ['medicina', true],
  ['ecograf', true],
  ['Medic primar', true],
  ['doctorx', true],
  ['doctor', false],
  ['stefan popescu', false],
  ['stefan ecografie', false],
])('for the search "%s", the comparison with the doctor returns %s', (term, isFound) => {
  expect(doctorSearch(term)(doctor)).toBe(isFound);
});

test('a doctor is found by the translated name of the specialty', () => {
  const translate = (text: string) => (text === 'Medicină internă' ? 'Internal medicine' : text);
  expect(doctorSearch('internal', translate)(doctor)).toBe(true);
  expect(doctorSearch('internal')(doctor)).toBe(false);
});
