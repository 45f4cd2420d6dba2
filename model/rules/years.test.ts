import { expect, test } from 'vitest';
import { inYears } from './years';

test.each([
  [0, '0 ani', '0 years'],
  [1, 'un an', '1 year'],
  [1.5, '1.5 ani', '1.5 years'],
  [19, '19 ani', '19 years'],
  [20, '20 de ani', '20 years'],
  [100, '100 de ani', '100 years'],
  [101, '101 ani', '101 years'],
])('%s', (count, romanian, english) => {
  expect([inYears(count, true), inYears(count, false)]).toEqual([romanian, english]);
});
