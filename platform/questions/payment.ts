import type { CardPaymentForm } from '../../model/contract/question-wizard';
import { PlatformError } from '../../model/ddp/messages';
import type { Question } from '../../model/records/question';
import { conversationHasExpired } from '../../model/rules/conversation-expiry';
import {
  PAYMENT_AWAITED,
  PRICE_CHANGED,
  awaitsPayment,
  copiesOf,
  isClosed,
  isOpen,
  isRefundable,
  paymentIsPending,
  paymentIsRefunded,
  paymentIsSuccessful,
} from '../../model/rules/payments';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { FlagTypes } from '../../model/tables/feature-flags';
import type { Backend } from '../backend';
import { isFlagOn } from '../data/flags';
import { refused } from '../ddp/shapes';
import { feeIsOpen } from '../doctors/fees';
import { newId } from '../../model/rules/new-id';
import { lacksDoctor } from '../../model/rules/question-doctors';
import { notifyAboutQuestion } from '../notifications/notify';
import { assignChosenDoctor } from './assignment';
import { handleAgreedCall, videoRoom } from './calls';
import {
  addCredits,
  asCharged,
  discountsAreLeft,
  discountsStillHold,
  useDiscounts,
  withoutDiscounts,
} from './discounts';
import { endQuestion, handleEndOfQuestion } from './endings';
import { issueInvoice } from './invoices';
import { canBeSentTo, requireAvailableDoctor } from './request';
import { alreadyBooked, bookedSlotIsFree } from './slots';
import { joinThread } from './thread';

const isPaid = (result: number | undefined) =>
  result === MobilpayErrorCode.APPROVED || result === MobilpayErrorCode.MANUAL_PAYMENT;

export function requirePayments(backend: Backend): void {
  if (!isFlagOn(backend, FlagTypes.PAYMENT))
    throw new PlatformError(503, 'Momentan nu putem să procesăm plati');
}

/** Throws while a card payment for the question or a copy of it has no result, so that nobody pays twice. */
export function requireNoAwaitedResult({ cardProcessor, questions, now }: Backend, question: Question): void {
  if (copiesOf(questions.find(), question).some(({ _id }) => cardProcessor.awaitsResult(_id, now())))
    throw new PlatformError(PAYMENT_AWAITED);
}

const orderOf = ({ preference, type, isVideoMeeting, isFreeClarification }: Question) => ({
  preference,
  isVirtualPractice: type?.isForVirtualPractice,
  isVideoMeeting,
  isFreeClarification,
});

const isStillSold = (backend: Backend, question: Question): boolean =>
  !lacksDoctor(question) ||
  canBeSentTo(backend, question.chosenDoctor, { ...orderOf(question), isFree: true });

/** Starts another attempt to pay. Throws if the price is no longer the one that the patient has read. */
export function restorePayment(
  backend: Backend,
  question: Question,
  price: number,
  origin: string,
): CardPaymentForm {
  requirePayments(backend);
  if (isPaid(question.transactions?.[0]?.errorCode) || isClosed(question)) throw refused();
  requireNoAwaitedResult(backend, question);
  requireAvailableDoctor(backend, question.chosenDoctor, orderOf(question));
  if (!bookedSlotIsFree(backend, question)) throw alreadyBooked();
  if (!discountsStillHold(backend, question))
    backend.questions.update(question._id, withoutDiscounts(question));
  const charged = backend.questions.get(question._id)!;
  if (charged.type?.price !== price) throw new PlatformError(PRICE_CHANGED);
  const pending = { errorCode: MobilpayErrorCode.PENDING, updatedAt: backend.now() };
  return backend.cardProcessor.begin({ ...charged, transactions: [pending] }, origin);
}

/**
 * Records the result of a payment, and sends a paid question to its doctor. Returns the outcome: a payment that
 * arrives too late is declined, for example if the question has been closed.
 */
