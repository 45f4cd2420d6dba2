/*
 * Lets a doctor read a range of days from their video meeting schedule and save a group of days.
 * Both methods take the row's id from the role check, so a doctor reaches only their own schedule.
 * Saving validates first and refuses the whole change if one day fails; only then does it merge
 * the given days into the stored ones and write them back sorted by date.
 */
import type { VideoMeetingMethods } from '../../model/contract/video-meetings';
import { Handlers, requireRole } from '../ddp/handlers';
import { DAYS_OF_WEEK, SHOWN_WEEKS } from '../../model/rules/weekly-schedule';
import { DAY } from '../../model/tables/durations';
import { date, bool, list, optional, record, refused, ShapeOf } from '../ddp/shapes';

/** Time windows may overlap, so their total length can exceed 24 hours. */
const MAX_DAILY_WINDOWS_LENGTH = 7 * DAY;
/** The doctor's screen shows five weeks, but the device's clock may be wrong. */
const MAX_DISTANCE_FROM_TODAY = 60 * DAY;

const window = record({ startingTime: date, endingTime: date });
const scheduleDay = record({ date, intervals: list(window, 100), available: optional(bool) });
const changeOfSchedule = record({ schedule: list(scheduleDay, SHOWN_WEEKS * DAYS_OF_WEEK) });

type Day = ShapeOf<typeof scheduleDay>;

/**
 * An interval that ends before it starts counts as zero, so it can't shorten the total of the
 * others.
 */
const lengthOf = ({ intervals }: Day): number =>
  intervals.reduce((sum, { startingTime, endingTime }) => sum + Math.max(+endingTime - +startingTime, 0), 0);

/** Accepts time windows up to a day before or after the date, because the doctor may be in any time zone. */
const isDay = ({ date, intervals }: Day): boolean =>
  +date % DAY === 0 &&
  intervals.every(({ startingTime, endingTime }) =>
    [startingTime, endingTime].every((time) => +time >= +date - DAY && +time <= +date + 2 * DAY),
  );

export const videoMeetingMethods = {
  getDoctorVideoMeetingsSchedule(call, fromDate, toDate) {
    const { _id } = requireRole(call, 'doctor');
    const { schedule = [] } = call.videoMeetingsSchedules.get(_id) ?? {};
    return schedule.filter(({ date }) => date >= fromDate && date < toDate);
  },
  saveVideoMeetingsSchedule(call, change) {
    const { _id } = requireRole(call, 'doctor');
    const saved = changeOfSchedule(change).schedule;
    const isFar = ({ date }: { date: Date }) => Math.abs(+date - +call.now()) > MAX_DISTANCE_FROM_TODAY;
    // Holds numbers because a Set treats two equal `Date` objects as different. Fewer numbers than
    // days means that a day was given twice.
    const days = new Set(saved.map(({ date }) => +date));
    const isValid = saved.every(
      (day) => isDay(day) && !isFar(day) && lengthOf(day) <= MAX_DAILY_WINDOWS_LENGTH,
    );
    if (!isValid || days.size < saved.length) throw refused();
    const { schedule: stored = [] } = call.videoMeetingsSchedules.get(_id) ?? {};
    const isSameDay = (date: Date) => (day: { date: Date }) => day.date.getTime() === date.getTime();
    // A given day replaces the stored one as a whole, except that a missing `available` keeps the
    // stored value, or becomes false for a new day.
    const schedule = [
      ...stored.filter(({ date }) => !saved.some(isSameDay(date))),
      ...saved.map((day) => ({
        ...day,
        available: day.available ?? stored.find(isSameDay(day.date))?.available ?? false,
      })),
    ].sort((a, b) => a.date.getTime() - b.date.getTime());
    if (call.videoMeetingsSchedules.get(_id)) call.videoMeetingsSchedules.update(_id, { schedule });
    else call.videoMeetingsSchedules.insert({ _id, schedule });
  },
} satisfies Handlers<VideoMeetingMethods>;
