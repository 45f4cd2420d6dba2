/*
 * Tells the patient that payment is down because of a technical problem, and lets the parent add
 * its own content below the text. It holds no state and decides nothing itself.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

@Component({
  selector: 'payment-disabled',
  template: `
    <div class="ui warning message" role="alert">
      <h2 class="header">
        <i class="exclamation triangle icon" aria-hidden="true"></i>
        {{ 'Problemă tehnică neprevăzută' | i18n }}
      </h2>
      <p>
        {{
          'Ne cerem scuze pentru inconveniența creată. Echipa noastră de ingineri a fost înștiințată și va încerca să rezolve problema cât mai curând'
            | i18n
        }}.
      </p>
      @if (hasText()) {
        <p>{{ 'Nu trebuie să scrii din nou: textul te așteaptă aici.' | i18n }}</p>
      }
      <ng-content />
    </div>
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaymentDisabled {
  /**
   * When true, adds a line saying that the written text is kept. Required, so each parent must
   * decide whether that promise holds.
   */
  readonly hasText = input.required<boolean>();
}
