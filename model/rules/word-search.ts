import { withoutDiacritics } from './diacritics';

type Texts = readonly (string | null | undefined)[];

const plain = (text: string) => withoutDiacritics(text).toLowerCase();

/** Whether each word that was searched for is in one of the texts, in whatever order and case, with or without accents. */
export const matchesSearch = (texts: Texts, search: string | null | undefined): boolean =>
  wordSearch(search)(texts);

/** The same, for one search in the texts of many. */
export function wordSearch(search: string | null | undefined): (texts: Texts) => boolean {
  const words = plain(search ?? '')
    .split(/\s+/)
    .filter(Boolean);
  return (texts) => {
    const known = texts.map((text) => plain(text ?? ''));
    return words.every((word) => known.some((text) => text.includes(word)));
  };
}
