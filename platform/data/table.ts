import { newId } from '../../model/rules/new-id';
import { withoutNulls } from '../../model/rules/without-nulls';

export interface Identified {
  _id: string;
}

/** A record that gets its id now, if it doesn't bring one. */
type NewRecord<T> = T extends Identified ? Omit<T, '_id'> & Partial<Identified> : never;

/** One collection, held in memory. Records are immutable: a change puts a new version in place. */
export class Table<T extends Identified> {
  private readonly records = new Map<string, T>();
  /** Counts the changes. */
  version = 0;

  constructor(
    /** The collection's name on the wire. */
    readonly name: string,
    private readonly tellChange: () => void,
  ) {}

  get(id: string | null | undefined): T | undefined {
    return id ? this.records.get(id) : undefined;
  }

  /** The matching records in the order of their insertion. */
  find(matches: (record: T) => unknown = () => true): T[] {
    return [...this.records.values()].filter(matches);
  }

  findOne(matches: (record: T) => unknown): T | undefined {
    for (const record of this.records.values()) if (matches(record)) return record;
    return undefined;
  }

  insert(record: NewRecord<T>): T {
    const inserted = withoutNulls({ ...record, _id: record._id ?? newId() } as unknown as T);
    this.records.set(inserted._id, inserted);
    this.changed();
    return inserted;
  }

  /** Lays the changes over the record; does nothing when there is none. */
  update(id: string, change: Partial<T> | ((record: T) => Partial<T>)): T | undefined {
    const record = this.records.get(id);
    if (!record) return undefined;
    const updated = withoutNulls({ ...record, ...(typeof change === 'function' ? change(record) : change) });
    this.records.set(id, updated);
    this.changed();
    return updated;
  }

  remove(id: string): void {
    if (this.records.delete(id)) this.changed();
  }

  private changed(): void {
    this.version++;
    this.tellChange();
  }
}
