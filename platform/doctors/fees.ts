import type { FeeTransfer, InvoiceData } from '../../model/records/doctor-profile';
import type { Question, QuestionAnswer } from '../../model/records/question';
import { paymentIsRefunded } from '../../model/rules/payments';
import { getPriceSettingsForDoctor } from '../../model/rules/prices';
import { continuesConversation } from '../../model/rules/order-lines';
import { roundNumber } from '../../model/rules/vat';
import { agreedConsultation } from '../../model/rules/video-meeting-slots';
import { withdrawalCommission } from '../../model/rules/withdrawals';
import { FlagTypes } from '../../model/tables/feature-flags';
import { DynamicPriceSettings } from '../../model/tables/prices';
import { dynamicDoctor } from '../../model/tables/pseudo-doctors';
import type { Backend } from '../backend';
import { isOn } from '../data/flags';

/**
 * What the answer to a question brings this doctor, in lei. The first available doctor answers at the own tariff,
 * unless an administrator has set the fee or it was earned.
 */
export function feeFor(backend: Backend, question: Question, doctorId: string): number {
  const { chosenDoctor, type, parentId, isFreeClarification, createdAt } = question;
  const fee = type?.doctorFee ?? 0;
  if (chosenDoctor !== dynamicDoctor._id || type?.hasFinalFee || isFreeClarification) return fee;
  const own = getPriceSettingsForDoctor(backend.users.get(doctorId)?.doctorProfile);
  if (!own) return fee;
  const parent = backend.questions.get(parentId);
  const conversationsExpire = isOn(backend, FlagTypes.SCHEDULED_EVENTS);
  const isContinued = continuesConversation(
    { isFollowUp: !!parent },
    { doctorId, parent, conversationsExpire, now: createdAt ?? backend.now() },
  );
  const part = isContinued ? 'followupFee' : 'baseFee';
  return fee - DynamicPriceSettings[part] + own[part];
}

/** The question with what its answer brings this doctor. */
export function withOwnFee(backend: Backend, question: Question, doctorId: string): Question {
  const doctorFee = feeFor(backend, question, doctorId);
  if (doctorFee === (question.type?.doctorFee ?? 0)) return question;
  return { ...question, type: { ...question.type, doctorFee } };
}

/**
 * The answers that a question ends with: whoever first asked for a clarification answers that one. Each doctor who was
 * asked for an answer has read the fee, and earns it.
 */
function finalAnswers(backend: Backend, { answers = [], childId }: Question): QuestionAnswer[] {
  const given = answers.filter((answer) => !answer.freeClarificationRequired);
  const next = backend.questions.get(childId);
  return next?.isFreeClarification ? [...given, ...finalAnswers(backend, next)] : given;
}

interface Fee {
  earnedAt: Date;
  /** The patient got the money back. */
  cancelledAt?: Date;
  /** Lei. */
  amount: number;
}

/** Proposing times for a consultation earns nothing yet. */
function consultationHeldAt({ now }: Backend, question: Question, doctorId: string): Date | undefined {
  const call = agreedConsultation(question);
  return call?.doctorIds.includes(doctorId) && call.endingTime <= now() ? call.endingTime : undefined;
}

/** What the question has brought the doctor: its fee is earned once, with the final answer or the consultation. */
function feeOf(backend: Backend, question: Question, doctorId: string): Fee | undefined {
  const { type, transactions = [], isFreeClarification } = question;
  const earnedAt = question.remoteConsultation
    ? consultationHeldAt(backend, question, doctorId)
    : finalAnswers(backend, question).find((given) => given.doctorId === doctorId)?.createdAt;
  if (!earnedAt || isFreeClarification) return undefined;
  return {
    earnedAt,
    cancelledAt: paymentIsRefunded(question) ? transactions[0]!.updatedAt : undefined,
    amount: type?.doctorFee ?? 0,
  };
}

/** What was earned until then has been withdrawn. */
const lastWithdrawal = (feeTransfers: readonly FeeTransfer[] = []): Date =>
  feeTransfers.findLast(({ amount }) => amount)?.date ?? new Date(0);

/** A doctor has been paid for the question, or has asked for the money. */
export const feeIsWithdrawn = (backend: Backend, question: Question): boolean =>
  backend.users.find(({ _id, doctorProfile }) => {
    const fee = doctorProfile && feeOf(backend, question, _id);
    return fee && fee.earnedAt <= lastWithdrawal(doctorProfile.feeTransfers);
  }).length > 0;

/** What the doctor can withdraw, in lei, and what an invoice says of it. */
export function feesOwed(backend: Backend, doctorId: string) {
  const { feeTransfers = [] } = backend.users.get(doctorId)?.doctorProfile ?? {};
  const since = lastWithdrawal(feeTransfers);
  const isPast = (date: Date | undefined) => !!date && date <= since;
  const fees = backend.questions
    .find()
    .flatMap((question) => feeOf(backend, question, doctorId) ?? [])
    .filter(({ cancelledAt }) => !isPast(cancelledAt));
  const sumOf = (some: Fee[]) => roundNumber(some.reduce((sum, { amount }) => sum + amount, 0));

  const earned = fees.filter(({ earnedAt, cancelledAt }) => !isPast(earnedAt) && !cancelledAt);
  const withdrawn = fees.filter(({ earnedAt }) => isPast(earnedAt));
  // Withdrawals are over whole lei.
  const leftOver = sumOf(withdrawn) % 1;
  const cancelled = withdrawn.filter(({ cancelledAt }) => cancelledAt);
  const invoiceData: InvoiceData = {
    numberOfQuestions: earned.length,
    startingDate: new Date(Math.min(backend.now().getTime(), ...earned.map(({ earnedAt }) => +earnedAt))),
  };
  const amount = sumOf(earned) + leftOver - sumOf(cancelled) - withdrawalCommission(feeTransfers);
  return { amount: Math.max(0, roundNumber(amount)), invoiceData };
}
