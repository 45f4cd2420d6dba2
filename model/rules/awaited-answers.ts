import type { Question } from '../records/question';
import { isClosed, isOpen, paymentIsRefunded, paymentIsSuccessful } from './payments';

/** Returns true if the question is paid or free, and still needs its first answer. */
export const awaitsAnswer = (question: Question): boolean =>
  isOpen(question) && paymentIsSuccessful(question);

/** Returns true if the latest answer requests more details from the patient. False after a refund. */
export const awaitsClarification = (question: Question | undefined): boolean =>
  !!question?.answers?.at(-1)?.freeClarificationRequired && !paymentIsRefunded(question);

export function canAnswer(question: Question, userId: string | null): boolean {
  const { assignedDoctors = [], answers = [] } = question;
  const isUser = ({ doctorId }: { doctorId: string }) => doctorId === userId;
  return assignedDoctors.some(isUser) && !answers.some(isUser) && !isClosed(question);
}

/** Returns a value that changes when the question is paid, refunded, accepted or answered. */
export const progressOf = ({ transactions, acceptedBy, answers }: Question): unknown => [
  transactions?.[0]?.errorCode,
  acceptedBy,
  answers?.length ?? 0,
];

export function isWaitingFor(question: Question, userId: string): boolean {
  const { assignedDoctors, answers = [], childId } = question;
  const assigned = assignedDoctors?.find(({ doctorId }) => doctorId === userId);
  const isContinued = !!childId && answers.length > 0;
  const isLate = answers.some(({ createdAt }) => Number(createdAt) >= Number(assigned?.assignedAt));
  return canAnswer(question, userId) && !isContinued && !isLate;
}

/** Returns the assigned doctor who has accepted the question but not answered yet. */
export const holderOf = (question: Question): string | undefined =>
  canAnswer(question, question.acceptedBy ?? null) ? question.acceptedBy : undefined;

/** Returns the doctors who must still answer. If one of them has accepted the question, returns only this doctor. */
export function awaitedDoctors(question: Question): string[] {
  const waiting = (question.assignedDoctors ?? [])
    .map(({ doctorId }) => doctorId)
    .filter((doctorId) => isWaitingFor(question, doctorId));
  const accepted = waiting.filter((doctorId) => doctorId === question.acceptedBy);
  return accepted.length ? accepted : waiting;
}
