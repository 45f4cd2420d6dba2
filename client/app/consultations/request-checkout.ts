/*
 * Shows the completed request for a last check before payment, with its price and the payment
 * controls. The summary reads `request.value()`, the same data that the order is built from, so
 * what the patient sees is what is priced. Pressing the payment block runs `flow.send()`, and the
 * back button returns to the form through the browser's history. The component keeps no state of
 * its own.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { OrderSummary, SummaryRow } from '@app/payment/order-summary';
import { PaymentBlock } from '@app/payment/payment-block';
import { PriceBreakdown } from '@app/payment/price-breakdown';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { PatientLinePipe } from '@app/pipes/patient-line.pipe';
import { ConsultationFlow } from './consultation-flow';
import { ConsultationRequest } from './consultation-request';

/**
 * The phone row needs no check of the kind of call, because `value()` leaves the number undefined
 * for video. The times are already in the home time zone here, not in the device's. The title is
 * marked as Romanian for screen readers, whatever the language of the page. The back button is
 * disabled while the order is busy, so that the patient can't leave this step with it during
 * sending.
 */
@Component({
  selector: 'request-checkout',
  template: `
    @let asked = request.value();
    <order-summary [title]="'Sumar cerere de consultație' | i18n">
      <div [summaryRow]="'Nume' | i18n">{{ asked.nickname }}</div>
      <div [summaryRow]="'Detalii pacient' | i18n">{{ asked | patientLine }}</div>
      <div [summaryRow]="'Scopul consultației' | i18n">
        <span lang="ro">{{ asked.title }}</span>
      </div>
      <div [summaryRow]="'Tip consultație' | i18n">
        {{ (asked.voiceOrVideo === 'voice' ? 'telefonică' : 'video') | i18n }}
      </div>
      @if (asked.phone) {
        <div [summaryRow]="'Număr de telefon' | i18n">{{ asked.phone }}</div>
      }
      <div [summaryRow]="'Date de programare propuse doctorului' | i18n">
        <ul>
          @for (time of asked.consultationDates; track $index) {
            <li>{{ time | consultationTime }}</li>
          }
        </ul>
      </div>
    </order-summary>
    <price-breakdown [order]="request.order" />
    <payment-block [order]="request.order" (press)="flow.send()">
      <button
        backButton
        type="button"
        class="ui button"
        [disabled]="request.order.isBusy()"
        (click)="flow.goToAskQuestion()"
      >
        <i class="arrow left icon" aria-hidden="true"></i>
        {{ 'Înapoi' | i18n }}
      </button>
    </payment-block>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      gap: 1rem;
    }
    ul {
      margin: 0;
      padding-left: 1.25rem;
    }
  `,
  imports: [
    ConsultationTimePipe,
    OrderSummary,
    PatientLinePipe,
    PaymentBlock,
    PriceBreakdown,
    SummaryRow,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RequestCheckout {
  /**
   * Neither service is provided here, so an ancestor must provide both. The form step needs the
   * same `ConsultationRequest`, or this summary would show another form's values.
   */
  protected readonly flow = inject(ConsultationFlow);
  protected readonly request = inject(ConsultationRequest);
}
