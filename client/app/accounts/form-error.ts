import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';

/** Tells why a form was refused: one of the client's texts, or the server's reason. */
@Component({
  selector: 'form-error',
  template: `
    @if (text()) {
      <div class="ui visible error message">{{ sentence() }}</div>
    }
  `,
  host: { role: 'alert' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FormError {
  private readonly translate = inject(TranslateService);

  readonly text = input.required<string>();
  protected readonly sentence = computed(() => {
    const text = this.translate.instant(this.text());
    return text.endsWith('.') ? text : `${text}!`;
  });
}
