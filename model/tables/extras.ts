import type { BilingualText } from '../records/medical-test';
import { SIMPLE_CHAR_COUNT_LIMIT } from './limits';
import { QuestionPrices } from './question-kinds';
import { DERMATOLOGY_CATEGORY } from './specialties';

interface Extra {
  option: string;
  name: BilingualText & { ro: string; en: string };
  /** The price in lei per item. Missing for interpretations, which have individual prices. */
  price?: number;
  content?: 'files' | 'video' | 'medicalTests' | 'medicalImagistics';
  /** The field in the patient's profile with the date until which the extra is free. */
  freeUntil?: 'freeCharactersFeatureExpiryDate' | 'freePriorityFeatureExpiryDate';
  /** New questions to this specialty get the first item, such as a picture, for free. */
  firstFreeFor?: string;
  isNeededFor?(description: string): boolean;
}

/** All extras of a question. On practice pages, the price includes them. */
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
export type ExtraOption = Row['option'];
export type KeptOption = Exclude<Row, { content: unknown }>['option'];

export type ExtraContent = NonNullable<Extra['content']>;

type AnyExtra = Extra & { option: ExtraOption };
export const extras = Object.entries(Extras) as [ExtraItem, AnyExtra][];
export const extraOptions = extras.map(([, { option }]) => option);
export const extraContents = extras.flatMap(([, { content }]) => content ?? []);
export const extraOf = (item: ExtraItem): AnyExtra => Extras[item];
