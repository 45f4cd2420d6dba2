/*
 * Tests how ages are worded and how a stored age grows with time.
 */
import { expect, test } from 'vitest';
import { ageNow, inYears } from './years';

test.each([
  [0, '0 ani', '0 years'],
  [1, 'un an', '1 year'],
  [1.5, '1.5 ani', '1.5 years'],
  [34, '34 ani', '34 years'],
])('the age %s is displayed as "%s" in Romanian and "%s" in English', (count, romanian, english) => {
  expect([inYears(count, true), inYears(count, false)]).toEqual([romanian, english]);
});

test.each([
  ['on the same day', '2026-06-01', 3],
  ['364 days later', '2027-05-31', 3],
  ['two years later', '2028-06-02', 5],
])('if a question says that the patient is 3 years old, the age displayed %s is $2', (_when, day, age) => {
  const question = { _id: 'q', createdAt: new Date('2026-06-01T10:00'), patientDetails: { age: 3 } };
  // The age rises only when a full year has passed since `createdAt`: 364 days add nothing, two
  // years and a day add 2 to the stored 3.
  expect(ageNow(question, new Date(`${day}T12:00`))).toBe(age);
});
