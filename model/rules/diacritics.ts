/**
 * Strips diacritics by decomposing letters and dropping their marks, either throughout a text or
 * from Romanian letters alone.
 */
export const withoutDiacritics = (text: string, form: 'NFD' | 'NFKD' = 'NFD'): string =>
  text.normalize(form).replace(/\p{Diacritic}/gu, '');

/** Removes diacritics only from Romanian letters. */
export const filterOutDiacritics = (text: string | null | undefined): string =>
  (text ?? '').replace(/[ăâîșțĂÂÎȘȚ]/g, (letter) => letter.normalize('NFD')[0]!);
