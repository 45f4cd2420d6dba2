/** DDP's extended JSON encodes dates, binary data and non-finite numbers as objects like `{ $date: 5 }`. */
type Json = null | boolean | number | string | Json[] | { [key: string]: Json };

const marks = ['$date', '$binary', '$InfNaN', '$escape'];
/**
 * Only a single-key object counts as marked: `{ $date: 5 }` does, `{ $date: 5, x: 1 }` is an
 * ordinary record.
 */
const looksMarked = (value: object): boolean => {
  const keys = Object.keys(value);
  return keys.length === 1 && marks.includes(keys[0]!);
};

function encode(value: unknown): Json {
  if (value === null || value === undefined) return null;
  if (typeof value === 'number' && !Number.isFinite(value)) {
    // Infinity becomes 1, -Infinity -1 and NaN 0. NaN needs its own case because Math.sign(NaN) is
    // NaN, which JSON would write as null.
    return { $InfNaN: Number.isNaN(value) ? 0 : Math.sign(value) };
  }
  if (typeof value !== 'object') return value as Json;
  if (value instanceof Date) return { $date: value.getTime() };
  if (value instanceof Uint8Array) return { $binary: toBase64(value) };
  if (Array.isArray(value)) return value.map(encode);
  // Undefined fields are dropped, whereas undefined array items become null, so that later items
  // keep their index.
  const fields = Object.fromEntries(
    Object.entries(value)
      .filter(([, field]) => field !== undefined)
      .map(([key, field]) => [key, encode(field)]),
  );
  // Tested after undefined fields are gone: `{ $date: 5, x: undefined }` shrinks to `{ $date: 5 }`
  // and would be read back as a date without the wrapper.
  return looksMarked(fields) ? { $escape: fields } : fields;
}

/** Changes the parsed JSON in place, because copying large responses is slow on phones. */
function decode(value: Json): unknown {
  if (value === null || typeof value !== 'object') return value;
  if (Array.isArray(value) || !looksMarked(value)) return decodeFields(value);
  if ('$date' in value) return new Date(value['$date'] as number);
  if ('$binary' in value) return fromBase64(value['$binary'] as string);
  if ('$InfNaN' in value) return value['$InfNaN'] === 0 ? NaN : (value['$InfNaN'] as number) * Infinity;
  // The escaped record goes straight to decodeFields, because decode would take its single key for
  // a mark again.
  return decodeFields(value['$escape'] as object);
}

function decodeFields(value: object): object {
  const fields = value as Record<string, unknown>;
  // Works for arrays too, whose keys are their indexes.
  for (const key of Object.keys(fields)) {
    const field = fields[key];
    if (typeof field === 'object') fields[key] = decode(field as Json);
  }
  return value;
}

export const toBase64 = (bytes: Uint8Array): string => {
  let text = '';
  // Spreading passes each byte as an argument, and engines limit how many a call can take, so the
  // bytes go in blocks of 32768.
  for (let at = 0; at < bytes.length; at += 0x8000) {
    text += String.fromCharCode(...bytes.subarray(at, at + 0x8000));
  }
  return btoa(text);
};
export const fromBase64 = (text: string): Uint8Array => Uint8Array.from(atob(text), (c) => c.charCodeAt(0));

export const stringify = (value: unknown): string => JSON.stringify(encode(value));
export const parse = (text: string): unknown => decode(JSON.parse(text) as Json);

/** Compares records deeply. A missing field equals an undefined field. */
export function isEqual(a: unknown, b: unknown): boolean {
  // Object.is makes NaN equal to itself, but tells 0 from -0.
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  if (a instanceof Date || b instanceof Date) {
    return a instanceof Date && b instanceof Date && a.getTime() === b.getTime();
  }
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  const [left, right] = [a as Record<string, unknown>, b as Record<string, unknown>];
  // The keys of both sides are merged, so a field found only on the right is compared too, against
  // undefined.
  return [...new Set([...Object.keys(left), ...Object.keys(right)])].every((key) =>
    isEqual(left[key], right[key]),
  );
}
