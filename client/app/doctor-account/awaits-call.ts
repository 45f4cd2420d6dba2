import type { DoctorProfile } from '@model/records/doctor-profile';
import { DoctorDocumentsSettings } from '@model/tables/documents';

/** The doctor's papers are verified, and the contract is still to be talked over. */
export const awaitsCall = ({ documents, forceShowContract }: DoctorProfile): boolean =>
  !forceShowContract &&
  Object.entries(DoctorDocumentsSettings)
    .filter(([, { isVerificationDoc }]) => isVerificationDoc)
    .every(([key]) => documents?.[key]?.verified);
