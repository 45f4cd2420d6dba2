import { Pipe, PipeTransform } from '@angular/core';
import { writtenTime } from '@model/rules/consultation-dates';
import { clockTime, deviceZone, formatDate, HOME_ZONE, readClock, zoneName } from '@model/rules/time-zones';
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

/** Returns text like "la tine (ora României: 16:30)" if the device's time differs from Romanian time. */
@Pipe({ name: 'homeTimeNote', pure: false })
export class HomeTimeNotePipe extends SignalPipe<Date> implements PipeTransform {
  protected describe(start: Date): string | undefined {
    const own = readClock(start, deviceZone());
    const home = readClock(start, HOME_ZONE);
    if (writtenTime(own) === writtenTime(home)) return undefined;
    const homeTime = writtenTime(own.date === home.date ? { ...home, date: '' } : home);
    const zone = zoneName(HOME_ZONE, this.translate.isDefaultLang);
    return `${this.translate.instant('la tine')} (${zone}: ${homeTime})`;
  }
}
