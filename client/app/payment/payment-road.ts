import { computed, effect, inject, Signal, signal, WritableSignal } from '@angular/core';
import { liveRecord } from '@app/data/collection';
import { FeatureFlags } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { isLost, isRefused, NOT_SENT, Unanswered } from '@app/data/unanswered';
import { storedLanguage } from '@app/i18n/translate.service';
import { userAction, UserAction, whenRefused } from '@app/services/user-action';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { PlatformError } from '@model/ddp/messages';
import { FlagTypes } from '@model/tables/feature-flags';
import { goToCardProcessor } from './card-hand-off';

/** How long readers of English wait to learn that free questions are not for them. */
const ENGLISH_REFUSAL_DELAY = 5000;

interface Surroundings {
  /** Also rests the draft of what is being sent. */
  isBusy?: WritableSignal<boolean>;
  saveCard?: WritableSignal<boolean>;
  /** Of the form that leads to the card processor, where page tags know it by a name of its own. */
  formId?: string;
  /** Tells a refusal in words of its own, and says whether it did. */
  tellRefusal?(error: PlatformError): boolean;
}

/**
 * The one road from a press on "pay" or "send" to the question that is paid for, whatever is bought. Made by a component
 * or its store, for as long as that lives.
 */
export class PaymentRoad {
  private readonly connection = inject(PlatformConnection);

  /** From the press until a refusal: what is accepted takes the patient away. */
  readonly isBusy: WritableSignal<boolean>;
  /** The platform has refused, for no reason that the patient could mend. */
  readonly hasFailed = signal(false);
  private readonly tellFailure = whenRefused(() => this.hasFailed.set(true));
  /** The platform takes no payments. Switched on again, they don't take the reader out of the explanation. */
  readonly isClosed = signal(false);
  /** The patient agrees to have the card kept for later payments. */
  readonly saveCard: WritableSignal<boolean>;

  constructor(private readonly surroundings: Surroundings = {}) {
    this.isBusy = surroundings.isBusy ?? signal(false);
    this.saveCard = surroundings.saveCard ?? signal(true);
  }

  /** Makes an action of a press that starts on the road. */
  action(work: () => Promise<unknown>): UserAction<[]> {
    return userAction(
      async () => {
        this.hasFailed.set(false);
        this.isBusy.set(true);
        await work();
      },
      (error) => {
        this.isBusy.set(false);
        if (this.surroundings.tellRefusal?.(error)) return;
        this.tellFailure(error);
      },
    );
  }

  /**
   * Leaves for the card processor's page with the question that `begin` creates, or takes up again. Comes back only with
   * one that needs no card, or with nothing while payments are off: then `begin` is not called.
   */
  async pay(begin: () => Promise<CreateQuestionResult>): Promise<CreateQuestionResult | undefined> {
    if (!(await this.isOpen())) {
      this.isClosed.set(true);
      this.stop();
      return undefined;
    }
    const answer = await begin();
    return answer.mobilpay
      ? goToCardProcessor(answer.mobilpay, answer.questionId, this.surroundings.formId)
      : answer;
  }

  /** Nothing is sent, and the patient can press again. */
  stop(hasFailed = false): void {
    this.isBusy.set(false);
    this.hasFailed.set(hasFailed);
  }

  /** Free questions are not for readers of English, who learn it late. Resolves with whether this is one. */
  async refusesInEnglish(close: () => void): Promise<boolean> {
    if (storedLanguage() !== 'en') return false;
    await new Promise((resolve) => setTimeout(resolve, ENGLISH_REFUSAL_DELAY));
    this.isBusy.set(false);
    close();
    alert('Unexpected error!');
    return true;
  }

  /** A switch that can't be read counts as off. A broken line says nothing, but nothing was sent either. */
  private async isOpen(): Promise<boolean> {
    try {
      return await this.connection.call('fetchFlagState', FlagTypes.PAYMENT);
    } catch (error) {
      if (isRefused(error)) return false;
      throw isLost(error) ? new Unanswered(NOT_SENT) : error;
    }
  }
}

/** Closes a road as soon as payments go off. Yields whether they are on, undefined until that is known. */
export function followPaymentSwitch(road: PaymentRoad): Signal<boolean | undefined> {
  subscribeTo('featureFlags');
  const flag = liveRecord(FeatureFlags, ({ label }) => label === FlagTypes.PAYMENT.label);
  effect(() => {
    if (flag()?.active === false) road.isClosed.set(true);
  });
  return computed(() => flag()?.active);
}
