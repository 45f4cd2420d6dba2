import type { Question } from '../../model/records/question';
import { awaitsAnswer, isWaitingFor } from '../../model/rules/awaited-answers';
import { paymentIsSuccessful } from '../../model/rules/payments';
import type { Backend } from '../backend';
import type { RequestContext, Reader } from '../ddp/handlers';
import { withoutDoctors } from './former-doctors';

const hasAnswered = ({ answers = [] }: Question, userId: string | undefined): boolean =>
  answers.some(({ doctorId }) => doctorId === userId);

/** Something that follows in the thread is the reading doctor's too: answered, or to be answered. */
function goesOnFor(reader: Reader, { childId }: Question): boolean {
  const { questions, userId = '' } = reader;
  const next = questions.get(childId);
  if (!next) return false;
  const isToAnswer = paymentIsSuccessful(next) && isWaitingFor(next, userId);
  return isToAnswer || hasAnswered(next, userId) || goesOnFor(reader, next);
}

/**
 * For doctors the thread ends before a follow-up that isn't paid, which is the patient's alone, and for the one who has
 * answered also where a colleague has taken the conversation over.
 */
export function asDoctorsKnow(reader: Reader, question: Question): Question {
  const next = reader.questions.get(question.childId);
  if (!next) return question;
  const isKnown = hasAnswered(question, reader.userId)
    ? goesOnFor(reader, question)
    : paymentIsSuccessful(next);
  return isKnown ? question : { ...question, childId: undefined };
}

/** The question with which the thread ends for the caller. For doctors that is one that they have yet to answer. */
export function latestOfThread(call: RequestContext, questionId: string): Question | undefined {
  const { questions, user } = call;
  const latest = questions.get(questionId);
  const next = questions.get(latest?.childId);
  if (!latest || !next) return latest;
  const isDoctor = user?.roles?.[0] === 'doctor';
  const endsHere = isDoctor && (isWaitingFor(latest, user._id) || !goesOnFor(call, latest));
  return endsHere ? latest : latestOfThread(call, next._id);
}

/** The question whose price covers this one: a clarification costs nothing of its own. */
export function paidQuestion(backend: Pick<RequestContext, 'questions'>, question: Question): Question {
  const parent = question.isFreeClarification && backend.questions.get(question.parentId);
  return parent ? paidQuestion(backend, parent) : question;
}

/** What the patient has clarified, and the doctor has yet to answer: that answer was paid for with this question. */
export function openClarification({ questions }: Pick<RequestContext, 'questions'>, { childId }: Question) {
  const next = questions.get(childId);
  return next?.isFreeClarification && awaitsAnswer(next) ? next : undefined;
}

/** A follow-up that is paid becomes the thread's next question, whatever has been written and paid for meanwhile. */
export function joinThread({ questions }: Backend, { _id, parentId }: Question): void {
  let last = questions.get(parentId);
  while (last?.childId && last.childId !== _id) last = questions.get(last.childId);
  if (!last || last.childId) return;
  // Who hasn't answered before the conversation goes on has nothing to answer any more.
  const late = last.answers?.length ? (last.assignedDoctors ?? []).map(({ doctorId }) => doctorId) : [];
  questions.update(last._id, { childId: _id, ...withoutDoctors(last, late) });
  questions.update(_id, { parentId: last._id, index: (last.index ?? 0) + 1 });
}

/** Removes the question; those before and after it follow each other from then on, also one that is yet to be paid. */
export function removeQuestion({ questions }: Backend, { _id, parentId, childId }: Question): void {
  questions.remove(_id);
  if (questions.get(parentId)?.childId === _id) questions.update(parentId!, { childId });
  const following = questions.find((other) => other.parentId === _id);
  following.forEach((next) => questions.update(next._id, { parentId }));
}
