/*
 * Reports the fees a doctor hasn't been paid yet, records withdrawals of them and attaches
 * invoices. The owed amount comes from feesOwed, and withdrawals are entries in the feeTransfers
 * list of the doctor's profile. cashOutDoctorFee adds an entry that is neither verified nor
 * committed, and uploadInvoice puts a file on the latest entry that isn't committed. Both write
 * the whole list back, so entries they don't change must be carried over.
 */
import type { FeesMethods } from '../../model/contract/fees';
import { PlatformError } from '../../model/ddp/messages';
import type { FeeTransfer, InvoiceData } from '../../model/records/doctor-profile';
import { getNetAmountVal } from '../../model/rules/prices';
import {
  activeContract,
  awaitedTransfer,
  invoiceIsRequired,
  waitingInvoice,
  withdrawalObstacle,
} from '../../model/rules/withdrawals';
import { ContractType } from '../../model/tables/contracts';
import { DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE } from '../../model/tables/prices';
import { feesOwed } from '../doctors/fees';
import { changeDoctorProfile, requireDoctorProfile } from '../doctors/doctor-profile';
import { MEGABYTE } from '../ddp/shapes';
import { storeSentFile } from '../doctors/sent-files';
import { RequestContext, Handlers, notAllowed, requireRole, requireUser } from '../ddp/handlers';

const MAX_INVOICE_BYTES = 5 * MEGABYTE;

/**
 * Keeps the file under the doctor's own path and returns only a reference to it, which is what the
 * transfer stores.
 */
const storeInvoice = (
  { files }: RequestContext,
  doctorId: string,
  invoice: { type: string; src: string },
): InvoiceData => ({
  fileId: storeSentFile(files, `doctors/${doctorId}/invoices`, invoice, MAX_INVOICE_BYTES),
  fileType: invoice.type,
});

export const feesMethods = {
  getDoctorNotTransferredFees(call, userId) {
    const doctorId = userId ?? requireUser(call)._id;
    // The profile isn't used here. The call is made for its check, before an amount is returned
    // for a doctor id sent by the caller.
    requireDoctorProfile(call, doctorId);
    return feesOwed(call, doctorId).amount;
  },
  getDoctorNotTransferredData: (call) => feesOwed(call, requireRole(call, 'doctor')._id).invoiceData,
  cashOutDoctorFee(call, { type, src }) {
    const { _id, doctorProfile: profile } = requireRole(call, 'doctor');
    if (!profile || !activeContract(profile)?.verified) throw notAllowed();
    // With 120.75 owed, the amount below becomes 120, and 0.75 stays owed.
    const { amount: owed, invoiceData } = feesOwed(call, _id);
    // Only whole lei are paid out. The rest is added to the next withdrawal.
    const amount = Math.floor(owed);
    // Only the latest withdrawal can be approved, so a second withdrawal would leave the first unpaid.
    if (awaitedTransfer(profile)?.amount) {
      throw new PlatformError(400, 'Retragerea anterioară nu a fost încă plătită');
    }
    if (withdrawalObstacle(profile, amount, call.now())) {
      throw new PlatformError(400, 'Onorariile nu pot fi retrase acum');
    }
    // An invoice can already be waiting in the list. It is used when this call brings no file of
    // its own.
    const waiting = waitingInvoice(profile);
    // Only a data URL counts as a new file. String() lets a missing src pass as "not sent" instead
    // of throwing.
    const isSent = String(src).startsWith('data:');
    const invoice = isSent ? storeInvoice(call, _id, { type, src }) : waiting?.invoiceData;
    // Checked before the profile is changed, so a refused withdrawal leaves no entry in the list.
    if (invoiceIsRequired(profile) && !invoice) throw new PlatformError(400, 'Factura lipsește');

    const contractType = activeContract(profile)!.contractType;
    const transfer: FeeTransfer = {
      date: call.now(),
      amount,
      netAmount: getNetAmountVal({ contractType, amount }),
      taxPercentage:
        contractType === ContractType.PERSOANA_FIZICA ? DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE : undefined,
      contractType,
      verified: false,
      committed: false,
      invoiceData: { ...invoiceData, ...invoice },
    };
    // The new transfer takes over the waiting invoice, so the old entry is dropped. Entries are
    // compared by identity, which works because waiting comes from this same profile. If nothing
    // was waiting, the list stays whole.
    const others = (profile.feeTransfers ?? []).filter((known) => known !== waiting);
    changeDoctorProfile(call, _id, { feeTransfers: [...others, transfer] });
  },
  uploadInvoice(call, { type, src }, userId) {
    const doctorId = userId ?? requireUser(call)._id;
    const profile = requireDoctorProfile(call, doctorId);
    const pending = profile.feeTransfers?.findLast(({ committed }) => !committed);
    if (!pending) throw new PlatformError(400, 'Nicio retragere nu așteaptă o factură');
    // The new file replaces an earlier one, while other invoice data on the transfer is kept.
    const invoiceData = { ...pending.invoiceData, ...storeInvoice(call, doctorId, { type, src }) };
    // Replaces the one entry with a changed copy, and keeps the order, on which findLast depends.
    const feeTransfers = profile.feeTransfers!.map((known) =>
      known === pending ? { ...pending, invoiceData } : known,
    );
    changeDoctorProfile(call, doctorId, { feeTransfers });
  },
} satisfies Handlers<FeesMethods>;
