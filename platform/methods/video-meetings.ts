import type { VideoMeetingMethods } from '../../model/contract/video-meetings';
import { Handlers, requireRole } from '../ddp/handlers';
import { date, flag, list, optional, record, refused } from '../ddp/shapes';

const DAY = 24 * 3_600_000;
/** Of all windows of a day together: imported ones may overlap until the doctor puts them right. */
const LONGEST_DAY = 7 * DAY;
const FARTHEST = 366 * DAY;

const window = record({ startingTime: date, endingTime: date });
const changeOfSchedule = record({
  schedule: list(record({ date, intervals: list(window, 100), available: optional(flag) })),
});

type Change = ReturnType<typeof changeOfSchedule>;

const lengthOf = ({ intervals }: Change['schedule'][number]): number =>
  intervals.reduce((sum, { startingTime, endingTime }) => sum + Math.max(+endingTime - +startingTime, 0), 0);

export const videoMeetingMethods = {
  getDoctorVideoMeetingsSchedule(call, fromDate, toDate) {
    const { _id } = requireRole(call, 'doctor');
    const { schedule = [] } = call.videoMeetingsSchedules.get(_id) ?? {};
    return schedule.filter(({ date }) => date >= fromDate && date < toDate);
  },
  saveVideoMeetingsSchedule(call, change) {
    const { _id } = requireRole(call, 'doctor');
    const saved = changeOfSchedule(change).schedule;
    const isFar = ({ date }: { date: Date }) => Math.abs(+date - +call.now()) > FARTHEST;
    if (saved.some((day) => isFar(day) || lengthOf(day) > LONGEST_DAY)) throw refused();
    const { schedule: stored = [] } = call.videoMeetingsSchedules.get(_id) ?? {};
    const isSameDay = (date: Date) => (day: { date: Date }) => day.date.getTime() === date.getTime();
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
