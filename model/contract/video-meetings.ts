import type { VideoMeetingScheduleDay } from '../records/video-meeting';

export interface VideoMeetingMethods {
  /** Returns the signed-in doctor's schedule from `fromDate` up to, but not including, `toDate`. */
  getDoctorVideoMeetingsSchedule(fromDate: Date, toDate: Date): VideoMeetingScheduleDay[];
  /** Replaces the given days of the schedule. A day without `available` keeps its stored value. */
  saveVideoMeetingsSchedule(change: { schedule: VideoMeetingScheduleDay[] }): void;
}
