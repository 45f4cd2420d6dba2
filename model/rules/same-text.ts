const letters = (text: string) => text.replace(/[\p{Cc}\s]+/gu, '');

/** Compares texts without whitespace and control characters, because the server may have removed some. */
export const isSameText = (a: string | null | undefined, b: string | null | undefined): boolean =>
  letters(a ?? '') === letters(b ?? '');
