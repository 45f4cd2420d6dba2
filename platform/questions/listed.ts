import type { Question } from '../../model/records/question';
import { QuestionFilter, questionFilters } from '../../model/tables/limits';
import { getAnonymousId, referenceOf } from '../../model/rules/anonymous-id';
import { isWaitingFor } from '../../model/rules/awaited-answers';

/**
 * True if the question is in this list of the user. A conversation is listed by its latest question, except in the
 * list of questions that need the doctor's answer.
 */
export function isListed(question: Question, filter: QuestionFilter | '', userId: string): boolean {
  if (filter === questionFilters.DOCTOR_ASSIGNED) return isWaitingFor(question, userId);
  if (question.childId) return false;
  if (filter === questionFilters.PATIENT) return question.owner === userId;
  const isAnsweredBy = !!question.answers?.some(({ doctorId }) => doctorId === userId);
  return filter === questionFilters.DOCTOR_ANSWERED && isAnsweredBy;
}

/** Returns the texts that a search compares. Doctors see only the patient's nickname, so the name isn't included. */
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
  // A conversation is found by the reference of any of its questions, which is printed on the invoices.
  const references = Array.from({ length: index + 1 }, (_, at) => `#${referenceOf({ baseId, index: at })}`);
  if (owner !== userId) {
    return [title, ...references, patientDetails?.nickname ?? `Anonim ${getAnonymousId(owner)}`];
  }
  const doctorIds = [chosenDoctor, ...[...assignedDoctors, ...answers].map(({ doctorId }) => doctorId)];
  return [title, ...references, ...doctorIds.map((id) => id && nameOf(id))];
}
