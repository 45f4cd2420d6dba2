import type { DoctorDocument, DoctorProfile, FeeTransfer } from '../records/doctor-profile';
import { ContractType } from '../tables/contracts';
import { DAY } from '../tables/durations';
import { monthsAfter } from './months-after';

/** In lei. */
const MIN_FIRST_WITHDRAWAL = 100;
const MIN_WITHDRAWAL = 200;
const COMMISSION = 5;
/** Days after the former withdrawal from which on the bank's commission is on the platform. */
const COMMISSION_PERIOD = 60;

/** The contract in force. Fees are paid out once it is verified. */
export const activeContract = ({
  documents,
  activeContractDocument,
}: DoctorProfile): DoctorDocument | undefined => documents?.[activeContractDocument ?? ''];

/** Whoever doesn't work as a private person invoices the fees. */
export function invoiceIsRequired(profile: DoctorProfile): boolean {
  const contract = activeContract(profile);
  return !!contract && contract.contractType !== ContractType.PERSOANA_FIZICA;
}

export const leastWithdrawal = ({ feeTransfers }: DoctorProfile): number =>
  feeTransfers?.length ? MIN_WITHDRAWAL : MIN_FIRST_WITHDRAWAL;

/** Why the doctor can't withdraw these fees now, if so. Fees that aren't known yet are no obstacle. */
export function withdrawalObstacle(
  profile: DoctorProfile,
  fees: number | undefined,
  now: Date,
): 'too soon' | 'too little' | undefined {
  const latest = profile.feeTransfers?.at(-1)?.date;
  if (latest && now < monthsAfter(latest, 1)) return 'too soon';
  return fees !== undefined && fees < leastWithdrawal(profile) ? 'too little' : undefined;
}

/** The withdrawal that is still to be paid: there is one at a time. */
export function awaitedTransfer({ feeTransfers }: DoctorProfile): FeeTransfer | undefined {
  const latest = feeTransfers?.at(-1);
  return latest?.committed === false ? latest : undefined;
}

/** What the latest withdrawal has cost, in lei. It is paid out whole: the next one is lower by this. */
export function withdrawalCommission(transfers: FeeTransfer[]): number {
  const [former, latest] = transfers.filter(({ amount }) => amount).slice(-2);
  if (!former?.date || !latest?.date) return 0;
  const days = (latest.date.getTime() - former.date.getTime()) / DAY;
  return days < COMMISSION_PERIOD ? COMMISSION : 0;
}

/** An invoice that waits for its withdrawal: it was uploaded before the fees were asked for. */
export function waitingInvoice({ feeTransfers }: DoctorProfile): FeeTransfer | undefined {
  const latest = feeTransfers?.at(-1);
  return latest?.invoiceData?.fileId && !latest.amount ? latest : undefined;
}
