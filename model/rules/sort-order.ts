import type { ScheduledEvent } from '../records/scheduled-event';

/**
 * What a list is sorted by: a number of each record, and further ones for those that are equal. The least come first. The
 * platform cuts a list into pages by the same order in which screens show it, or records would vanish between them.
 */
export type SortOrder<T> = (record: T) => readonly number[];

export const newestFirst: SortOrder<{ createdAt?: Date }> = ({ createdAt }) => [-Number(createdAt ?? 0)];
export const lastChangedFirst: SortOrder<{ updatedAt?: Date }> = ({ updatedAt }) => [-Number(updatedAt ?? 0)];
/** Of what has run, the last one first. */
export const nextDueFirst: SortOrder<ScheduledEvent> = ({ executed, executionDate }) => [
  Number(executionDate ?? 0) * (executed ? -1 : 1),
];

/** The numbers are read once, not at every comparison. */
export function sortedBy<T>(records: readonly T[], order: SortOrder<T>): T[] {
  const entries = records.map((record) => ({ record, keys: order(record) }));
  entries.sort((a, b) => {
    const at = a.keys.findIndex((key, index) => key !== b.keys[index]);
    return at < 0 ? 0 : a.keys[at]! - b.keys[at]!;
  });
  return entries.map(({ record }) => record);
}
