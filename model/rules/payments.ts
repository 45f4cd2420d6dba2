import type { Question } from '../records/question';
import type { User } from '../records/user';
import { MINUTE } from '../tables/durations';
import { MobilpayErrorCode } from '../tables/payment-results';
import { QuestionName } from '../tables/question-kinds';

export function hasValidCardSaved(user: Pick<User, 'patientProfile'> | null | undefined, now: Date): boolean {
  const expiry = user?.patientProfile?.mobilpay?.tokenExpirationDate;
  // Some records hold the date as text.
  return !!expiry && new Date(expiry) > now;
}

/** How long the result of a card payment can take, in milliseconds. Until then nobody is asked to pay again. */
export const CARD_RESULT_TIMEOUT = 15 * MINUTE;
/** The patient came back from the card processor so lately that the result may still come. */
export const resultMayCome = (since: number, now: Date): boolean =>
  now.getTime() < since + CARD_RESULT_TIMEOUT;
/** The platform's refusal of another payment meanwhile. */
export const PAYMENT_AWAITED = 'Payment awaited';
/** The platform's refusal of a payment at a price that doesn't hold any more. The question has the new one. */
export const PRICE_CHANGED = 'Price changed';

type Payment = Pick<Question, 'type' | 'transactions' | 'isFreeClarification'> | null | undefined;

/** Paid by card or by hand, or free. */
export function paymentIsSuccessful(question: Payment): boolean {
  const result = question?.transactions?.[0]?.errorCode;
  return (
    question?.type?.name === QuestionName.FREE ||
    (!!question?.isFreeClarification && result === undefined) ||
    result === MobilpayErrorCode.APPROVED ||
    result === MobilpayErrorCode.MANUAL_PAYMENT
  );
}

/** An administrator has ended it, or the money went back: nobody is to answer it any more, or to pay for it. */
export const isClosed = (question: Question): boolean =>
  !!question.noAnswerNeeded || paymentIsRefunded(question);

/** Nobody has answered it, but somebody still may. */
export const isOpen = (question: Question): boolean => !question.answers?.length && !isClosed(question);

/** It goes nowhere until it is paid for. */
export const awaitsPayment = (question: Question): boolean =>
  isOpen(question) && !paymentIsSuccessful(question);

/** Money or credits were paid, and can be given back. */
export const isRefundable = (question: Question): boolean =>
  paymentIsSuccessful(question) && !!(question.type?.price || question.credits);

/** Nothing is known of a payment by card, not even whether there was one. */
export const paymentIsPending = (question: Payment): boolean =>
  question?.transactions?.[0]?.errorCode === MobilpayErrorCode.PENDING;

export const paymentIsRefunded = (question: Payment): boolean =>
  question?.transactions?.[0]?.errorCode === MobilpayErrorCode.PAYMENT_REFUNDED;

/** What the answer brings its doctor, in lei. A refund cancels it. */
export const answerFee = (question: Question): number =>
  paymentIsRefunded(question) ? 0 : (question.type?.doctorFee ?? 0);
