import { computed, effect, inject, Signal, signal, WritableSignal } from '@angular/core';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { falseIfRefused } from '@app/data/connection-errors';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { userAction, UserAction } from '@app/services/user-action';
import type { PlatformError } from '@model/ddp/messages';
import type { FeatureFlag } from '@model/records/feature-flag';
import { PAYMENT_AWAITED } from '@model/rules/payments';
import { FlagTypes } from '@model/tables/feature-flags';

const PAYMENTS_ARE_OFF = 503;

/** Reasons why a payment hasn't started. `failed` means any error without a known reason. */
type Obstacle = 'failed' | 'paymentsOff' | 'doctorUnavailable' | 'intervalAlreadyBooked' | 'dearer';

/** The state of a payment, from the click on the payment button until the next page opens. */
export class PaymentFlow {
  private readonly connection = inject(PlatformConnection);
  protected readonly toasts = inject(Toasts);
  protected readonly translate = inject(TranslateService);

  readonly isBusy = signal(false);
  readonly obstacle = signal<Obstacle | undefined>(undefined);
  readonly saveCard: WritableSignal<boolean>;

  constructor(saveCard = signal(true)) {
    this.saveCard = saveCard;
  }

  /**
   * Creates the action of a payment button. `work` resolves with true if another page opens. `showError`
   * returns true if it has shown the error.
   */
  action(
    work: () => Promise<boolean>,
    showError: (refusal: Partial<PlatformError>) => boolean = () => false,
  ): UserAction<[]> {
    return userAction(
      async () => {
        this.obstacle.set(undefined);
        this.isBusy.set(true);
        let isLeaving = false;
        try {
          isLeaving = await work();
        } finally {
          this.isBusy.set(isLeaving);
        }
      },
      (refusal) => {
        if (refusal.error === PAYMENT_AWAITED) {
          this.toasts.warning(
            this.translate.instant('Procesatorul de plată nu ne-a răspuns încă.'),
            this.translate.instant('Așteptăm rezultatul plății'),
          );
        } else if (!showError(refusal)) {
          this.obstacle.set(refusal.error === PAYMENTS_ARE_OFF ? 'paymentsOff' : 'failed');
        }
      },
    );
  }

  /** Waits for the latest records, then resolves with true if payments are on, or if the order needs no payment. */
  async arePaymentsOn(isNeeded = true): Promise<boolean> {
    const isOn = await this.connection
      .callWithLatestRecords('fetchFlagState', FlagTypes.PAYMENT)
      .catch(falseIfRefused);
    if (!isOn && isNeeded) this.obstacle.set('paymentsOff');
    return isOn || !isNeeded;
  }
}

export const paymentFlag = (): Signal<FeatureFlag | undefined> =>
  liveRecord(FeatureFlags, ({ label }) => label === FlagTypes.PAYMENT.label);

/** Returns the feature flag for payments. If the flag is off, shows a notice. */
export function followPaymentSwitch(flow: PaymentFlow): Signal<boolean | undefined> {
  subscribeTo('featureFlags');
  const flag = paymentFlag();
  effect(() => {
    // Read the obstacle, so that this effect runs again after a click has cleared it.
    if (flag()?.active === false && flow.obstacle() !== 'paymentsOff') flow.obstacle.set('paymentsOff');
  });
  return computed(() => flag()?.active);
}
