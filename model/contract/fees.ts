import type { InvoiceData } from '../records/doctor-profile';

export interface SentFile {
  /** MIME type. */
  type: string;
  /** Usually the whole file as a data URL. */
  src: string;
}

export interface WithdrawalRequest extends SentFile {
  verified: boolean;
  invoiceData?: InvoiceData;
}

export interface FeesMethods {
  /** Returns the fees in lei that the doctor can still withdraw. */
  getDoctorNotTransferredFees(doctorId?: string): number;
  getDoctorNotTransferredData(): InvoiceData;
  /** `request.src` is a new invoice as a data URL, the URL of a stored invoice, or empty. */
  cashOutDoctorFee(request: WithdrawalRequest): void;
  /** Adds or replaces the invoice of the latest unpaid withdrawal. */
  uploadInvoice(invoice: SentFile, doctorId?: string): void;
}
