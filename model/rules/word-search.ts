import { withoutDiacritics } from './diacritics';

const plain = (text: string) => withoutDiacritics(text).toLowerCase();

/** Whether each word that was searched for is in one of the texts, in whatever order and case, with or without accents. */
export function holds(texts: (string | null | undefined)[], search: string | null | undefined): boolean {
  const known = texts.map((text) => plain(text ?? ''));
  const words = plain(search ?? '')
    .split(/\s+/)
    .filter(Boolean);
  return words.every((word) => known.some((text) => text.includes(word)));
}
