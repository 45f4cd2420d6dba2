/*
 * Runs sample texts through all the rules of `noContactDetails` together and compares the
 * resulting error key, or null if no rule objects. The rows pair texts that must be refused with
 * near misses that must pass.
 */
import { FormControl } from '@angular/forms';
import { noContactDetails } from './question-rules';

it.each([
  ['finds a phone number with spaces', 'sunați la 0721 234 567', 'phoneInside'],
  ['finds a phone number with a country code', '+40721234567', 'phoneInside'],
  ['finds a phone number with hyphens', '0311-222-333', 'phoneInside'],
  ['ignores a number that starts with 079', '0791234567', null],
  ['ignores a number with only nine digits', '072123456', null],
  ['finds an e-mail address', 'scrie la ana.pop@exemplu.ro', 'emailInside'],
  ['finds an e-mail address that ends with an IP address', '"ana pop"@[10.0.0.1]', 'emailInside'],
  ['ignores an incomplete e-mail address', 'ana@exemplu', null],
  ['finds a URL that starts with "www"', 'vezi www.exemplu.ro', 'urlInside'],
  ['finds a URL that starts with "http"', 'http://ab.ro', 'urlInside'],
  ['finds a URL that starts with "https"', 'https://www.clinica-mea.ro/x', 'urlInside'],
  ['ignores a domain without "www" or "http"', 'clinica-mea.ro', null],
  ['finds nothing if there is no text', null, null],
])('the check for contact details %s', (_result, text, expected) => {
  // The rules are called directly, not attached to the control. Their results are then merged,
  // where nulls add nothing, and only the first key is compared, so the order of the rules would
  // matter for a text that breaks several.
  const control = new FormControl(text);
  const errors = noContactDetails.map((rule) => rule(control));
  expect(Object.keys(Object.assign({}, ...errors))[0] ?? null).toBe(expected);
});
