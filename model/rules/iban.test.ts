import { expect, test } from 'vitest';
import { isIban } from './iban';

test.each([
  ['RO49AAAA1B31007593840000', true],
  ['ro49 aaaa 1b31 0075 9384 0000', true],
  ['DE89 3704 0044 0532 0130 00', true],
  ['RO49AAAA1B31007593480000', false],
  ['RO49AAAA1B3100759384000', false],
  ['0722 123 456', false],
  ['', false],
])('for "%s", the IBAN check returns %s', (text, isOne) => expect(isIban(text)).toBe(isOne));
