import type { Question, QuestionAnswer } from '../../model/records/question';
import { isWaitingFor } from '../../model/rules/listed-questions';
import type { Backend } from '../backend';
import { notAllowed } from '../ddp/handlers';
import { countAnswer } from '../doctors/activity';
import { feeFor, feeIsOpen } from '../doctors/fees';
import type { QuestionMessageName } from '../notifications/messages';
import { tell } from '../notifications/notify';
import { scheduleExpiryNotice } from '../scheduled-events/schedule';

/** The question that the doctor was sent and has yet to answer. */
export function waitingQuestion({ questions }: Backend, questionId: string, doctorId: string): Question {
  const question = questions.get(questionId);
  if (!question || !isWaitingFor(question, doctorId)) throw notAllowed();
  return question;
}

/** The doctor takes the question, also from another one, who is told. */
export function acceptQuestion(backend: Backend, questionId: string, doctorId: string): void {
  const question = waitingQuestion(backend, questionId, doctorId);
  const { acceptedBy: former } = question;
  if (former === doctorId) return;
  if (former) tell(backend, question, 'answerNotNeeded', { doctorId: former });
  backend.questions.update(questionId, { acceptedBy: doctorId, acceptedAt: backend.now() });
}

/** Adds the answer of the doctor who has accepted the question, and tells the patient. */
export function answerQuestion(
  backend: Backend,
  questionId: string,
  doctorId: string,
  answer: Partial<QuestionAnswer>,
  news: QuestionMessageName = answer.freeClarificationRequired ? 'clarificationNeeded' : 'answered',
): void {
  const question = waitingQuestion(backend, questionId, doctorId);
  const { acceptedBy, answers = [], assignedDoctors = [] } = question;
  if (acceptedBy !== doctorId) throw notAllowed();
  const now = backend.now();
  const doctorFee = feeFor(backend, question, doctorId);
  const answered = backend.questions.update(questionId, {
    ...(feeIsOpen(backend, question) && { type: { ...question.type, doctorFee, hasFinalFee: true } }),
    answers: [...answers, { doctorId, createdAt: now, updatedAt: now, ...answer }],
    // Who has answered is no longer among the assigned: the time of the assignment stays.
    assignedDoctors: assignedDoctors.filter((assigned) => assigned.doctorId !== doctorId),
    assignedAt: assignedDoctors.find((assigned) => assigned.doctorId === doctorId)?.assignedAt,
    updatedAt: now,
  })!;
  if (!answer.freeClarificationRequired && !answer.remoteConsultation)
    countAnswer(backend, answered, doctorId);
  scheduleExpiryNotice(backend, question);
  tell(backend, question, news, { doctorId });
}
