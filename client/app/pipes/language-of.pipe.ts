import { Pipe, PipeTransform } from '@angular/core';
import { SignalPipe } from './signal-pipe';

/** For `lang`, where the platform's words and people's own may stand: those without a translation stay Romanian. */
@Pipe({ name: 'languageOf', pure: false })
export class LanguageOfPipe extends SignalPipe<string | null | undefined> implements PipeTransform {
  protected describe(text: string | null | undefined): string | undefined {
    return this.translate.instant(text) === text ? 'ro' : undefined;
  }
}
