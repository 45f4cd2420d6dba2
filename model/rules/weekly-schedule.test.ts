/*
 * Checks the schedule that doctors edit: which weeks it shows, which window it suggests, which
 * windows it rejects, and how windows are copied, moved and reloaded. Days are identified by
 * midnight UTC, but their windows are times in the device's zone. Tests that depend on that
 * difference set `TZ` themselves, and the others build and read times in the same local zone, so
 * they hold in any.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { clockTime } from './time-zones';
import {
  dayAfter,
  daysShown,
  firstDayShown,
  hasInvalidWindows,
  nextWindow,
  quartersOf,
  ScheduleDay,
  timeOn,
  windowProblem,
  withBoundAt,
  withImported,
} from './weekly-schedule';

afterEach(() => vi.unstubAllEnvs());

/**
 * This date is a Monday, as the first day of a schedule has to be.
 */
const monday = new Date('2026-02-02T00:00Z');
const window = (from: number, to: number, date = monday) => ({
  startingTime: timeOn(date, from),
  endingTime: timeOn(date, to),
});
const times = ({ intervals }: ScheduleDay) =>
  intervals.map(({ startingTime, endingTime }) => `${clockTime(startingTime)}-${clockTime(endingTime)}`);

test('the schedule displayed to a doctor begins two weeks before the current week, and days without saved data are unavailable', () => {
  // These are the first and the last day of one week. Going back 14 days from the Monday and 20
  // from the Sunday leads to the same 2 February.
  for (const now of ['2026-02-16T00:00Z', '2026-02-22T23:59Z']) {
    expect(firstDayShown(new Date(now))).toEqual(monday);
  }
  const unticked = { date: dayAfter(monday, 16), available: false, intervals: [window(10, 11)] };
  // The stored day 15 has no `available` field and counts as available. Only an explicit false, as
  // on day 16, or a missing day makes it unavailable.
  const days = daysShown(monday, [{ date: dayAfter(monday, 15), intervals: [] }, unticked]);
  expect(days).toHaveLength(35);
  expect(days[16]).toEqual(unticked);
  expect(days.flatMap(({ available }, index) => (available ? [index] : []))).toEqual([15]);
});

test("by default, a new time window in a doctor's schedule starts one hour after the day's last window ends", () => {
  const after = (...intervals: ScheduleDay['intervals']) =>
    times({
      date: monday,
      available: true,
      intervals: [nextWindow({ date: monday, available: true, intervals })],
    });
  expect(after()).toEqual(['09:00-17:00']);
  expect(after(window(9, 17))).toEqual(['18:00-19:00']);
  // One hour after 23:00 is midnight, and only the time of day is kept. The suggestion therefore
  // lies at the start of the same day, not on the next.
  expect(after(window(20, 23))).toEqual(['00:00-01:00']);
});

test("a doctor can't save a schedule with overlapping time windows, but past weeks and unavailable days aren't checked", () => {
  const [morning, noon] = [window(9, 12), window(11, 13)];
  // A window is told apart from the others by identity, so the list must contain the same objects
  // and not copies.
  expect([morning, noon].map((one) => windowProblem(one, [morning, noon]))).toEqual(['overlaps', 'overlaps']);
  expect(windowProblem(window(12, 9), [])).toBe('ends before it starts');
  // The second window starts just when the first one ends, which is allowed.
  expect(windowProblem(morning, [morning, window(12, 13)])).toBeUndefined();

  const daysWith = (index: number, available: boolean) =>
    daysShown(monday, []).map((day, at) =>
      at === index ? { ...day, available, intervals: [morning, noon] } : day,
    );
  // Index 14 is the first day of the current week, and 13 the last day that is read-only. `some`
  // passes the index on as the second argument, which the check needs.
  expect(daysWith(14, true).some(hasInvalidWindows)).toBe(true);
  expect(daysWith(14, false).some(hasInvalidWindows)).toBe(false);
  expect(daysWith(13, true).some(hasInvalidWindows)).toBe(false);
});

test('time windows copied from another week keep their weekday and time', () => {
  const first = { date: monday, available: true, intervals: [window(9, 12)] };
  // Weeks 0 and 1 are copied into week 3. Only the Monday of week 0 has a window, so only day 21
  // changes, and days with nothing to copy stay unavailable.
  const days = withImported([first, ...daysShown(monday, []).slice(1)], [0, 1], 3);
  expect(days.flatMap((day, index) => (day.available ? [[index, ...times(day)]] : []))).toEqual([
    [0, '09:00-12:00'],
    [21, '09:00-12:00'],
  ]);
  expect(days[21]!.intervals[0]!.startingTime).toEqual(timeOn(dayAfter(monday, 21), 9));
});

test('the selectable times of a day are the quarters of an hour from 00:00 to 23:45', () => {
  const quarters = quartersOf(monday);
  // 24 hours of four quarters make 96.
  expect([quarters.length, quarters[0], quarters.at(-1)]).toEqual([96, '00:00', '23:45']);
});

test("the suggested time window for a doctor abroad starts at 9:00 in the doctor's time zone", () => {
  vi.stubEnv('TZ', 'America/Los_Angeles');
  const [window] = [nextWindow({ date: monday, available: true, intervals: [] })];
  // Los Angeles is eight hours behind UTC in February, so 9:00 there is 17:00 UTC.
  expect(window.startingTime).toEqual(new Date('2026-02-02T17:00Z'));
});

test("time windows in a doctor's schedule can be copied and edited even if they last past midnight", () => {
  vi.stubEnv('TZ', 'Asia/Bangkok');
  const at = (time: string) => new Date(`2026-02-${time}Z`);
  const evening = { startingTime: at('02T15:00'), endingTime: at('02T18:00') };
  const days = daysShown(monday, [{ date: monday, intervals: [evening] }]);
  // Both bounds move by 14 days separately, each from its own local day, so the end stays on the
  // day after the start.
  expect(withImported(days, [0], 2)[14]!.intervals).toEqual([
    { startingTime: at('16T15:00'), endingTime: at('16T18:00') },
  ]);
  // The time window lasts from 22:00 to 01:00 in Bangkok.
  expect(withBoundAt(evening, 'startingTime', 0, 30).startingTime).toEqual(at('02T17:30'));
  // 23:30 is tried on the local days of both bounds, 2 and 3 February. The one on 2 February is
  // 1.5 hours from the old end and the other 22.5, so the nearer one is taken.
  expect(withBoundAt(evening, 'endingTime', 23, 30).endingTime).toEqual(at('02T16:30'));
  // This window lies wholly after midnight in Bangkok, from 00:30 to 02:00 on 3 February, while it
  // is still 2 February in UTC. The day must be taken from local time, or 00:45 would land a day
  // too early.
  const late = { startingTime: at('02T17:30'), endingTime: at('02T19:00') };
  expect(withBoundAt(late, 'startingTime', 0, 45).startingTime).toEqual(at('02T17:45'));
});

test('a day that the server no longer returns becomes unavailable, but keeps its known working hours', () => {
  const known = daysShown(monday, [{ date: monday, intervals: [window(9, 12)] }]);
  // The known days are matched by index, so both calls must begin with the same first day. Monday
  // is no longer stored and takes its hours from there, while Tuesday's own empty list is used as
  // it is.
  const [withdrawn, added] = daysShown(monday, [{ date: dayAfter(monday, 1), intervals: [] }], known);
  expect([withdrawn, added]).toEqual([
    { date: monday, available: false, intervals: [window(9, 12)] },
    { date: dayAfter(monday, 1), available: true, intervals: [] },
  ]);
});
