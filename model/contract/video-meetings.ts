import type { VideoMeetingScheduleDay } from '../records/video-meeting';

/** When a doctor can be met by video. Both act for the calling doctor. */
export interface VideoMeetingMethods {
  /** The days that are offered, from the first instant up to the second. */
  getDoctorVideoMeetingsSchedule(fromDate: Date, toDate: Date): VideoMeetingScheduleDay[];
  /** Where `available` is missing, the day stays offered or not as it was. */
  saveVideoMeetingsSchedule(change: { schedule: VideoMeetingScheduleDay[] }): void;
}
