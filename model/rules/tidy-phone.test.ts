import { expect, test } from 'vitest';
import { tidyPhone } from './tidy-phone';

test.each([
  ['+40 721 234 567', '0721234567'],
  ['0040721234567', '0721234567'],
  ['+40 (0)721 234 567', '0721234567'],
  ['0721 23 45 67', '0721234567'],
  [' 0264123456 ', '0264123456'],
  // These pass as they are.
  ['+40721234567', '+40721234567'],
  ['0721-234-567', '0721-234-567'],
  // These are none, and stay for their writer to see.
  ['+44 20 7946 0958', '+44 20 7946 0958'],
  ['0721 23', '0721 23'],
  ['', ''],
])('"%s" becomes "%s"', (typed, tidy) => expect(tidyPhone(typed)).toBe(tidy));
