/*
 * Turns a doctor's document into an icon and a Romanian status text.
 */
import type { DoctorDocument } from '@model/records/doctor-profile';
import { documentHasExpired } from '@model/rules/documents';

export function documentState(
  document: DoctorDocument | undefined,
  now: Date,
): { icon: string; text: string; hasExpired?: boolean } {
  if (!document?.fileId) return { icon: 'red x', text: 'neverificat' };
  const [icon, text] = document.verified
    ? ['green check', 'verificat']
    : ['yellow hourglass', 'în curs de verificare'];
  // Expiry changes only the text: a verified document past its date keeps the green check and
  // reads "verificat, expirat".
  const hasExpired = documentHasExpired(document, now);
  return { icon, text: hasExpired ? `${text}, expirat` : text, hasExpired };
}
