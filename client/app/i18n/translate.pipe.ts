import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from './translate.service';

/** Shows a Romanian text in the current language. Impure, so that a change of language shows at once. */
@Pipe({ name: 'i18n', pure: false })
export class TranslatePipe implements PipeTransform {
  private readonly translate = inject(TranslateService);

  transform<T extends string | null | undefined>(text: T): T | string {
    return this.translate.instant(text);
  }
}
