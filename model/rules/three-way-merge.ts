import { isEqual } from '../ddp/ejson';

/**
 * What a user has edited, with only the user's own changes in it: where it still says what it said before, the latest
 * stored value stands, perhaps saved from another device. To a list, what others have added comes along, what they have
 * removed goes, and an entry that both have changed has the changes of both.
 */
export function mergeChanges<T>(edited: T, before: T, latest: T): T {
  if (isEqual(edited, before)) return latest;
  if (Array.isArray(edited)) return ownEntries(edited, before as unknown[], latest as unknown[]) as T;
  const records = [edited, before, latest] as Record<string, unknown>[];
  if (!records.every((value) => value && typeof value === 'object')) return edited;
  return Object.fromEntries(
    Object.entries(edited as object).map(([name, value]) => [
      name,
      mergeChanges(value, records[1]![name], records[2]![name]),
    ]),
  ) as T;
}

/**
 * The same for values that have followed their record until now, for a call that may have to wait: asked as it leaves, it
 * knows what others have saved meanwhile.
 */
export function mergeWhenSent<T>(edited: T, stored: () => T | undefined): () => T {
  const before = stored();
  return () => (before ? mergeChanges(edited, before, stored() ?? before) : edited);
}

const isIn = (list: readonly unknown[]) => (entry: unknown) => list.some((other) => isEqual(entry, other));

function ownEntries(edited: unknown[], before: unknown[] = [], latest: unknown[] = []): unknown[] {
  const [own, others] = [presentForms(before, edited), presentForms(before, latest)];
  const kept = edited.flatMap((entry) => {
    const at = own.indexOf(entry);
    if (at < 0) return [entry];
    if (others[at] !== undefined) return [mergeChanges(entry, before[at], others[at])];
    return isEqual(entry, before[at]) ? [] : [entry];
  });
  const added = latest.filter((entry) => {
    const at = others.indexOf(entry);
    return !isIn([...before, ...edited])(entry) && (at < 0 || own[at] === undefined);
  });
  return [...kept, ...added];
}

/** What each entry has become in a list: one that is gone is the new one that has something in common with it. */
export function presentForms(before: readonly unknown[], list: readonly unknown[]): unknown[] {
  const added = list.filter((entry) => !isIn(before)(entry));
  return before.map((entry) => {
    const same = list.find((other) => isEqual(entry, other));
    if (same !== undefined) return same;
    const at = added.findIndex((other) => isAlike(entry, other));
    return at < 0 ? undefined : added.splice(at, 1)[0];
  });
}

const isAlike = (one: unknown, other: unknown): boolean =>
  [one, other].every((value) => value && typeof value === 'object') &&
  Object.entries(one as object).some(
    ([name, value]) => !!value && isEqual(value, (other as Record<string, unknown>)[name]),
  );
