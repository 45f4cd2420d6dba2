/*
 * Ends or deletes questions and notifies the people who are still waiting for an answer or a call.
 * Both endQuestion and deleteQuestion run handleEndOfQuestion before they touch the record,
 * because it reads from the question what is still pending.
 */
import type { Question } from '../../model/records/question';
import { callAhead, standingProposal } from '../../model/rules/calls';
import { isOpen } from '../../model/rules/payments';
import type { Backend } from '../backend';
import { notifyAboutQuestion, notifyAwaitedDoctors } from '../notifications/notify';
import { callFailed, callIsOpen } from './calls';
import { removeTestimonials } from './feedback';
import { openClarification, removeQuestion } from './thread';

/** Pass the question as it was before its end: afterwards, its call no longer counts as planned. */
export function handleEndOfQuestion(backend: Backend, question: Question): void {
  // An unanswered clarification is ended first. This recurses, since endQuestion calls this
  // function again for the clarification.
  const clarification = openClarification(backend, question);
  if (clarification) endQuestion(backend, clarification);
  const call = callAhead(question, backend.now());
  if (call) {
    notifyAboutQuestion(backend, question, 'callOff', { to: 'patient' });
    call.doctorIds.forEach((doctorId) =>
      notifyAboutQuestion(backend, question, 'callOff', { doctorId, to: 'doctor' }),
    );
    // A planned call ends here: its doctors have just received callOff, so they don't get
    // answerNotNeeded too.
    callFailed(backend, question);
    return;
  }
  notifyAwaitedDoctors(backend, question, 'answerNotNeeded');
  const { doctorId } = standingProposal(question) ?? {};
  if (callIsOpen(backend, question)) notifyAboutQuestion(backend, question, 'answerNotNeeded', { doctorId });
}

export function endQuestion(backend: Backend, question: Question): void {
  handleEndOfQuestion(backend, question);
  backend.questions.update(question._id, { noAnswerNeeded: true });
}

export function deleteQuestion(backend: Backend, question: Question): void {
  handleEndOfQuestion(backend, question);
  removeTestimonials(backend, question);
  removeQuestion(backend, question);
}

export function endQuestionsOf(backend: Backend, patientId: string): void {
  // Answered questions are included too, as long as their call is still open.
  backend.questions
    .find(({ owner }) => owner === patientId)
    .filter((question) => isOpen(question) || callIsOpen(backend, question))
    .forEach((question) => endQuestion(backend, question));
}
