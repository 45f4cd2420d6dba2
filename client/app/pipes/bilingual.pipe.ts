import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import type { BilingualText } from '@model/records/medical-test';

/** Returns the text in the current language. Impure, because the language can change. */
@Pipe({ name: 'bilingual', pure: false })
export class BilingualPipe implements PipeTransform {
  private readonly translate = inject(TranslateService);

  transform(text: BilingualText | null | undefined): string {
    return text?.[this.translate.isDefaultLang ? 'ro' : 'en'] ?? '';
  }
}
