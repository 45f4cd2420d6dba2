/*
 * Decides which questions belong in a user's list and which texts a search in it covers. The
 * search texts depend on the reader: the patient finds doctors' names, others find the patient's
 * nickname or anonymous id.
 */
import type { Question } from '../../model/records/question';
import { QuestionFilter, questionFilters } from '../../model/tables/limits';
import { getAnonymousId, referenceOf } from '../../model/rules/anonymous-id';
import { isWaitingFor } from '../../model/rules/awaited-answers';

/** True if the question is in this list. Most lists contain only the latest question of each conversation. */
export function isListed(question: Question, filter: QuestionFilter | '', userId: string): boolean {
  // This comes before the childId check, so a question that has a successor can still be listed as
  // waiting.
  if (filter === questionFilters.DOCTOR_ASSIGNED) return isWaitingFor(question, userId);
  if (question.childId) return false;
  if (filter === questionFilters.PATIENT) return question.owner === userId;
  const isAnsweredBy = !!question.answers?.some(({ doctorId }) => doctorId === userId);
  return filter === questionFilters.DOCTOR_ANSWERED && isAnsweredBy;
}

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
  // Includes the references of earlier questions in the conversation: index 2 gives those for 0, 1
  // and 2.
  const references = Array.from({ length: index + 1 }, (_, at) => `#${referenceOf({ baseId, index: at })}`);
  if (owner !== userId) {
    return [title, ...references, patientDetails?.nickname ?? `Anonim ${getAnonymousId(owner)}`];
  }
  const doctorIds = [chosenDoctor, ...[...assignedDoctors, ...answers].map(({ doctorId }) => doctorId)];
  return [title, ...references, ...doctorIds.map((id) => id && nameOf(id))];
}
