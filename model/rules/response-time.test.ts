import { expect, test } from 'vitest';
import { calculateResponseTimeEstimate } from './response-time';

test.each([
  ['unknown of one doctor', undefined, false, '10-24 ore'],
  ['0 hours of one doctor', 0, false, '10-24 ore'],
  ['0 hours of the first available doctor', 0, true, '<1 oră'],
  ['1 hour of the first available doctor', 1, true, '<1 oră'],
  ['1 hour of one doctor', 1, false, '<2 ore'],
  ['1.01 hours of the first available doctor', 1.01, true, '<2 ore'],
  ['20 hours of one doctor', 20, false, '10-24 ore'],
  ['20.01 hours of one doctor', 20.01, false, '12-36 ore'],
  ['216 hours of one doctor', 216, false, '1-2 săptămâni'],
  ['217 hours of one doctor', 217, false, '>2 săptămâni'],
])('the average response time %s is displayed as $3', (_average, hours, dynamic, human) => {
  const milliseconds = hours && hours * 60 * 60 * 1000;
  expect(calculateResponseTimeEstimate(milliseconds, dynamic).human).toBe(human);
});
