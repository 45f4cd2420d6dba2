import { withoutDiacritics } from '../../model/rules/diacritics';

const plain = (text: string) => withoutDiacritics(text).toLowerCase();

/** Whether one of the texts holds what was searched for, in whatever case and with or without accents. */
export const holds = (texts: (string | undefined)[], search: string | null | undefined): boolean =>
  !search || texts.some((text) => text && plain(text).includes(plain(search)));

export const newestFirst = (a: { createdAt?: Date }, b: { createdAt?: Date }): number =>
  Number(b.createdAt) - Number(a.createdAt);
