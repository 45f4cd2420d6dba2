import { PagerService } from './pager.service';

describe('PagerService', () => {
  it.each([
    [0, 1, 1, 0, 0, -1],
    [95, 1, 1, 10, 0, 9],
    [95, 10, 1, 10, 90, 94],
    [300, 6, 1, 10, 50, 59],
    [300, 7, 2, 11, 60, 69],
    [300, 26, 21, 30, 250, 259],
    [300, 40, 21, 30, 390, 299],
  ])(
    'a list of %i items on page %i has the page links %i to %i, and shows the items with index %i to %i',
    (items, page, startPage, endPage, startIndex, endIndex) => {
      const pager = new PagerService().getPager(items, page);
      expect(pager).toMatchObject({ startPage, endPage, startIndex, endIndex });
      expect(pager.pages.length).toBe(endPage - startPage + 1);
      expect(pager.pages.at(-1)).toBe(endPage || undefined);
    },
  );
});
