/*
 * Checks that ș and ț with a comma lose it, while ş with a cedilla stays.
 */
import { expect, test } from 'vitest';
import { filterOutDiacritics } from './diacritics';

test('diacritics are removed only from Romanian letters', () => {
  expect(filterOutDiacritics('Țânțar și Șarpe în Ăla, deşi é')).toBe('Tantar si Sarpe in Ala, deşi é');
  expect(filterOutDiacritics(null)).toBe('');
});
