/*
 * Tests the patterns for phone numbers and web addresses as whole-value matches.
 */
import { expect, test } from 'vitest';
import { LinkedinRegex, PhoneRegex, WebsiteRegex } from './limits';

/**
 * Anchors the pattern as a form field does. `WebsiteRegex` has no anchors of its own, so without
 * these it would accept an address followed by a space and more words.
 */
const matches = (pattern: string, value: string) => new RegExp(`^(?:${pattern})$`).test(value);

test.each([
  ['0722123456', 'accepted', true],
  ['+40722 123 456', 'accepted with country code and spaces', true],
  ['0264-123-456', 'accepted despite its hyphens', true],
  ['0312.123.456', 'accepted despite its dots', true],
  ['072212345', 'refused because a digit is missing', false],
  ['0622123456', 'refused because it begins with 06', false],
  ['0722  123456', 'refused because of its double space', false],
])('the phone number "%s" is %s', (phone, _outcome, valid) => {
  // At most one separator may stand between groups of digits, which is why a double space fails.
  expect(matches(PhoneRegex, phone)).toBe(valid);
});

test.each([
  ['https://www.example.ro/echipa/ana-pop?limba=ro#program', 'accepted', true],
  ['http://example.ro', 'accepted because both "http" and "https" are allowed', true],
  ['example.ro', 'refused because "http://" or "https://" is missing', false],
  ['https://exemplu', 'refused because an ending such as ".ro" is missing', false],
  ['https://example.ro/doua cuvinte', 'refused because of its space', false],
])('in a form, the web address "%s" is %s', (address, _outcome, valid) => {
  expect(matches(WebsiteRegex, address)).toBe(valid);
  // Both constants hold the same pattern, so the results must agree.
  expect(matches(LinkedinRegex, address)).toBe(valid);
});
