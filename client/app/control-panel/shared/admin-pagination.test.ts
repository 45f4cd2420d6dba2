/*
 * Checks which page links the pagination offers for short and long lists, near both ends, in the
 * middle and beyond the last page.
 */
import { expect, test } from 'vitest';
import { pageLinks } from './admin-pagination';

test.each([
  ['on the only page of a list', '1', 1, 1],
  ['on page 3 of 7', '1 2 3 4 5 6 7', 7, 3],
  ['on page 4 of 8', '1 2 3 4 5 ... 8', 8, 4],
  ['on page 5 of 8', '1 ... 4 5 6 ... 8', 8, 5],
  ['on page 6 of 8', '1 ... 4 5 6 7 8', 8, 6],
  ['on page 17 of 20', '1 ... 16 17 18 ... 20', 20, 17],
  ['when a list shrinks to 10 pages while page 12 is open', '1 ... 6 7 8 9 10', 10, 12],
])('%s, the page navigation in the control panel shows "%s"', (_place, links, pageCount, currentPage) => {
  // Gaps are negative numbers in the result, so they are turned into dots before comparing.
  const shown = pageLinks(pageCount, currentPage).map((page) => (page < 0 ? '...' : page));
  expect(shown.join(' ')).toBe(links);
});
