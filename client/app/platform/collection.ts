import { computed, Signal, signal } from '@angular/core';
import { Context } from 'mingo/core';
import * as queryOperators from 'mingo/operators/query';
import { Query } from 'mingo/query';

export interface Identified {
  _id: string;
}

/** Equality on fields and dotted paths, and the usual operators ($in, $ne, $gte, $or, $regex, …). */
export type Selector = Record<string, unknown>;

export interface QueryOptions {
  /** Dotted paths with 1 for ascending and -1 for descending order. */
  sort?: Record<string, 1 | -1>;
  skip?: number;
  limit?: number;
}

/** The operators of selectors alone: the library's other ones would weigh on the first load. */
const context = Context.init({ query: queryOperators });

type Matcher<T> = (records: ReadonlyMap<string, T>) => T[];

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

  /** The first record that matches, looked up once. */
  findOne(selector: Selector): T | undefined {
    return this.select(matcher(selector))[0];
  }

  select(matches: Matcher<T>, { sort, skip = 0, limit = Infinity }: QueryOptions = {}): T[] {
    this.version();
    const matching = matches(this.records);
    const found = sort ? sorted(matching, sort) : matching;
    return skip || limit < found.length ? found.slice(skip, skip + limit) : found;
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

/** The records that match, live: the signal changes only when one of them does. */
export function liveQuery<T extends Identified>(
  collection: Collection<T>,
  selector: () => Selector = () => ({}),
  options: () => QueryOptions = () => ({}),
): Signal<readonly T[]> {
  const matches = computed(() => matcher<T>(selector()));
  return computed(() => collection.select(matches(), options()), { equal: sameItems });
}

/** The first record that matches, live. */
export function liveRecord<T extends Identified>(
  collection: Collection<T>,
  selector: () => Selector,
): Signal<T | undefined> {
  const records = liveQuery(collection, selector);
  return computed(() => records()[0]);
}

/**
 * Tests each version of a record once, so that a change of one record among thousands costs one test.
 * A selector with an id looks at that record alone.
 */
function matcher<T extends Identified>(selector: Selector): Matcher<T> {
  const query = new Query(selector, { context });
  const { _id } = selector;
  if (typeof _id === 'string') {
    return (records) =>
      [records.get(_id)].filter((record) => !!record && query.test(record as Selector)) as T[];
  }
  const tested = new WeakMap<T, boolean>();
  const matches = (record: T): boolean => {
    let answer = tested.get(record);
    if (answer === undefined) tested.set(record, (answer = query.test(record as Selector)));
    return answer;
  };
  return (records) => [...records.values()].filter(matches);
}

const sameItems = <T>(a: readonly T[], b: readonly T[]): boolean =>
  a.length === b.length && a.every((item, at) => item === b[at]);

type SortKey = string | number | undefined;

function sortKey(record: unknown, path: readonly string[]): SortKey {
  const value = path.reduce<unknown>((part, key) => (part as Selector | undefined)?.[key], record);
  return value instanceof Date ? value.getTime() : ((value as SortKey | null) ?? undefined);
}

/** What has no value comes first. The keys are read once, not at every comparison. */
function sorted<T>(records: readonly T[], sort: Record<string, 1 | -1>): T[] {
  const paths = Object.keys(sort).map((path) => path.split('.'));
  const directions = Object.values(sort);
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
