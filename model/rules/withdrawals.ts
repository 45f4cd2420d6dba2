import type { DoctorDocument, DoctorProfile, FeeTransfer } from '../records/doctor-profile';
import { ContractType } from '../tables/contracts';
import { DAY } from '../tables/durations';
import { monthsAfter } from './months-after';

/** Amounts in lei. */
const MIN_FIRST_WITHDRAWAL = 100;
const MIN_WITHDRAWAL = 200;
const COMMISSION = 5;
/** A withdrawal costs a commission if the previous withdrawal was less than this many days ago. */
const COMMISSION_PERIOD = 60;

export const activeContract = ({
  documents,
  activeContractDocument,
}: DoctorProfile): DoctorDocument | undefined => documents?.[activeContractDocument ?? ''];

/** Doctors who work as private persons don't send invoices. */
export function invoiceIsRequired(profile: DoctorProfile): boolean {
  const contract = activeContract(profile);
  return !!contract && contract.contractType !== ContractType.PERSOANA_FIZICA;
}

export const leastWithdrawal = ({ feeTransfers }: DoctorProfile): number =>
  feeTransfers?.length ? MIN_WITHDRAWAL : MIN_FIRST_WITHDRAWAL;

export function withdrawalObstacle(
  profile: DoctorProfile,
  fees: number | undefined,
  now: Date,
): 'too soon' | 'too little' | undefined {
  const latest = profile.feeTransfers?.at(-1)?.date;
  if (latest && now < monthsAfter(latest, 1)) return 'too soon';
  return fees !== undefined && fees < leastWithdrawal(profile) ? 'too little' : undefined;
}

export function awaitedTransfer({ feeTransfers }: DoctorProfile): FeeTransfer | undefined {
  const latest = feeTransfers?.at(-1);
  return latest?.committed === false ? latest : undefined;
}

/** Returns the commission for the latest withdrawal, in lei. The next withdrawal is reduced by this amount. */
export function withdrawalCommission(transfers: FeeTransfer[]): number {
  const [former, latest] = transfers.filter(({ amount }) => amount).slice(-2);
  if (!former?.date || !latest?.date) return 0;
  const days = (latest.date.getTime() - former.date.getTime()) / DAY;
  return days < COMMISSION_PERIOD ? COMMISSION : 0;
}

export function waitingInvoice({ feeTransfers }: DoctorProfile): FeeTransfer | undefined {
  const latest = feeTransfers?.at(-1);
  return latest?.invoiceData?.fileId && !latest.amount ? latest : undefined;
}
