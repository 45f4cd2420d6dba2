import { isEqual } from '../ddp/ejson';

/**
 * What a user has edited, with only the user's own changes in it: where it still says what it said before, the latest
 * stored value stands, perhaps saved from another device. To a list, what others have added comes along, and what they
 * have removed goes.
 */
export function ownChanges<T>(edited: T, before: T, latest: T): T {
  if (isEqual(edited, before)) return latest;
  if (Array.isArray(edited)) return ownEntries(edited, before as unknown[], latest as unknown[]) as T;
  const records = [edited, before, latest] as Record<string, unknown>[];
  if (!records.every((value) => value && typeof value === 'object')) return edited;
  return Object.fromEntries(
    Object.entries(edited as object).map(([name, value]) => [
      name,
      ownChanges(value, records[1]![name], records[2]![name]),
    ]),
  ) as T;
}

function ownEntries(edited: unknown[], before: unknown[] = [], latest: unknown[] = []): unknown[] {
  const isIn = (list: unknown[]) => (entry: unknown) => list.some((other) => isEqual(entry, other));
  const own = edited.filter((entry) => !isIn(before)(entry) || isIn(latest)(entry));
  return [...own, ...latest.filter((entry) => !isIn(before)(entry) && !isIn(edited)(entry))];
}
