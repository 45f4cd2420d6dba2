import type { InvoiceData } from '../records/doctor-profile';

/** A file that travels within a call. */
export interface SentFile {
  /** MIME type. */
  type: string;
  /** A data address with the file's whole content. */
  src: string;
}

export interface WithdrawalRequest extends SentFile {
  verified: boolean;
  invoiceData?: InvoiceData;
}

/** What the fees page calls, for the calling doctor. */
export interface FeesMethods {
  /** What the platform owes the calling doctor, in lei. Administrators name the doctor. */
  getDoctorNotTransferredFees(doctorId?: string): number;
  /** What an invoice for these fees has to say. */
  getDoctorNotTransferredData(): InvoiceData;
  /**
   * Asks for all the fees that are owed. Where the invoice's `src` is no data address, the one that is stored already
   * is meant; without a need for one it is empty.
   */
  cashOutDoctorFee(request: WithdrawalRequest): void;
  /** Puts another invoice in the place of the one that belongs to the withdrawal that is still to be paid. */
  uploadInvoice(invoice: SentFile, doctorId?: string): void;
}
