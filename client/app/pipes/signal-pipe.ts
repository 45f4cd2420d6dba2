import { computed, inject, Signal } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';

/** Base class of impure pipes. Computes the text only if the value or a signal, such as the language, has changed. */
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
