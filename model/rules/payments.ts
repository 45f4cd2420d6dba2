import type { Question } from '../records/question';
import type { User } from '../records/user';
import { MobilpayErrorCode } from '../tables/payment-results';
import { QuestionName } from '../tables/question-kinds';

export function hasValidCardSaved(
  user: Pick<User, 'patientProfile'> | null | undefined,
  now = new Date(),
): boolean {
  const expiry = user?.patientProfile?.mobilpay?.tokenExpirationDate;
  // Some records hold the date as text.
  return !!expiry && new Date(expiry) > now;
}

type Payment = Pick<Question, 'type' | 'transactions'> | null | undefined;

/** Paid by card or by hand, or free. */
export function paymentIsSuccessful(question: Payment): boolean {
  const result = question?.transactions?.[0]?.errorCode;
  return (
    question?.type?.name === QuestionName.FREE ||
    result === MobilpayErrorCode.APPROVED ||
    result === MobilpayErrorCode.MANUAL_PAYMENT
  );
}

export const paymentIsRefunded = (question: Payment): boolean =>
  question?.transactions?.[0]?.errorCode === MobilpayErrorCode.PAYMENT_REFUNDED;
