/*
 * Cuts out one page, counted from 1; past the end it is empty.
 */
import { DEFAULT_PAGE_SIZE } from '../../model/tables/limits';

export const pageOf = <T>(records: readonly T[], page: number): T[] =>
  records.slice((page - 1) * DEFAULT_PAGE_SIZE, page * DEFAULT_PAGE_SIZE);
