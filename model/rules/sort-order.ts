/*
 * Sorts records by lists of numeric keys, compared one by one until two differ. An order only has
 * to return numbers, negated for descending order, and `sortedBy` returns a new array.
 */
import type { ScheduledEvent } from '../records/scheduled-event';

/** Returns a record's sort keys, the most important first. */
export type SortOrder<T> = (record: T) => readonly number[];

/**
 * A missing date counts as 0, which puts the record last.
 */
export const newestFirst: SortOrder<{ createdAt?: Date }> = ({ createdAt }) => [-Number(createdAt ?? 0)];
export const lastChangedFirst: SortOrder<{ updatedAt?: Date }> = ({ updatedAt }) => [-Number(updatedAt ?? 0)];
export const nextDueFirst: SortOrder<ScheduledEvent> = ({ executed, executionDate }) => [
  Number(executionDate ?? 0) * (executed ? -1 : 1),
];

export function sortedBy<T>(records: readonly T[], order: SortOrder<T>): T[] {
  // Computes the keys once for each record instead of at every comparison.
  const entries = records.map((record) => ({ record, keys: order(record) }));
  entries.sort((a, b) => {
    const at = a.keys.findIndex((key, index) => key !== b.keys[index]);
    return at < 0 ? 0 : a.keys[at]! - b.keys[at]!;
  });
  return entries.map(({ record }) => record);
}
