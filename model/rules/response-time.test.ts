/*
 * Checks the estimate's text around the limits of the bands, for known and unknown averages. Each
 * limit belongs to the lower band: 20 hours still give "10-24 ore", while 20.01 hours give "12-36
 * ore".
 */
import { expect, test } from 'vitest';
import { calculateResponseTimeEstimate } from './response-time';

test.each([
  ['a doctor whose average is unknown', undefined, false, '10-24 ore'],
  ['a doctor whose average is saved as 0, which means unknown', 0, false, '10-24 ore'],
  ['a question open to any doctor, if no average is known yet', 0, true, '<1 oră'],
  ['a question open to any doctor, if answers take 1 hour on average', 1, true, '<1 oră'],
  ['a doctor whose average is 1 hour', 1, false, '<2 ore'],
  ['a question open to any doctor, if answers take just over 1 hour on average', 1.01, true, '<2 ore'],
  ['a doctor whose average is 20 hours', 20, false, '10-24 ore'],
  ['a doctor whose average is just over 20 hours', 20.01, false, '12-36 ore'],
  ['a doctor whose average is 9 days', 216, false, '1-2 săptămâni'],
  ['the slowest doctors, whose average is over 9 days', 217, false, '>2 săptămâni'],
])('the estimated response time is $3 for %s', (_whose, hours, dynamic, human) => {
  // `&&` passes undefined and 0 through unchanged, so that both reach the function as unknown
  // averages instead of undefined becoming NaN.
  const milliseconds = hours && hours * 60 * 60 * 1000;
  expect(calculateResponseTimeEstimate(milliseconds, dynamic).human).toBe(human);
});
