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
  private readonly payment = signal(this.read(inject(ActivatedRoute).snapshot.queryParamMap.get('orderId')));
  readonly orderId = computed(() => this.payment()?.orderId);
  readonly isAwaited = computed(() => resultIsAwaited(this.store.question(), this.payment(), this.now()));
  /** True if a result hasn't arrived in time. The card may have been charged. */
  readonly isUnknown = computed(() => {
    const { since, isEarlierUnknown } = this.payment() ?? {};
    const wasSubmitted = !!since || !!isEarlierUnknown;
    return wasSubmitted && !this.isAwaited() && lacksResult(this.store.question(), this.payment());
  });
  /** True until `PaymentNotice` has reported the result. Until then, a refusal may be that of an earlier payment. */
  readonly hasNewResult = computed(
    () => !!this.payment()?.since && !lacksResult(this.store.question(), this.payment()),
  );

  constructor() {
    if (this.orderId()) this.drafts.write(this.key, this.payment()!);
  }

  /** Call this after the result has been shown. */
  forget(): void {
    this.payment.set({ orderId: this.orderId() });
    this.drafts.remove(this.key);
  }

  /** Returns true if another tab is waiting for the result of a payment. This tab then waits, too. */
  isAwaitedElsewhere(): boolean {
    this.payment.update((known) => ({ ...known, ...this.read(null) }));
    return this.isAwaited();
  }

  /** Call this before leaving for the card page. Stores the time of the previous result, to recognize the new one. */
  begin(question: Question): void {
    // Keep the id of the previous order, because its URL may be opened again.
    this.payment.set({
      orderId: this.orderId(),
      previousResultAt: paymentTime(question),
      isEarlierUnknown: this.isUnknown(),
    });
    this.drafts.write(this.key, this.payment()!);
  }

  /** Returns the payment that the URL names, or else the payment that this browser remembers. */
  private read(orderId: string | null): PendingCardPayment | undefined {
    const stored = this.drafts.read<PendingCardPayment>(this.key);
    // The server may give a repeated payment the order id of the refused one. Without `since`, only a reopened page has
    // the URL of the refused payment.
    const isKnown = orderId === stored?.orderId && (!!stored?.since || pageWasReopened());
    return orderId && !isKnown
      ? { orderId, since: currentTime().getTime(), previousResultAt: stored?.previousResultAt }
      : stored;
  }
}
