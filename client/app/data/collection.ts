import { computed, Signal, signal } from '@angular/core';
import { sortedBy, SortOrder } from '@model/rules/sort-order';

export interface Identified {
  _id: string;
}

/** Selects records. If the condition reads signals, a query also updates when these signals change. */
export type Condition<T> = (record: T) => unknown;

/**
 * A local copy of the server's records. Only the platform connection writes to it. Records are immutable: a changed
 * record is a new object.
 */
export class Collection<T extends Identified> {
  private readonly records = new Map<string, T>();
  private readonly version = signal(0);

  constructor(readonly name: string) {}

  /** Returns a record. Inside a computed signal, any change of the collection triggers an update. */
  get(id: string | null | undefined): T | undefined {
    this.version();
    return id ? this.records.get(id) : undefined;
  }

  findOne(meets: Condition<T>): T | undefined {
    for (const record of this.all()) if (meets(record)) return record;
    return undefined;
  }

  all(): IterableIterator<T> {
    this.version();
    return this.records.values();
  }

  ids(): IterableIterator<string> {
    return this.records.keys();
  }

  write(id: string, record: T | undefined): void {
    if (record) this.records.set(id, record);
    else this.records.delete(id);
    this.version.update((version) => version + 1);
  }
}

/** Creates a signal of the matching records, which ignores changes of other records. */
export function liveQuery<T extends Identified>(
  collection: Collection<T>,
  meets: Condition<T> = () => true,
  order?: SortOrder<T>,
): Signal<readonly T[]> {
  const found = computed(() => [...collection.all()].filter(meets), { equal: sameItems });
  return order ? computed(() => sortedBy(found(), order)) : found;
}

export function liveRecord<T extends Identified>(
  collection: Collection<T>,
  meets: Condition<T>,
): Signal<T | undefined> {
  return computed(() => collection.findOne(meets));
}

const sameItems = <T>(a: readonly T[], b: readonly T[]): boolean =>
  a.length === b.length && a.every((item, at) => item === b[at]);
