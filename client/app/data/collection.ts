import { computed, Signal, signal } from '@angular/core';

export interface Identified {
  _id: string;
}

/** What a query looks for. Signals that it reads are followed. */
export type Condition<T> = (record: T) => unknown;

/** Dotted paths with 1 for ascending and -1 for descending order. */
export type Order = Record<string, 1 | -1>;

/**
 * The local copy of one of the server's collections. Only the platform connection writes it; screens read
 * it through `liveQuery` and `liveRecord`. Records are never changed in place: a new version of a record
 * is a new object, so an unchanged reference means an unchanged record.
 */
export class Collection<T extends Identified> {
  private readonly records = new Map<string, T>();
  private readonly version = signal(0);

  constructor(readonly name: string) {}

  /** Read inside a computed signal, the answer follows the collection. */
  get(id: string | null | undefined): T | undefined {
    this.version();
    return id ? this.records.get(id) : undefined;
  }

  findOne(meets: Condition<T>): T | undefined {
    return this.find(meets)[0];
  }

  find(meets: Condition<T>, order?: Order): T[] {
    this.version();
    const found = [...this.records.values()].filter(meets);
    return order ? sorted(found, order) : found;
  }

  ids(): IterableIterator<string> {
    return this.records.keys();
  }

  /** Puts a new version of a record in place, or removes it. */
  write(id: string, record: T | undefined): void {
    if (record) this.records.set(id, record);
    else this.records.delete(id);
    this.version.update((version) => version + 1);
  }
}

/** The records that meet the condition, live: the signal changes only when one of them does. */
export function liveQuery<T extends Identified>(
  collection: Collection<T>,
  meets: Condition<T> = () => true,
  order?: Order,
): Signal<readonly T[]> {
  return computed(() => collection.find(meets, order), { equal: sameItems });
}

/** The first record that meets the condition, live. */
export function liveRecord<T extends Identified>(
  collection: Collection<T>,
  meets: Condition<T>,
): Signal<T | undefined> {
  return computed(() => collection.findOne(meets));
}

const sameItems = <T>(a: readonly T[], b: readonly T[]): boolean =>
  a.length === b.length && a.every((item, at) => item === b[at]);

type SortKey = string | number | undefined;

function sortKey(record: unknown, path: readonly string[]): SortKey {
  const value = path.reduce<unknown>(
    (part, key) => (part as Record<string, unknown> | undefined)?.[key],
    record,
  );
  return value instanceof Date ? value.getTime() : ((value as SortKey | null) ?? undefined);
}

/** What has no value comes first. The keys are read once, not at every comparison. */
function sorted<T>(records: readonly T[], order: Order): T[] {
  const paths = Object.keys(order).map((path) => path.split('.'));
  const directions = Object.values(order);
  const entries = records.map((record) => ({ record, keys: paths.map((path) => sortKey(record, path)) }));
  entries.sort((a, b) => {
    const at = a.keys.findIndex((key, index) => key !== b.keys[index]);
    if (at < 0) return 0;
    const [left, right] = [a.keys[at], b.keys[at]];
    const isFirst = left === undefined || (right !== undefined && left < right);
    return isFirst ? -directions[at]! : directions[at]!;
  });
  return entries.map(({ record }) => record);
}
