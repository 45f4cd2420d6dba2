/*
 * Checks how a doctor's choices are combined with the catalogue of medical tests, and what a
 * question can then offer. The cases cover order, ids that no longer match, variants for certain
 * doctors, and the texts with prices.
 */
import { expect, test } from 'vitest';
import type { DoctorMedicalTest } from '../records/doctor-profile';
import type { InterpretationType, MedicalTest } from '../records/medical-test';
import { allTests, interpretationOffer, isImaging, supportedTests } from './supported-tests';

const types = (...ids: string[]): InterpretationType[] => ids.map((_id) => ({ _id }));
const doctorWith = (...medicalTests: DoctorMedicalTest[]) => ({
  _id: 'ana',
  doctorProfile: { firstName: 'Ana', lastName: 'Pop', medicalTests },
});

test("a doctor's tests come in the catalogue's order, each with what the doctor chose of it", () => {
  // The indexes run against the array's order: "x-ray" gets 3 and "blood" gets 1, so the result
  // must begin with "blood".
  const catalogue: MedicalTest[] = ['x-ray', 'heart', 'blood'].map((_id, at) => ({
    _id,
    index: 3 - at,
    name: { ro: _id, en: _id },
    subtypes: [
      { _id: 'arm', index: 2 },
      { _id: 'leg', index: 1 },
      { _id: 'head', index: 0 },
    ],
    interpretation: types('report', 'images'),
  }));
  // The choices are in another order than the catalogue, to show that its order wins. "gone" has
  // no counterpart in the catalogue and disappears, and "heart" is left out because the doctor
  // didn't choose it.
  const doctor = doctorWith(
    {
      medicalTestTypeId: 'x-ray',
      interpretationTypeIds: ['images', 'report'],
      medicalTestSubtypeIds: ['arm', 'leg'],
    },
    { medicalTestTypeId: 'blood', interpretationTypeIds: ['report', 'gone'] },
  );
  expect(supportedTests(doctor, catalogue)).toEqual([
    { name: { ro: 'blood', en: 'blood' }, subtypes: [], interpretations: types('report') },
    {
      name: { ro: 'x-ray', en: 'x-ray' },
      subtypes: [
        { _id: 'leg', index: 1 },
        { _id: 'arm', index: 2 },
      ],
      interpretations: types('report', 'images'),
    },
  ]);
});

test('the ways come from the last filled variant that names the doctor', () => {
  // Variant 3 names the doctor but is empty, and variant 4 names somebody else, so variant 2 is
  // the last that counts.
  const heart: MedicalTest = {
    _id: 'heart',
    interpretation: types('general'),
    variants: [
      { _id: '1', doctorsList: ['ana'], interpretation: types('first') },
      { _id: '2', doctorsList: ['ana'], interpretation: types('second') },
      { _id: '3', doctorsList: ['ana'], interpretation: [] },
      { _id: '4', doctorsList: ['dan'], interpretation: types('other') },
    ],
  };
  // The doctor chose every way, so only the choice of the variant can narrow the result.
  const interpretationTypeIds = ['general', 'first', 'second', 'other'];
  const doctor = doctorWith({ medicalTestTypeId: 'heart', interpretationTypeIds });
  expect(supportedTests(doctor, [heart])[0]!.interpretations).toEqual(types('second'));
  // No variant names "auto", so the test's own ways apply.
  expect(allTests('auto', [heart])[0]!.interpretations).toEqual(types('general'));
});

test('a question can choose each test in each way, imaging apart', () => {
  const scan: MedicalTest = {
    _id: 'scan',
    name: { ro: 'Ecografie', en: 'Ultrasound' },
    interpretation: [
      { _id: 'r', name: { ro: 'Raport medical', en: 'Medical report' }, price: { ro: 50, en: 10 } },
      { _id: 'i', name: { ro: 'Imagistică', en: 'Medical imaging' }, price: { ro: 90, en: 18 } },
    ],
  };
  const offer = interpretationOffer(allTests('auto', [scan]), 'en');
  // The ways are sorted by their Romanian names, so "Imagistică" comes before "Raport medical"
  // although it is listed second. The language changes the test's name, but the price stays the
  // Romanian one in lei.
  expect(offer.map((entry) => [entry.fullName, isImaging(entry)])).toEqual([
    ['Ultrasound - 90 lei', true],
    ['Ultrasound - 50 lei', false],
  ]);
});
