import type { Question } from '../../model/records/question';
import { awaitsAnswer, isWaitingFor } from '../../model/rules/awaited-answers';
import { paymentIsSuccessful } from '../../model/rules/payments';
import type { Backend } from '../backend';
import type { RequestContext, Reader } from '../ddp/handlers';
import { withoutDoctors } from './former-doctors';

const hasAnswered = ({ answers = [] }: Question, userId: string | undefined): boolean =>
  answers.some(({ doctorId }) => doctorId === userId);

/** True if the doctor has answered, or still has to answer, a later question of the thread. */
function goesOnFor(reader: Reader, { childId }: Question): boolean {
  const { questions, userId = '' } = reader;
  const next = questions.get(childId);
  if (!next) return false;
  const isToAnswer = paymentIsSuccessful(next) && isWaitingFor(next, userId);
  return isToAnswer || hasAnswered(next, userId) || goesOnFor(reader, next);
}

/** Hides a follow-up from doctors whom it doesn't concern, for example while it isn't paid. */
export function asDoctorsKnow(reader: Reader, question: Question): Question {
  const next = reader.questions.get(question.childId);
  if (!next) return question;
  const isKnown = hasAnswered(question, reader.userId)
    ? goesOnFor(reader, question)
    : paymentIsSuccessful(next);
  return isKnown ? question : { ...question, childId: undefined };
}

/** Returns the latest question that concerns the user. For doctors, an unanswered question comes first. */
export function latestOfThread(call: RequestContext, questionId: string): Question | undefined {
  const { questions, user } = call;
  const latest = questions.get(questionId);
  const next = questions.get(latest?.childId);
  if (!latest || !next) return latest;
  const isDoctor = user?.roles?.[0] === 'doctor';
  const endsHere = isDoctor && (isWaitingFor(latest, user._id) || !goesOnFor(call, latest));
  return endsHere ? latest : latestOfThread(call, next._id);
}

/** Returns the question whose payment covers this question: for a clarification, the question that it clarifies. */
export function paidQuestion(backend: Pick<RequestContext, 'questions'>, question: Question): Question {
  const parent = question.isFreeClarification && backend.questions.get(question.parentId);
  return parent ? paidQuestion(backend, parent) : question;
}

export function openClarification({ questions }: Pick<RequestContext, 'questions'>, { childId }: Question) {
  const next = questions.get(childId);
  return next?.isFreeClarification && awaitsAnswer(next) ? next : undefined;
}

/** Adds a paid follow-up to the end of the thread, which may have grown since the follow-up was written. */
export function joinThread({ questions }: Backend, { _id, parentId }: Question): void {
  let last = questions.get(parentId);
  while (last?.childId && last.childId !== _id) last = questions.get(last.childId);
  if (!last || last.childId) return;
  // If the previous question has an answer, release the doctors who are still assigned to it.
  const late = last.answers?.length ? (last.assignedDoctors ?? []).map(({ doctorId }) => doctorId) : [];
  questions.update(last._id, { childId: _id, ...withoutDoctors(last, late) });
  questions.update(_id, { parentId: last._id, index: (last.index ?? 0) + 1 });
}

export function removeQuestion({ questions }: Backend, { _id, parentId, childId }: Question): void {
  questions.remove(_id);
  if (questions.get(parentId)?.childId === _id) questions.update(parentId!, { childId });
  const following = questions.find((other) => other.parentId === _id);
  following.forEach((next) => questions.update(next._id, { parentId }));
}
