/*
 * Checks how typed phone numbers are tidied and which ones count as foreign. Only numbers
 * recognized as Romanian and complete are rewritten; others must come back exactly as typed, so
 * that nothing is lost while someone is still typing.
 */
import { expect, test } from 'vitest';
import { isForeignPhone, normalizePhone } from './normalize-phone';

// The copied number contains invisible direction marks, a no-break space and two kinds of
// typographic dashes, all of which must go. Plain hyphens in a valid number stay, and so does +40
// when the number has no spaces.
test.each([
  ['a phone number with +40 and spaces is changed to the form 0721234567', '+40 721 234 567', '0721234567'],
  ['a phone number with 0040 is changed to the form 0721234567', '0040721234567', '0721234567'],
  ['a phone number with +40 (0) is changed to the form 0721234567', '+40 (0)721 234 567', '0721234567'],
  ['a phone number written in pairs of digits loses its spaces', '0721 23 45 67', '0721234567'],
  [
    'a phone number copied from contacts loses its direction marks and dashes',
    '\u202a+40\u00a0721\u2011234\u2013567\u202c',
    '0721234567',
  ],
  ['spaces around a phone number are removed', ' 0264123456 ', '0264123456'],
  ['a phone number with +40 but no spaces stays as typed', '+40721234567', '+40721234567'],
  ['a valid phone number with dashes stays as typed', '0721-234-567', '0721-234-567'],
  ['a foreign phone number stays as typed', '+44 20 7946 0958', '+44 20 7946 0958'],
  ['an incomplete phone number stays as typed', '0721 23', '0721 23'],
  ['automatic formatting leaves an empty phone number empty', '', ''],
])('%s', (_, typed, tidy) => expect(normalizePhone(typed)).toBe(tidy));

// A number that isn't valid in Romania doesn't count as foreign for that reason alone: "0721 23"
// is merely unfinished.
test.each([
  ['a phone number with the British prefix +44 is recognized as foreign', '+44 20 7946 0958', true],
  ['a phone number in the American format is recognized as foreign', '(212) 555-0123', true],
  ["a phone number with the Romanian prefix +40 doesn't count as foreign", '+40721234567', false],
  ["an incomplete Romanian phone number doesn't count as foreign", '0721 23', false],
])('%s', (_, typed, isForeign) => expect(isForeignPhone(typed)).toBe(isForeign));
