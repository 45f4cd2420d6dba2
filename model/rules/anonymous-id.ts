import type { Question } from '../records/question';
import { ANONYMOUS_ID_LENGTH } from '../tables/limits';

/** Returns the short form of an id, such as "6A6A", for display. */
export const getAnonymousId = (id: string | null | undefined): string =>
  id && id.length >= ANONYMOUS_ID_LENGTH ? id.slice(0, ANONYMOUS_ID_LENGTH).toUpperCase() : (id ?? '');

/** Returns a question's reference, such as "6A6A/1" for the first question of a conversation. */
export const referenceOf = ({ baseId, index = 0 }: Pick<Question, 'baseId' | 'index'>): string =>
  `${getAnonymousId(baseId)}/${index + 1}`;
