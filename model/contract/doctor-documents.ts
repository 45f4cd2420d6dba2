import type { DoctorDocument } from '../records/doctor-profile';
import type { ContractType } from '../tables/contracts';
import type { DoctorDocumentKey } from '../tables/documents';
import type { SentFile } from './fees';

/** A document's file, and what its sender says of it. */
export type SentDocument = SentFile &
  Pick<DoctorDocument, 'required' | 'contractType'> & { expiryDate?: Date | null };

/** How doctors hand in their papers. Without a doctor's id each call is about the caller's own. */
export interface DoctorDocumentsMethods {
  /** What was checked of the former file no longer holds. */
  uploadDoctorDocument(key: DoctorDocumentKey, document: SentDocument, doctorId?: string): void;
  deleteDoctorDocument(key: DoctorDocumentKey, doctorId?: string): void;
  updateDocumentContractType(key: DoctorDocumentKey, contractType: ContractType, doctorId: string): void;
}
