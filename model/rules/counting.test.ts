/*
 * Checks both sides of the rule's boundary: 19 and 119 stay bare, while 20 and 120 gain "de".
 */
import { expect, test } from 'vitest';
import { romanianCount } from './counting';

test('in Romanian texts, numbers are followed by "de" if their last two digits require it', () => {
  const counted = [0, 1, 19, 20, 100, 101, 119, 120].map(romanianCount);
  expect(counted).toEqual(['0', '1', '19', '20 de', '100 de', '101', '119', '120 de']);
});
