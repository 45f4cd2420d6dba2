import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  untracked,
} from '@angular/core';
import { BusyDirective } from '@app/kit/busy';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { movingTime } from '@app/data/clock';
import { hasValidCardSaved } from '@model/rules/payments';
import { ChangedBill } from './changed-bill';
import { DiscountCode } from './discount-code';
import { DoctorUnavailable } from './doctor-unavailable';
import { MerchantNotice } from './merchant-notice';
import type { OpenOrder } from './open-order';
import { SendingFailed } from './sending-failed';

let blocks = 0;

/**
 * The end of everything that is paid for: a code or credits, then the button that pays, or sends what is free. What
 * stands in the way of a payment is told in its content, above the button.
 */
@Component({
  selector: 'payment-block',
  templateUrl: './payment-block.html',
  styles: `
    :host {
      display: grid;
      gap: 0.75rem;
    }
    .button,
    p {
      margin: 0;
    }
    .saved-card {
      text-align: center;
    }
    .digits {
      margin-inline: 0.25rem;
      white-space: nowrap;
    }
    .wait:empty {
      display: none;
    }
  `,
  imports: [
    BusyDirective,
    ChangedBill,
    TranslatePipe,
    DiscountCode,
    DoctorUnavailable,
    MerchantNotice,
    SendingFailed,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaymentBlock {
  private readonly accounts = inject(Accounts);
  private readonly now = movingTime();

  readonly order = input.required<OpenOrder>();

  /** Of the button that pays with a saved card. */
  readonly payButtonId = input<string>();

  readonly press = output();
  readonly editCards = output();

  protected readonly saveCardId = `save-card-${++blocks}`;
  /** Of a saved card that still pays. */
  protected readonly cardDigits = computed(() => {
    const user = this.accounts.user();
    return (
      hasValidCardSaved(user, this.now()) &&
      `•••• ${user!.patientProfile!.mobilpay!.panMasked?.split('*').at(-1) ?? ''}`
    );
  });

  constructor() {
    effect((onCleanup) => {
      const order = this.order();
      untracked(() => order.showBill());
      onCleanup(() => order.hideBill());
    });
  }
}
