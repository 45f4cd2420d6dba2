/*
 * Declares four stored records, two reduced to their id and two that hold a list under a specialty
 * or doctor as id.
 */
import type { VideoMeetingScheduleDay } from './video-meeting';

export interface Survey {
  _id: string;
}

export interface VideoConsultation {
  _id: string;
}

export interface DoctorsOrder {
  /** The specialty. */
  _id: string;
  doctorIds: string[];
}

export interface VideoMeetingsSchedule {
  /** The doctor's user id. */
  _id: string;
  schedule: VideoMeetingScheduleDay[];
}
