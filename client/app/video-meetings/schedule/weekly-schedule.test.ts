/*
 * Tests that `WeeklySchedule` keeps the doctor's changes through lost connections, refusals and
 * edits from other devices. Each test replaces the platform connection with a function that stores
 * what is saved and answers with the available days only, so the schedule has to restore the
 * omitted days itself. Timers are fake: nothing that waits goes on until a test advances the time,
 * and effects run when a test calls `TestBed.tick`.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PlatformConnection } from '@app/data/platform-connection';
import { CONNECTION_LOST, ConnectionError } from '@app/data/connection-errors';
import { PlatformError } from '@model/ddp/messages';
import type { VideoMeetingScheduleDay } from '@model/records/video-meeting';
import { firstDayShown, nextWindow } from '@model/rules/weekly-schedule';
import { chanceOf } from '@model/testing/chance';
import { WeeklySchedule } from './weekly-schedule';

const sleep = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

beforeEach(() => {
  vi.useFakeTimers();
  // Background reads report failures as warnings, which are expected here and would clutter the
  // output.
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/**
 * Resets the injector first, so that each call gives a schedule without state from an earlier one.
 * Reads and saves share the same `call` function and are told apart by the method name.
 */
function openSchedule(call: unknown): WeeklySchedule {
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({
    providers: [
      WeeklySchedule,
      {
        provide: PlatformConnection,
        useValue: {
          call,
          callWithLatestRecords: call,
          session: signal('first'),
          status: signal('connected'),
        },
      },
    ],
  });
  return TestBed.inject(WeeklySchedule);
}

test('no change to the schedule is lost although the connection breaks repeatedly', async () => {
  // Each seed gives a different but repeatable sequence of delays and failures, and the assertions
  // name the seed that failed.
  for (let seed = 1; seed <= 60; seed++) {
    const chance = chanceOf(seed);
    let stored: VideoMeetingScheduleDay[] = [];
    let isWeak = true;
    /** Simulates a slow connection that sometimes breaks. */
    const transmit = async () => {
      // Takes from 300 to 1800 ms, so requests often overlap with later presses.
      await sleep(300 + chance() * 1500);
      const restored = () => sleep(chance() * 5000).then(() => true);
      // One transmission in ten fails while the connection is weak. The error carries a function
      // that waits up to 5 seconds for the connection.
      if (isWeak && chance() < 0.1) throw new ConnectionError(CONNECTION_LOST, restored);
    };
    let latest = Promise.resolve();
    /** Simulates the platform, which executes one request after another. */
    const call = async (name: string, change: { schedule: VideoMeetingScheduleDay[] }) => {
      // Take the place in the queue before the first `await`, so that requests execute in the
      // order of the calls.
      const before = latest;
      const passed = transmit();
      // A request that breaks on its way still passes the turn on; otherwise one failure would
      // block all later requests.
      latest = passed.then(
        () => before,
        () => before,
      );
      await passed;
      await before;
      if (name.startsWith('save')) stored = change.schedule;
      const answer = stored.filter(({ available }) => available);
      // A failure here comes after the change was stored, so the client sees an error for a save
      // that succeeded.
      await transmit();
      return answer;
    };
    const schedule = openSchedule(call);
    while (!schedule.days()) {
      TestBed.tick();
      await vi.advanceTimersByTimeAsync(1000);
      // The first load can fail too, and the test needs the days before it can press anything.
      if (schedule.stored.hasFailed()) void schedule.stored.reload();
    }

    const chosen = new Map<number, boolean>();
    for (let press = 0; press < 8; press++) {
      // Picks from indexes 15 to 19 only, so that 8 presses must hit some day repeatedly.
      const day = schedule.days()![15 + Math.floor(chance() * 5)]!;
      // A later press on the same day replaces the earlier choice, because only the last one has
      // to survive.
      chosen.set(day.date.getTime(), !day.available);
      schedule.change({ ...day, available: !day.available });
      // Waits up to 3 seconds, so some presses fall within the save delay of 1 second and others
      // into a running save.
      await vi.advanceTimersByTimeAsync(chance() * 3000);
    }
    isWeak = false;
    await vi.advanceTimersByTimeAsync(60_000);
    // Repeat the save once by hand, as the doctor could, if the automatic one gave up.
    if (schedule.hasSaveFailed()) void schedule.save();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(schedule.hasSaveFailed(), `seed ${seed}`).toBe(false);
    const isOffered = (days: readonly VideoMeetingScheduleDay[], date: number) =>
      !!days.find((other) => other.date.getTime() === date)?.available;
    for (const [date, wanted] of chosen) {
      expect(isOffered(schedule.days()!, date), `seed ${seed}`).toBe(wanted);
      expect(isOffered(stored, date), `seed ${seed}`).toBe(wanted);
    }
  }
});

