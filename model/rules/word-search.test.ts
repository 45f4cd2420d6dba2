import { expect, test } from 'vitest';
import { matchesSearch } from './word-search';

test('each word counts on its own, wherever it stands and however it is written', () => {
  const texts = ['Vlad', 'Morărescu', undefined, 'Durere de genunchi'];
  for (const search of ['', null, 'Morărescu Vlad', 'genunchi ', ' GENUNCHI  morarescu']) {
    expect([search, matchesSearch(texts, search)]).toEqual([search, true]);
  }
  expect(matchesSearch(texts, 'Vlad cot')).toBe(false);
});
