import { afterEach, expect, test, vi } from 'vitest';
import {
  consultationDateIn,
  consultationMoment,
  getAvailableHours,
  getAvailableMinutes,
  getNextWeek,
} from './consultation-dates';

afterEach(() => vi.unstubAllEnvs());

test('the week on which the clocks go back has seven different days', () => {
  vi.stubEnv('TZ', 'Europe/Bucharest');
  const start = new Date(2024, 9, 25, 23, 30);
  expect(start.getTimezoneOffset()).toBe(-180);
  expect(getNextWeek(start)).toEqual([
    '25.10.2024',
    '26.10.2024',
    '27.10.2024',
    '28.10.2024',
    '29.10.2024',
    '30.10.2024',
    '31.10.2024',
  ]);
});

test('hours run from 09 to 20 and minutes in steps of five', () => {
  expect(getAvailableHours().join()).toBe('09,10,11,12,13,14,15,16,17,18,19,20');
  expect(getAvailableMinutes().join()).toBe('00,05,10,15,20,25,30,35,40,45,50,55');
});

test.each([
  ['America/New_York', '05.03.2026', '18:00', '2026-03-05T23:00Z', '06.03.2026 01:00'],
  // In New York the clocks have changed already.
  ['America/New_York', '10.03.2026', '18:00', '2026-03-10T22:00Z', '11.03.2026 00:00'],
  [undefined, '29.03.2026', '09:00', '2026-03-29T06:00Z', '29.03.2026 09:00'],
  ['Europe/Bucharest', '29.03.2026', '02:30', '2026-03-29T00:30Z', '29.03.2026 02:30'],
])('in %s %s %s means %s', (timezone, date, time, moment, inBucharest) => {
  const [hour, minute] = time.split(':') as [string, string];
  const proposed = { date, hour, minute, timezone };
  expect(consultationMoment(proposed)).toEqual(new Date(moment));
  const read = consultationDateIn('Europe/Bucharest', proposed);
  expect(`${read.date} ${read.hour}:${read.minute}`).toBe(inBucharest);
});

test('a text that is no date is never a moment', () => {
  expect(consultationMoment({ date: 'mâine', hour: '9', minute: '00' })).toEqual(new Date(NaN));
});
