/*
 * Checks the range of page links and the range of items for lists of 10 items per page, including
 * an empty list and a page beyond the end.
 */
import { PagerService } from './pager.service';

describe('pagination', () => {
  it.each([
    ['an empty list has no page links', 0, 1, 1, 0, 0, -1],
    ['page 1 of a list shows the first 10 items', 95, 1, 1, 10, 0, 9],
    ['page 10 of a list with 95 items shows the last 5 items', 95, 10, 1, 10, 90, 94],
    ['page 6 of 30 has links to pages 1 to 10', 300, 6, 1, 10, 50, 59],
    ['page 7 of 30 has links to pages 2 to 11', 300, 7, 2, 11, 60, 69],
    ['page 26 of 30 has links to pages 21 to 30', 300, 26, 21, 30, 250, 259],
    ['links to the last 10 pages are displayed if the page number is too high', 300, 40, 21, 30, 390, 299],
  ])('%s', (_rule, items, page, startPage, endPage, startIndex, endIndex) => {
    const pager = new PagerService().getPager(items, page);
    expect(pager).toMatchObject({ startPage, endPage, startIndex, endIndex });
    expect(pager.pages.length).toBe(endPage - startPage + 1);
    // For an empty list `endPage` is 0 and `pages` is empty, so both sides are undefined.
    expect(pager.pages.at(-1)).toBe(endPage || undefined);
  });
});
