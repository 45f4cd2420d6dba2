import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { OrderSummary, SummaryRow } from '@app/payment/order-summary';
import { PaymentBlock } from '@app/payment/payment-block';
import { PriceBreakdown } from '@app/payment/price-breakdown';
import { publicSiteUrl } from '@model/deployment';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';
import { formatDate } from '@model/rules/video-meeting-slots';
import { NIGHT_TIME_END_HOUR, NIGHT_TIME_START_HOUR } from '@model/tables/limits';
import { WizardFlow } from './wizard-flow';
import { WizardTarget } from './wizard-target';
import { WrittenQuestion } from './written-question';

const genders: Partial<Record<string, string>> = {
  male: 'Bărbat',
  female: 'Femeie',
  mascul: 'Mascul',
  femela: 'Femelă',
};

const bucharestHour = (): number =>
  Number(
    new Intl.DateTimeFormat('en', {
      hour: 'numeric',
      hourCycle: 'h23',
      timeZone: 'Europe/Bucharest',
    }).format(),
  );

/** What is about to be sent, what it costs, and the button that sends it. */
@Component({
  selector: 'checkout-step',
  templateUrl: './checkout-step.html',
  styles: `
    :host {
      display: grid;
      gap: 1.5rem;
    }
    .as-typed {
      white-space: pre-line;
    }
    .message .button {
      display: block;
      margin: 0.75rem 0 0;
    }
    p {
      margin: 0;
    }
  `,
  imports: [
    DatePipe,
    TranslatePipe,
    OrderSummary,
    PaymentBlock,
    PriceBreakdown,
    SummaryRow,
    SystemBrowserDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CheckoutStep {
  private readonly translate = inject(TranslateService);
  protected readonly flow = inject(WizardFlow);
  protected readonly target = inject(WizardTarget);
  protected readonly written = inject(WrittenQuestion);

  protected readonly termsUrl = publicSiteUrl('terms-and-conditions.html');
  /** A lowered price is final: it was reckoned for the question as it stands. */
  protected readonly isFinal = computed(() => !!this.written.checkout.reduction());
  protected readonly isShort = computed(() => {
    const { description, isVideoMeeting, isFollowUp } = this.written.question();
    return !isVideoMeeting && !isFollowUp && !!description && description.length <= 250;
  });

  protected readonly patient = computed(() => {
    const { gender, age, veterinary } = this.written.question();
    const { weight, animalType, breed } = veterinary ?? {};
    const details = [
      this.translate.instant(genders[gender ?? ''] ?? 'Altul'),
      `${age} ${this.translate.instant('ani')}`,
      weight && `${weight} kg`,
      animalType,
      breed,
    ];
    return details.filter(Boolean).join(', ');
  });

  protected readonly isNightTime =
    bucharestHour() >= NIGHT_TIME_START_HOUR && bucharestHour() < NIGHT_TIME_END_HOUR;
  protected readonly responseTime = computed(() => {
    const { activity, badges } = this.target.doctor() ?? {};
    if (!activity?.helped) return this.translate.instant('Nou');
    const { human } = calculateResponseTimeEstimate(badges?.fastResponses?.meanResponseTime);
    return `${this.translate.instant(human)} ${this.translate.instant('(estimat)')}`;
  });

  protected day(date: Date): string {
    return formatDate(date, this.translate.isDefaultLang ? 'ro-RO' : 'en-GB');
  }
}
