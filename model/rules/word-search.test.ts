import { expect, test } from 'vitest';
import { matchesSearch } from './word-search';

test('every searched word must occur in one of the texts, whatever the order, case and diacritics', () => {
  const texts = ['Vlad', 'Morărescu', undefined, 'Durere de genunchi'];
  for (const search of ['', null, 'Morărescu Vlad', 'genunchi ', ' GENUNCHI  morarescu']) {
    expect([search, matchesSearch(texts, search)]).toEqual([search, true]);
  }
  expect(matchesSearch(texts, 'Vlad cot')).toBe(false);
});
