import { PhoneRegex } from '../tables/limits';

export const isPhone = (text: string) => new RegExp(PhoneRegex).test(text);

/** Converts a Romanian phone number to the accepted format. Other texts are returned unchanged. */
export function normalizePhone(text: string): string {
  if (isPhone(text)) return text;
  // Numbers copied from contacts may contain invisible direction marks and special dashes.
  const digits = text.replace(/[\s.()/\p{Cf}\p{Pd}]/gu, '').replace(/^(\+|00)400?/, '0');
  return isPhone(digits) ? digits : text;
}

export const isForeignPhone = (text: string): boolean =>
  !isPhone(text) && /^(\+|00|[1-9(])/.test(text.trim()) && text.replace(/\D/g, '').length > 6;
