import { computed, Signal, signal, untracked } from '@angular/core';
import { sortedBy, SortOrder } from '@model/rules/sort-order';

export interface Identified {
  _id: string;
}

/** What a query looks for. Signals that it reads are followed. */
export type Condition<T> = (record: T) => unknown;

const REMEMBERED_CHANGES = 100;

/**
 * The local copy of one of the server's collections. Only the platform connection writes it; screens read
 * it through `liveQuery` and `liveRecord`. Records are never changed in place: a new version of a record
 * is a new object, so an unchanged reference means an unchanged record.
 */
export class Collection<T extends Identified> {
  private readonly records = new Map<string, T>();
  /** Counts the changes. */
  readonly version = signal(0);
  private readonly latest: string[] = [];

  constructor(readonly name: string) {}

  /** Read inside a computed signal, the answer follows the collection. */
  get(id: string | null | undefined): T | undefined {
    this.version();
    return id ? this.records.get(id) : undefined;
  }

  findOne(meets: Condition<T>): T | undefined {
    return first(this.all(), meets);
  }

  /** The records in the order of their arrival. */
  all(): IterableIterator<T> {
    this.version();
    return this.records.values();
  }

  ids(): IterableIterator<string> {
    return this.records.keys();
  }

  /** Puts a new version of a record in place, or removes it. */
  write(id: string, record: T | undefined): void {
    if (record) this.records.set(id, record);
    else this.records.delete(id);
    this.latest.push(id);
    if (this.latest.length > 2 * REMEMBERED_CHANGES) this.latest.splice(0, REMEMBERED_CHANGES);
    this.version.update((version) => version + 1);
  }

  /** The ids of the records written since then, unless there were too many. */
  changesSince(version: number): readonly string[] | undefined {
    const number = this.version() - version;
    return number > REMEMBERED_CHANGES ? undefined : this.latest.slice(this.latest.length - number);
  }
}

/** The records that meet the condition, live: the signal changes only when one of them does. */
export function liveQuery<T extends Identified>(
  collection: Collection<T>,
  meets: Condition<T> = () => true,
  order?: SortOrder<T>,
): Signal<readonly T[]> {
  const found = live(collection, meets, (records) => [...records].filter(meets));
  return order ? computed(() => sortedBy(found(), order)) : found;
}

/** The first record that meets the condition, live. */
export function liveRecord<T extends Identified>(
  collection: Collection<T>,
  meets: Condition<T>,
): Signal<T | undefined> {
  const found = live(collection, meets, (records) => {
    const record = first(records, meets);
    return record ? [record] : [];
  });
  return computed(() => found()[0]);
}

/**
 * What the search finds, live. It runs again only when a changed record belongs, or belonged, to what it finds, or
 * when a signal that the condition reads has changed.
 */
function live<T extends Identified>(
  collection: Collection<T>,
  meets: Condition<T>,
  search: (records: Iterable<T>) => readonly T[],
): Signal<readonly T[]> {
  const begin = () =>
    computed(() => {
      const found = search(untracked(() => collection.all()));
      return { found, ids: new Set(found.map(({ _id }) => _id)), version: untracked(collection.version) };
    });
  let latest = begin();
  return computed(
    () => {
      const { ids, version } = latest();
      const belongs = (id: string) => {
        const record = collection.get(id);
        return ids.has(id) || (record && meets(record));
      };
      // Each record that has changed is asked every time, so that its signals stay followed.
      const changes = collection.changesSince(version);
      if (!changes || changes.some(belongs)) latest = begin();
      return latest().found;
    },
    { equal: sameItems },
  );
}

function first<T>(records: Iterable<T>, meets: Condition<T>): T | undefined {
  for (const record of records) if (meets(record)) return record;
  return undefined;
}

const sameItems = <T>(a: readonly T[], b: readonly T[]): boolean =>
  a.length === b.length && a.every((item, at) => item === b[at]);
