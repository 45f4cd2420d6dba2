/*
 * Describes the time left until a date, or says that the video consultation has expired. The pipe
 * subtracts the live time from the date, and `describeTimeLeft` puts the difference into words.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { liveTime } from '@app/data/clock';
import { TranslateService } from '@app/i18n/translate.service';
import { timeUnitOf } from '@model/rules/relative-time';
import { SignalPipe } from './signal-pipe';

/** Formats milliseconds in the largest fitting unit, as "2 ore". */
export function describeTimeLeft(timeLeft: number, translate: TranslateService): string {
  const { length, romanian } = timeUnitOf(timeLeft);
  const [one, many] = romanian;
  // Rounds to the nearest unit: 100 minutes measured in hours are 1.67, shown as 2. A count of 0
  // or 1 takes the singular text, without a number.
  const count = Math.round(timeLeft / length);
  return count > 1 ? `${count} ${translate.instant(many)}` : translate.instant(one);
}

@Pipe({ name: 'timeLeftUntil', pure: false })
export class TimeLeftUntilPipe extends SignalPipe<Date | null | undefined> implements PipeTransform {
  private readonly now = liveTime('second');

  protected describe(date: Date | null | undefined): string {
    if (!date) return '';
    const timeLeft = date.getTime() - this.now().getTime();
    if (timeLeft < 0) return this.translate.instant('Consultația video a expirat.');
    return describeTimeLeft(timeLeft, this.translate);
  }
}
