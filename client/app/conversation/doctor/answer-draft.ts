import type { Drafts } from '@app/services/drafts';
import type { Question, QuestionAnswer, QuestionFile } from '@model/records/question';
import type { ConsultationDate } from '@model/records/video-meeting';
import { Proposal, standingProposal } from '@model/rules/calls';
import { isBlankLetter, medicalLetter } from '@model/rules/medical-letter';

/** What a doctor has written and not sent, kept on the device under the question's id. */
export interface AnswerDraft {
  answer: string;
  pictures: readonly QuestionFile[];
  /** Some files had not arrived yet: they go with the page. */
  lacksFiles?: boolean;
  /** The doctor asks back; undefined before the doctor has chosen. */
  freeClarificationRequired?: boolean;
  /** The clarification may bring pictures; undefined before the doctor has chosen. */
  imagesInClarifications?: boolean;
  /** What the question said when the doctor last read it (see `askedText`). */
  asked?: string;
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

/**
 * What a draft holds besides the answer that has reached the patient, perhaps from another device: it can still be added
 * there.
 */
export function unsentPart(
  { answer, pictures }: AnswerDraft,
  { answer: sent = '', files = [] }: Partial<QuestionAnswer>,
): AnswerDraft | undefined {
  const text = answer.trim();
  const isKnown = isBlankLetter(text) || !!sent?.includes(text);
  const others = pictures.filter(({ uuid }) => !files.some((file) => file.uuid === uuid));
  return isKnown && !others.length ? undefined : { answer: isKnown ? '' : answer, pictures: others };
}

/** What is kept under the key, as far as the patient doesn't have it. */
export function unsentDraft(
  drafts: Drafts,
  key: string,
  sent: Partial<QuestionAnswer> = {},
): AnswerDraft | undefined {
  const draft = drafts.read<AnswerDraft>(key);
  return draft && unsentPart(restoredDraft(draft, false), sent);
}

/** Takes what storage held for what it should be. */
export function restoredDraft(stored: Partial<AnswerDraft> | undefined, isLetter: boolean): AnswerDraft {
  if (!stored) return { answer: medicalLetter, pictures: [] };
  const { answer, pictures, ...choices } = stored;
  const text = typeof answer === 'string' ? answer : '';
  return {
    answer: text || (isLetter ? medicalLetter : ''),
    pictures: Array.isArray(pictures) ? pictures : [],
    ...choices,
  };
}
