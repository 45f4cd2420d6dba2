/*
 * Checks what a patient is told on returning from the card page, for an approved, a declined and a
 * refunded payment. A helper renders the notice with a stubbed store and payment result, and the
 * tests then read the list of toasts.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Toasts } from '@app/kit/toast/toasts';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { ConversationStore } from '../conversation-store';
import { PaymentNotice } from './payment-notice';
import { PaymentResult } from './payment-result';
import { PushNotificationsPrompt } from './push-notifications-prompt';

/** Creates the notice after a card payment with this result code. */
function comeBack(errorCode: number) {
  // The notice judges the payment by this transaction, so the code alone decides the outcome.
  const question = { _id: 'question', transactions: [{ errorCode }] };
  const orderId = signal<string | undefined>('order');
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      { provide: ConversationStore, useValue: { question: signal(question) } },
      {
        provide: PaymentResult,
        useValue: {
          orderId,
          // Depends on the same signal that `forget` clears, so a reported result stops being new,
          // as in the real service.
          hasNewResult: () => !!orderId(),
          isAwaited: () => false,
          forget: () => orderId.set(undefined),
        },
      },
    ],
  });
  const fixture = TestBed.createComponent(PaymentNotice);
  fixture.detectChanges();
  return { toasts: TestBed.inject(Toasts) };
}

it('after a successful card payment, the patient sees a confirmation and is offered notifications', () => {
  // Replaces the real method, which would try to register a service worker.
  const offer = vi.spyOn(PushNotificationsPrompt.prototype, 'triggerPWA').mockResolvedValue();
  const { toasts } = comeBack(MobilpayErrorCode.APPROVED);
  expect(toasts.list().map(({ title }) => title)).toEqual(['Plata efectuată cu succes!']);
  expect(offer).toHaveBeenCalledOnce();
});

it.each([
  ['sees a warning after a declined card payment', MobilpayErrorCode.TRANSACTION_DECLINED, 1],
  ['sees no "payment failed" warning after a refund', MobilpayErrorCode.PAYMENT_REFUNDED, 0],
])('a patient %s', (_what, errorCode, told) => {
  // Has to come before the notice is created, because that starts the timer.
  vi.useFakeTimers();
  const { toasts } = comeBack(errorCode);
  // Exactly the delay before a refusal is reported. The clock then stands still, so the toast
  // can't time out before it is counted.
  vi.advanceTimersByTime(5000);
  expect(toasts.list()).toHaveLength(told);
  vi.useRealTimers();
});
