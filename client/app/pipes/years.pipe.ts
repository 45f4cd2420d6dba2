import { Pipe, PipeTransform } from '@angular/core';
import { inYears } from '@model/rules/years';
import { LanguagePipe } from './language-pipe';

/** A number of years in words. */
@Pipe({ name: 'years', pure: false })
export class YearsPipe extends LanguagePipe<number | string> implements PipeTransform {
  protected describe(count: number | string): string {
    return inYears(Number(count), this.translate.isDefaultLang);
  }
}
