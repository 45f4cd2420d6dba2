/*
 * Gives the template of the payment step its data. The flow, the context and the store are
 * injected, not created here, so the step works on the same state as the rest of the wizard. The
 * only value derived here is the text for the doctor's response time.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { OrderSummary, SummaryRow } from '@app/payment/order-summary';
import { PaymentBlock } from '@app/payment/payment-block';
import { PriceBreakdown } from '@app/payment/price-breakdown';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { HomeTimeNotePipe, MeetingDayPipe } from '@app/pipes/meeting-time.pipe';
import { PatientLinePipe } from '@app/pipes/patient-line.pipe';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';
import { FewDetails } from './few-details';
import { WizardFlow } from './wizard-flow';
import { WizardContext } from './wizard-context';
import { WizardStore } from './wizard-store';

/**
 * With `display: contents`, the host has no box of its own, and its children take part directly in
 * the layout of the parent. The class `as-typed` keeps line breaks in the text.
 */
@Component({
  selector: 'checkout-step',
  templateUrl: './checkout-step.html',
  styles: `
    :host {
      display: contents;
    }
    .as-typed {
      white-space: pre-line;
    }
    few-details .button {
      display: block;
      margin: 0.75rem 0 0;
    }
    p {
      margin: 0;
    }
  `,
  imports: [
    DatePipe,
    DisplayNamePipe,
    FewDetails,
    HomeTimeNotePipe,
    MeetingDayPipe,
    TranslatePipe,
    OrderSummary,
    PaymentBlock,
    PriceBreakdown,
    SummaryRow,
    PatientLinePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CheckoutStep {
  private readonly translate = inject(TranslateService);
  protected readonly flow = inject(WizardFlow);
  protected readonly context = inject(WizardContext);
  protected readonly store = inject(WizardStore);

  protected readonly responseTime = computed(() => {
    // The empty object lets the destructuring work while no doctor is known. The result is then
    // "Nou".
    const { activity, badges } = this.context.doctor() ?? {};
    // True for a missing count and for 0: a doctor who has helped nobody yet gets "Nou" instead of
    // an estimate. From 1 on, the estimate follows.
    if (!activity?.helped) return this.translate.instant('Nou');
    // The badge may be missing even for a doctor who has helped patients, so the calculation must
    // accept undefined.
    const { human } = calculateResponseTimeEstimate(badges?.fastResponses?.meanResponseTime);
    return `${this.translate.instant(human)} ${this.translate.instant('(estimat)')}`;
  });
}
