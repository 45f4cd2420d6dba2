import type { Question } from '@model/records/question';
import {
  CARD_RESULT_TIMEOUT,
  paymentIsPending,
  paymentIsSuccessful,
  paymentTime,
} from '@model/rules/payments';

/** What the browser remembers about a question's card payments. After the patient has seen a result, only the order ids. */
export interface PendingCardPayment {
  /** Missing until the patient returns from the card processor. */
  orderId?: string;
  earlierOrderIds?: string[];
  /** The time when the patient last returned and began to wait for a result, in milliseconds. */
  since?: number;
  /** The time of the question's previous payment result, in milliseconds. */
  previousResultAt?: number;
}

export const orderKey = (questionId: string): string => `${questionId}-order`;

/** Returns true if the question isn't paid, and has no payment result or only an earlier refusal. */
export const lacksResult = (question: Question, { previousResultAt }: PendingCardPayment = {}): boolean =>
  !paymentIsSuccessful(question) &&
  (paymentIsPending(question) || (!!previousResultAt && paymentTime(question) <= previousResultAt));

export const resultIsAwaited = (question: Question, payment: PendingCardPayment = {}, now: Date): boolean =>
  !!payment.since && now.getTime() < payment.since + CARD_RESULT_TIMEOUT && lacksResult(question, payment);
