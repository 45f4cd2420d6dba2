export const isRecord = (value: unknown): value is object => {
  if (typeof value !== 'object' || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
};

const hasNulls = (value: unknown): boolean =>
  value === null ||
  (Array.isArray(value) ? value.some(hasNulls) : isRecord(value) && Object.values(value).some(hasNulls));

/** In records a null says the same as a missing field. Whoever reads them meets only the latter, at any depth. */
export function withoutNulls<T>(value: T): T {
  // Most have none, and large answers keep phones busy.
  if (!hasNulls(value)) return value;
  if (Array.isArray(value)) return value.filter((item) => item !== null).map(withoutNulls) as T;
  if (!isRecord(value)) return value;
  const fields = Object.entries(value).filter(([, field]) => field !== null);
  return Object.fromEntries(fields.map(([key, field]) => [key, withoutNulls(field)])) as T;
}
