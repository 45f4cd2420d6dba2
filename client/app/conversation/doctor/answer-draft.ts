import type { QuestionAnswer, QuestionFile } from '@model/records/question';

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
}

/** The key of a draft for what is to follow an answer that was sent. */
export const additionKey = (questionId: string): string => `${questionId}-addition`;

const headings = [
  'Motivele prezentării:',
  'Istoric medical:',
  'Examen clinic:',
  'Examen paraclinic:',
  'Diagnostic:',
  'Recomandări:',
];

/** The headings of a medical letter, with room for what comes under each. */
export const medicalLetter = headings.map((heading) => `${heading}\n\n`).join('');

/**
 * What a draft holds besides the answer that has reached the patient, perhaps from another device: it can still be added
 * there.
 */
export function unsentPart(
  { answer, pictures }: AnswerDraft,
  { answer: sent = '', files = [] }: QuestionAnswer,
): AnswerDraft | undefined {
  const text = answer.trim();
  const isKnown = !text || text === medicalLetter.trim() || !!sent?.includes(text);
  const others = pictures.filter(({ uuid }) => !files.some((file) => file.uuid === uuid));
  return isKnown && !others.length ? undefined : { answer: isKnown ? '' : answer, pictures: others };
}

/** Takes what storage held for what it should be. */
export function restoredDraft(stored: Partial<AnswerDraft> | undefined, isLetter: boolean): AnswerDraft {
  if (!stored) return { answer: medicalLetter, pictures: [] };
  const { answer, pictures, lacksFiles, freeClarificationRequired, imagesInClarifications } = stored;
  const text = typeof answer === 'string' ? answer : '';
  return {
    answer: text || (isLetter ? medicalLetter : ''),
    pictures: Array.isArray(pictures) ? pictures : [],
    lacksFiles,
    freeClarificationRequired,
    imagesInClarifications,
  };
}
