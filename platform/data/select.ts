import { DEFAULT_PAGE_SIZE } from '../../model/tables/limits';

/** Returns one page of the records. Pages are counted from 1. */
export const pageOf = <T>(records: readonly T[], page: number): T[] =>
  records.slice((page - 1) * DEFAULT_PAGE_SIZE, page * DEFAULT_PAGE_SIZE);
