/*
 * Checks the rules for bookable video calls: when intervals overlap, how a period is divided, when
 * a slot is free, and how slots and meetings are shown. Times are written in UTC on one fixed day,
 * and some tests set `TZ` to another zone to separate what depends on the device from what is
 * fixed to Romanian time.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  formatCallTime,
  checkIfTwoIntervalsOverlap,
  generateMeetingDetails,
  generateTimeSlots,
  slotsByLocalDay,
  SlotSituation,
  timeSlotIsAvailable,
} from './video-meeting-slots';
import { clockTime, formatDate } from './time-zones';

// Without this, a time zone set by one test would carry over into the next.
afterEach(() => vi.unstubAllEnvs());

const at = (time: string) => new Date(`2024-01-10T${time}:00Z`);
const interval = (start: string, end: string) => ({ startingTime: at(start), endingTime: at(end) });

// An end time doesn't belong to its interval, so calls that only touch, as in the first row, don't
// overlap.
test.each([
  ['10:00', '10:30', '10:30', '11:00', false],
  ['10:00', '10:31', '10:30', '11:00', true],
  ['10:00', '12:00', '10:30', '11:00', true],
  ['10:00', '10:30', '10:00', '10:30', true],
])(
  'for the times %s-%s and %s-%s, the overlap check returns %s',
  (start, end, otherStart, otherEnd, overlap) => {
    const [a, b] = [interval(start, end), interval(otherStart, otherEnd)];
    expect(checkIfTwoIntervalsOverlap(a, b)).toBe(overlap);
    expect(checkIfTwoIntervalsOverlap(b, a)).toBe(overlap);
  },
);

test('a period is divided only into time slots that fit completely', () => {
  // A third slot would last from 10:00 to 10:30, past the end at 10:15.
  expect(generateTimeSlots(at('09:00'), at('10:15'))).toEqual([
    interval('09:00', '09:30'),
    interval('09:30', '10:00'),
  ]);
  expect(generateTimeSlots(at('09:00'), at('09:30'))).toHaveLength(1);
  expect(generateTimeSlots(at('09:00'), at('09:29'))).toEqual([]);
});

test("a time slot is available if it is in the future, in the doctor's schedule, and free of other calls", () => {
  const date = at('00:00');
  const call = { questionId: 'q1', doctorIds: ['d1'], ...interval('10:00', '10:30') };
  const day = { date, available: true, intervals: [interval('09:00', '12:00')] };
  const situation = { now: at('08:00'), schedule: [day], calls: [call] };
  // Each check changes one part of a situation in which the slot from 10:00 to 10:30 is taken by
  // the call of question q1.
  const isFree = (change: Partial<SlotSituation>, [start, end] = ['10:00', '10:30'], except?: string) =>
    timeSlotIsAvailable({ ...situation, ...change }, { date, interval: interval(start!, end!) }, except);

  expect(isFree({})).toBe(false);
  expect(isFree({}, undefined, 'q2')).toBe(false);
  // A question's own call doesn't block it, so that its slot still counts as available to it.
  expect(isFree({}, undefined, 'q1')).toBe(true);
  expect(isFree({}, ['10:15', '10:45'])).toBe(false);
  expect(isFree({}, ['10:30', '11:00'])).toBe(true);
  expect(isFree({ calls: [] })).toBe(true);
  // A slot that starts at this very moment is no longer available.
  expect(isFree({ calls: [], now: at('10:00') })).toBe(false);
  expect(isFree({ calls: [], schedule: [{ ...day, available: false }] })).toBe(false);
  // The slot starts within the working hours but ends 15 minutes after them.
  expect(isFree({ calls: [] }, ['11:45', '12:15'])).toBe(false);
});

test("future free time slots are grouped by day in the device's time zone", () => {
  const free = { '2024-01-10': [interval('02:00', '02:30'), interval('14:00', '14:30')] };
  // This is a function because the grouping has to run again after each change of `TZ`.
  const days = () => {
    const found = [...slotsByLocalDay(free, at('01:00'))];
    return found.map(([day, slots]) => [day, ...slots.map((slot) => clockTime(slot.interval.startingTime))]);
  };
  vi.stubEnv('TZ', 'Europe/Bucharest');
  expect(days()).toEqual([['2024-01-10', '04:00', '16:00']]);
  vi.stubEnv('TZ', 'America/New_York');
  // New York is five hours behind UTC in January, so 02:00 UTC falls on the evening before, and
  // the slots recorded under one day appear under two.
  expect(days()).toEqual([
    ['2024-01-09', '21:00'],
    ['2024-01-10', '09:00'],
  ]);
  // The slot at 02:00 starts exactly now and is left out. The other keeps its recorded UTC day as
  // `date`, whatever day it is grouped under.
  expect([...slotsByLocalDay(free, at('02:00')).values()]).toEqual([
    [{ date: at('00:00'), interval: interval('14:00', '14:30') }],
  ]);
});

test("the details of a video meeting are in Romanian time, whatever the server's time zone", () => {
  // 22:00 UTC is midnight in Romania, so the date must move on to 11 January along with the time.
  const videoMeetingDetails = { date: at('00:00'), interval: interval('22:00', '22:30') };
  for (const zone of ['UTC', 'America/New_York']) {
    vi.stubEnv('TZ', zone);
    expect(generateMeetingDetails({ videoMeetingDetails })).toEqual({
      dateStr: 'Joi, 11 Ianuarie',
      intervalStr: '00:00 - 00:30',
    });
  }
  // New York is still set here. Without a zone argument the date follows the device, where it is
  // 21:30 on 9 January.
  expect(formatDate(at('02:30'))).toBe('Marți, 9 Ianuarie');
});

test('the displayed time of a phone or video call names the time zone', () => {
  const call = interval('23:00', '23:30');
  expect([true, false].map((romanian) => formatCallTime(call, romanian))).toEqual([
    'joi, 11 ianuarie, 01:00 - 01:30 (ora României)',
    'Thursday 11 January, 01:00 - 01:30 (Romanian time)',
  ]);
});
