import { Pipe, PipeTransform } from '@angular/core';
import { movingTime } from '@app/data/clock';
import { getHumanRelativeTime } from '@model/rules/relative-time';
import { LanguagePipe } from './language-pipe';

/** How long ago the date was. Code asks `getHumanRelativeTime` itself. */
@Pipe({ name: 'humanRelativeTime', pure: false })
export class HumanRelativeTimePipe extends LanguagePipe<Date | null | undefined> implements PipeTransform {
  private readonly now = movingTime();

  protected describe(date: Date | null | undefined): string | undefined {
    return getHumanRelativeTime(date, this.translate.isDefaultLang, this.now());
  }
}
