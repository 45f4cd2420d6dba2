import { PhoneRegex } from '../tables/limits';

export const isPhone = (text: string) => new RegExp(PhoneRegex).test(text);

/** A Romanian number, however it was written or filled in, as the rule wants it; anything else stays as it is. */
export function normalizePhone(text: string): string {
  if (isPhone(text)) return text;
  const digits = text.replace(/[\s.()/-]/g, '').replace(/^(\+|00)400?/, '0');
  return isPhone(digits) ? digits : text;
}

/** A number of another country, as people there write it. */
export const isForeignPhone = (text: string): boolean =>
  !isPhone(text) && /^(\+|00|[1-9(])/.test(text.trim()) && text.replace(/\D/g, '').length > 6;
