import type { DoctorDocument } from '@model/records/doctor-profile';

/** How far a doctor's paper has come: the icon that shows it, and the words for it. */
export function documentState({ fileId, verified }: DoctorDocument = {}): { icon: string; text: string } {
  if (!fileId) return { icon: 'red x', text: 'neverificat' };
  return verified
    ? { icon: 'green check', text: 'verificat' }
    : { icon: 'yellow hourglass', text: 'în curs de verificare' };
}
