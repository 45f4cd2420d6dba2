import type { Question } from '../../model/records/question';
import { QuestionFilter, questionFilters } from '../../model/tables/limits';
import { getAnonymousId, referenceOf } from '../../model/rules/anonymous-id';
import { isWaitingFor } from '../../model/rules/awaited-answers';

/**
 * Whether the question stands in the user's list, which shows each conversation by its latest question. What a doctor has
 * yet to answer stands there by itself.
 */
export function isListed(question: Question, filter: QuestionFilter | '', userId: string): boolean {
  if (filter === questionFilters.DOCTOR_ASSIGNED) return isWaitingFor(question, userId);
  if (question.childId) return false;
  if (filter === questionFilters.PATIENT) return question.owner === userId;
  const isAnsweredBy = !!question.answers?.some(({ doctorId }) => doctorId === userId);
  return filter === questionFilters.DOCTOR_ANSWERED && isAnsweredBy;
}

/** What people look for a conversation by: what its card shows them. Doctors know their patients by nickname alone. */
export function searchedTexts(
  {
    title,
    baseId,
    index = 0,
    owner,
    patientDetails,
    chosenDoctor,
    assignedDoctors = [],
    answers = [],
  }: Question,
  userId: string,
  nameOf: (doctorId: string) => string,
): (string | undefined)[] {
  // The card stands for the whole conversation, and its invoices name each question of it.
  const references = Array.from({ length: index + 1 }, (_, at) => `#${referenceOf({ baseId, index: at })}`);
  if (owner !== userId) {
    return [title, ...references, patientDetails?.nickname ?? `Anonim ${getAnonymousId(owner)}`];
  }
  const doctorIds = [chosenDoctor, ...[...assignedDoctors, ...answers].map(({ doctorId }) => doctorId)];
  return [title, ...references, ...doctorIds.map((id) => id && nameOf(id))];
}
