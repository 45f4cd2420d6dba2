import { Pipe, PipeTransform } from '@angular/core';
import { SignalPipe } from './signal-pipe';

/** For the `lang` attribute: "ro" if the text isn't translated, or else undefined. */
@Pipe({ name: 'languageOf', pure: false })
export class LanguageOfPipe extends SignalPipe<string | null | undefined> implements PipeTransform {
  protected describe(text: string | null | undefined): string | undefined {
    return this.translate.instant(text) === text ? 'ro' : undefined;
  }
}
