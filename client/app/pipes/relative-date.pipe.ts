import { Pipe, PipeTransform } from '@angular/core';
import { movingTime } from '@app/data/clock';
import { getRelativeDate } from '@model/rules/relative-time';
import { LanguagePipe } from './language-pipe';

/** A short label of the date, for lists. */
@Pipe({ name: 'relativeDate', pure: false })
export class RelativeDatePipe extends LanguagePipe<Date | null | undefined> implements PipeTransform {
  private readonly now = movingTime();

  protected describe(date: Date | null | undefined): string | undefined {
    return getRelativeDate(date, this.translate.isDefaultLang, this.now());
  }
}
