import { computed, effect, inject, Signal, signal, WritableSignal } from '@angular/core';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { asNotSent, isRefused } from '@app/data/connection-errors';
import { userAction, UserAction } from '@app/services/user-action';
import type { PlatformError } from '@model/ddp/messages';
import { FlagTypes } from '@model/tables/feature-flags';

const PAYMENTS_ARE_OFF = 503;

/** Why the patient can't pay. `failed` stands for errors without a more specific reason. */
type Obstacle = 'failed' | 'closed' | 'doctorUnavailable' | 'intervalAlreadyBooked' | 'dearer';

/** The state of a payment, from the click on the payment button until the next page opens. */
export class PaymentFlow {
  private readonly connection = inject(PlatformConnection);

  /** True while a payment is starting. Stays true after a success, until another page has opened. */
  readonly isBusy = signal(false);
  /** Not cleared when payments are switched on again, so that the patient can finish reading the explanation. */
  readonly obstacle = signal<Obstacle | undefined>(undefined);
  /** True if the patient agrees to save the card for later payments. */
  readonly saveCard: WritableSignal<boolean>;

  constructor(saveCard = signal(true)) {
    this.saveCard = saveCard;
  }

  /**
   * Creates the action of a payment button. `work` resolves with true if another page opens, and with false if nothing
   * was sent. `tellRefusal` can show an error in its own way, and then returns true.
   */
  action(
    work: () => Promise<boolean>,
    tellRefusal: (refusal: Partial<PlatformError>) => boolean = () => false,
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
        if (refusal.error === PAYMENTS_ARE_OFF) this.obstacle.set('closed');
        else if (!tellRefusal(refusal)) this.obstacle.set('failed');
      },
    );
  }

  /** Returns true if payments are switched on, and false if they are off or the server refuses the call. */
  async arePaymentsOn(): Promise<boolean> {
    const isOn = await this.connection.call('fetchFlagState', FlagTypes.PAYMENT).catch((error) => {
      if (isRefused(error)) return false;
      throw asNotSent(error);
    });
    if (!isOn) this.obstacle.set('closed');
    return isOn;
  }
}

/** Sets the obstacle when payments are switched off. The signal is true while they are on, undefined while loading. */
export function followPaymentSwitch(flow: PaymentFlow): Signal<boolean | undefined> {
  subscribeTo('featureFlags');
  const flag = liveRecord(FeatureFlags, ({ label }) => label === FlagTypes.PAYMENT.label);
  effect(() => {
    if (flag()?.active === false && flow.obstacle() !== 'closed') flow.obstacle.set('closed');
  });
  return computed(() => flag()?.active);
}
