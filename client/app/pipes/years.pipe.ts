import { Pipe, PipeTransform } from '@angular/core';
import { inYears } from '@model/rules/years';
import { SignalPipe } from './signal-pipe';

/** Formats a number of years, as "un an" or "5 years". */
@Pipe({ name: 'years', pure: false })
export class YearsPipe extends SignalPipe<number | string> implements PipeTransform {
  protected describe(count: number | string): string {
    return inYears(Number(count), this.translate.isDefaultLang);
  }
}
