/*
 * Works out what doctors earn and what they are still owed. A fee is earned by a call that took
 * place or by a first final answer, and `earned` is the one place that decides this. No balance is
 * kept: withdrawals are recognised by comparing the dates of fees and cancellations with the date
 * of the last non-zero transfer. `feeFor` gives the fee as it would be for a certain doctor, while
 * the sums for withdrawals use the fee stored on the question.
 */
import type { FeeTransfer, InvoiceData } from '../../model/records/doctor-profile';
import type { Question, QuestionAnswer } from '../../model/records/question';
import { callOf } from '../../model/rules/calls';
import { isWaitingFor } from '../../model/rules/awaited-answers';
import { paymentIsRefunded } from '../../model/rules/payments';
import { getPriceSettingsForDoctor } from '../../model/rules/prices';
import { continuesConversation } from '../../model/rules/price-lines';
import { roundNumber } from '../../model/rules/vat';
import { withdrawalCommission } from '../../model/rules/withdrawals';
import { FlagTypes } from '../../model/tables/feature-flags';
import { DynamicPriceSettings } from '../../model/tables/prices';
import { dynamicDoctor } from '../../model/tables/pseudo-doctors';
import type { Backend } from '../backend';
import { isFlagOn } from '../data/flags';

/** Returns the doctor's fee for answering the question, in lei. */
export function feeFor(backend: Backend, question: Question, doctorId: string): number {
  const { chosenDoctor, type, parentId, isFreeClarification, createdAt } = question;
  const fee = type?.doctorFee ?? 0;
  // The doctor's own prices matter just for questions addressed to the dynamic doctor whose fee
  // isn't final yet. Otherwise the stored fee stands.
  if (chosenDoctor !== dynamicDoctor._id || type?.hasFinalFee || isFreeClarification) return fee;
  const own = getPriceSettingsForDoctor(backend.users.get(doctorId)?.doctorProfile);
  if (!own) return fee;
  const parent = backend.questions.get(parentId);
  const conversationsExpire = isFlagOn(backend, FlagTypes.SCHEDULED_EVENTS);
  // Judged as of the time the question was asked, so the kind of fee doesn't change while the
  // question waits for an answer.
  const isContinued = continuesConversation(
    { isFollowUp: !!parent },
    { doctorId, parent, conversationsExpire, now: createdAt ?? backend.now() },
  );
  const part = isContinued ? 'followupFee' : 'baseFee';
  // Swaps the standard part for the doctor's own and keeps whatever else is in the fee. With a fee
  // of 50, a standard part of 40 and an own part of 60, the result is 50 - 40 + 60 = 70.
  return fee - DynamicPriceSettings[part] + own[part];
}

/**
 * Follows the chain of free clarifications, so an answer given in a clarification counts for the
 * question that started it. The chain ends at the first child that isn't a free clarification.
 */
function finalAnswers(backend: Backend, { answers = [], childId }: Question): QuestionAnswer[] {
  const given = answers.filter((answer) => !answer.freeClarificationRequired);
  const next = backend.questions.get(childId);
  return next?.isFreeClarification ? [...given, ...finalAnswers(backend, next)] : given;
}

/** Returns the doctor who has earned the fee by holding the phone or video call, or by the first final answer. */
function earned(backend: Backend, question: Question): { doctorId: string; at: Date } | undefined {
  // Where there is a call, written answers don't earn the fee: until the call is held or refunded,
  // nobody has earned it. A refunded call still counts here, because `feesOf` records the refund
  // as a cancellation.
  const call = callOf(question, backend.now());
  if (call) {
    const isOver = call.stage === 'held' || call.stage === 'refunded';
    return isOver ? { doctorId: call.doctorIds[0]!, at: call.endingTime! } : undefined;
  }
  const [answer] = finalAnswers(backend, question);
  return answer?.createdAt && { doctorId: answer.doctorId, at: answer.createdAt };
}

export const feeIsOpen = (backend: Backend, question: Question): boolean => !earned(backend, question);

/**
 * Before anyone has earned the fee, this is what the doctor could get. Once another doctor has
 * earned it, the result is 0.
 */
export function ownFee(backend: Backend, question: Question, doctorId: string): number {
  const earner = earned(backend, question)?.doctorId;
  const stage = callOf(question, backend.now())?.stage;
  // A missed call loses the fee unless the question is still waiting for this doctor.
  const isLost = stage === 'off' || (stage === 'missed' && !isWaitingFor(question, doctorId));
  return isLost || (earner && earner !== doctorId) ? 0 : feeFor(backend, question, doctorId);
}

