import type { Question } from '../records/question';
import type { User } from '../records/user';
import { MINUTE } from '../tables/durations';
import { MobilpayErrorCode } from '../tables/payment-results';
import { QuestionName } from '../tables/question-kinds';

export function hasValidCardSaved(user: Pick<User, 'patientProfile'> | null | undefined, now: Date): boolean {
  const expiry = user?.patientProfile?.mobilpay?.tokenExpirationDate;
  // Some records store the date as a string.
  return !!expiry && new Date(expiry) > now;
}

/** The longest wait for a card payment's result, before patients can pay again. */
export const CARD_RESULT_TIMEOUT = 15 * MINUTE;
/** The server's error code if an earlier payment has no result yet. */
export const PAYMENT_AWAITED = 'Payment awaited';
/** The server's error code if the price has changed since the patient saw it. */
export const PRICE_CHANGED = 'Price changed';

type Payment = Pick<Question, 'type' | 'transactions' | 'isFreeClarification'> | null | undefined;

/** Returns true if the question is paid or free. */
export function paymentIsSuccessful(question: Payment): boolean {
  const result = question?.transactions?.[0]?.errorCode;
  return (
    question?.type?.name === QuestionName.FREE ||
    (!!question?.isFreeClarification && result === undefined) ||
    result === MobilpayErrorCode.APPROVED ||
    result === MobilpayErrorCode.MANUAL_PAYMENT
  );
}

export const isClosed = (question: Question): boolean =>
  !!question.noAnswerNeeded || paymentIsRefunded(question);

export const isOpen = (question: Question): boolean => !question.answers?.length && !isClosed(question);

export const awaitsPayment = (question: Question): boolean =>
  isOpen(question) && !paymentIsSuccessful(question);

export const isRefundable = (question: Question): boolean =>
  paymentIsSuccessful(question) && !!(question.type?.price || question.credits);

/** The server may store no transaction until the first result. */
export const paymentIsPending = ({ transactions }: Question): boolean =>
  !transactions?.[0] || transactions[0].errorCode === MobilpayErrorCode.PENDING;

/** Returns when the payment last changed, in milliseconds, or 0. */
export const paymentTime = ({ transactions }: Question): number =>
  transactions?.[0]?.updatedAt?.getTime() ?? 0;

/**
 * For a second opinion, returns the id of the copied question, which may itself be a copy. Otherwise returns the
 * question's own id.
 */
export const originalId = ({ _id, type }: Question): string => type?.duplicateQuestionId ?? _id;

export const paymentIsRefunded = (question: Payment): boolean =>
  question?.transactions?.[0]?.errorCode === MobilpayErrorCode.PAYMENT_REFUNDED;

/** Returns the doctor's fee in lei, which is 0 after a refund. */
export const answerFee = (question: Question): number =>
  paymentIsRefunded(question) ? 0 : (question.type?.doctorFee ?? 0);

/** A question is sent to its doctor once it is paid or free, and counts as sent until it is refunded. */
const isSent = (question: Question): boolean => paymentIsSuccessful(question) && !paymentIsRefunded(question);

/** Returns the question and its copies for other doctors. Follow-up questions have no copies. */
export function copiesOf(questions: Iterable<Question>, question: Question): Question[] {
  if (question.parentId) return [question];
  const candidates = [...questions].filter(({ parentId }) => !parentId);
  const byId = new Map(candidates.map((other) => [other._id, other]));
  // A copy of a copy may name either the copy or the original question.
  const firstId = (copy: Question): string => {
    const copied = byId.get(copy.type?.duplicateQuestionId ?? '');
    return copied ? firstId(copied) : originalId(copy);
  };
  return candidates.filter((other) => firstId(other) === firstId(question));
}

/** Returns the copies that have been sent to a doctor, and the question itself if it has been sent. */
export const sentCopies = (questions: Iterable<Question>, question: Question): Question[] =>
  copiesOf(questions, question).filter(isSent);

/** Returns true if a copy was paid after the payment of `charged` had begun. `charged` is the question at that time. */
export const copyPaidSince = (questions: Iterable<Question>, charged: Question): boolean =>
  copiesOf(questions, charged).some((copy) => isSent(copy) && paymentTime(copy) > paymentTime(charged));
