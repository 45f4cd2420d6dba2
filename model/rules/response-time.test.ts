import { expect, test } from 'vitest';
import { calculateResponseTimeEstimate } from './response-time';

test.each([
  [undefined, false, '10-24 ore'],
  [0, false, '10-24 ore'],
  [0, true, '<1 oră'],
  [1, true, '<1 oră'],
  [1, false, '<2 ore'],
  [1.01, true, '<2 ore'],
  [20, false, '10-24 ore'],
  [20.01, false, '12-36 ore'],
  [216, false, '1-2 săptămâni'],
  [217, false, '>2 săptămâni'],
])(
  'a mean response time of %s hours (first available doctor: %s) is displayed as %s',
  (hours, dynamic, human) => {
    const milliseconds = hours && hours * 60 * 60 * 1000;
    expect(calculateResponseTimeEstimate(milliseconds, dynamic).human).toBe(human);
  },
);