export function recordPayment(
  backend: Backend,
  questionId: string,
  result: number = MobilpayErrorCode.APPROVED,
  reference = newId().toUpperCase(),
  /** The question as it was when its payment began, with the price that was charged. */
  charged = backend.questions.get(questionId),
): number {
  const question = backend.questions.get(questionId);
  if (!question || !charged) return MobilpayErrorCode.INVALID_REQUEST;
  const { transactions = [] } = question;
  const [latest] = transactions;
  if (isPaid(latest?.errorCode) || paymentIsRefunded(question)) return latest!.errorCode!;

  const isInTime =
    !isClosed(question) &&
    (result === MobilpayErrorCode.MANUAL_PAYMENT || isStillSold(backend, question)) &&
    bookedSlotIsFree(backend, question) &&
    discountsAreLeft(backend, charged);
  const errorCode = isPaid(result) && !isInTime ? MobilpayErrorCode.TRANSACTION_DECLINED : result;
  if (result === MobilpayErrorCode.MANUAL_PAYMENT && !isInTime) return errorCode;
  const transaction = { errorCode, updatedAt: backend.now() };
  const earlier = paymentIsPending(question) ? transactions.slice(1) : transactions;
  const isSent = isPaid(result) && errorCode === result;
  const paid = backend.questions.update(questionId, {
    ...(isSent && asCharged(question, charged)),
    transactions: [transaction, ...earlier],
  })!;
  if (isSent) sendOnItsWay(backend, paid, reference);
  return errorCode;
}

/** Marks a question as paid without a card. If a discount has run out, the first call fails with the new price. */
export function markAsPaid(backend: Backend, question: Question): void {
  if (awaitsPayment(question) && !discountsAreLeft(backend, question)) {
    const { type } = backend.questions.update(question._id, withoutDiscounts(question))!;
    const news = `Codul sau creditele au fost folosite între timp: întrebarea costă acum ${type?.price} lei.`;
    throw new PlatformError(409, `${news} Dacă au fost plătiți, marcheaz-o din nou.`);
  }
  const result = recordPayment(backend, question._id, MobilpayErrorCode.MANUAL_PAYMENT, '');
  if (result !== MobilpayErrorCode.MANUAL_PAYMENT) {
    throw new PlatformError(400, 'Întrebarea nu poate fi marcată ca plătită.');
  }
}

function sendOnItsWay(backend: Backend, question: Question, reference: string): void {
  const { _id, owner, type, videoMeetingDetails } = question;
  const isPaidFor = (other: Question) => !!other.type?.price && paymentIsSuccessful(other);
  const firstQuestion =
    isPaidFor(question) &&
    !backend.questions.findOne((other) => other.owner === owner && other._id !== _id && isPaidFor(other));
  const sent = backend.questions.update(_id, {
    updatedAt: backend.now(),
    ...(firstQuestion && { firstQuestion }),
    ...(videoMeetingDetails && { videoMeetingDetails: { ...videoMeetingDetails, ...videoRoom(_id) } }),
  })!;
  joinThread(backend, sent);
  useDiscounts(backend, sent);
  // Joining the thread may have changed the question's index, which is part of the invoice's reference.
  if (type?.price) issueInvoice(backend, backend.questions.get(_id)!, reference);
  // A video meeting goes to the doctor whose slot was booked, even if another doctor has the question.
  if (lacksDoctor(sent) || videoMeetingDetails) assignChosenDoctor(backend, sent);
  if (videoMeetingDetails) handleAgreedCall(backend, backend.questions.get(_id)!);
}

/** Throws if the patient has paid, but no doctor has earned the fee yet. */
export function requireNoUnansweredPayment(backend: Backend, question: Question): void {
  if (isRefundable(question) && feeIsOpen(backend, question)) {
    throw new PlatformError(409, 'Pacientul a plătit pentru un răspuns: restituie mai întâi plata.');
  }
}

export function refundPayment(backend: Backend, question: Question): void {
  const { _id, owner, type, credits, transactions = [] } = question;
  if (!isRefundable(question)) throw new PlatformError(400, 'Întrebarea nu are o plată de restituit.');
  // Close an unanswered follow-up, because otherwise the patient couldn't continue the conversation.
  if (question.parentId && isOpen(question)) endQuestion(backend, question);
  else handleEndOfQuestion(backend, question);
  const refund = { errorCode: MobilpayErrorCode.PAYMENT_REFUNDED, updatedAt: backend.now() };
  const parent = backend.questions.get(question.parentId);
  const hadExpired = parent && conversationHasExpired(parent, question.createdAt ?? backend.now());
  backend.questions.update(_id, {
    transactions: [refund, ...transactions],
    ...(hadExpired && { updatedAt: parent.updatedAt }),
  });
  if (credits) addCredits(backend, owner, credits);
  const invoice = backend.invoices.findOne((issued) => issued.question === _id);
  // The patient's account may have been deleted, so take the name from the invoice.
  if (type?.price)
    issueInvoice(backend, question, invoice?.transaction ?? '', -type.price, invoice?.fullName);
  notifyAboutQuestion(backend, question, 'refunded');
}
