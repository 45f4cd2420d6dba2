import { absoluteUrl } from '../deployment';
import type { DoctorDocument, InvoiceData } from '../records/doctor-profile';

export const isPdf = (type: string | undefined): boolean => type === 'application/pdf';

/** Returns the name under which administrators download a doctor's file. */
export const staffCopyOf = (doctorId: string, title: string, type: string | undefined): string =>
  `${doctorId}-${title}.${isPdf(type) ? 'pdf' : 'jpg'}`;

const extension = (type = ''): string => type.split('/')[1] ?? '';

const addressOf = (doctorId: string, folder: string, fileId = '', type?: string): string =>
  absoluteUrl(`doctors/${doctorId}/${folder}/${fileId}-${isPdf(type) ? 'pdf' : 'image'}`);

export const invoiceSource = (doctorId: string, { fileId, fileType }: InvoiceData): string =>
  addressOf(doctorId, 'invoices', fileId, fileType);

/** Returns the URL at which administrators open the document. Undefined without a file. */
export const documentSource = (doctorId: string, { fileId, type }: DoctorDocument): string | undefined =>
  fileId && addressOf(doctorId, 'documents', fileId, type);

/** Returns the URL at which doctors open their own document. Undefined without a file. */
export const ownDocumentSource = (doctorId: string, { fileId, type }: DoctorDocument): string | undefined =>
  fileId &&
  absoluteUrl(
    `doctors/${doctorId}/documents/${isPdf(type) ? 'pdf' : 'image'}/document-${fileId}.${extension(type)}`,
  );
