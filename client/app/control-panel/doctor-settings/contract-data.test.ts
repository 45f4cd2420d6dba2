/*
 * Checks how stored contract data becomes form values, above all for older records and missing
 * data. The cases pin down that absent fields become null, that a full name is split, and that
 * older field names are still read.
 */
import { expect, test } from 'vitest';
import { getContractValues, getIdentityCardValues, getLegalRepresentativeValues } from './contract-data';

/**
 * The form's address if none is stored or if it is stored as a single text.
 */
const empty = {
  locality: null,
  street: null,
  number: null,
  unit: null,
  stair: null,
  floor: null,
  apartment: null,
};

test('the address fields of the identity card form stay empty if the stored address is a single text', () => {
  // The empty `cnp` must become null, and `sex`, which has no field in the form, must not appear
  // in the result.
  const older = { serie: 'RX', cnp: '', sex: 'F', address: 'Str. Teilor 3, Iași' };
  expect(getIdentityCardValues(older)).toEqual({
    lastName: null,
    firstName: null,
    serie: 'RX',
    nr: null,
    cnp: null,
    issuedBy: null,
    validityStart: null,
    validityEnd: null,
    address: empty,
  });
  // A partly filled address keeps its two values, and the other five fields are null.
  expect(getIdentityCardValues({ address: { street: 'Teilor', number: '3' } }).address).toEqual({
    ...empty,
    street: 'Teilor',
    number: '3',
  });
});

// Each row holds the rest of the test's title, the stored person and the expected values. With
// older field names, 'RX' wins over 'MX', but the empty `ciNumber` gives way to `nr`.
test.each([
  [
    'splits a stored full name into last name and first names',
    { name: 'Pop Ana Maria' },
    { lastName: 'Pop', firstName: 'Ana Maria' },
  ],
  [
    'puts a one-word name into the last name field and leaves the first name empty',
    { name: 'Pop' },
    { lastName: 'Pop', firstName: '' },
  ],
  [
    'shows the stored last name and first name',
    { lastName: 'Pop', firstName: 'Ana' },
    { lastName: 'Pop', firstName: 'Ana' },
  ],
  [
    'shows the identity card data of older records, too',
    { ciSeries: 'RX', serie: 'MX', ciNumber: '', nr: '123456' },
    { serie: 'RX', nr: '123456' },
  ],
  ['is empty if no data exists', undefined, { position: null, lastName: null, serie: null, address: empty }],
])("the form for a company's representative %s", (_title, stored, values) => {
  // `toMatchObject` ignores fields that a row doesn't list.
  expect(getLegalRepresentativeValues(stored)).toMatchObject(values);
});

test('the company fields of the contract form are empty if the contract names no company', () => {
  // Even without a company, `legalPerson` is an object with null fields, not null itself.
  const { contractDate, legalPerson } = getContractValues({ contractDate: '2026-01-05', legalPerson: null });
  expect([contractDate, legalPerson.position, legalPerson.address]).toEqual(['2026-01-05', null, empty]);
});
