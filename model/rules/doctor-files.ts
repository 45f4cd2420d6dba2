import { absoluteUrl } from '../deployment';
import type { DoctorDocument, InvoiceData } from '../records/doctor-profile';

export const isPdf = (type: string | undefined): boolean => type === 'application/pdf';

const extension = (type = ''): string => type.split('/')[1] ?? '';

/** The address of an invoice that a doctor has sent. */
export const invoiceSource = (doctorId: string, { fileId, fileType }: InvoiceData): string =>
  absoluteUrl(`doctors/${doctorId}/invoices/${fileId}-${isPdf(fileType) ? 'pdf' : 'image'}`);

/** The address of a doctor's document, if there is a file. */
export const documentSource = (doctorId: string, { fileId, type }: DoctorDocument): string | undefined =>
  fileId &&
  absoluteUrl(
    `doctors/${doctorId}/documents/${isPdf(type) ? 'pdf' : 'image'}/document-${fileId}.${extension(type)}`,
  );
