import { expect, test } from 'vitest';
import { counting } from './counting';

test('"de" stands before what is counted where the last two digits ask for it', () => {
  const counted = [0, 1, 19, 20, 100, 101, 119, 120].map(counting);
  expect(counted).toEqual(['0', '1', '19', '20 de', '100 de', '101', '119', '120 de']);
});
