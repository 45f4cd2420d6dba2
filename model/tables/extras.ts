import type { BilingualText } from '../records/medical-test';
import { SIMPLE_CHAR_COUNT_LIMIT } from './limits';
import { QuestionPrices } from './question-kinds';
import { DERMATOLOGY_CATEGORY } from './specialties';

/** Something that can be added to a question, for a price. */
interface Extra {
  /** The form's option. What has no content is kept under the same name in the question's `type`. */
  option: string;
  /** On the bill. */
  name: BilingualText & { ro: string; en: string };
  /** Lei for one. Interpretations bear their own prices. */
  price?: number;
  /** What is added, in the form and in the question. Without any there is nothing to pay. */
  content?: 'files' | 'video' | 'medicalTests' | 'medicalImagistics';
  /** Until this day of the patient's profile it costs nothing. */
  freeUntil?: 'freeCharactersFeatureExpiryDate' | 'freePriorityFeatureExpiryDate';
  /** On a new question to this specialty the first one is free. */
  firstFreeFor?: string;
  /** Such a text can't do without it. */
  isNeededFor?(description: string): boolean;
}

/**
 * All extras, by what bills call them: whatever is priced, stored, asked again or told of them goes by these rows. In a
 * practice they are included.
 */
export const Extras = {
  characters: {
    option: 'extendedChars',
    name: { ro: 'Caractere suplimentare', en: 'Extra characters' },
    price: QuestionPrices.EXTRA_CHARACTERS,
    freeUntil: 'freeCharactersFeatureExpiryDate',
    isNeededFor: (description) => description.length > SIMPLE_CHAR_COUNT_LIMIT,
  },
  priority: {
    option: 'priority',
    name: { ro: 'Întrebare prioritară', en: 'Priority question' },
    price: QuestionPrices.EXTRA_PRIORITY,
    freeUntil: 'freePriorityFeatureExpiryDate',
  },
  images: {
    option: 'attachImage',
    name: { ro: 'Imagini atașate', en: 'Attached images' },
    price: QuestionPrices.EXTRA_IMAGE,
    content: 'files',
    // Skin is judged by its look.
    firstFreeFor: DERMATOLOGY_CATEGORY,
  },
  video: {
    option: 'attachVideo',
    name: { ro: 'Video atașat', en: 'Attached video' },
    price: QuestionPrices.EXTRA_VIDEO,
    content: 'video',
  },
  medicalTests: {
    option: 'medicalTestsInterpretation',
    name: { ro: 'Interpretare analize medicale', en: 'Interpretation of medical tests' },
    content: 'medicalTests',
  },
  medicalImagistics: {
    option: 'medicalImagisticsInterpretation',
    name: { ro: 'Interpretare imagistică', en: 'Interpretation of medical imaging' },
    content: 'medicalImagistics',
  },
} as const satisfies Record<string, Extra>;

export type ExtraItem = keyof typeof Extras;
type Row = (typeof Extras)[ExtraItem];
/** Of the question's form. */
export type ExtraOption = Row['option'];
/** Those of which the question's `type` tells whether they were chosen. */
export type KeptOption = Exclude<Row, { content: unknown }>['option'];

export type ExtraContent = NonNullable<Extra['content']>;

type AnyExtra = Extra & { option: ExtraOption };
export const extras = Object.entries(Extras) as [ExtraItem, AnyExtra][];
export const extraOptions = extras.map(([, { option }]) => option);
export const extraContents = extras.flatMap(([, { content }]) => content ?? []);
export const extraOf = (item: ExtraItem): AnyExtra => Extras[item];
