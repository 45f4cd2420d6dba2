import type { DoctorDocument, DoctorProfile } from '../records/doctor-profile';
import { DoctorDocumentsSettings } from '../tables/documents';
import { DOCUMENT_EXPIRING_IN_MESSAGE } from '../tables/scheduled-events';

/** Every verification document is there and verified, and so is every contract that is required. */
export function doctorDocumentsComplete({ documents }: Pick<DoctorProfile, 'documents'>): boolean {
  if (!documents) return false;
  return Object.entries(DoctorDocumentsSettings).every(([key, { isVerificationDoc }]) => {
    const document = documents[key];
    return document?.verified || !(isVerificationDoc || document?.required);
  });
}

/** The document is to be renewed, or should have been. */
export function documentIsExpiring({ expiryDate }: DoctorDocument, now: Date): boolean {
  const soon = new Date(now);
  soon.setDate(soon.getDate() + DOCUMENT_EXPIRING_IN_MESSAGE);
  return !!expiryDate && expiryDate < soon;
}

/** The doctor's identity is verified, and the staff will call to talk the contract over. */
export const awaitsCall = ({ documents, forceShowContract }: DoctorProfile): boolean =>
  !forceShowContract &&
  Object.entries(DoctorDocumentsSettings).every(
    ([key, { isVerificationDoc }]) => !isVerificationDoc || documents?.[key]?.verified,
  );
