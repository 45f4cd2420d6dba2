import { computed, effect, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { currentTime, liveTime } from '@app/data/clock';
import { Questions } from '@app/data/collections';
import { PendingCardPayment, orderKey } from '@app/payment/pending-card-payment';
import { Drafts } from '@app/services/drafts';
import { originalId, paymentIsPending, paymentTime, resultMayCome } from '@model/rules/payments';
import { sortedBy } from '@model/rules/sort-order';
import { ConversationStore } from '../conversation-store';

/**
 * What is known of the card payment from which the patient comes. The address names its order, and the device remembers
 * it until its result is told, whichever way the patient comes back.
 */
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
  /** The platform knows of a payment that was begun elsewhere, until the question hears of a result. */
  private readonly isUnderWay = linkedSignal({
    source: () => this.store.question().transactions?.[0]?.updatedAt?.getTime(),
    computation: () => false,
  });
  /** Neither paid nor refused: nothing is to be paid a second time meanwhile. */
  readonly isAwaited = computed(() => {
    const isKnown = !!this.orderId() || !!this.remembered();
    return (
      (this.isUnderWay() || (isKnown && paymentIsPending(this.store.question()))) &&
      resultMayCome(this.since(), this.now())
    );
  });

  constructor() {
    effect(() => {
      const orderId = this.orderId();
      if (!orderId || !this.isAwaited() || this.remembered()?.orderId === orderId) return;
      untracked(() => this.remember({ orderId, since: this.since() }));
    });
  }

  /** The platform has refused another payment, since it awaits the result of one that was begun elsewhere. */
  awaitOther(): void {
    this.forget();
    const question = this.store.question();
    const pending = [...Questions.all()].filter(
      (other) => originalId(other) === originalId(question) && paymentIsPending(other),
    );
    const [awaited = question] = sortedBy(pending, (other) => [-paymentTime(other)]);
    if (awaited._id !== question._id) return void this.router.navigateByUrl(`/conversations/${awaited._id}`);
    this.isUnderWay.set(true);
    this.remember({ since: this.since() });
  }

  /** The result is told, or another payment begins. */
  forget(): void {
    this.isOver.set(true);
    this.since.set(currentTime().getTime());
    this.remembered.set(undefined);
    this.drafts.remove(this.key);
  }

  /** Another order than the one in the address came to nothing. */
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
