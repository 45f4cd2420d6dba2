/*
 * Merges values recursively by comparing two versions with their common origin. Records are merged
 * key by key, while list entries must first be paired with their origin, because their positions
 * may have shifted. Where both sides changed the same plain value, the edited one wins.
 */
import { isEqual } from '../ddp/ejson';

/** Applies the user's changes to the latest stored value, which another device may have changed. */
export function mergeChanges<T>(edited: T, before: T, latest: T): T {
  if (isEqual(edited, before)) return latest;
  if (Array.isArray(edited)) return ownEntries(edited, before as unknown[], latest as unknown[]) as T;
  const records = [edited, before, latest] as Record<string, unknown>[];
  // If one of the three is missing or a plain value, there is nothing to merge by key, and the
  // edit wins whole.
  if (!records.every((value) => value && typeof value === 'object')) return edited;
  return Object.fromEntries(
    Object.entries(edited as object).map(([name, value]) => [
      name,
      mergeChanges(value, records[1]![name], records[2]![name]),
    ]),
  ) as T;
}

/** Creates a function that returns the latest stored value, by default with the user's edits. */
export function mergeWhenSent<T>(edited: T, stored: () => T | undefined): (withEdits?: boolean) => T {
  const before = stored();
  const merged = () => (before ? mergeChanges(edited, before, stored() ?? before) : edited);
  return (withEdits = true) => (withEdits ? merged() : (stored() as T));
}

const isIn = (list: readonly unknown[]) => (entry: unknown) => list.some((other) => isEqual(entry, other));

function ownEntries(edited: unknown[], before: unknown[] = [], latest: unknown[] = []): unknown[] {
  // Both lists run parallel to `before`: index `at` is the same original entry in each, and
  // undefined marks a deletion.
  const [own, others] = [currentVersions(before, edited), currentVersions(before, latest)];
  const kept = edited.flatMap((entry) => {
    const at = own.indexOf(entry);
    if (at < 0) return [entry];
    if (others[at] !== undefined) return [mergeChanges(entry, before[at], others[at])];
    // The other side deleted this entry. It goes unless the user has changed it, as an edit
    // outweighs a deletion.
    return isEqual(entry, before[at]) ? [] : [entry];
  });
  const added = latest.filter((entry) => {
    const at = others.indexOf(entry);
    // An entry that the user deleted comes back if the other side changed it. Otherwise only
    // entries new in `latest` are added.
    return !isIn([...before, ...edited])(entry) && (at < 0 || own[at] === undefined);
  });
  return [...kept, ...added];
}

/** Returns the current version of each entry in `before`, or undefined if the entry was deleted. */
export function currentVersions(before: readonly unknown[], list: readonly unknown[]): unknown[] {
  const added = list.filter((entry) => !isIn(before)(entry));
  return before.map((entry) => {
    const same = list.find((other) => isEqual(entry, other));
    if (same !== undefined) return same;
    const at = added.findIndex((other) => isAlike(entry, other));
    // Taking the match out of `added` keeps two original entries from claiming the same one.
    return at < 0 ? undefined : added.splice(at, 1)[0];
  });
}

/**
 * One shared property is enough, but an empty one doesn't count, or two entries with blank titles
 * would match.
 */
const isAlike = (one: unknown, other: unknown): boolean =>
  [one, other].every((value) => value && typeof value === 'object') &&
  Object.entries(one as object).some(
    ([name, value]) => !!value && isEqual(value, (other as Record<string, unknown>)[name]),
  );
