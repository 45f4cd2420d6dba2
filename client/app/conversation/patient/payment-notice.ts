/*
 * Tells the patient once how a card payment ended, or that a free clarification was sent. The
 * payment result and the question are reduced to one state, and an effect reacts to it: success is
 * reported at once, a refusal only after a delay, a refund not at all. Reporting makes the payment
 * result forget the payment, which returns the state to awaited and prevents a second toast. The
 * URL parameters that led here are removed separately.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { AnalyticsService } from '@app/services/analytics.service';
import { navigateWhen } from '@app/services/navigate-when';
import { paymentIsRefunded, paymentIsSuccessful } from '@model/rules/payments';
import { ConversationStore } from '../conversation-store';
import { answerNotice } from './answer-notice';
import { PaymentResult } from './payment-result';
import { PushNotificationsPrompt } from './push-notifications-prompt';

/** Wait before reporting a refused payment, because the stored result may belong to an earlier attempt. */
const REFUSAL_DELAY_MS = 5000;

@Component({
  selector: 'payment-notice',
  template: '<push-notifications-prompt />',
  imports: [PushNotificationsPrompt],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaymentNotice {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly payment = inject(PaymentResult);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly store = inject(ConversationStore);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  /**
   * A required query throws if it is read before the view exists, so it is read when a success is
   * shown and not in the constructor.
   */
  private readonly pushPrompt = viewChild.required(PushNotificationsPrompt);

  constructor() {
    const { fromFreeClarification, orderId } = this.route.snapshot.queryParams;
    if (fromFreeClarification) this.showFreeClarificationNotification();

    // Whether the result is new comes first, since the stored transaction may still be that of an
    // earlier attempt. Refunds get their own state, so that they can't end up as refused. The
    // effect below depends on the resulting word, so a question update that leaves it unchanged
    // neither repeats a toast nor restarts the timer.
    const result = computed(() => {
      const question = this.store.question();
      if (!this.payment.hasNewResult()) return 'awaited';
      if (paymentIsRefunded(question)) return 'refunded';
      return paymentIsSuccessful(question) ? 'paid' : 'refused';
    });
    effect((onCleanup) => {
      if (result() === 'paid') untracked(() => this.showSuccess(this.payment.orderId()!));
      if (result() !== 'refused') return;
      const timer = setTimeout(() => this.showFailure(), REFUSAL_DELAY_MS);
      // Cancels the warning if the state changes in time: refused at 0 seconds and paid at 2
      // seconds shows only the success.
      onCleanup(() => clearTimeout(timer));
    });
    // Remove the parameters from the URL, so that a page reload doesn't show the toast again. Keep the order's id while
    // its result is awaited: a crashing browser may lose the stored payment.
    navigateWhen(
      () => fromFreeClarification || (orderId && !this.payment.isAwaited()),
      () => {
        // With `merge`, null removes these two parameters and keeps the others. Replacing the URL
        // adds no entry to the browser history.
        const queryParams = { fromFreeClarification: null, orderId: null };
        const extras = { queryParams, queryParamsHandling: 'merge', replaceUrl: true } as const;
        return this.router.navigate([], { relativeTo: this.route, ...extras });
      },
    );
  }

  private showSuccess(orderId: string): void {
    const question = this.store.question();
    const sent = question.remoteConsultation
      ? 'Cardul tău a fost procesat cu succes, iar cererea ta de consultație a fost trimisă.'
      : 'Cardul tău a fost procesat cu succes, iar întrebarea ta a fost trimisă.';
    this.toasts.success(
      `${this.translate.instant(sent)} ${this.notice('Te vom anunța pe e-mail imediat ce primești un răspuns.')}`,
      this.translate.instant('Plata efectuată cu succes!'),
    );
    this.analytics.segmentTrack('Payment Successful Client', { questionId: question._id, orderId, question });
    this.analytics.logAdsConversion(orderId, question.type?.price ?? 0);
    // Without this, the payment would still count as new after a reload and be reported and
    // tracked again.
    this.payment.forget();
    void this.pushPrompt().triggerPWA();
  }

  private notice(byMail: string): string {
    return this.translate.instant(answerNotice(this.accounts.user(), byMail));
  }

  /**
   * Forgetting the payment also ends `hasNewResult`, which keeps the pay button in `PaymentError`
   * busy until the refusal has been shown.
   */
  private showFailure(): void {
    this.toasts.warning(
      this.translate.instant('Cardul tău nu a fost procesat'),
      this.translate.instant('Plata nu a fost efectuată'),
      { timeOut: 3000 },
    );
    this.payment.forget();
  }

  private showFreeClarificationNotification(): void {
    this.toasts.success(
      this.notice('Te vom anunța pe email imediat ce primești un răspuns.'),
      this.translate.instant('Clarificarea a fost transmisă!'),
      { timeOut: 3000 },
    );
  }
}
