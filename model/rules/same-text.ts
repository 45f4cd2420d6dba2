const letters = (text: string) => text.replace(/[\p{Cc}\s]+/gu, '');

/** Compares texts without whitespace and control characters, because the server may have removed some. */
export const isSameText = (a: string | null | undefined, b: string | null | undefined): boolean =>
  letters(a ?? '') === letters(b ?? '');

/** Returns true if `stored` contains all values of `sent`. Missing fields equal empty texts. */
export const isPartOf = (sent: unknown, stored: unknown): boolean =>
  sent instanceof Object && !(sent instanceof Date)
    ? // An array's own properties include its `length`.
      Object.getOwnPropertyNames(sent).every((name) => isPartOf(Object(sent)[name], Object(stored)[name]))
    : isSameText(String(sent ?? ''), String(stored ?? ''));
