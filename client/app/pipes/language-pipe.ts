import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';

/** A pipe that works its text out anew only for another value or another language; declared impure. */
export abstract class LanguagePipe<Value> {
  protected readonly translate = inject(TranslateService);
  private value?: Value;
  private language?: string;
  private text?: string;

  protected abstract describe(value: Value): string | undefined;

  transform(value: Value): string | undefined {
    const language = this.translate.currentLang;
    if (value !== this.value || language !== this.language) {
      this.text = this.describe(value);
      this.value = value;
      this.language = language;
    }
    return this.text;
  }
}
