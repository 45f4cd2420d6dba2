const letters = (text: string) => text.replace(/[\p{Cc}\s]+/gu, '');

/** Whether a text is the one that was sent: the platform tidies blanks, and drops signs that nobody sees. */
export const isSameText = (a: string | null | undefined, b: string | null | undefined): boolean =>
  letters(a ?? '') === letters(b ?? '');
