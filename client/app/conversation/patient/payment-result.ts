import { computed, inject, Injectable, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { currentTime, liveTime } from '@app/data/clock';
import { PendingCardPayment, orderKey } from '@app/payment/pending-card-payment';
import { Drafts } from '@app/services/drafts';
import { paymentIsPending, resultMayCome } from '@model/rules/payments';
import { ConversationStore } from '../conversation-store';

/** Waits for the result of a card payment, even after a page reload. */
@Injectable()
export class PaymentResult {
  private readonly drafts = inject(Drafts);
  private readonly store = inject(ConversationStore);
  private readonly now = liveTime();

  private readonly key = orderKey(this.store.questionId);
  private readonly order = signal(this.read(inject(ActivatedRoute).snapshot.queryParamMap.get('orderId')));
  readonly orderId = computed(() => this.order()?.orderId);
  readonly isAwaited = computed(
    () =>
      !!this.order() &&
      paymentIsPending(this.store.question()) &&
      resultMayCome(this.order()!.since, this.now()),
  );
  /** True until `PaymentNotice` reports a refused payment. Until then, the stored result may be that of an earlier payment. */
  readonly isRefusalUncertain = computed(() => !!this.order() && !paymentIsPending(this.store.question()));

  constructor() {
    if (this.order()) this.drafts.write(this.key, this.order()!);
  }

  /** Call this after the result has been shown, or before a new payment. */
  forget(): void {
    this.order.set(undefined);
    this.drafts.remove(this.key);
  }

  /** Returns the payment that the URL names, or else the payment that this browser remembers. */
  private read(orderId: string | null): PendingCardPayment | undefined {
    const stored = this.drafts.read<PendingCardPayment>(this.key) as PendingCardPayment | undefined;
    return orderId && orderId !== stored?.orderId ? { orderId, since: currentTime().getTime() } : stored;
  }
}
