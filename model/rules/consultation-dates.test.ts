/*
 * Checks the days, hours and minutes on offer for a consultation, and the conversion of
 * consultation times between time zones. Times are stored as Romanian clock readings, so the
 * conversion tests go through the home zone and also cover stored text that can't be parsed.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { ConsultationDate } from '../records/video-meeting';
import {
  consultationDateIn,
  consultationMoment,
  getAvailableHours,
  getAvailableMinutes,
  getNextWeek,
  writtenTime,
} from './consultation-dates';
import { HOME_ZONE } from './time-zones';

// Restores the time zone that the first test replaces, so that it can't affect later tests.
afterEach(() => vi.unstubAllEnvs());

test('the list of the next seven days contains each day once, even if the clocks change in that week', () => {
  vi.stubEnv('TZ', 'Europe/Bucharest');
  const start = new Date(2024, 9, 25, 23, 30);
  // An offset of -180 minutes means UTC+3, which shows that the stubbed zone is in use and summer
  // time still applies. The clocks go back on 27 October, within the listed week.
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

test('selectable hours run from 09 to 20, and minutes in steps of five', () => {
  expect(getAvailableHours().join()).toBe('09,10,11,12,13,14,15,16,17,18,19,20');
  expect(getAvailableMinutes().join()).toBe('00,05,10,15,20,25,30,35,40,45,50,55');
});

test.each([
  ['05.03.2026', '18:00', '2026-03-05T23:00Z', '06.03.2026 01:00'],
  // On this day, New York has daylight saving time, but Romania doesn't yet.
  ['10.03.2026', '18:00', '2026-03-10T22:00Z', '11.03.2026 00:00'],
])(
  '%s %s in New York is unchanged after conversion to Romanian time and back',
  (date, time, moment, written) => {
    const [hour, minute] = time.split(':') as [string, string];
    const own = { date, hour, minute, isFromPatient: true };
    // In the first case, 18:00 in New York is 23:00 UTC, and so 01:00 on the next day in Romania.
    // The extra isFromPatient field must survive both conversions.
    const recorded = consultationDateIn(HOME_ZONE, own, 'America/New_York');
    expect(writtenTime(recorded)).toBe(written);
    expect(consultationMoment(recorded)).toEqual(new Date(moment));
    expect(consultationDateIn('America/New_York', recorded)).toEqual(own);
  },
);

test.each([
  ['mâine 9:00', '"tomorrow" instead of a date', { date: 'mâine', hour: '9', minute: '00' }],
  ['2026-12-28 10:30', 'unexpected date format', { date: '2026-12-28', hour: '10', minute: '30' }],
  ['28.12.2026 10', 'no minutes', { date: '28.12.2026', hour: '10' }],
  ['10:30', 'no date', { hour: '10', minute: '30' }],
])(
  'the consultation time "%s" (%s) can’t be converted to the user’s time zone, and is displayed as stored',
  (written, _fault, time) => {
    // The cast admits records that lack a date or minute, which the type doesn't allow.
    const odd = time as ConsultationDate;
    expect(consultationMoment(odd)).toEqual(new Date(NaN));
    expect(writtenTime(consultationDateIn('America/New_York', odd))).toBe(written);
  },
);
