/** The time of a call, a bookable slot, or a period in which a doctor is available. */
export interface TimeSlotInterval {
  startingTime: Date;
  endingTime: Date;
}

export interface VideoMeetingDetails {
  date: Date;
  interval?: TimeSlotInterval | null;
  url?: string;
  /** The name of the video room, which is also the last segment of the call page's URL. */
  dailyCoRoomName?: string;
}

export interface VideoMeetingScheduleDay {
  /** Midnight UTC. */
  date: Date;
  intervals: TimeSlotInterval[];
  available?: boolean;
}

/** The keys are days in the format "YYYY-MM-DD". */
export type AvailableIntervals = Partial<Record<string, TimeSlotInterval[]>>;

/** A proposed time for a call, stored in Romanian time. */
export interface ConsultationDate {
  /** Usually "DD.MM.YYYY". */
  date: string;
  hour: string;
  minute: string;
  isFromPatient?: boolean;
}
