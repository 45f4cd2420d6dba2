export const isRecord = (value: unknown): value is object => {
  if (typeof value !== 'object' || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
};

const hasNulls = (value: unknown): boolean =>
  value === null ||
  (Array.isArray(value) ? value.some(hasNulls) : isRecord(value) && Object.values(value).some(hasNulls));

/** Removes null fields and list items at any depth. In records, null means the same as a missing field. */
export function withoutNulls<T>(value: T): T {
  // Most responses contain no nulls, and copying a large response is slow on phones.
  if (!hasNulls(value)) return value;
  if (Array.isArray(value)) return value.filter((item) => item !== null).map(withoutNulls) as T;
  if (!isRecord(value)) return value;
  const fields = Object.entries(value).filter(([, field]) => field !== null);
  return Object.fromEntries(fields.map(([key, field]) => [key, withoutNulls(field)])) as T;
}
