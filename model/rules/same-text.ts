const letters = (text: string) => text.replace(/[\p{Cc}\s]+/gu, '');

/** Compares texts without whitespace and control characters, because the server may have removed some. */
export const isSameText = (a: string | null | undefined, b: string | null | undefined): boolean =>
  letters(a ?? '') === letters(b ?? '');

/**
 * Returns true if `stored` contains all values of `sent`. Missing fields equal empty texts. A picture that was sent as a
 * data URL is stored under another URL, so it only has to differ from the picture in `before`.
 */
export const isPartOf = (sent: unknown, stored: unknown, before: unknown): boolean => {
  const [value, now, old] = [sent, stored, before].map(Object);
  // An array's own properties include its `length`.
  if (sent instanceof Object && !(sent instanceof Date))
    return Object.getOwnPropertyNames(sent).every((name) => isPartOf(value[name], now[name], old[name]));
  return /^data:image\//.test(value)
    ? stored !== before
    : isSameText(String(sent ?? ''), String(stored ?? ''));
};
