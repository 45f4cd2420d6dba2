import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { liveQuery } from '@app/data/collection';
import { Questions } from '@app/data/collections';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { creationTime } from '@app/payment/order-sender';
import { havePassed } from '@model/rules/consultation-dates';
import { awaitsPayment } from '@model/rules/payments';
import type { PricingContext } from '@model/rules/price-lines';
import { newestFirst } from '@model/rules/sort-order';
import { DAY } from '@model/tables/durations';

/** Links to the patient's latest question to the doctor if it is unpaid, so that it isn't written twice. */
@Component({
  selector: 'unpaid-question',
  template: `
    @if (unpaid(); as question) {
      <div class="ui info message">
        {{ 'Ai deja o întrebare care așteaptă plata' | i18n }}:
        <button type="button" class="plain-button link" lang="ro" (click)="open(question._id)">
          {{ question.title }}
        </button>
      </div>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    .message {
      margin: 0;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UnpaidQuestion {
  private readonly router = inject(Router);
  private readonly userId = inject(Accounts).userId;

  readonly pricing = input.required<PricingContext>();

  /** The patient's questions to the doctor. In a follow-up's form, the questions of the same conversation. */
  private readonly asked = liveQuery(
    Questions,
    ({ owner, baseId, chosenDoctor }) => {
      const { doctorId, parent } = this.pricing();
      const isAlike = parent ? baseId === (parent.baseId ?? parent._id) : chosenDoctor === doctorId;
      return isAlike && owner === this.userId();
    },
    newestFirst,
  );
  protected readonly unpaid = computed(() => {
    const [latest] = this.asked();
    const { now } = this.pricing();
    const isRecent = creationTime(latest) > now.getTime() - 30 * DAY;
    // Don't link to a consultation request whose times have passed: they can't be changed.
    const isTooLate = havePassed(latest?.remoteConsultation?.consultationDates, now);
    return isRecent && !isTooLate && awaitsPayment(latest!) ? latest : undefined;
  });

  protected open(questionId: string): void {
    void this.router.navigateByUrl(`/conversations/${questionId}`);
  }
}
