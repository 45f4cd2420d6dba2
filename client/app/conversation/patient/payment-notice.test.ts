import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Toasts } from '@app/kit/toast/toasts';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { ConversationStore } from '../conversation-store';
import { PaymentNotice } from './payment-notice';
import { PaymentResult } from './payment-result';
import { PushNotificationsPrompt } from './push-notifications-prompt';

it('offers notifications once the patient has read that the question was paid for, or moves on', () => {
  const offer = vi.spyOn(PushNotificationsPrompt.prototype, 'triggerPWA').mockResolvedValue();
  const question = { _id: 'question', transactions: [{ errorCode: MobilpayErrorCode.APPROVED }] };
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

  const toasts = TestBed.inject(Toasts);
  expect(toasts.list().map(({ title }) => title)).toEqual(['Plata efectuată cu succes!']);
  expect(offer).not.toHaveBeenCalled();
  fixture.destroy();
  toasts.dismiss(toasts.list()[0]!);
  TestBed.createComponent(PaymentNotice).detectChanges();
  expect(offer).toHaveBeenCalledOnce();
});
