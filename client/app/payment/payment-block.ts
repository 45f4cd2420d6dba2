import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { BusyDirective } from '@app/kit/busy';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { hasValidCardSaved } from '@model/rules/payments';
import type { Checkout } from './checkout';
import { DiscountCode } from './discount-code';
import { MerchantNotice } from './merchant-notice';
import type { PaymentRoad } from './payment-road';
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
  imports: [BusyDirective, TranslatePipe, DiscountCode, MerchantNotice, SendingFailed],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaymentBlock {
  private readonly accounts = inject(Accounts);

  readonly checkout = input.required<Checkout>();
  readonly road = input.required<PaymentRoad>();

  /** Of the button that pays with a saved card. */
  readonly payButtonId = input<string>();

  readonly pay = output();
  readonly sendFree = output();
  readonly editCards = output();

  protected readonly saveCardId = `save-card-${++blocks}`;
  protected readonly isFreeFromTheStart = computed(
    () => this.checkout().isFree() && !this.checkout().reduction(),
  );
  /** Of a saved card that still pays. */
  protected readonly cardDigits = computed(() => {
    const user = this.accounts.user();
    return (
      hasValidCardSaved(user) && `•••• ${user!.patientProfile!.mobilpay!.panMasked?.split('*').at(-1) ?? ''}`
    );
  });
}
