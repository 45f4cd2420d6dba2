/*
 * Lets a doctor accept or answer a question that is waiting for one. Both paths begin with
 * `waitingQuestion`, which turns away doctors unrelated to the question and tells the others why
 * it no longer waits for them. Accepting records the doctor and informs whoever is affected.
 * Answering requires the doctor to be the holder, then settles the fee, stores the answer and
 * sends the news.
 */
import { PlatformError } from '../../model/ddp/messages';
import type { Question, QuestionAnswer } from '../../model/records/question';
import { doctorName } from '../../model/rules/doctor-title';
import { canAnswer, holderOf } from '../../model/rules/awaited-answers';
import { callAhead } from '../../model/rules/calls';
import { isClosed } from '../../model/rules/payments';
import { isDoctorOf } from '../../model/rules/question-doctors';
import type { Backend } from '../backend';
import { notAllowed } from '../ddp/handlers';
import { countAnswer } from '../doctors/activity';
import { feeFor, feeIsOpen } from '../doctors/fees';
import type { QuestionMessageName } from '../notifications/messages';
import { notifyAboutQuestion } from '../notifications/notify';
import { scheduleExpiryNotice } from '../scheduled-events/schedule';
import { withoutDoctors } from './former-doctors';
import { paidQuestion } from './thread';

/**
 * Call this only when the doctor can't answer, because the last line assumes so. The doctor's own
 * answer is checked before other answers, or else they would read that another doctor was faster.
 */
function obstacleFor(question: Question, doctorId: string): string {
  if (isClosed(question)) return 'Întrebarea nu mai așteaptă un răspuns.';
  if (question.answers?.some((answer) => answer.doctorId === doctorId)) return 'Ai răspuns deja.';
  if (question.answers?.length) return 'Un alt doctor a răspuns între timp.';
  return 'Întrebarea a fost dată altui doctor între timp.';
}

function waitingQuestion({ questions }: Backend, questionId: string, doctorId: string): Question {
  const question = questions.get(questionId);
  // Former doctors pass this check, so that they get a reason with the 409 instead of a bare
  // refusal.
  const isKnown = question && (isDoctorOf(question, doctorId) || question.formerDoctors?.includes(doctorId));
  if (!isKnown) throw notAllowed();
  if (!canAnswer(question, doctorId)) throw new PlatformError(409, obstacleFor(question, doctorId));
  return question;
}

export function acceptQuestion(backend: Backend, questionId: string, doctorId: string): void {
  const question = waitingQuestion(backend, questionId, doctorId);
  const holder = holderOf(question);
  // Accepting again changes nothing and sends no messages.
  if (holder === doctorId) return;
  if (holder) notifyAboutQuestion(backend, question, 'answerNotNeeded', { doctorId: holder });
  const acceptedAt = backend.now();
  const accepted = backend.questions.update(questionId, { acceptedBy: doctorId, acceptedAt })!;
  // Compares the doctor of the upcoming call before and after the acceptance, at the same moment.
  // The patient is told if that doctor changed, for example from none to this one.
  const [former, next] = [question, accepted].map((each) => callAhead(each, acceptedAt)?.doctorIds[0]);
  if (next !== former) notifyAboutQuestion(backend, accepted, 'callAgreed', { to: 'patient' });
}

/** Stores the doctor's final fee for the question, so that later price changes don't affect it. */
function settleFee(backend: Backend, question: Question, doctorId: string): void {
  // The paid question may be another one than the question being answered, so the fee is read from
  // and written to the paid one.
  const paid = paidQuestion(backend, question);
  if (!feeIsOpen(backend, paid)) return;
  const doctorFee = feeFor(backend, paid, doctorId);
  backend.questions.update(paid._id, { type: { ...paid.type, doctorFee, hasFinalFee: true } });
}

export function answerQuestion(
  backend: Backend,
  questionId: string,
  doctorId: string,
  answer: Partial<QuestionAnswer>,
  news: QuestionMessageName = answer.freeClarificationRequired ? 'clarificationNeeded' : 'answered',
): void {
  const question = waitingQuestion(backend, questionId, doctorId);
  const { answers = [], assignedDoctors = [] } = question;
  const holder = holderOf(question);
  if (holder !== doctorId) {
    // Without a holder, the doctor has to accept the question before answering.
    if (!holder) throw notAllowed();
    const name = doctorName(backend.users.get(holder)?.doctorProfile) || 'Un alt doctor';
    throw new PlatformError(409, `${name} a acceptat deja întrebarea.`);
  }
  const now = backend.now();
  // An answer that asks for clarification or contains a remote consultation isn't final, so the
  // other assigned doctors stay.
  const isFinal = !answer.freeClarificationRequired && !answer.remoteConsultation;
  const others = assignedDoctors.filter((assigned) => assigned.doctorId !== doctorId);
  const released = isFinal ? others.map((other) => other.doctorId) : [];
  // An answer with a remote consultation settles the fee although it isn't final. A request for
  // clarification doesn't.
  if (!answer.freeClarificationRequired) settleFee(backend, question, doctorId);
  // Later fields win: a date in `answer` replaces `now`, and `assignedDoctors` below replaces what
  // `withoutDoctors` may return for it. If A answers while B is also assigned, a final answer
  // releases B and empties the list; otherwise B remains in it.
  const answered = backend.questions.update(questionId, {
    answers: [...answers, { doctorId, createdAt: now, updatedAt: now, ...answer }],
    ...withoutDoctors(question, released),
    assignedDoctors: isFinal ? [] : others,
    assignedAt: assignedDoctors.find((assigned) => assigned.doctorId === doctorId)?.assignedAt,
    updatedAt: now,
  })!;
  if (isFinal) countAnswer(backend, answered, doctorId);
  scheduleExpiryNotice(backend, question);
  // The message may name the former time of a call, so pass the question as it was.
  notifyAboutQuestion(backend, question, news, { doctorId });
}
