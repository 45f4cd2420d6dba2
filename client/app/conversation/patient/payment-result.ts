import { computed, inject, Injectable, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { currentTime, liveTime } from '@app/data/clock';
import {
  lacksResult,
  orderKey,
  PendingCardPayment,
  resultIsAwaited,
} from '@app/payment/pending-card-payment';
import { Drafts } from '@app/services/drafts';
import { pageWasReopened } from '@app/services/router-ext.service';
import type { Question } from '@model/records/question';
import { paymentTime } from '@model/rules/payments';
import { ConversationStore } from '../conversation-store';

/** Waits for the result of a card payment, even after a page reload. */
@Injectable()
export class PaymentResult {
  private readonly drafts = inject(Drafts);
  private readonly store = inject(ConversationStore);
  private readonly now = liveTime();

  private readonly key = orderKey(this.store.questionId);
  private readonly payment = signal(this.drafts.read<PendingCardPayment>(this.key));
  readonly orderId = computed(() => this.payment()?.orderId ?? this.payment()?.earlierOrderIds?.at(-1));
  readonly isAwaited = computed(() => resultIsAwaited(this.store.question(), this.payment(), this.now()));
  private readonly isWithoutResult = computed(() => lacksResult(this.store.question(), this.payment()));
  /** True if a result hasn't arrived in time. The card may have been charged. */
  readonly isUnknown = computed(() => !!this.payment()?.since && !this.isAwaited() && this.isWithoutResult());
  /** True until `PaymentNotice` has reported the result. Until then, a refusal may be that of an earlier payment. */
  readonly hasNewResult = computed(() => !!this.payment()?.since && !this.isWithoutResult());

  constructor() {
    const orderId = inject(ActivatedRoute).snapshot.queryParamMap.get('orderId');
    if (!orderId) return;
    const { orderId: knownId, earlierOrderIds = [], previousResultAt } = this.payment() ?? {};
    // A new payment may have the id of an earlier one. The id then means the earlier payment only if the page was reopened.
    const isKnown = orderId === knownId || (earlierOrderIds.includes(orderId) && pageWasReopened());
    if (!isKnown)
      this.remember({ orderId, earlierOrderIds, since: currentTime().getTime(), previousResultAt });
  }

  /** Call this after the result has been shown. */
  forget(): void {
    // Leaves a payment that another tab has begun.
    this.drafts.remove(this.key);
    // Keep the order ids, because their URLs may be opened again.
    const { orderId, earlierOrderIds } = this.payment() ?? {};
    this.remember(this.drafts.read(this.key) ?? { orderId, earlierOrderIds });
  }

  /** Returns true if another tab is waiting for the result of a payment. This tab then waits, too. */
  isAwaitedElsewhere(): boolean {
    this.payment.update((known) => this.drafts.read(this.key) ?? known);
    return this.isAwaited();
  }

  /** Call this before leaving for the card page. Stores the time of the previous result, to recognize the new one. */
  begin(question: Question): void {
    const { orderId, earlierOrderIds = [], since } = this.payment() ?? {};
    this.remember({
      earlierOrderIds: orderId ? [...earlierOrderIds, orderId] : earlierOrderIds,
      since,
      previousResultAt: paymentTime(question),
    });
  }

  private remember(payment: PendingCardPayment): void {
    this.payment.set(payment);
    this.drafts.write(this.key, payment);
  }
}
