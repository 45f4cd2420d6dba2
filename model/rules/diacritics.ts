/** The text without its accents, commas below and the like; what is left is decomposed. */
export const withoutDiacritics = (text: string, form: 'NFD' | 'NFKD' = 'NFD'): string =>
  text.normalize(form).replace(/\p{Diacritic}/gu, '');

/** The Romanian letters alone lose their accents; all others stay. */
export const filterOutDiacritics = (text: string | null | undefined): string =>
  (text ?? '').replace(/[ăâîșțĂÂÎȘȚ]/g, (letter) => letter.normalize('NFD')[0]!);
