/*
 * Checks the warning about lost services and the move of a doctor's entry to another price list.
 * Interpretations in different lists have different IDs, so the tests expect them to be matched by
 * name.
 */
import { expect, test } from 'vitest';
import type { InterpretationType, MedicalTest } from '../records/medical-test';
import { isDangerous, movedEntry } from './doctor-move';

/**
 * The list name is part of each ID, so a comparison by ID would find no match between two lists.
 */
const types = (list: string, ...names: string[]): InterpretationType[] =>
  names.map((name) => ({ _id: `${list} ${name}`, name: { ro: name, en: name } }));

test.each([
  ['just reorders the old services, no warning of lost services appears', ['a', 'b'], ['b', 'a'], false],
  ['has all the old services plus one more, no warning of lost services appears', ['a'], ['b', 'a'], false],
  ['lacks one of the old services, a warning of lost services appears', ['a', 'b'], ['a'], true],
  ['has a new service in place of an old one, a warning of lost services appears', ['a'], ['b'], true],
  ['is empty, a warning of lost services appears', ['a'], [], true],
])("if a doctor's new price list %s", (_name, from, to, expected) => {
  expect(isDangerous(types('1', ...from), types('2', ...to))).toBe(expected);
});

const own: MedicalTest = {
  _id: 'ct',
  interpretation: types('own', 'report', 'images'),
  variants: [
    { _id: 'v', interpretation: types('v', 'images', 'report') },
    { _id: 'less', interpretation: types('less', 'report') },
    { _id: 'empty', interpretation: [] },
  ],
};
const [variant, less, empty] = own.variants!;
const entry = {
  medicalTestTypeId: 'ct',
  interpretationTypeIds: ['own report', 'own images'],
  medicalTestSubtypeIds: ['arm'],
};

test('a doctor who gets another price list no longer offers services that are not on it', () => {
  // The new IDs follow the order of the target list, not that of the doctor's entry.
  const moved = { ...entry, variant: 'v', interpretationTypeIds: ['v images', 'v report'] };
  expect(movedEntry(entry, own, variant)).toEqual(moved);
  expect(movedEntry(moved, own)).toEqual({ ...entry, variant: '' });
  // The variant "gone" isn't in the test, so the entry's IDs are looked up in the test's own list.
  expect(movedEntry({ ...entry, variant: 'gone' }, own, less)).toEqual({
    ...entry,
    variant: 'less',
    interpretationTypeIds: ['less report'],
  });
  expect(movedEntry(entry, own, empty)).toBeUndefined();
  // The doctor offers only images and the new list has only the report, so nothing remains and the
  // entry is dropped.
  expect(movedEntry({ ...entry, interpretationTypeIds: ['own images'] }, own, less)).toBeUndefined();
});
