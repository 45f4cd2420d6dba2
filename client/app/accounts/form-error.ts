/*
 * Shows a translated error with an exclamation mark, or nothing for an empty text; the host
 * element and its `alert` role stay, so that a later message can be announced.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

@Component({
  selector: 'form-error',
  template: `
    @if (text()) {
      <div class="ui error message">{{ text() | i18n }}!</div>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: 1rem;
    }
    :host(:empty) {
      margin: 0;
    }
  `,
  host: { role: 'alert' },
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FormError {
  readonly text = input.required<string>();
}
