import type { Drafts } from '@app/services/drafts';
import type { Question, QuestionFile } from '@model/records/question';
import type { ConsultationDate } from '@model/records/video-meeting';
import { Proposal, standingProposal } from '@model/rules/calls';
import { isBlankLetter, medicalLetter } from '@model/rules/medical-letter';

/** What a doctor has written and not sent, kept on the device under the question's id. */
export interface AnswerDraft {
  answer: string;
  pictures: readonly QuestionFile[];
}

/** The key of a draft for what is to follow an answer that was sent. */
export const additionKey = (questionId: string): string => `${questionId}-addition`;

/** The key of the times for a consultation that a doctor has yet to propose. */
export const timesKey = (questionId: string): string => `${questionId}-times`;

interface TimesDraft {
  consultationDates: readonly ConsultationDate[];
  /** When the proposal was made that they are to replace. */
  standingSince: number | undefined;
}

export const timesDraft = (
  standing: Proposal | undefined,
  consultationDates: readonly ConsultationDate[],
): TimesDraft => ({ consultationDates, standingSince: standing?.updatedAt?.getTime() });

/** The times that the doctor was about to propose on this device, unless others have been proposed since. */
export function keptTimes(drafts: Drafts, question: Question): readonly ConsultationDate[] | undefined {
  const draft = drafts.read<TimesDraft>(timesKey(question._id));
  const isCurrent = draft?.standingSince === standingProposal(question)?.updatedAt?.getTime();
  return isCurrent && Array.isArray(draft?.consultationDates) ? draft.consultationDates : undefined;
}

/** What is kept under the key, as far as the patient doesn't have it, perhaps from another device. */
export function unsentText(drafts: Drafts, key: string, sent?: string | null): string {
  const { answer } = drafts.read<AnswerDraft>(key) ?? {};
  const text = typeof answer === 'string' ? answer.trim() : '';
  return isBlankLetter(text) || sent?.includes(text) ? '' : text;
}

/** What an answer starts from. */
export function initialAnswer(draft: Partial<AnswerDraft> | undefined, isLetter: boolean): string {
  const text = typeof draft?.answer === 'string' ? draft.answer : '';
  return text || (isLetter || !draft ? medicalLetter : '');
}
