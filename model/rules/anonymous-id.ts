import { ANONYMOUS_ID_LENGTH } from '../tables/limits';

/** The short reference by which people know a question or an anonymous patient. */
export const getAnonymousId = <Id extends string | null | undefined>(id: Id): Id | string =>
  id && id.length >= ANONYMOUS_ID_LENGTH ? id.slice(0, ANONYMOUS_ID_LENGTH).toUpperCase() : id;
