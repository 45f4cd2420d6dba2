import { Pipe, PipeTransform } from '@angular/core';
import { clockTime, formatDate } from '@model/rules/time-zones';
import { SignalPipe } from './signal-pipe';

/** Formats the day of a video meeting, in the device's time zone. */
@Pipe({ name: 'meetingDay', pure: false })
export class MeetingDayPipe extends SignalPipe<Date> implements PipeTransform {
  protected describe(start: Date): string {
    return formatDate(start, this.translate.isDefaultLang ? 'ro-RO' : 'en-GB');
  }
}

/** Formats the day and time of a video meeting, in the device's time zone. */
@Pipe({ name: 'meetingTime', pure: false })
export class MeetingTimePipe extends SignalPipe<Date | null | undefined> implements PipeTransform {
  protected describe(start: Date | null | undefined): string | undefined {
    if (!start) return undefined;
    return `${formatDate(start, this.translate.isDefaultLang ? 'ro-RO' : 'en-GB')} ${clockTime(start)}`;
  }
}
