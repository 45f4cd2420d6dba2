/** A window of a doctor's availability, or a bookable slot of 30 minutes. */
export interface TimeSlotInterval {
  startingTime: Date;
  endingTime: Date;
}

/** The meeting of a video-meeting question. Slot and doctor together identify a booking. */
export interface VideoMeetingDetails {
  date: Date;
  /** Missing while a day has been chosen but no slot. */
  interval?: TimeSlotInterval | null;
  /** The call room's address, once the server has created the room. */
  url?: string;
  /** The room's name at the video provider, the last segment of the call page's address. */
  dailyCoRoomName?: string;
}

/** One day of a doctor's availability. */
export interface VideoMeetingScheduleDay {
  /** 00:00 UTC of the day. */
  date: Date;
  intervals: TimeSlotInterval[];
  /** Offered to patients; a day that isn't keeps its windows. */
  available?: boolean;
}

/** A doctor's free slots by day, "YYYY-MM-DD". */
export type AvailableIntervals = Partial<Record<string, TimeSlotInterval[]>>;

/** A proposed time of a remote consultation, by the clocks of Romania. Some were written otherwise, or lack a part. */
export interface ConsultationDate {
  /** "DD.MM.YYYY" */
  date: string;
  hour: string;
  minute: string;
  isFromPatient?: boolean;
}
