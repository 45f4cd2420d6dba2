import { isEqual } from '../ddp/ejson';

/**
 * What a user has edited, with only the user's own changes in it: where it still says what it said before, the latest
 * stored value stands, perhaps saved from another device. Lists count as one value.
 */
export function ownChanges<T>(edited: T, before: T, latest: T): T {
  if (isEqual(edited, before)) return latest;
  const records = [edited, before, latest] as Record<string, unknown>[];
  if (!records.every((value) => value && typeof value === 'object' && !Array.isArray(value))) return edited;
  return Object.fromEntries(
    Object.entries(edited as object).map(([name, value]) => [
      name,
      ownChanges(value, records[1]![name], records[2]![name]),
    ]),
  ) as T;
}
