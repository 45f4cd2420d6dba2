import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import type { BilingualText } from '@model/records/medical-test';

/** A record's own text in the reader's language. Impure, so that a change of language shows at once. */
@Pipe({ name: 'bilingual', pure: false })
export class BilingualPipe implements PipeTransform {
  private readonly translate = inject(TranslateService);

  transform(text: BilingualText | null | undefined): string {
    return text?.[this.translate.isDefaultLang ? 'ro' : 'en'] ?? '';
  }
}
