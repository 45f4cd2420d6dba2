/*
 * Holds the meeting slots of one doctor in memory, from `setIntervals` until the next
 * `takeIntervals`. A newer set replaces the older one, whoever the doctor is.
 */
import { Injectable } from '@angular/core';
import type { AvailableIntervals } from '@model/records/video-meeting';

@Injectable({ providedIn: 'root' })
export class AvailableVideoMeetingsIntervalsService {
  private held: { doctorId: string; intervals: AvailableIntervals } | undefined;

  setIntervals(doctorId: string, intervals: AvailableIntervals): void {
    this.held = { doctorId, intervals };
  }

  /** Returns the stored slots only once, because they soon become outdated. */
  takeIntervals(doctorId: string): AvailableIntervals | undefined {
    const { held } = this;
    this.held = undefined;
    // The slots are already cleared here, so asking for another doctor discards them too.
    return held?.doctorId === doctorId ? held.intervals : undefined;
  }
}
