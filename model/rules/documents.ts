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

/** A document's name, the membership certificate's being told by the doctor's specialty. */
export const documentName = (displayName: string, specialty = ''): string =>
  (displayName === certificate.displayName && certificates[specialty]) || displayName;

/** Every verification document is there and verified, and so is every contract that is required. */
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

/** The document is to be renewed, or should have been. */
export const documentIsExpiring = ({ expiryDate }: DoctorDocument, now: Date): boolean =>
  !!expiryDate && expiryDate < daysAfter(now, DOCUMENT_EXPIRING_IN_MESSAGE);

/** The document was good for the last time on its last day. */
export const documentHasExpired = ({ expiryDate }: DoctorDocument, now: Date): boolean =>
  !!expiryDate && expiryDate < now && homeDay(expiryDate) !== homeDay(now);

/** The day on which a document expires, if there is such a day and its doctor can still be reminded of it. */
export function expiryDateOf(day: number, month: number, year: number, now: Date): Date | undefined {
  const date = homeMidnight(day, month, year);
  return date && date > daysAfter(now, PRIOR_DOCUMENT_EXPIRY_NOTIFICATION) ? date : undefined;
}

/** The doctor's identity is verified, and the staff will call to talk the contract over. */
export const awaitsCall = ({ documents, forceShowContract }: DoctorProfile): boolean =>
  !forceShowContract &&
  Object.entries(DoctorDocumentsSettings).every(
    ([key, { isVerificationDoc }]) => !isVerificationDoc || documents?.[key]?.verified,
  );
