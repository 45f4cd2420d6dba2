import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { OrderSummary, SummaryRow } from '@app/payment/order-summary';
import { PaymentBlock } from '@app/payment/payment-block';
import { PriceBreakdown } from '@app/payment/price-breakdown';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { publicSiteUrl } from '@model/deployment';
import { ConsultationFlow } from './consultation-flow';
import { ConsultationRequest } from './consultation-request';

const genders: Partial<Record<string, string>> = { male: 'Bărbat', female: 'Femeie' };

/** What is asked of the doctor, what it costs, and the button that sends it. */
@Component({
  selector: 'request-checkout',
  template: `
    @let asked = request.value();
    <order-summary [title]="'Sumar cerere de consultație' | i18n">
      <div [summaryRow]="'Nume' | i18n">{{ asked.nickname }}</div>
      <div [summaryRow]="'Detalii pacient' | i18n">{{ patient() }}</div>
      <div [summaryRow]="'Scopul consultației' | i18n">{{ asked.title }}</div>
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
      <div [summaryRow]="'Termeni și condiții' | i18n">
        <a systemBrowser target="_blank" rel="noopener" [href]="termsUrl">{{
          'click aici pentru detalii' | i18n
        }}</a>
      </div>
    </order-summary>
    <price-breakdown [lines]="[]" [checkout]="request.checkout" />
    <payment-block
      [checkout]="request.checkout"
      [isEnabled]="!!flow.paymentEnabled()"
      [isBusy]="request.isBeingSent()"
      [(saveCard)]="flow.saveCard"
      (pay)="flow.payWithCard()"
      (sendFree)="flow.postFreeQuestion()"
      (editCards)="flow.goToWallet()"
    />
  `,
  styles: `
    :host {
      display: grid;
      gap: 1.5rem;
    }
    ul {
      margin: 0;
      padding-left: 1.25rem;
    }
  `,
  imports: [
    ConsultationTimePipe,
    OrderSummary,
    PaymentBlock,
    PriceBreakdown,
    SummaryRow,
    SystemBrowserDirective,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RequestCheckout {
  private readonly translate = inject(TranslateService);
  protected readonly flow = inject(ConsultationFlow);
  protected readonly request = inject(ConsultationRequest);

  protected readonly termsUrl = publicSiteUrl('terms-and-conditions.html');
  protected readonly patient = computed(() => {
    const { gender, age } = this.request.value();
    const name = this.translate.instant(genders[gender ?? ''] ?? 'Altul');
    return `${name}, ${age} ${this.translate.instant('ani')}`;
  });
}
