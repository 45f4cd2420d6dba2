import { expect, test } from 'vitest';
import { isForeignPhone, normalizePhone } from './normalize-phone';

test.each([
  ['+40 721 234 567', '0721234567'],
  ['0040721234567', '0721234567'],
  ['+40 (0)721 234 567', '0721234567'],
  ['0721 23 45 67', '0721234567'],
  [' 0264123456 ', '0264123456'],
  ['+40721234567', '+40721234567'],
  ['0721-234-567', '0721-234-567'],
  ['+44 20 7946 0958', '+44 20 7946 0958'],
  ['0721 23', '0721 23'],
  ['', ''],
])('the phone number "%s" is normalized to "%s"', (typed, tidy) => expect(normalizePhone(typed)).toBe(tidy));

test.each([
  ['+44 20 7946 0958', true],
  ['(212) 555-0123', true],
  ['+40721234567', false],
  ['0721 23', false],
])('for "%s", the check for foreign phone numbers returns %s', (typed, isForeign) =>
  expect(isForeignPhone(typed)).toBe(isForeign),
);
