import { computed, effect, inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { CARD_RESULT_PATIENCE, paymentIsPending } from '@model/rules/payments';
import { ConversationStore } from '../conversation-store';

/** What is known of the card payment from which the patient comes. The address names its order until it is. */
@Injectable()
export class PaymentResult {
  private readonly store = inject(ConversationStore);
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap, { requireSync: true });

  readonly orderId = computed(() => this.query().get('orderId'));
  /** The platform knows of a payment that was begun elsewhere. */
  readonly isUnderWay = signal(false);
  private readonly isOverdue = signal(false);
  /** Neither paid nor refused: nothing is to be paid a second time meanwhile. */
  readonly isAwaited = computed(
    () =>
      (!!this.orderId() || this.isUnderWay()) && paymentIsPending(this.store.question()) && !this.isOverdue(),
  );

  constructor() {
    effect((onCleanup) => {
      if (!this.isAwaited()) return;
      const timer = setTimeout(() => this.isOverdue.set(true), CARD_RESULT_PATIENCE);
      onCleanup(() => clearTimeout(timer));
    });
  }
}
