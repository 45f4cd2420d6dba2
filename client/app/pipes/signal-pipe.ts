import { computed, inject, Signal } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';

/**
 * A pipe that works its text out anew only for another value, or when a signal that it reads has changed: the language,
 * or the time. Declared impure.
 */
export abstract class SignalPipe<Value> {
  protected readonly translate = inject(TranslateService);
  private value?: Value;
  private text?: Signal<string | undefined>;

  protected abstract describe(value: Value): string | undefined;

  transform(value: Value): string | undefined {
    if (!this.text || value !== this.value) {
      this.value = value;
      this.text = computed(() => this.describe(value));
    }
    return this.text();
  }
}