/** Returns the fee that administrators see, in lei. Until a doctor has earned the fee, it may change. */
export function feeToPay(backend: Backend, question: Question): number {
  if (callOf(question, backend.now())?.stage === 'off') return 0;
  // Whoever earned the fee takes precedence over whoever accepted the question, as the amount can
  // depend on the doctor's own prices.
  return feeFor(backend, question, earned(backend, question)?.doctorId ?? question.acceptedBy ?? '');
}

interface Fee {
  earnedAt: Date;
  /** Set if the patient got a refund, or if the phone or video call was missed. */
  cancelledAt?: Date;
  /** In lei. */
  amount: number;
}

/**
 * Lists the fees of one doctor for one question, including cancelled ones, which are needed to
 * take back money already paid out.
 */
function feesOf(backend: Backend, question: Question, doctorId: string): Fee[] {
  const { type, transactions = [], failedCalls = [] } = question;
  const amount = type?.doctorFee ?? 0;
  // A call marked as failed after its end had counted as earned in between, so it gives a fee that
  // was earned at the end and cancelled at the failure. A call that failed earlier never earned
  // anything.
  const missed = failedCalls
    .filter((call) => call.doctorId === doctorId && call.failedAt > call.endingTime)
    .map(({ endingTime, failedAt }) => ({ earnedAt: endingTime, cancelledAt: failedAt, amount }));
  const fee = earned(backend, question);
  // The doctor may have missed calls here even if someone else earned the fee in the end.
  if (fee?.doctorId !== doctorId) return missed;
  const cancelledAt = paymentIsRefunded(question) ? transactions[0]!.updatedAt : undefined;
  return [...missed, { earnedAt: fee.at, cancelledAt, amount }];
}

/**
 * Transfers with an amount of 0 are passed over. Without a real one, the date is the start of
 * 1970, so no fee counts as withdrawn.
 */
const lastWithdrawal = (feeTransfers: readonly FeeTransfer[] = []): Date =>
  feeTransfers.findLast(({ amount }) => amount)?.date ?? new Date(0);

export const feeIsWithdrawn = (backend: Backend, question: Question): boolean =>
  backend.users.find(({ _id, doctorProfile }) => {
    const since = lastWithdrawal(doctorProfile?.feeTransfers);
    // A fee cancelled after the withdrawal was still part of the payout; one cancelled before it
    // was not.
    const isPaidOut = ({ earnedAt, cancelledAt }: Fee) =>
      earnedAt <= since && (!cancelledAt || cancelledAt > since);
    return !!doctorProfile && feesOf(backend, question, _id).some(isPaidOut);
  }).length > 0;

/** Returns the amount that the platform owes the doctor, in lei, with data for the invoice. */
export function feesOwed(backend: Backend, doctorId: string) {
  const { feeTransfers = [] } = backend.users.get(doctorId)?.doctorProfile ?? {};
  const since = lastWithdrawal(feeTransfers);
  const isPast = (date: Date | undefined) => !!date && date <= since;
  // Cancellations up to the last withdrawal are settled and drop out here. Later ones stay,
  // because their fee may have been paid out.
  const fees = backend.questions
    // Doctors get no fee for a clarification, unless an administrator has set a fee.
    .find(({ isFreeClarification, type }) => !isFreeClarification || !!type?.doctorFee)
    .flatMap((question) => feesOf(backend, question, doctorId))
    .filter(({ cancelledAt }) => !isPast(cancelledAt));
  const sumOf = (some: Fee[]) => roundNumber(some.reduce((sum, { amount }) => sum + amount, 0));

  // A fee both earned and cancelled since the last withdrawal is in neither list, so it changes
  // nothing.
  const earned = fees.filter(({ earnedAt, cancelledAt }) => !isPast(earnedAt) && !cancelledAt);
  const withdrawn = fees.filter(({ earnedAt }) => isPast(earnedAt));
  // Only whole lei are paid out. The rest is added to the next withdrawal.
  const leftOver = sumOf(withdrawn) % 1;
  // What is left here was cancelled after the payout, so it has to be deducted now.
  const cancelled = withdrawn.filter(({ cancelledAt }) => cancelledAt);
  // With no new fees, the starting date is the current time, the sole value left in `Math.min`.
  const invoiceData: InvoiceData = {
    numberOfQuestions: earned.length,
    startingDate: new Date(Math.min(backend.now().getTime(), ...earned.map(({ earnedAt }) => +earnedAt))),
  };
  // Example: withdrawn fees of 100.50 leave 0.50 over. With 60.25 newly earned and 20.50
  // cancelled, 60.25 + 0.50 - 20.50 = 40.25 remains before the commission. A negative result is
  // returned as 0.
  const amount = sumOf(earned) + leftOver - sumOf(cancelled) - withdrawalCommission(feeTransfers);
  return { amount: Math.max(0, roundNumber(amount)), invoiceData };
}
