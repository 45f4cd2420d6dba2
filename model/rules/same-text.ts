const letters = (text: string) => text.replace(/[\p{Cc}\s]+/gu, '');

/** Compares texts without whitespace and control characters, because the server may have removed some. */
export const isSameText = (a: string | null | undefined, b: string | null | undefined): boolean =>
  letters(a ?? '') === letters(b ?? '');

/** Whether all that was sent is stored. The platform drops empty fields, and adds some of its own. */
export const isStoredAs = (sent: unknown, stored: unknown): boolean =>
  sent instanceof Object && !(sent instanceof Date)
    ? // The names of an array include its length.
      Object.getOwnPropertyNames(sent).every((name) => isStoredAs(Object(sent)[name], Object(stored)[name]))
    : isSameText(String(sent ?? ''), String(stored ?? ''));
