/** A number before what it counts in Romanian, where its last two digits decide: "119 doctori", "120 de doctori". */
export const counting = (count: number): string =>
  new Intl.PluralRules('ro').select(count) === 'other' ? `${count} de` : `${count}`;
