/*
 * Writes a consultation's date and time as stored, and converts them to the device's zone to
 * decide whether a local time has to follow.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { ConsultationDate } from '@model/records/video-meeting';
import { consultationDateIn, writtenTime } from '@model/rules/consultation-dates';
import { deviceZone, HOME_ZONE, zoneName } from '@model/rules/time-zones';
import { SignalPipe } from './signal-pipe';

/** Formats a consultation time as "05.03.2026 18:30". Adds the user's local time if it is different. */
@Pipe({ name: 'consultationTime', pure: false })
export class ConsultationTimePipe extends SignalPipe<ConsultationDate> implements PipeTransform {
  protected describe(time: ConsultationDate): string {
    const written = writtenTime(time);
    const own = consultationDateIn(deviceZone(), time);
    // Compared as numbers, so that "09" and "9" count as the same hour.
    const isSameTime = Number(own.hour) === Number(time.hour) && Number(own.minute) === Number(time.minute);
    if (own === time || isSameTime) return written;
    // The local date is written only if it differs: 18:00 becomes "11:00" in New York, but
    // "13.06.2024 00:00" in Tokyo.
    const ownTime = writtenTime(own.date === time.date ? { ...own, date: '' } : own);
    const zone = zoneName(HOME_ZONE, this.translate.isDefaultLang);
    return `${written}, ${zone} (${this.translate.instant('la tine')}: ${ownTime})`;
  }
}
