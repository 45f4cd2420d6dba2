import type { VideoMeetingScheduleDay } from '../records/video-meeting';

export interface VideoMeetingMethods {
  /** Returns the calling doctor's days from `fromDate` up to, but not including, `toDate`. */
  getDoctorVideoMeetingsSchedule(fromDate: Date, toDate: Date): VideoMeetingScheduleDay[];
  /** Replaces the given days. A day without `available` keeps its stored value. */
  saveVideoMeetingsSchedule(change: { schedule: VideoMeetingScheduleDay[] }): void;
}
