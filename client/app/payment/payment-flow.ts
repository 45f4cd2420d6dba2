import { computed, effect, inject, Signal, signal, WritableSignal } from '@angular/core';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { asNotSent, isRefused } from '@app/data/connection-errors';
import { userAction, UserAction } from '@app/services/user-action';
import type { PlatformError } from '@model/ddp/messages';
import { FlagTypes } from '@model/tables/feature-flags';

/** The platform's refusal while it takes no payments. */
const PAYMENTS_ARE_OFF = 503;

/** Why a press on "pay" leads nowhere. What has failed was refused for no reason that the patient could mend. */
type Obstacle = 'failed' | 'closed' | 'doctorUnavailable' | 'intervalAlreadyBooked' | 'dearer';

/** The way from a press on "pay" to the card, whatever is paid for. Made by a component or its store, for as long as that lives. */
export class PaymentFlow {
  private readonly connection = inject(PlatformConnection);

  /** From the press until a refusal: what is accepted takes the patient away. */
  readonly isBusy = signal(false);
  /** Payments that are switched on again don't take the reader out of the explanation. */
  readonly obstacle = signal<Obstacle | undefined>(undefined);
  /** The patient agrees to have the card kept for later payments. */
  readonly saveCard: WritableSignal<boolean>;

  constructor(saveCard = signal(true)) {
    this.saveCard = saveCard;
  }

  /**
   * Makes an action of a press that starts on the road. `work` resolves with whether the patient leaves: otherwise
   * nothing was sent. `tellRefusal` tells a refusal in words of its own, and says whether it did.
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

  /**
   * Asks whether payments are on. A switch that can't be read counts as off. A broken line says nothing, but nothing was
   * sent either.
   */
  async isOpen(): Promise<boolean> {
    const isOn = await this.connection.call('fetchFlagState', FlagTypes.PAYMENT).catch((error) => {
      if (isRefused(error)) return false;
      throw asNotSent(error);
    });
    if (!isOn) this.obstacle.set('closed');
    return isOn;
  }
}

/** Keeps a road closed while payments are off. Yields whether they are on, undefined until that is known. */
export function followPaymentSwitch(road: PaymentFlow): Signal<boolean | undefined> {
  subscribeTo('featureFlags');
  const flag = liveRecord(FeatureFlags, ({ label }) => label === FlagTypes.PAYMENT.label);
  effect(() => {
    if (flag()?.active === false && road.obstacle() !== 'closed') road.obstacle.set('closed');
  });
  return computed(() => flag()?.active);
}
