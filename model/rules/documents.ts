import type { DoctorDocument, DoctorProfile } from '../records/doctor-profile';
import { DoctorDocumentsSettings } from '../tables/documents';
import { DOCUMENT_EXPIRING_IN_MESSAGE, PRIOR_DOCUMENT_EXPIRY_NOTIFICATION } from '../tables/scheduled-events';
import { VETERINARY_CATEGORY } from '../tables/specialties';
import { homeDay, homeMidnight } from './time-zones';

const { certificate } = DoctorDocumentsSettings;
const certificates: Partial<Record<string, string>> = {
  Psihologie: certificate.displayNamePsych,
  Farmacie: certificate.displayNamePharma,
  [VETERINARY_CATEGORY]: certificate.displayNameVet,
};

/** The name of the membership certificate depends on the doctor's specialty. */
export const documentName = (displayName: string, specialty = ''): string =>
  (displayName === certificate.displayName && certificates[specialty]) || displayName;

export function doctorDocumentsComplete({ documents }: Pick<DoctorProfile, 'documents'>): boolean {
  if (!documents) return false;
  return Object.entries(DoctorDocumentsSettings).every(([key, { isVerificationDoc }]) => {
    const document = documents[key];
    return document?.verified || !(isVerificationDoc || document?.required);
  });
}

function daysAfter(now: Date, days: number): Date {
  const date = new Date(now);
  date.setDate(date.getDate() + days);
  return date;
}

export const documentIsExpiring = ({ expiryDate }: DoctorDocument, now: Date): boolean =>
  !!expiryDate && expiryDate < daysAfter(now, DOCUMENT_EXPIRING_IN_MESSAGE);

/** A document is still valid on its expiry date. */
export const documentHasExpired = ({ expiryDate }: DoctorDocument, now: Date): boolean =>
  !!expiryDate && expiryDate < now && homeDay(expiryDate) !== homeDay(now);

/** Returns undefined if the date doesn't exist, or leaves no time for a reminder before the expiry. */
export function expiryDateOf(day: number, month: number, year: number, now: Date): Date | undefined {
  const date = homeMidnight(day, month, year);
  return date && date > daysAfter(now, PRIOR_DOCUMENT_EXPIRY_NOTIFICATION) ? date : undefined;
}

/** Returns true while a doctor with verified documents waits for the staff's phone call. */
export const awaitsCall = ({ documents, forceShowContract }: DoctorProfile): boolean =>
  !forceShowContract &&
  Object.entries(DoctorDocumentsSettings).every(
    ([key, { isVerificationDoc }]) => !isVerificationDoc || documents?.[key]?.verified,
  );
