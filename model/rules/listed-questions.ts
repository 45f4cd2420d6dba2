import type { Question } from '../records/question';
import { QuestionFilter, questionFilters } from '../tables/limits';
import { getAnonymousId } from './anonymous-id';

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

/** What people look for a conversation by: what its card shows them. Doctors know their patients by nickname alone. */
export function searchedTexts(
  { title, baseId, owner, patientDetails, chosenDoctor, assignedDoctors = [], answers = [] }: Question,
  userId: string,
  nameOf: (doctorId: string) => string,
): (string | undefined)[] {
  const reference = `#${getAnonymousId(baseId)}`;
  if (owner !== userId) {
    return [title, reference, patientDetails?.nickname ?? `Anonim ${getAnonymousId(owner)}`];
  }
  const doctorIds = [chosenDoctor, ...[...assignedDoctors, ...answers].map(({ doctorId }) => doctorId)];
  return [title, reference, ...doctorIds.map((id) => id && nameOf(id))];
}
