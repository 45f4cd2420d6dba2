import type { Question } from '../records/question';
import { QuestionFilter, questionFilters } from '../tables/limits';

/** The doctor still has to answer this question. */
export const isWaitingFor = (
  { assignedDoctors, answers, childId, noAnswerNeeded }: Question,
  userId: string,
): boolean =>
  !!assignedDoctors?.some(({ doctorId }) => doctorId === userId) &&
  !childId &&
  !noAnswerNeeded &&
  !answers?.some(({ doctorId }) => doctorId === userId);

/** Whether the question stands in the user's list, which shows each conversation by its latest question. */
export function isListed(question: Question, filter: QuestionFilter | '', userId: string): boolean {
  if (question.childId) return false;
  if (filter === questionFilters.PATIENT) return question.owner === userId;
  if (filter === questionFilters.DOCTOR_ASSIGNED) return isWaitingFor(question, userId);
  const isAnsweredBy = !!question.answers?.some(({ doctorId }) => doctorId === userId);
  return filter === questionFilters.DOCTOR_ANSWERED && isAnsweredBy;
}
