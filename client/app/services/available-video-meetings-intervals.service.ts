import { Injectable } from '@angular/core';
import type { AvailableIntervals } from '@model/records/video-meeting';

/** Hands a doctor's free slots from the doctor's page to the calendar that opens next, which needn't ask again. */
@Injectable({ providedIn: 'root' })
export class AvailableVideoMeetingsIntervalsService {
  private held: { doctorId: string; intervals: AvailableIntervals } | undefined;

  setIntervals(doctorId: string, intervals: AvailableIntervals): void {
    this.held = { doctorId, intervals };
  }

  /** Once: by the next time somebody may have booked. Undefined when another doctor's slots are held, or none. */
  takeIntervals(doctorId: string): AvailableIntervals | undefined {
    const { held } = this;
    this.held = undefined;
    return held?.doctorId === doctorId ? held.intervals : undefined;
  }
}
