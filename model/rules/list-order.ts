import type { ScheduledEvent } from '../records/scheduled-event';

/**
 * What a list is sorted by: a number of each record, and further ones for those that are equal. The least come first. The
 * platform cuts a list into pages by the same order in which screens show it, or records would vanish between them.
 */
export type Order<T> = (record: T) => readonly number[];

export const newestFirst: Order<{ createdAt?: Date }> = ({ createdAt }) => [-Number(createdAt ?? 0)];
export const lastChangedFirst: Order<{ updatedAt?: Date }> = ({ updatedAt }) => [-Number(updatedAt ?? 0)];
/** Of what has run, the last one first. */
export const nextDueFirst: Order<ScheduledEvent> = ({ executed, executionDate }) => [
  Number(executionDate ?? 0) * (executed ? -1 : 1),
];

/** The numbers are read once, not at every comparison. */
export function inOrder<T>(records: readonly T[], order: Order<T>): T[] {
  const entries = records.map((record) => ({ record, keys: order(record) }));
  entries.sort((a, b) => {
    const at = a.keys.findIndex((key, index) => key !== b.keys[index]);
    return at < 0 ? 0 : a.keys[at]! - b.keys[at]!;
  });
  return entries.map(({ record }) => record);
}
