import { expect, test } from 'vitest';
import type { User } from '../records/user';
import { matchesDoctor } from './doctor-search';

const doctor = {
  _id: 'DoctorX',
  doctorProfile: {
    firstName: 'Ștefan',
    lastName: 'Pădureanu',
    category: 'Medicină internă',
    titleCategory: 'Medic primar',
    summary: { specialty: 'Ecografie' },
  },
} as User;

test.each([
  ['', true, true],
  ['PĂDUREANU', true, true],
  ['padureanu', false, true],
  ['medicina', false, true],
  ['ecograf', true, true],
  ['primar', true, true],
  ['doctorx', true, true],
  ['doctor', false, false],
])('"%s" finds the doctor as typed: %s, with plain names: %s', (term, asTyped, plain) => {
  expect(matchesDoctor(term, doctor)).toBe(asTyped);
  expect(matchesDoctor(term, doctor, true)).toBe(plain);
});
