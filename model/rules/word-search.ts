import { withoutDiacritics } from './diacritics';

type Texts = readonly (string | null | undefined)[];

const plain = (text: string) => withoutDiacritics(text).toLowerCase();

/** Returns true if each searched word is in one of the texts. Order, case and diacritics don't matter. */
export const matchesSearch = (texts: Texts, search: string | null | undefined): boolean =>
  wordSearch(search)(texts);

/** Faster than `matchesSearch` for many records, because the search text is split only once. */
export function wordSearch(search: string | null | undefined): (texts: Texts) => boolean {
  const words = plain(search ?? '')
    .split(/\s+/)
    .filter(Boolean);
  return (texts) => {
    const known = texts.map((text) => plain(text ?? ''));
    return words.every((word) => known.some((text) => text.includes(word)));
  };
}
