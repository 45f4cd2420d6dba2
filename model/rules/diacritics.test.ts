import { expect, test } from 'vitest';
import { filterOutDiacritics } from './diacritics';

test('takes the accents off Romanian letters only', () => {
  expect(filterOutDiacritics('Țânțar și Șarpe în Ăla, deşi é')).toBe('Tantar si Sarpe in Ala, deşi é');
  expect(filterOutDiacritics(null)).toBe('');
});
