import type { Drafts } from '@app/services/drafts';
import type { Question, QuestionFile } from '@model/records/question';
import type { ConsultationDate } from '@model/records/video-meeting';
import { Proposal, standingProposal } from '@model/rules/calls';
import { isBlankLetter, medicalLetter } from '@model/rules/medical-letter';

export type QuestionContent = Pick<Question, 'title' | 'description' | 'files'>;

export interface AnswerDraft {
  answer: string;
  pictures: readonly QuestionFile[];
  /** The question as the doctor read it when beginning the draft. */
  read?: QuestionContent;
}

/** Returns the storage key for text that a doctor wants to add to a sent answer. */
export const additionKey = (questionId: string): string => `${questionId}-addition`;

export const timesKey = (questionId: string): string => `${questionId}-times`;

interface TimesDraft {
  consultationDates: readonly ConsultationDate[];
  /** When the last proposal was sent to the patient, in milliseconds. */
  standingSince: number | undefined;
}

export const timesDraft = (
  standing: Proposal | undefined,
  consultationDates: readonly ConsultationDate[],
): TimesDraft => ({ consultationDates, standingSince: standing?.updatedAt?.getTime() });

/** Returns the unsent consultation times, unless newer times have been proposed. */
export function keptTimes(drafts: Drafts, question: Question): readonly ConsultationDate[] | undefined {
  const draft = drafts.read<TimesDraft>(timesKey(question._id));
  const isCurrent = draft?.standingSince === standingProposal(question)?.updatedAt?.getTime();
  return isCurrent && Array.isArray(draft?.consultationDates) ? draft.consultationDates : undefined;
}

export function unsentText(drafts: Drafts, key: string, sent?: string | null): string {
  const { answer } = drafts.read<AnswerDraft>(key) ?? {};
  const text = typeof answer === 'string' ? answer.trim() : '';
  return isBlankLetter(text) || sent?.includes(text) ? '' : text;
}

export function initialAnswer(draft: Partial<AnswerDraft> | undefined, isLetter: boolean): string {
  const text = typeof draft?.answer === 'string' ? draft.answer : '';
  return text || (isLetter || !draft ? medicalLetter : '');
}
