/** Adds "de" where Romanian grammar requires it: "119 doctori", but "120 de doctori". */
export const romanianCount = (count: number): string =>
  new Intl.PluralRules('ro').select(count) === 'other' ? `${count} de` : `${count}`;
