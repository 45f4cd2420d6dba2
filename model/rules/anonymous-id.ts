import type { Question } from '../records/question';
import { ANONYMOUS_ID_LENGTH } from '../tables/limits';

/** The short reference by which people know a question or an anonymous patient. */
export const getAnonymousId = (id: string | null | undefined): string =>
  id && id.length >= ANONYMOUS_ID_LENGTH ? id.slice(0, ANONYMOUS_ID_LENGTH).toUpperCase() : (id ?? '');

/** The reference of one question of a conversation: "6A6A/1" is its first. */
export const referenceOf = ({ baseId, index = 0 }: Pick<Question, 'baseId' | 'index'>): string =>
  `${getAnonymousId(baseId)}/${index + 1}`;
