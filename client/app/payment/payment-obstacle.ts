/*
 * Turns the obstacle of a `PaymentFlow` into at most one message. The flow is the only source: its
 * actions and checks set the signal, and this component just reads it. Since each action clears
 * the obstacle before its work begins, a press on the button replaces the message with the
 * projected content until a new obstacle is set. Every message except `paymentsOff` is an alert,
 * which is the role that `PaymentBlock` looks for when it scrolls to a notice.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { MailLink } from '@app/kit/mail-link';
import type { PaymentFlow } from './payment-flow';

/** Shows why the payment hasn't started. Without a reason, shows the projected content. */
@Component({
  selector: 'payment-obstacle',
  template: `
    @switch (flow().obstacle()) {
      @case ('failed') {
        <div class="ui error message" role="alert">
          <b>{{ 'Eroare' | i18n }}</b>
          <p>
            {{
              'Din păcate, a apărut o eroare. Te rugăm să încerci din nou, iar dacă eroarea persistă contactează-ne la'
                | i18n
            }}
            <mail-link />.
          </p>
        </div>
      }
      @case ('paymentsOff') {
        <div class="ui warning message">
          <h2 class="header">{{ 'Momentan nu putem să procesăm plati' | i18n }}!</h2>
          <p>{{ 'A apărut o eroare tehnică neprevăzută. Vă rugăm să reveniți mai târziu' | i18n }}.</p>
        </div>
      }
      @case ('doctorUnavailable') {
        <div class="ui info message" role="alert">
          <h2 class="header">
            <i class="exclamation triangle icon" aria-hidden="true"></i>
            {{ 'Doctorul nu mai este disponibil' | i18n }}
          </h2>
          <p>
            {{
              'Ne cerem scuze pentru inconveniența creată. Doctorul momentan este offline. Între timp puteți alege alți doctori din listă care sunt disponibili.'
                | i18n
            }}
          </p>
        </div>
      }
      @case ('intervalAlreadyBooked') {
        <div class="ui error message" role="alert">
          <b>{{ 'Intervalul orar ales nu este disponibil' | i18n }}</b>
          <div>
            {{
              'Intervalul orar ales a fost între timp ocupat de o altă persoană. Vă rugăm să alegeți un alt interval orar.'
                | i18n
            }}
            {{
              'Pentru a alege un alt interval orar vă rugăm să apăsați pe butonul "Înapoi" de mai jos.' | i18n
            }}
          </div>
        </div>
      }
      @case ('dearer') {
        <div class="ui warning message" role="alert">
          {{ 'Reducerea cu care ai întrebat nu mai este valabilă.' | i18n }}
          {{ 'Apasă din nou dacă ești de acord cu noul preț.' | i18n }}
        </div>
      }
      @default {
        <ng-content />
      }
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  imports: [MailLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaymentObstacle {
  /**
   * Read as `flow().obstacle()`, so the view follows both a new flow and a new obstacle in the
   * same flow. An obstacle without a case of its own falls through to the projected content, so a
   * value added to the type needs a case here too.
   */
  readonly flow = input.required<PaymentFlow>();
}
