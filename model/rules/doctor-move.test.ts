import { expect, test } from 'vitest';
import type { InterpretationType, MedicalTest } from '../records/medical-test';
import { isDangerous, movedEntry } from './doctor-move';

const types = (list: string, ...names: string[]): InterpretationType[] =>
  names.map((name) => ({ _id: `${list} ${name}`, name: { ro: name, en: name } }));

test.each([
  [['a', 'b'], ['b', 'a'], false],
  [['a'], ['b', 'a'], false],
  [['a', 'b'], ['a'], true],
  [['a'], ['b'], true],
  [['a'], [], true],
])(
  'for a change from the list "%s" to "%s", the check for removed entries returns %s',
  (from, to, expected) => {
    expect(isDangerous(types('1', ...from), types('2', ...to))).toBe(expected);
  },
);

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

test('a doctor who moves to another price list for a medical test loses the services that are not on that list', () => {
  const moved = { ...entry, variant: 'v', interpretationTypeIds: ['v images', 'v report'] };
  expect(movedEntry(entry, own, variant)).toEqual(moved);
  expect(movedEntry(moved, own)).toEqual({ ...entry, variant: '' });
  expect(movedEntry({ ...entry, variant: 'gone' }, own, less)).toEqual({
    ...entry,
    variant: 'less',
    interpretationTypeIds: ['less report'],
  });
  expect(movedEntry(entry, own, empty)).toBeUndefined();
  expect(movedEntry({ ...entry, interpretationTypeIds: ['own images'] }, own, less)).toBeUndefined();
});
