import type { VideoMeetingScheduleDay } from './video-meeting';

// Records of collections that no screen reads.

export interface Survey {
  _id: string;
}

export interface VideoConsultation {
  _id: string;
}

/** The order in which administrators want a specialty's doctors to be listed. */
export interface DoctorsOrder {
  /** The specialty. */
  _id: string;
  doctorIds: string[];
}

/** A doctor's availability; it reaches the client through methods. */
export interface VideoMeetingsSchedule {
  /** The doctor's user id. */
  _id: string;
  schedule: VideoMeetingScheduleDay[];
}
