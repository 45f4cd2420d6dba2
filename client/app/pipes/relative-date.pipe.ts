import { Pipe, PipeTransform } from '@angular/core';
import { liveTime } from '@app/data/clock';
import { getRelativeDate } from '@model/rules/relative-time';
import { SignalPipe } from './signal-pipe';

/** A short label of the date, for lists. */
@Pipe({ name: 'relativeDate', pure: false })
export class RelativeDatePipe extends SignalPipe<Date | null | undefined> implements PipeTransform {
  private readonly now = liveTime();

  protected describe(date: Date | null | undefined): string | undefined {
    return getRelativeDate(date, this.translate.isDefaultLang, this.now());
  }
}
