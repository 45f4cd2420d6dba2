/*
 * Tests `matchesSearch` with words spread over several texts, one of them undefined.
 */
import { expect, test } from 'vitest';
import { matchesSearch } from './word-search';

test('a search finds texts that contain every searched word, regardless of order, case and diacritics', () => {
  const texts = ['Vlad', 'Morărescu', undefined, 'Durere de genunchi'];
  for (const search of ['', null, 'Morărescu Vlad', 'genunchi ', ' GENUNCHI  morarescu']) {
    // The search is part of the compared value so that a failure shows which one didn't match.
    expect([search, matchesSearch(texts, search)]).toEqual([search, true]);
  }
  expect(matchesSearch(texts, 'Vlad cot')).toBe(false);
});
