/*
 * Chooses the text, icon and tone that describe a question in the list of conversations, with
 * separate rules for patients and doctors. In both functions the first matching rule wins, so the
 * order of the checks is part of the rules.
 */
import type { Question } from '@model/records/question';
import { paymentIsRefunded, paymentIsSuccessful } from '@model/rules/payments';

export interface ConversationStatus {
  text: string;
  icon: string;
  /**
   * Left out for neutral states, such as a refund.
   */
  tone?: 'good' | 'waiting' | 'bad';
}

const waiting: ConversationStatus = {
  text: 'Se așteaptă răspuns',
  icon: 'hourglass half',
  tone: 'waiting',
};

const awaitingResult: ConversationStatus = {
  text: 'Așteptăm rezultatul plății',
  icon: 'hourglass half',
  tone: 'waiting',
};

/**
 * A refund outranks an answer, and an awaited result is checked before the payment, or the patient
 * would see an error while the result is on its way. A question closed without an answer gets an
 * empty text, so callers always receive an object.
 */
export function statusForPatient(question: Question, isResultAwaited = false): ConversationStatus {
  if (paymentIsRefunded(question)) return { text: 'Plată returnată', icon: 'undo' };
  if (question.answers?.length) return { text: 'Ai primit răspuns', icon: 'check circle', tone: 'good' };
  if (isResultAwaited) return awaitingResult;
  if (!paymentIsSuccessful(question)) {
    return { text: 'Eroare la plată', icon: 'exclamation triangle', tone: 'bad' };
  }
  return question.noAnswerNeeded ? { text: '', icon: 'check' } : waiting;
}

/** Returns undefined if the doctor isn't assigned and hasn't written the first answer. */
export function statusForDoctor(
  { assignedDoctors, answers }: Question,
  doctorId: string | null,
): ConversationStatus | undefined {
  // An assignment outranks an earlier answer: a doctor who has answered and is assigned again is
  // shown as waiting.
  if (assignedDoctors?.some((assigned) => assigned.doctorId === doctorId)) return waiting;
  const answer = answers?.[0];
  if (!answer || answer.doctorId !== doctorId) return undefined;
  return answer.freeClarificationRequired
    ? { text: 'Ai solicitat clarificări', icon: 'question circle outline', tone: 'good' }
    : { text: 'Ai trimis răspuns', icon: 'check circle', tone: 'good' };
}
