import type { Question } from '../records/question';
import { isClosed, isOpen, paymentIsRefunded, paymentIsSuccessful } from './payments';

/** It is on its way, and nobody has answered it. */
export const awaitsAnswer = (question: Question): boolean =>
  isOpen(question) && paymentIsSuccessful(question);

/**
 * A doctor has asked back, and nobody has answered since. The patient clarifies free of charge: it belongs to what was paid
 * for.
 */
export const awaitsClarification = (question: Question | undefined): boolean =>
  !!question?.answers?.at(-1)?.freeClarificationRequired && !paymentIsRefunded(question);

/** The doctor was sent the question and has written nothing yet: there is room for the answer, also beside a colleague's. */
export function canAnswer(question: Question, userId: string | null): boolean {
  const { assignedDoctors = [], answers = [] } = question;
  const isUser = ({ doctorId }: { doctorId: string }) => doctorId === userId;
  return assignedDoctors.some(isUser) && !answers.some(isUser) && !isClosed(question);
}

/**
 * The doctor still has to answer this question. Of those who were sent it, one answers; whoever is sent it later is
 * asked for another answer.
 */
export function isWaitingFor(question: Question, userId: string): boolean {
  const { assignedDoctors, answers = [], childId } = question;
  const assigned = assignedDoctors?.find(({ doctorId }) => doctorId === userId);
  // A patient who pays for two follow-ups at once is owed two answers.
  const isContinued = !!childId && answers.length > 0;
  const isLate = answers.some(({ createdAt }) => Number(createdAt) >= Number(assigned?.assignedAt));
  return canAnswer(question, userId) && !isContinued && !isLate;
}

/** The doctor who has accepted the question, and owes the answer. */
export const holderOf = ({ acceptedBy, answers = [] }: Question): string | undefined =>
  answers.some(({ doctorId }) => doctorId === acceptedBy) ? undefined : acceptedBy;

/** Who is to answer the question: the doctor who has accepted it, or else all who may. */
export function awaitedDoctors(question: Question): string[] {
  const waiting = (question.assignedDoctors ?? [])
    .map(({ doctorId }) => doctorId)
    .filter((doctorId) => isWaitingFor(question, doctorId));
  const accepted = waiting.filter((doctorId) => doctorId === question.acceptedBy);
  return accepted.length ? accepted : waiting;
}
