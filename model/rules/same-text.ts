const letters = (text: string) => text.replace(/[\p{Cc}\s]+/gu, '');

/** Compares texts without whitespace and control characters, because the server may have removed some. */
export const isSameText = (a: string | null | undefined, b: string | null | undefined): boolean =>
  letters(a ?? '') === letters(b ?? '');

/**
 * Returns true if `stored` contains all values of `sent`. Missing fields equal empty texts. A picture is sent as a data
 * URL and stored under another URL, so it counts as stored if the URL differs from the one in `before`.
 */
export const isPartOf = (sent: unknown, stored: unknown, before: unknown): boolean => {
  if (sent instanceof Object && !(sent instanceof Date)) {
    // An array's own properties include its `length`.
    return Object.getOwnPropertyNames(sent).every((name) =>
      isPartOf(
        ...([sent, stored, before].map((value) => Object(value)[name]) as [unknown, unknown, unknown]),
      ),
    );
  }
  return String(sent).startsWith('data:')
    ? stored !== before
    : isSameText(String(sent ?? ''), String(stored ?? ''));
};
