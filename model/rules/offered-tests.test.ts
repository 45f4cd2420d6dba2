/*
 * Checks how a doctor's entries, matched by id against a catalogue of medical tests, become the
 * lists that patients and doctors choose from. The doctor's id decides which price list counts,
 * through the `doctorsList` of a test's variants. `interpretationOffer` is fed with the result of
 * `allTests`, because it flattens tests that are already grouped with their subtypes and ways of
 * interpretation. The `catalogue` declared further down is shared by the last two checks, and the
 * last one refers to its positions, so its order matters.
 */
import { expect, test } from 'vitest';
import type { DoctorMedicalTest } from '../records/doctor-profile';
import type { InterpretationType, MedicalTest } from '../records/medical-test';
import {
  allTests,
  chosenTests,
  interpretationOffer,
  isImaging,
  offeredTests,
  testsToChoose,
} from './offered-tests';

const types = (...ids: string[]): InterpretationType[] => ids.map((_id) => ({ _id }));
const doctorWith = (...medicalTests: DoctorMedicalTest[]) => ({
  _id: 'ana',
  doctorProfile: { firstName: 'Ana', lastName: 'Pop', medicalTests },
});

test('patients can send a doctor only the medical tests that the doctor has chosen to interpret', () => {
  // The indexes run against the array order (3, 2, 1 for the tests and 2, 1, 0 for the subtypes),
  // so a result that was left unsorted can't pass.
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
  // The ids of the x-ray's interpretations stand in the opposite order to the catalogue's, and
  // "gone" isn't in the catalogue. The result must follow the catalogue's order and drop the
  // unknown id. Without subtype ids, the blood test comes out with no subtypes.
  const doctor = doctorWith(
    {
      medicalTestTypeId: 'x-ray',
      interpretationTypeIds: ['images', 'report'],
      medicalTestSubtypeIds: ['arm', 'leg'],
    },
    { medicalTestTypeId: 'blood', interpretationTypeIds: ['report', 'gone'] },
  );
  expect(offeredTests(doctor, catalogue).map(({ test: { name }, ...offer }) => ({ name, ...offer }))).toEqual(
    [
      { name: { ro: 'blood', en: 'blood' }, subtypes: [], interpretations: types('report') },
      {
        name: { ro: 'x-ray', en: 'x-ray' },
        subtypes: [
          { _id: 'leg', index: 1 },
          { _id: 'arm', index: 2 },
        ],
        interpretations: types('report', 'images'),
      },
    ],
  );
});

test('if a doctor has a special price list for a medical test, the general prices do not apply', () => {
  // Three variants list Ana. The last one that has any interpretations wins, so the empty "3" is
  // passed over and "2" applies.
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
  const interpretationTypeIds = ['general', 'first', 'second', 'other'];
  const doctor = doctorWith({ medicalTestTypeId: 'heart', interpretationTypeIds });
  expect(offeredTests(doctor, [heart])[0]!.interpretations).toEqual(types('second'));
  // No variant lists "auto", so the test's own interpretations apply.
  expect(allTests('auto', [heart])[0]!.interpretations).toEqual(types('general'));
});

test("patients see one price for interpreting a scan's written report and another for interpreting the images", () => {
  const scan: MedicalTest = {
    _id: 'scan',
    name: { ro: 'Ecografie', en: 'Ultrasound' },
    subtypes: [{ _id: 'abdomen' }],
    interpretation: [
      { _id: 'r', name: { ro: 'Raport medical', en: 'Medical report' }, price: { ro: 50, en: 10 } },
      { _id: 'i', name: { ro: 'Imagistică', en: 'Medical imaging' }, price: { ro: 90, en: 18 } },
    ],
  };
  // Only the test's name follows the language. The amount is `price.ro`, hence 90 and not 18.
  // Imaging comes first because the sorting uses the Romanian names, "Imagistică" before "Raport
  // medical".
  const offer = interpretationOffer(allTests('auto', [scan]), 'en');
  expect(offer.map((entry) => [entry.fullName, isImaging(entry)])).toEqual([
    ['Ultrasound - 90 lei', true],
    ['Ultrasound - 50 lei', false],
  ]);
  expect(interpretationOffer(allTests('auto', [{ ...scan, subtypes: [] }]))).toEqual([]);
});

const one = (_id: string) => [{ _id }];
const variant = (doctorId: string, types: string[]) => ({
  _id: `for ${doctorId}`,
  doctorsList: [doctorId],
  interpretation: types.map((_id) => ({ _id })),
});
/**
 * The last two tests mirror each other: one can be interpreted only through Ana's variant, the
 * other only by doctors who have no variant.
 */
const catalogue: MedicalTest[] = [
  { _id: 'no subtypes', interpretation: one('report') },
  { _id: 'no ways', subtypes: one('arm'), interpretation: [] },
  { _id: 'plain', subtypes: one('arm'), interpretation: one('report') },
  { _id: 'own ways only', subtypes: one('arm'), variants: [variant('ana', ['images'])] },
  {
    _id: 'own ways missing',
    subtypes: one('arm'),
    interpretation: one('report'),
    variants: [variant('ana', [])],
  },
];

test.each([
  ['administrators can limit a medical test to a single doctor', 'ana', ['plain', 'own ways only']],
  ["a doctor can't offer a medical test that isn't fully set up", 'dan', ['plain', 'own ways missing']],
])('%s', (_, doctorId, expected) => {
  // Ana's empty variant rules out "own ways missing", although the test has a general list. Dan
  // has no variant, so the general list counts for him, and "own ways only" has none.
  expect(testsToChoose(doctorId, undefined, catalogue).map(({ _id }) => _id)).toEqual(expected);
  const entries = [{ medicalTestTypeId: 'plain' }];
  expect(testsToChoose(doctorId, entries, catalogue).map(({ _id }) => _id)).toEqual(
    expected.filter((id) => id !== 'plain'),
  );
});

test("the list of a doctor's medical tests contains nothing that was deleted from the catalogue", () => {
  const entry = (medicalTestTypeId: string, variantId: string, ...interpretationTypeIds: string[]) => ({
    medicalTestTypeId,
    variant: variantId,
    interpretationTypeIds,
    medicalTestSubtypeIds: ['arm', 'gone'],
  });
  // The second entry's test doesn't exist. The third names a variant that doesn't exist, so the
  // test's own list applies, which has "report" but not "images".
  const entries = [
    entry('own ways only', 'for ana', 'gone', 'images'),
    entry('gone', '', 'report'),
    entry('plain', 'gone', 'report', 'images'),
  ];
  // The result follows the catalogue, not the entries, so "plain" comes first.
  expect(chosenTests(entries, catalogue)).toEqual([
    { test: catalogue[2], interpretations: one('report'), subtypes: one('arm') },
    { test: catalogue[3], interpretations: one('images'), subtypes: one('arm') },
  ]);
  expect(chosenTests(undefined, catalogue)).toEqual([]);
});
