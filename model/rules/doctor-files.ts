/*
 * Builds the file names and absolute URLs of doctors' invoices and documents, choosing between a
 * PDF and an image form by MIME type.
 */
import { absoluteUrl } from '../deployment';
import type { DoctorDocument, InvoiceData } from '../records/doctor-profile';

export const isPdf = (type: string | undefined): boolean => type === 'application/pdf';

/**
 * A missing type counts as an image, so the name ends in "jpg".
 */
export const staffCopyOf = (doctorId: string, title: string, type: string | undefined): string =>
  `${doctorId}-${title}.${isPdf(type) ? 'pdf' : 'jpg'}`;

const extension = (type = ''): string => type.split('/')[1] ?? '';

const addressOf = (doctorId: string, folder: string, fileId = '', type?: string): string =>
  absoluteUrl(`doctors/${doctorId}/${folder}/${fileId}-${isPdf(type) ? 'pdf' : 'image'}`);

export const invoiceSource = (doctorId: string, { fileId, fileType }: InvoiceData): string =>
  addressOf(doctorId, 'invoices', fileId, fileType);

/**
 * Without a file ID there is no URL to build, and the result is falsy.
 */
export const documentSource = (doctorId: string, { fileId, type }: DoctorDocument): string | undefined =>
  fileId && addressOf(doctorId, 'documents', fileId, type);

/**
 * With type "image/png" and file ID "7", the path ends in "documents/image/document-7.png".
 */
export const ownDocumentSource = (doctorId: string, { fileId, type }: DoctorDocument): string | undefined =>
  fileId &&
  absoluteUrl(
    `doctors/${doctorId}/documents/${isPdf(type) ? 'pdf' : 'image'}/document-${fileId}.${extension(type)}`,
  );
