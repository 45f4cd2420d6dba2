import { Injectable } from '@angular/core';
import type { AvailableIntervals } from '@model/records/video-meeting';

/** Hands a doctor's free slots from the doctor's page to the calendar that opens next, which needn't ask again. */
@Injectable({ providedIn: 'root' })
export class AvailableVideoMeetingsIntervalsService {
  private held: { doctorId: string; intervals: AvailableIntervals } | undefined;

  setIntervals(doctorId: string, intervals: AvailableIntervals): void {
    this.held = { doctorId, intervals };
  }

  /** Undefined when another doctor's slots are held, or none. */
  getIntervals(doctorId: string): AvailableIntervals | undefined {
    return this.held?.doctorId === doctorId ? this.held.intervals : undefined;
  }
}
