/**
 * Copies the listed fields into a new object; a field that the record lacks becomes a key with the
 * value undefined.
 */
export const pick = <T extends object, K extends keyof T>(record: T, fields: readonly K[]) =>
  Object.fromEntries(fields.map((field) => [field, record[field]])) as Pick<T, K>;
