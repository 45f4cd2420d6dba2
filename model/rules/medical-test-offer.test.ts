/*
 * Checks which tests of the catalogue a doctor may add and how chosen ones are shown. A variant
 * that lists a doctor takes the place of the test's own interpretations for that doctor, and most
 * cases turn on this.
 */
import { expect, test } from 'vitest';
import type { MedicalTest } from '../records/medical-test';
import { offeredTests, testsToOffer } from './medical-test-offer';

const one = (_id: string) => [{ _id }];
const variant = (doctorId: string, types: string[]) => ({
  _id: `for ${doctorId}`,
  doctorsList: [doctorId],
  interpretation: types.map((_id) => ({ _id })),
});
/**
 * Each test is named after what it has or lacks. Ana has variants of her own in the last two,
 * while Dan has none and gets the test's own list.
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

// The variant without interpretations hides "own ways missing" from Ana, although the test itself
// has one. Dan can't add "own ways only", since that test has interpretations in Ana's variant
// alone.
test.each([
  ['ana', ['plain', 'own ways only']],
  ['dan', ['plain', 'own ways missing']],
])('%s may add what has something to choose for them', (doctorId, expected) => {
  expect(testsToOffer(doctorId, undefined, catalogue).map(({ _id }) => _id)).toEqual(expected);
  const entries = [{ medicalTestTypeId: 'plain' }];
  expect(testsToOffer(doctorId, entries, catalogue).map(({ _id }) => _id)).toEqual(
    expected.filter((id) => id !== 'plain'),
  );
});

test('an offer shows what the catalogue still has, from the list that was chosen from', () => {
  const entry = (medicalTestTypeId: string, variantId: string, ...interpretationTypeIds: string[]) => ({
    medicalTestTypeId,
    variant: variantId,
    interpretationTypeIds,
    medicalTestSubtypeIds: ['arm', 'gone'],
  });
  // The entries are in a different order from the catalogue, whose order the result must follow.
  // The test "gone" disappears, and the variant "gone" falls back to the test's own list, which
  // has "report" but not "images".
  const entries = [
    entry('own ways only', 'for ana', 'gone', 'images'),
    entry('gone', '', 'report'),
    entry('plain', 'gone', 'report', 'images'),
  ];
  expect(offeredTests(entries, catalogue)).toEqual([
    { test: catalogue[2], interpretations: one('report'), subtypes: one('arm') },
    { test: catalogue[3], interpretations: one('images'), subtypes: one('arm') },
  ]);
  expect(offeredTests(undefined, catalogue)).toEqual([]);
});
