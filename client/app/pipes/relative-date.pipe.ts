import { Pipe, PipeTransform } from '@angular/core';
import { liveTime } from '@app/data/clock';
import { getRelativeDate } from '@model/rules/relative-time';
import { SignalPipe } from './signal-pipe';

/** Formats a date as a short label: a time, "Ieri", a weekday, or "08/06/2024". */
@Pipe({ name: 'relativeDate', pure: false })
export class RelativeDatePipe extends SignalPipe<Date | null | undefined> implements PipeTransform {
  private readonly now = liveTime();

  protected describe(date: Date | null | undefined): string | undefined {
    return getRelativeDate(date, this.translate.isDefaultLang, this.now());
  }
}
