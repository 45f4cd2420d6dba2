/*
 * Checks the lookup of counties and localities by name, and the consistency of the tables behind
 * it. The functions normalize what they are given, so the tables must hold their names in the same
 * normalized form.
 */
import { expect, test } from 'vitest';
import { Cities, CITIES } from '../tables/localities';
import { COUNTIES } from '../tables/locations';
import { getCountyCodeFromCity, isValidCity } from './localities';
import { getCountyCodeFromCounty, isValidCounty, normalizeLocation } from './locations';

// Romanian letters occur both with a comma and with a cedilla below, as in "București" and
// "Ploieşti", and both must lead to the same name.
test.each([
  ['Chișineu-Criș', 'CHISINEU-CRIS'],
  ['București', 'BUCURESTI'],
  ['Ploieşti', 'PLOIESTI'],
  ['Ţăndărei', 'TANDAREI'],
])('the name %s is normalized to %s', (name, normalized) => {
  expect(normalizeLocation(name)).toBe(normalized);
});

test('counties are found regardless of case and diacritics, but not with extra spaces', () => {
  expect(getCountyCodeFromCounty('satu mare')).toBe('SM');
  expect(getCountyCodeFromCounty('Bistrița-Năsăud')).toBe('BN');
  expect(isValidCounty('Satu  Mare')).toBe(false);
  // The default code "B" is also a real county code, so only the validity checks reveal that a
  // name is unknown.
  for (const unknown of ['', undefined, 'Atlantida']) {
    expect(isValidCounty(unknown)).toBe(false);
    expect(isValidCity(unknown)).toBe(false);
    expect(getCountyCodeFromCounty(unknown)).toBe('B');
    expect(getCountyCodeFromCity(unknown)).toBe('B');
  }
});

// Places that share a name are told apart by the county after a comma.
test.each([
  ['Iași', 'IS'],
  ['Curtici', 'AR'],
  ['Almaș', 'NT'],
  ['Fântâna Blănarului', 'VS'],
  ['Ștefănești, Argeș', 'AG'],
  ['Ștefănești, Botoșani', 'BT'],
])('the town or village %s belongs to the county %s', (city, county) => {
  expect(getCountyCodeFromCity(city)).toBe(county);
});

test('the localities of every county are stored in capitals without diacritics, for searching', () => {
  expect(Cities).toHaveLength(319);
  // Comparing the sets works in both directions: no locality has an unknown county code, and no
  // county is without localities.
  expect(new Set(Object.values(CITIES))).toEqual(new Set(Object.values(COUNTIES)));
  expect(Object.keys(CITIES).filter((name) => name !== normalizeLocation(name).trim())).toEqual([]);
});
