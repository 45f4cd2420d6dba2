import { expect, test } from 'vitest';
import { ageNow, inYears } from './years';

test.each([
  [0, '0 ani', '0 years'],
  [1, 'un an', '1 year'],
  [1.5, '1.5 ani', '1.5 years'],
  [34, '34 ani', '34 years'],
])('the age %s is displayed as "%s" or "%s"', (count, romanian, english) => {
  expect([inYears(count, true), inYears(count, false)]).toEqual([romanian, english]);
});

test.each([
  ['2026-06-01', 3],
  ['2027-05-31', 3],
  ['2028-06-02', 5],
])('on %s, a patient who was 3 years old on 1 June 2026 has the age %s', (day, age) => {
  const question = { _id: 'q', createdAt: new Date('2026-06-01T10:00'), patientDetails: { age: 3 } };
  expect(ageNow(question, new Date(`${day}T12:00`))).toBe(age);
});
