import type { CardPaymentForm } from '../../model/contract/question-wizard';
import { PlatformError } from '../../model/ddp/messages';
import type { Question } from '../../model/records/question';
import { conversationHasExpired } from '../../model/rules/conversation-expiry';
import {
  PAYMENT_AWAITED,
  PRICE_CHANGED,
  awaitsPayment,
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
import { newId } from '../../model/rules/new-id';
import { lacksDoctor } from '../../model/rules/question-doctors';
import { notifyAboutQuestion } from '../notifications/notify';
import { assignChosenDoctor } from './assignment';
import { callWasAgreed, videoRoom } from './calls';
import {
  addCredits,
  asCharged,
  discountsAreLeft,
  discountsStillHold,
  useDiscounts,
  withoutDiscounts,
} from './discounts';
import { endQuestion, questionIsOver } from './endings';
import { issueInvoice } from './invoices';
import { canBeSentTo, requireDoctor } from './request';
import { alreadyBooked, bookedSlotIsFree } from './slots';
import { joinThread } from './thread';

const isPaid = (result: number | undefined) =>
  result === MobilpayErrorCode.APPROVED || result === MobilpayErrorCode.MANUAL_PAYMENT;

/** The platform takes payments only while their switch is on. */
export function requirePayments(backend: Backend): void {
  if (!isFlagOn(backend, FlagTypes.PAYMENT))
    throw new PlatformError(503, 'Momentan nu putem să procesăm plati');
}

/** The same for a question and for its copies at other doctors. */
const firstOf = ({ _id, type }: Question) => type?.duplicateQuestionId ?? _id;

/**
 * All that is paid for but once: an unpaid question and the copies with which it is taken to other doctors. What is asked
 * again once one of them has been paid is a second opinion, and each doctor's is paid for.
 */
function paidOnce({ questions }: Backend, question: Question, doctorId = question.chosenDoctor): Question[] {
  const first = firstOf(question);
  const all = questions.find((other) => firstOf(other) === first);
  const isOpinion = all.some(
    (other) => paymentIsSuccessful(other) && resultTime(other) <= resultTime(question),
  );
  return isOpinion ? all.filter(({ chosenDoctor }) => chosenDoctor === doctorId) : all;
}

const resultTime = ({ transactions }: Question) => transactions?.[0]?.updatedAt?.getTime() ?? 0;

/** A card was given, and nothing is known of it yet: until then nobody pays a second time. */
export function requireNoAwaitedResult(backend: Backend, question: Question, doctorId?: string): void {
  const { cardProcessor } = backend;
  const isAwaited = ({ _id }: Question) => cardProcessor.awaitsResult(_id, backend.now());
  if (paidOnce(backend, question, doctorId).some(isAwaited)) throw new PlatformError(PAYMENT_AWAITED);
}

/** After a long wait it was paid for in another place, before this payment came. */
export const wasPaidElsewhere = (backend: Backend, charged: Question): boolean =>
  paidOnce(backend, charged).some(
    (other) =>
      other._id !== charged._id && paymentIsSuccessful(other) && resultTime(other) > resultTime(charged),
  );

const orderOf = ({ preference, type, isVideoMeeting, isFreeClarification }: Question) => ({
  preference,
  isVirtualPractice: type?.isForVirtualPractice,
  isVideoMeeting,
  isFreeClarification,
});

/** Somebody has the question, or whom it is for still takes such ones. Who is only away answers it later. */
const isStillSold = (backend: Backend, question: Question): boolean =>
  !lacksDoctor(question) ||
  canBeSentTo(backend, question.chosenDoctor, { ...orderOf(question), isFree: true });

/**
 * Another try to pay for a question, at the price that the patient has read. If the code or the credits have been used up
 * meanwhile, it costs its full price from now on, which the patient is to read first.
 */
export function restorePayment(
  backend: Backend,
  question: Question,
  price: number,
  origin: string,
): CardPaymentForm {
  requirePayments(backend);
  if (isPaid(question.transactions?.[0]?.errorCode) || isClosed(question)) throw refused();
  requireNoAwaitedResult(backend, question);
  requireDoctor(backend, question.chosenDoctor, orderOf(question));
  if (!bookedSlotIsFree(backend, question)) throw alreadyBooked();
  if (!discountsStillHold(backend, question))
    backend.questions.update(question._id, withoutDiscounts(question));
  if (backend.questions.get(question._id)?.type?.price !== price) throw new PlatformError(PRICE_CHANGED);
  const { transactions = [] } = question;
  const pending = { errorCode: MobilpayErrorCode.PENDING, updatedAt: backend.now() };
  const earlier = paymentIsPending(question) ? transactions.slice(1) : transactions;
  backend.questions.update(question._id, { transactions: [pending, ...earlier] });
  return backend.cardProcessor.begin(backend.questions.get(question._id)!, origin);
}

/**
 * Records how the payment of a question ended, whichever way it was to be paid. One that succeeded sends the
 * question on its way; hearing of it again changes nothing. Returns the result that the question then shows:
 * a payment that came too late for its slot or its discount, or after the question was closed, is declined.
 */
export function recordPayment(
  backend: Backend,
  questionId: string,
  result: number = MobilpayErrorCode.APPROVED,
  reference = newId().toUpperCase(),
  /** The question as it was when its payment began: what was charged is what is recorded. */
  charged = backend.questions.get(questionId),
): number {
  const question = backend.questions.get(questionId);
  if (!question || !charged) return MobilpayErrorCode.INVALID_REQUEST;
  const [latest, ...earlier] = question.transactions ?? [];
  if (isPaid(latest?.errorCode) || paymentIsRefunded(question)) return latest!.errorCode!;

  const isInTime =
    !isClosed(question) &&
    // What was paid by hand is with the platform already, which finds another doctor.
    (result === MobilpayErrorCode.MANUAL_PAYMENT || isStillSold(backend, question)) &&
    bookedSlotIsFree(backend, question) &&
    discountsAreLeft(backend, charged);
  const errorCode = isPaid(result) && !isInTime ? MobilpayErrorCode.TRANSACTION_DECLINED : result;
  // Nobody's card was declined.
  if (result === MobilpayErrorCode.MANUAL_PAYMENT && !isInTime) return errorCode;
  const transaction = { errorCode, updatedAt: backend.now() };
  const isSent = isPaid(result) && errorCode === result;
  const paid = backend.questions.update(questionId, {
    ...(isSent && asCharged(question, charged)),
    transactions: [transaction, ...(latest && !paymentIsPending(question) ? [latest] : []), ...earlier],
  })!;
  if (isSent) sendOnItsWay(backend, paid, reference);
  return errorCode;
}

/**
 * An administrator knows of a payment that the card processor doesn't. As for patients, the question costs its full price
 * once the code or the credits have been used up, which is to be read first.
 */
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
  if (type?.price) issueInvoice(backend, sent, reference);
  // Whoever has it already has it alone, but a meeting is held by the doctor whose hour was booked.
  if (lacksDoctor(sent) || videoMeetingDetails) assignChosenDoctor(backend, sent);
  if (videoMeetingDetails) callWasAgreed(backend, backend.questions.get(_id)!);
}

/** Gives back what the patient has paid, and invoices that too. Whoever was to answer no longer has to. */
export function refundPayment(backend: Backend, question: Question): void {
  const { _id, owner, type, credits, transactions = [] } = question;
  if (!isRefundable(question)) throw new PlatformError(400, 'Întrebarea nu are o plată de restituit.');
  // From a follow-up that nobody has answered, the conversation can go on.
  if (question.parentId && isOpen(question)) endQuestion(backend, question);
  else questionIsOver(backend, question);
  const refund = { errorCode: MobilpayErrorCode.PAYMENT_REFUNDED, updatedAt: backend.now() };
  // An expired conversation that it had reopened is as expired as before.
  const parent = backend.questions.get(question.parentId);
  const hadExpired = parent && conversationHasExpired(parent, question.createdAt ?? backend.now());
  backend.questions.update(_id, {
    transactions: [refund, ...transactions],
    ...(hadExpired && { updatedAt: parent.updatedAt }),
  });
  if (credits) addCredits(backend, owner, credits);
  const invoice = backend.invoices.findOne((issued) => issued.question === _id);
  if (type?.price) issueInvoice(backend, question, invoice?.transaction ?? '', -type.price);
  notifyAboutQuestion(backend, question, 'refunded');
}
