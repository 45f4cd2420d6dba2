/** The text without its accents, commas below and the like; what is left is decomposed. */
export const withoutDiacritics = (text: string, form: 'NFD' | 'NFKD' = 'NFD'): string =>
  text.normalize(form).replace(/\p{Diacritic}/gu, '');
