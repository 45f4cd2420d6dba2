import { PlatformError } from '../../model/ddp/messages';
import { isMoneyAmount } from '../../model/rules/prices';
import { WebsiteRegex } from '../../model/tables/limits';

/** Checks and cleans a value that a client sent. Throws if the value is invalid. */
export type Shape<T> = (value: unknown) => T;
export type ShapeOf<Taken> = Taken extends Shape<infer T> ? T : never;

const MAX_TEXT_LENGTH = 10_000;
const MAX_HTML_LENGTH = 1_000_000;
const MAX_LIST_LENGTH = 1000;

export const MEGABYTE = 1024 * 1024;

const MESSAGE = { text: 20_000, list: 10_000, all: MEGABYTE, levels: 50 };

export const refused = (details?: string) => new PlatformError(400, 'Există erori în formular!', details);

const when =
  <T>(isTaken: (value: unknown) => boolean): Shape<T> =>
  (value) => {
    if (!isTaken(value)) throw refused();
    return value as T;
  };

export const oneLine = (value: string): string => value.replace(/[\p{Cc}\s]+/gu, ' ').trim();

/** Accepts a text up to this length, and removes control characters except tabs and line breaks. */
export const text =
  (most = MAX_TEXT_LENGTH): Shape<string> =>
  (value) => {
    if (typeof value !== 'string' || value.length > most) throw refused();
    return value.replace(/[^\P{Cc}\t\n\r]/gu, '');
  };

export const filledText =
  (most = MAX_TEXT_LENGTH): Shape<string> =>
  (value) => {
    const taken = text(most)(value);
    if (!taken.trim()) throw refused();
    return taken;
  };

/** Accepts a short text, which may be empty, and puts it on one line. */
export const line = (most = 100): Shape<string> => {
  const taken = text(most);
  return (value) => oneLine(taken(value));
};

/** Puts a text on one line, breaks up its links, and removes characters that control the direction of text. */
export const unlinked = (value: string): string =>
  oneLine(
    value
      .replace(/\p{Bidi_Control}/gu, '')
      .replaceAll('://', ' ')
      .replace(/\.(?=\p{L}{2})/gu, '. '),
  );

/** Accepts a person's name, which may be empty. Links are broken up, because names appear in e-mails to others. */
export const personName = (most?: number): Shape<string> => {
  const taken = line(most);
  return (value) => unlinked(taken(value));
};

export const matching = (form: RegExp): Shape<string> =>
  when((value) => typeof value === 'string' && form.test(value));

export const isLink = (address: string): boolean => new RegExp(`^(?:${WebsiteRegex})$`).test(address);

export const link: Shape<string> = (value) => {
  const address = text()(value);
  if (!isLink(address)) throw refused();
  return address;
};

export const html = text(MAX_HTML_LENGTH);

/** Accepts a file in Base64 up to this number of bytes, and returns its content. */
export const fileContent =
  (most: number): Shape<Buffer> =>
  (value) => {
    const bytes = Buffer.from(typeof value === 'string' ? value : '', 'base64');
    if (!bytes.length || bytes.length > most) throw new PlatformError(400, 'Fișierul nu poate fi acceptat');
    return bytes;
  };

export const number = (least = 0, most = Number.MAX_SAFE_INTEGER): Shape<number> =>
  when((value) => typeof value === 'number' && value >= least && value <= most);

export const positiveInteger: Shape<number> = when(
  (value) => Number.isSafeInteger(value) && Number(value) > 0,
);

export const leiAmount =
  (least = 0, most?: number): Shape<number> =>
  (value) => {
    if (!isMoneyAmount(value)) throw refused();
    return number(least, most)(value);
  };

export const bool: Shape<boolean> = when((value) => typeof value === 'boolean');

export const date: Shape<Date> = when((value) => value instanceof Date && !isNaN(value.getTime()));

export const oneOf = <const T>(values: readonly T[]): Shape<T> =>
  when((value) => (values as readonly unknown[]).includes(value));

/** Accepts any value and returns undefined, for fields that this platform doesn't need. */
export const unused: Shape<undefined> = () => undefined;

export const optional =
  <T>(shape: Shape<T>): Shape<T | undefined> =>
  (value) =>
    value === null || value === undefined ? undefined : shape(value);

export const list =
  <T>(item: Shape<T>, most = MAX_LIST_LENGTH): Shape<T[]> =>
  (value) => {
    if (!Array.isArray(value) || value.length > most) throw refused();
    return value.map(item);
  };

export const partOf =
  <Fields extends Record<string, Shape<unknown>>>(
    fields: Fields,
  ): Shape<{ [Name in keyof Fields]: ShapeOf<Fields[Name]> }> =>
  (value) => {
    if (typeof value !== 'object' || value === null) throw refused();
    const taken = Object.entries(fields).map(([name, shape]) => [
      name,
      shape(Object.hasOwn(value, name) ? (value as Record<string, unknown>)[name] : undefined),
    ]);
    return Object.fromEntries(taken) as { [Name in keyof Fields]: ShapeOf<Fields[Name]> };
  };

/** Accepts a record with these fields only. Unknown fields are refused, because they would get lost unnoticed. */
export const record = <Fields extends Record<string, Shape<unknown>>>(
  fields: Fields,
): Shape<{ [Name in keyof Fields]: ShapeOf<Fields[Name]> }> => {
  const taken = partOf(fields);
  return (value) => {
    const names = typeof value === 'object' ? Object.keys(value ?? {}) : [];
    const unknown = names.find((name) => !Object.hasOwn(fields, name));
    if (unknown !== undefined) throw refused(`'${unknown}' is unknown`);
    return taken(value);
  };
};

/** True if the message is within the limits of `MESSAGE`. With `holdsFile`, its texts may have any length. */
export function isWithinLimits(message: unknown, holdsFile = false): boolean {
  const longestText = holdsFile ? Infinity : MESSAGE.text;
  let left = holdsFile ? Infinity : MESSAGE.all;
  const isTaken = (part: unknown, levels: number): boolean => {
    if (typeof part === 'string') return part.length <= longestText && (left -= part.length) >= 0;
    if (typeof part !== 'object' || part === null) return true;
    const { length } = Array.isArray(part) || part instanceof Uint8Array ? part : Object.keys(part);
    left -= length;
    if (!levels || length > MESSAGE.list || left < 0) return false;
    return Object.entries(part).every(([name, field]) => isTaken(name, 0) && isTaken(field, levels - 1));
  };
  return isTaken(message, MESSAGE.levels);
}
