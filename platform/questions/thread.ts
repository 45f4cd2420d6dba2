import type { Question } from '../../model/records/question';
import { paymentIsSuccessful } from '../../model/rules/payments';
import type { Backend } from '../backend';
import type { Call } from '../ddp/handlers';

/** A follow-up that isn't paid is the patient's alone: for doctors the thread ends before it. */
export function asDoctorsKnow({ questions }: Pick<Call, 'questions'>, question: Question): Question {
  const next = questions.get(question.childId);
  return next && !paymentIsSuccessful(next) ? { ...question, childId: undefined } : question;
}

/** The question with which the thread ends for the caller. */
export function latestOfThread({ questions, user }: Call, questionId: string): Question | undefined {
  const baseId = questions.get(questionId)?.baseId;
  const isDoctor = user?.roles?.[0] === 'doctor';
  return questions
    .find((question) => !!baseId && question.baseId === baseId)
    .filter((question) => !isDoctor || !question.index || paymentIsSuccessful(question))
    .sort((a, b) => (a.index ?? 0) - (b.index ?? 0))
    .at(-1);
}

/** Removes the question; those before and after it follow each other from then on. */
export function removeQuestion({ questions }: Backend, { _id, parentId, childId }: Question): void {
  questions.remove(_id);
  if (parentId) questions.update(parentId, { childId });
  if (childId) questions.update(childId, { parentId });
}