test('a refused change is undone although the schedule can’t be loaded again, so that the next click repeats it', async () => {
  let isFailing = false;
  let stored: VideoMeetingScheduleDay[] = [];
  const schedule = openSchedule(async (name: string, change: { schedule: VideoMeetingScheduleDay[] }) => {
    // Refuses reads as well as saves, so the old state can't come from the server.
    if (isFailing) throw new PlatformError(403);
    if (name.startsWith('save')) stored = change.schedule;
    return stored.filter(({ available }) => available);
  });
  const toggle = async () => {
    const day = schedule.days()![20]!;
    schedule.change({ ...day, available: !day.available });
    // Covers the save delay of 1 second and the answer.
    await vi.advanceTimersByTimeAsync(2000);
    return schedule.days()![20]!.available;
  };
  TestBed.tick();
  await vi.advanceTimersByTimeAsync(0);
  expect(await toggle()).toBe(true);
  isFailing = true;
  // The day was available, and the refused change to unavailable has been undone.
  expect(await toggle()).toBe(true);
  isFailing = false;
  expect(await toggle()).toBe(false);
  expect(stored[20]!.available).toBe(false);
});

test('an open schedule loses hours that another device has deleted, except on past, unticked and unsaved days', async () => {
  // The first day shown lies before the editable weeks, so it serves as the past day.
  const pastDay = { date: firstDayShown(new Date()), available: true };
  let stored: VideoMeetingScheduleDay[] = [
    { ...pastDay, intervals: [nextWindow({ ...pastDay, intervals: [] })] },
  ];
  const schedule = openSchedule(async (name: string, change: { schedule: VideoMeetingScheduleDay[] }) => {
    if (name.startsWith('save')) stored = change.schedule;
    return stored.filter(({ available }) => available);
  });
  const wait = async (time: number) => {
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(time);
  };
  // In order: a past day, a day deleted elsewhere, an unticked day and a day with an unsaved
  // change.
  const days = () => [0, 20, 21, 22].map((index) => schedule.days()![index]!);
  await wait(0);
  for (const day of days().slice(1))
    schedule.change({ ...day, available: true, intervals: [nextWindow(day)] });
  await wait(2000);
  schedule.change({ ...days()[2]!, available: false });
  await wait(57_500);

  schedule.change({ ...days()[3]!, intervals: [] });
  // Empty the list only after the edit, whose own read has already taken the old one.
  stored = [];
  // Passes the first minute since opening but stays below the save delay, so the last edit is
  // still unsaved.
  await wait(600);
  expect(days().map(({ available, intervals }) => [available, intervals.length])).toEqual([
    [false, 1],
    [false, 0],
    [false, 1],
    [true, 0],
  ]);
});

test('a day that was unticked keeps its hours if the response to saving got lost', async () => {
  let isLost = false;
  let stored: VideoMeetingScheduleDay[] = [];
  const schedule = openSchedule(async (name: string, change: { schedule: VideoMeetingScheduleDay[] }) => {
    if (name.startsWith('save')) stored = change.schedule;
    // Throw after storing: the server has the change, and only its response is missing.
    if (name.startsWith('save') && isLost) throw new ConnectionError(CONNECTION_LOST);
    return stored.filter(({ available }) => available);
  });
  const day = () => schedule.days()![20]!;
  TestBed.tick();
  await vi.advanceTimersByTimeAsync(0);
  // Takes the proposal for a day that already has a window, so that the hours differ from those
  // proposed for an empty day.
  const intervals = [nextWindow({ ...day(), intervals: [nextWindow(day())] })];
  schedule.change({ ...day(), available: true, intervals });
  await vi.advanceTimersByTimeAsync(2000);
  isLost = true;
  schedule.change({ ...day(), available: false });
  await vi.advanceTimersByTimeAsync(2000);
  expect(day()).toMatchObject({ available: false, intervals });
});
