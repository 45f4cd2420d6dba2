/*
 * Shows the payment area for one order, and keeps the order's bill shown for as long as this
 * component displays it. An effect ties `showBill` and `hideBill` to the current order, and a
 * second one runs after rendering to bring a new notice into view. The card digits follow the
 * signed-in account and the clock.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
  untracked,
} from '@angular/core';
import { Router } from '@angular/router';
import { BusyDirective } from '@app/kit/busy';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { liveTime } from '@app/data/clock';
import { hasValidCardSaved } from '@model/rules/payments';
import { ChangedBill } from './changed-bill';
import { DiscountField } from './discount-field';
import { MerchantNotice } from './merchant-notice';
import type { OpenOrder } from './open-order';
import { PaymentObstacle } from './payment-obstacle';

/**
 * Shared by all instances on the page, so that each gets an id of its own: the first is
 * `save-card-1`, the second `save-card-2`.
 */
let blocks = 0;

@Component({
  selector: 'payment-block',
  templateUrl: './payment-block.html',
  styles: `
    :host {
      display: contents;
    }
    @media (max-height: 34rem) {
      .foot-bar {
        position: static;
        z-index: auto;
      }
    }
    p {
      margin: 0;
    }
    .ways {
      display: flex;
      justify-content: space-between;
      gap: 0.5rem;
    }
    .ways > .primary {
      flex: 0 1 20rem;
    }
    /* Ignores clicks for 0.7 seconds after the button appears or stops loading, because its price may be new. */
    .ways > .primary:not(.loading) {
      animation: unclickable 1ms 0.7s backwards;
    }
    .cards {
      align-self: start;
      justify-self: start;
      margin: 0;
    }
    .wait:empty {
      display: none;
    }
  `,
  imports: [
    BusyDirective,
    ChangedBill,
    TranslatePipe,
    DiscountField,
    MerchantNotice,
    NgTemplateOutlet,
    PaymentObstacle,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaymentBlock {
  private readonly accounts = inject(Accounts);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly now = liveTime();
  private readonly router = inject(Router);

  readonly order = input.required<OpenOrder>();

  readonly payButtonId = input<string>();

  readonly press = output();
  readonly editCards = output();

  protected readonly saveCardId = `save-card-${++blocks}`;
  /** The last digits of the saved card, if it is still valid. */
  protected readonly cardDigits = computed(() => {
    const user = this.accounts.user();
    // False without a valid card. The `!` marks rely on that check running first. A mask like
    // `4****1234` gives `•••• 1234`.
    return (
      hasValidCardSaved(user, this.now()) &&
      `•••• ${user!.patientProfile!.mobilpay!.panMasked?.split('*').at(-1) ?? ''}`
    );
  });

  constructor() {
    effect((onCleanup) => {
      const order = this.order();
      // Untracked, so that signals read inside `showBill` don't rerun this effect, which would
      // hide the bill and show it again.
      untracked(() => order.showBill());
      // Uses the captured order: when the input changes, the previous order's bill must be hidden,
      // not the new one's.
      onCleanup(() => order.hideBill());
    });
    // Runs after rendering, because the notice must already be in the DOM to be found.
    afterRenderEffect(() => {
      const { changes, obstacle } = this.order();
      if (!changes().length && !obstacle()) return;
      const notice = this.element.querySelector<HTMLElement>('[role=alert]');
      // There may be no alert to find: the `paymentsOff` message has no such role.
      notice?.scrollIntoView?.({ block: 'nearest' });
      // Move the focus off the payment button, so that a second Enter doesn't pay a new price unread.
      if (changes().length && document.activeElement?.matches('.ways > .primary')) notice?.focus();
    });
  }

  protected goToWallet(): void {
    this.editCards.emit();
    void this.router.navigateByUrl('/profile/wallet');
  }
}
