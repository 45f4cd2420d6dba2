import { computed, effect, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { currentTime, liveTime } from '@app/data/clock';
import { Questions } from '@app/data/collections';
import { PendingCardPayment, orderKey } from '@app/payment/pending-card-payment';
import { Drafts } from '@app/services/drafts';
import { copyPaidLater, paidOnce, paymentIsPending, paymentTime, resultMayCome } from '@model/rules/payments';
import { sortedBy } from '@model/rules/sort-order';
import { ConversationStore } from '../conversation-store';

/** Waits for the result of a card payment, even after a page reload. */
@Injectable()
export class PaymentResult {
  private readonly drafts = inject(Drafts);
  private readonly router = inject(Router);
  private readonly store = inject(ConversationStore);
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap, { requireSync: true });

  private readonly key = orderKey(this.store.questionId);
  private readonly remembered = signal(this.read());
  private readonly now = liveTime();
  private readonly since = signal(this.remembered()?.since ?? currentTime().getTime());
  private readonly isOver = signal(false);
  readonly orderId = computed(() =>
    this.isOver() ? undefined : (this.query().get('orderId') ?? this.remembered()?.orderId),
  );
  private readonly isUnderWay = linkedSignal({
    source: () => this.store.question().transactions?.[0]?.updatedAt?.getTime(),
    computation: () => false,
  });
  readonly isAwaited = computed(() => {
    const isKnown = !!this.orderId() || !!this.remembered();
    return (
      (this.isUnderWay() || (isKnown && paymentIsPending(this.store.question()))) &&
      resultMayCome(this.since(), this.now())
    );
  });

  readonly paidCopy = computed(() => copyPaidLater(Questions.all(), this.store.question()));

  constructor() {
    effect(() => {
      const orderId = this.orderId();
      if (!orderId || !this.isAwaited() || this.remembered()?.orderId === orderId) return;
      untracked(() => this.remember({ orderId, since: this.since() }));
    });
  }

  /** Call this if the server refuses a payment because another payment is pending. */
  awaitOther(doctorId?: string): void {
    this.forget();
    const question = this.store.question();
    const pending = paidOnce(Questions.all(), question, doctorId).filter(paymentIsPending);
    const [awaited = question] = sortedBy(pending, (other) => [-paymentTime(other)]);
    if (awaited._id !== question._id) {
      // Store the payment in this browser too, because it may have been started on another device.
      const key = orderKey(awaited._id);
      this.drafts.write(key, { ...this.drafts.read(key), since: this.since() });
      return void this.router.navigateByUrl(`/conversations/${awaited._id}`);
    }
    this.isUnderWay.set(true);
    this.remember({ since: this.since() });
  }

  /** Call this after the result has been shown, or before a new payment. */
  forget(): void {
    this.isOver.set(true);
    this.since.set(currentTime().getTime());
    this.remembered.set(undefined);
    this.drafts.remove(this.key);
  }

  /** Returns the payment stored in the browser, unless the URL contains another order. */
  private read(): Partial<PendingCardPayment> | undefined {
    const latest = untracked(this.query).get('orderId');
    const order = this.drafts.read<PendingCardPayment>(this.key);
    return latest && latest !== order?.orderId ? undefined : order;
  }

  private remember(order: Partial<PendingCardPayment>): void {
    this.remembered.set(order);
    this.drafts.write(this.key, order);
  }
}
