import { expect, test } from 'vitest';
import { LinkedinRegex, PhoneRegex, WebsiteRegex } from './limits';

const matches = (pattern: string, value: string) => new RegExp(`^(?:${pattern})$`).test(value);

test.each([
  ['0722123456', true],
  ['+40722 123 456', true],
  ['0264-123-456', true],
  ['0312.123.456', true],
  ['072212345', false],
  ['0622123456', false],
  ['0722  123456', false],
])('for "%s", the phone number check returns %s', (phone, valid) => {
  expect(matches(PhoneRegex, phone)).toBe(valid);
});

test.each([
  ['https://www.example.ro/echipa/ana-pop?limba=ro#program', true],
  ['http://example.ro', true],
  ['example.ro', false],
  ['https://exemplu', false],
  ['https://example.ro/doua cuvinte', false],
])('for "%s", the URL check returns %s', (address, valid) => {
  expect(matches(WebsiteRegex, address)).toBe(valid);
  expect(matches(LinkedinRegex, address)).toBe(valid);
});
