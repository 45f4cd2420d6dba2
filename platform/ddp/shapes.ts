import { PlatformError } from '../../model/ddp/messages';
import { isSum } from '../../model/rules/prices';
import { WebsiteRegex } from '../../model/tables/limits';

/** Takes over a value that came from outside, or refuses it. */
export type Shape<T> = (value: unknown) => T;
export type ShapeOf<Taken> = Taken extends Shape<infer T> ? T : never;

const MAX_TEXT_LENGTH = 10_000;
const MAX_HTML_LENGTH = 1_000_000;
const MAX_LIST_LENGTH = 1000;

export const MEGABYTE = 1024 * 1024;

/** More than any screen sends, and few enough for whatever a handler does with them. */
const MESSAGE = { text: 20_000, list: 10_000, all: MEGABYTE, levels: 50 };

export const refused = (details?: string) => new PlatformError(400, 'Există erori în formular!', details);

const when =
  <T>(isTaken: (value: unknown) => boolean): Shape<T> =>
  (value) => {
    if (!isTaken(value)) throw refused();
    return value as T;
  };

/** A text on one line, as logs and names need it. */
export const oneLine = (value: string): string => value.replace(/[\p{Cc}\s]+/gu, ' ').trim();

/** A text of at most so many characters. Those that nobody sees, but for tabs and ends of lines, stay outside. */
export const text =
  (most = MAX_TEXT_LENGTH): Shape<string> =>
  (value) => {
    if (typeof value !== 'string' || value.length > most) throw refused();
    return value.replace(/[^\P{Cc}\t\n\r]/gu, '');
  };

/** A text that says something. */
export const filledText =
  (most = MAX_TEXT_LENGTH): Shape<string> =>
  (value) => {
    const taken = text(most)(value);
    if (!taken.trim()) throw refused();
    return taken;
  };

/** A text that has one line, such as a name. It may be empty. */
export const line = (most = 100): Shape<string> => {
  const taken = text(most);
  return (value) => oneLine(taken(value));
};

/** The same words on one line, without links that mail programs open, or marks that turn the reading direction. */
export const unlinked = (value: string): string =>
  oneLine(
    value
      .replace(/\p{Bidi_Control}/gu, '')
      .replaceAll('://', ' ')
      .replace(/\.(?=\p{L}{2})/gu, '. '),
  );

/** The name of a person, as others read it in messages. It may be empty. */
export const personName = (most?: number): Shape<string> => {
  const taken = line(most);
  return (value) => unlinked(taken(value));
};

/** A text of this form. */
export const matching = (form: RegExp): Shape<string> =>
  when((value) => typeof value === 'string' && form.test(value));

export const isLink = (address: string): boolean => new RegExp(`^(?:${WebsiteRegex})$`).test(address);

/** An address that pages link to. */
export const link: Shape<string> = (value) => {
  const address = text()(value);
  if (!isLink(address)) throw refused();
  return address;
};

/** The HTML of a whole page. */
export const html = text(MAX_HTML_LENGTH);

/** The content of a file of at most so many bytes, which came in Base64 within a call. */
export const fileContent =
  (most: number): Shape<Buffer> =>
  (value) => {
    const bytes = Buffer.from(typeof value === 'string' ? value : '', 'base64');
    if (!bytes.length || bytes.length > most) throw new PlatformError(400, 'Fișierul nu poate fi acceptat');
    return bytes;
  };

/** A number within the limits, both included. */
export const number = (least = 0, most = Number.MAX_SAFE_INTEGER): Shape<number> =>
  when((value) => typeof value === 'number' && value >= least && value <= most);

/** How many there are of something. */
export const positiveInteger: Shape<number> = when(
  (value) => Number.isSafeInteger(value) && Number(value) > 0,
);

/** Lei and bani. */
export const leiAmount =
  (least = 0, most?: number): Shape<number> =>
  (value) => {
    if (!isSum(value)) throw refused();
    return number(least, most)(value);
  };

export const bool: Shape<boolean> = when((value) => typeof value === 'boolean');

export const date: Shape<Date> = when((value) => value instanceof Date && !isNaN(value.getTime()));

export const oneOf = <const T>(values: readonly T[]): Shape<T> =>
  when((value) => (values as readonly unknown[]).includes(value));

/** What the client sends and nothing here needs. */
export const unused: Shape<undefined> = () => undefined;

/** Null says as little as nothing. */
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

/** Of a record that the client hands on as it got it, what is of use here. */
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

/** A record with these fields, of which some may be absent, and no others: they would get lost unseen. */
export const record = <Fields extends Record<string, Shape<unknown>>>(
  fields: Fields,
): Shape<{ [Name in keyof Fields]: ShapeOf<Fields[Name]> }> => {
  const taken = partOf(fields);
  return (value) => {
    const unknown = Object.keys(value ?? {}).find((name) => !Object.hasOwn(fields, name));
    if (unknown !== undefined) throw refused(`'${unknown}' is unknown`);
    return taken(value);
  };
};

/**
 * Whether a message is no larger than one can be: each of its texts and lists has a longest length, and so has all of it
 * together, whatever its handler makes of it. Files come as a text in Base64.
 */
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
