import type { DoctorProfile } from '../records/doctor-profile';
import { DoctorDocumentsSettings } from '../tables/documents';

/** Every verification document is there and verified, and so is every contract that is required. */
export function doctorDocumentsComplete({ documents }: Pick<DoctorProfile, 'documents'>): boolean {
  if (!documents) return false;
  return Object.entries(DoctorDocumentsSettings).every(([key, { isVerificationDoc }]) => {
    const document = documents[key];
    return document?.verified || !(isVerificationDoc || document?.required);
  });
}
