import type { DoctorDocument } from '@model/records/doctor-profile';
import { documentHasExpired } from '@model/rules/documents';

/** How far a doctor's paper has come: the icon that shows it, and the words for it. */
export function documentState(
  document: DoctorDocument | undefined,
  now: Date,
): { icon: string; text: string } {
  if (!document?.fileId) return { icon: 'red x', text: 'neverificat' };
  if (documentHasExpired(document, now)) return { icon: 'red x', text: 'expirat' };
  return document.verified
    ? { icon: 'green check', text: 'verificat' }
    : { icon: 'yellow hourglass', text: 'în curs de verificare' };
}
