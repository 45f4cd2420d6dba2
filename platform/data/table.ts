/*
 * Keeps records by `_id` and reports each write. The methods store first, then raise `version` and
 * call `onChange`, so listeners see the new state. As an update stores a new object, a cache keyed
 * by the record, as in `partFor`, needs no clearing.
 */
import { newId } from '../../model/rules/new-id';
import { withoutNulls } from '../../model/rules/without-nulls';

export interface Identified {
  _id: string;
}

/**
 * Works on each variant of a union separately, so a settings record keeps the fields of its own
 * name.
 */
type NewRecord<T> = T extends Identified ? Omit<T, '_id'> & Partial<Identified> : never;

/** An in-memory collection. Records are immutable: each change replaces a record with a new object. */
export class Table<T extends Identified> {
  private readonly records = new Map<string, T>();
  version = 0;

  constructor(
    readonly name: string,
    private readonly onChange: () => void,
  ) {}

  get(id: string | null | undefined): T | undefined {
    return id ? this.records.get(id) : undefined;
  }

  find(matches: (record: T) => unknown = () => true): T[] {
    // A new array in order of insertion, which callers may sort.
    return [...this.records.values()].filter(matches);
  }

  findOne(matches: (record: T) => unknown): T | undefined {
    for (const record of this.records.values()) if (matches(record)) return record;
    return undefined;
  }

  insert(record: NewRecord<T>): T {
    // An `_id` that is already taken replaces the old record without an error.
    const inserted = withoutNulls({ ...record, _id: record._id ?? newId() } as unknown as T);
    this.records.set(inserted._id, inserted);
    this.changed();
    return inserted;
  }

  /** Merges the change into the record. Does nothing if the id is unknown. */
  update(id: string, change: Partial<T> | ((record: T) => Partial<T>)): T | undefined {
    const record = this.records.get(id);
    if (!record) return undefined;
    // The merge is shallow: a change of `{ profile: { a: 1 } }` drops the other fields of
    // `profile`. Pass a function to build on the current ones.
    const updated = withoutNulls({ ...record, ...(typeof change === 'function' ? change(record) : change) });
    this.records.set(id, updated);
    this.changed();
    return updated;
  }

  remove(id: string): void {
    // An unknown id wakes no listener.
    if (this.records.delete(id)) this.changed();
  }

  private changed(): void {
    this.version++;
    this.onChange();
  }
}
