/*
 * Checks the texts for elapsed time and for calendar days, in Romanian if the second argument is
 * true and in English otherwise. A fixed current time is passed in, so the results don't depend on
 * the clock.
 */
import { expect, test } from 'vitest';
import { getHumanRelativeTime, getRelativeDate } from './relative-time';
import { DAY, MINUTE, SECOND } from '../tables/durations';

/**
 * Months count from 0, so this is Wednesday, 12 June 2024, 15:00 local time.
 */
const now = new Date(2024, 5, 12, 15, 0);

// Units are cut, not rounded: 59.9 seconds give 59, and a day less one millisecond gives 23 hours.
// A time slightly in the future counts as one second ago, but a full minute ahead gives an empty
// text.
test.each([
  ['0 seconds ago', 0, 'o secundă', 'one second ago'],
  ['59.9 seconds ago', 59.9 * SECOND, '59 secunde', '59 seconds ago'],
  ['90 seconds ago', 90 * SECOND, 'un minut', 'one minute ago'],
  ['2 minutes ago', 2 * MINUTE, '2 minute', '2 minutes ago'],
  ['almost a day ago', DAY - 1, '23 ore', '23 hours ago'],
  ['a day ago', DAY, 'o zi', 'one day ago'],
  ['45 days ago', 45 * DAY, 'o lună', 'one month ago'],
  ['364 days ago', 364 * DAY, '12 luni', '12 months ago'],
  ['400 days ago', 400 * DAY, 'un an', 'one year ago'],
  ["2 seconds in the future (the device's clock may be slow)", -2 * SECOND, 'o secundă', 'one second ago'],
  ['one minute in the future', -MINUTE, '', ''],
])('a time %s is displayed as $3', (_when, elapsed, romanian, english) => {
  const date = new Date(now.getTime() - elapsed);
  expect(getHumanRelativeTime(date, true, now)).toBe(romanian);
  expect(getHumanRelativeTime(date, false, now)).toBe(english);
});

// The week starts on Sunday, 9 June, so one minute before its midnight the weekday gives way to a
// date.
test.each([
  ['yesterday is shown as a word', new Date(2024, 5, 11, 0, 0), 'Ieri', 'Yesterday'],
  ['earlier this week is shown as a weekday', new Date(2024, 5, 10, 23, 59), 'Luni', 'Monday'],
  ['on the first day of this week is shown as a weekday', new Date(2024, 5, 9, 0, 1), 'Duminică', 'Sunday'],
  ['before this week is shown as day/month/year', new Date(2024, 5, 8, 23, 59), '08/06/2024', '08/06/2024'],
])('a date %s: $3', (_when, date, romanian, english) => {
  expect(getRelativeDate(date, true, now)).toBe(romanian);
  expect(getRelativeDate(date, false, now)).toBe(english);
});

test('a moment of today is displayed as a time like 09:30, and a day of last week as a date', () => {
  expect(getRelativeDate(new Date(2024, 5, 12), true, now)).toMatch(/^\d\d:\d\d/);
  // A later hour of today is still shown as a time.
  expect(getRelativeDate(new Date(2024, 5, 12, 23), true, now)).toMatch(/^\d\d:\d\d/);
  // Friday is only two days before this Sunday but belongs to the previous week.
  expect(getRelativeDate(new Date(2024, 5, 7, 12), true, new Date(2024, 5, 9, 12))).toBe('07/06/2024');
});
