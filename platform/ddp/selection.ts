/*
 * Runs a subscription's handler, reduces the records it returns to what the caller may read, and
 * notes the version of every table read on the way. Those versions later tell whether the result
 * still holds or the handler must run again. The results of several subscriptions are then joined
 * into one view per client.
 */
import type { Fields } from '../../model/ddp/messages';
import { isRecord } from '../../model/rules/without-nulls';
import type { Tables } from '../data/data';
import { Identified, Table } from '../data/table';
import { visiblePart } from '../data/visible';
import type { RequestContext, Outlined, Published } from './handlers';

/** Records as a client sees them: collection name → id → fields. */
export type Records = Map<string, Map<string, Fields>>;

export interface Selection {
  records: Records;
  userId: RequestContext['userId'];
  user: RequestContext['user'];
  versions: ReadonlyMap<Table<Identified>, number>;
}

/**
 * `user` is compared by identity, so another object for the same user also makes the selection
 * outdated.
 */
export const isUpToDate = (selection: Selection | undefined, { userId, user }: RequestContext): boolean =>
  !!selection &&
  selection.userId === userId &&
  selection.user === user &&
  [...selection.versions].every(([table, version]) => table.version === version);

export function selection(call: RequestContext, publish: (call: RequestContext) => Published): Selection {
  const versions = new Map<Table<Identified>, number>();
  // Notes a table's version as soon as it is taken from the context. `visiblePart` gets the same
  // proxy, so tables that only decide about visibility count too.
  const reader = new Proxy(call, {
    get(target, name) {
      const value: unknown = Reflect.get(target, name);
      if (value instanceof Table) versions.set(value, value.version);
      return value;
    },
  });
  const published = publish(reader);
  const records: Records = new Map();
  for (const table of Object.keys(published) as (keyof Tables)[]) {
    const selected = published[table] as readonly Identified[] | Outlined<Identified>;
    const [found, part] = 'part' in selected ? [selected.records, selected.part] : [selected];
    const shown = new Map<string, Fields>();
    for (const record of found) {
      const visible = visiblePart(reader, table, record);
      // `part` gets the reduced record, not the stored one.
      if (visible) shown.set(record._id, part ? (part(visible as never) as Fields) : visible);
    }
    records.set(call[table].name, shown);
  }
  return { records, userId: call.userId, user: call.user, versions };
}

export function joined(selections: readonly Selection[]): Records {
  const all: Records = new Map();
  for (const { records } of selections) {
    for (const [collection, selected] of records) {
      const shown = all.get(collection) ?? new Map<string, Fields>();
      all.set(collection, shown);
      for (const [id, part] of selected) shown.set(id, joinedParts(shown.get(id), part) as Fields);
    }
  }
  return all;
}

function joinedParts(one: unknown, other: unknown): unknown {
  // Returns the same object where nothing needs joining, which lets `sendChanges` skip unchanged
  // records by identity.
  if (one === other || one === undefined) return other;
  // Of two plain values the later one wins, unless it is null or undefined.
  if (!isRecord(one) || !isRecord(other)) return other ?? one;
  const [left, right] = [one as Fields, other as Fields];
  const names = Object.keys({ ...left, ...right });
  return Object.fromEntries(names.map((name) => [name, joinedParts(left[name], right[name])]));
}
