import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Toasts } from '@app/kit/toast/toasts';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { ConversationStore } from '../conversation-store';
import { PaymentNotice } from './payment-notice';
import { PaymentResult } from './payment-result';
import { PushNotificationsPrompt } from './push-notifications-prompt';

/** The patient comes from the card processor to the question. */
function comeBack(errorCode: number) {
  const question = { _id: 'question', transactions: [{ errorCode }] };
  const orderId = signal<string | undefined>('order');
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      { provide: ConversationStore, useValue: { question: signal(question) } },
      { provide: PaymentResult, useValue: { orderId, forget: () => orderId.set(undefined) } },
    ],
  });
  const fixture = TestBed.createComponent(PaymentNotice);
  fixture.detectChanges();
  return { fixture, toasts: TestBed.inject(Toasts) };
}

it('offers notifications once the patient has read that the question was paid for, or moves on', () => {
  const offer = vi.spyOn(PushNotificationsPrompt.prototype, 'triggerPWA').mockResolvedValue();
  const { fixture, toasts } = comeBack(MobilpayErrorCode.APPROVED);
  expect(toasts.list().map(({ title }) => title)).toEqual(['Plata efectuată cu succes!']);
  expect(offer).not.toHaveBeenCalled();
  fixture.destroy();
  toasts.dismiss(toasts.list()[0]!);
  TestBed.createComponent(PaymentNotice).detectChanges();
  expect(offer).toHaveBeenCalledOnce();
});

it.each([
  [MobilpayErrorCode.TRANSACTION_DECLINED, 1],
  // Money that came back was paid.
  [MobilpayErrorCode.PAYMENT_REFUNDED, 0],
])('tells a patient whose payment ended with %i of a refused card: %i', (errorCode, told) => {
  vi.useFakeTimers();
  const { toasts } = comeBack(errorCode);
  vi.advanceTimersByTime(5000);
  expect(toasts.list()).toHaveLength(told);
  vi.useRealTimers();
});
