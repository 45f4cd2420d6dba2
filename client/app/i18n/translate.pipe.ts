import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from './translate.service';

/** Translates a Romanian text into the current language. Impure, because the language can change. */
@Pipe({ name: 'i18n', pure: false })
export class TranslatePipe implements PipeTransform {
  private readonly translate = inject(TranslateService);

  transform<T extends string | null | undefined>(text: T): T | string {
    return this.translate.instant(text);
  }
}
