/*
 * Checks that IBANs are accepted regardless of case, spaces and country, and refused for a wrong
 * length or wrong check digits. The swapped digits keep the length valid, so only the checksum can
 * catch them.
 */
import { expect, test } from 'vitest';
import { isIban } from './iban';

test.each([
  ['a Romanian IBAN is accepted', 'RO49AAAA1B31007593840000', true],
  ['an IBAN in lower case with spaces is accepted', 'ro49 aaaa 1b31 0075 9384 0000', true],
  ['a German IBAN is accepted', 'DE89 3704 0044 0532 0130 00', true],
  ['an IBAN with two swapped digits is refused', 'RO49AAAA1B31007593480000', false],
  ['a Romanian IBAN with a missing digit is refused', 'RO49AAAA1B3100759384000', false],
  ['a phone number is refused as an IBAN', '0722 123 456', false],
  ['an empty text is refused as an IBAN', '', false],
])('%s', (_, text, isOne) => expect(isIban(text)).toBe(isOne));
