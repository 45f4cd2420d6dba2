import { inject, Pipe, PipeTransform } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@app/i18n/translate.service';
import { timeUnitOf } from '@model/rules/relative-time';
import { interval, map, share } from 'rxjs';

/** One clock for all that count down; it stands still while nobody does. */
const everySecond = interval(1000).pipe(
  map(() => Date.now()),
  share(),
);

/** The time left, given in milliseconds, in its largest unit. */
export function describeTimeLeft(timeLeft: number, translate: TranslateService): string {
  const { length, romanian } = timeUnitOf(timeLeft);
  const [one, many] = romanian;
  const count = Math.round(timeLeft / length);
  return count > 1 ? `${count} ${translate.instant(many)}` : translate.instant(one);
}

/** Counts down to the start of a video consultation. */
@Pipe({ name: 'timeLeftUntil', pure: false })
export class TimeLeftUntilPipe implements PipeTransform {
  private readonly translate = inject(TranslateService);
  private readonly now = toSignal(everySecond, { initialValue: Date.now() });

  transform(date: Date | null | undefined): string {
    if (!date) return '';
    const timeLeft = date.getTime() - this.now();
    if (timeLeft < 0) return this.translate.instant('Consultația video a expirat.');
    return describeTimeLeft(timeLeft, this.translate);
  }
}
