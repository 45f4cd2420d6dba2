import { afterEach, expect, test, vi } from 'vitest';
import { getAvailableHours, getAvailableMinutes, getNextWeek } from './consultation-dates';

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
