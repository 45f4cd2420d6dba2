import { expect, test } from 'vitest';
import { pageLinks } from './admin-pagination';

test.each([
  [1, 1, '1'],
  [7, 3, '1 2 3 4 5 6 7'],
  [8, 4, '1 2 3 4 5 ... 8'],
  [8, 5, '1 ... 4 5 6 ... 8'],
  [8, 6, '1 ... 4 5 6 7 8'],
  [20, 17, '1 ... 16 17 18 ... 20'],
  [10, 12, '1 ... 6 7 8 9 10'],
])('a list with %i pages, opened at page %i, shows the page links %s', (pageCount, currentPage, links) => {
  const shown = pageLinks(pageCount, currentPage).map((page) => (page < 0 ? '...' : page));
  expect(shown.join(' ')).toBe(links);
});
