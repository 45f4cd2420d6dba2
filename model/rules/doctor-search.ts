import type { User } from '../records/user';
import { withoutDiacritics } from './diacritics';

/**
 * Whether a doctor is meant by what was typed: the whole id, or a part of the name or of what the profile says first.
 * `plainNames` finds names and specialties whether or not they, or what was typed, bear their accents.
 */
export function matchesDoctor(term: string, { _id, doctorProfile }: User, plainNames = false): boolean {
  const { firstName, lastName, summary, category, titleCategory, supraCategory, about } = doctorProfile ?? {};
  const wanted = term.toLowerCase();
  const holds = (texts: (string | null | undefined)[], plain = (text: string) => text) =>
    texts.some((text) => text && plain(text.toLowerCase()).includes(plain(wanted)));
  return (
    _id.toLowerCase() === wanted ||
    holds([firstName, lastName, category], plainNames ? withoutDiacritics : undefined) ||
    holds([summary?.specialty, summary?.title, titleCategory, supraCategory, about])
  );
}
