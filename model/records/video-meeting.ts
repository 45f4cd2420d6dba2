/** The time of a call, a bookable slot, or a period in which a doctor is available. */
export interface TimeSlotInterval {
  startingTime: Date;
  endingTime: Date;
}

export interface VideoMeetingDetails {
  date: Date;
  /** Missing while the patient has chosen a day but no time slot. */
  interval?: TimeSlotInterval | null;
  /** Missing until the server has created the video room. */
  url?: string;
  /** The name of the video room, which is also the last segment of the call page's URL. */
  dailyCoRoomName?: string;
}

export interface VideoMeetingScheduleDay {
  /** Midnight UTC. */
  date: Date;
  intervals: TimeSlotInterval[];
  /** True if patients can book this day. */
  available?: boolean;
}

/** The keys are days in the format "YYYY-MM-DD". */
export type AvailableIntervals = Partial<Record<string, TimeSlotInterval[]>>;

/** A proposed time for a call, usually in Romanian time. Some stored times have another format. */
export interface ConsultationDate {
  /** "DD.MM.YYYY" */
  date: string;
  hour: string;
  minute: string;
  isFromPatient?: boolean;
}
