import { formatDate, formatNumber } from '@angular/common';
import type { DoctorProfile, FeeTransfer } from '@model/records/doctor-profile';
import { getNetAmountRounded } from '@model/rules/prices';
import { activeContract, awaitedTransfers } from '@model/rules/withdrawals';
import { ContractType } from '@model/tables/contracts';

/** What is to be paid under the contract in force: private persons have the tax withheld. */
export function transferText(
  profile: DoctorProfile,
  { amount: gross = 0 }: FeeTransfer,
  write: (amount: number) => string = (amount) => String(amount),
): string {
  const isPerson = activeContract(profile)?.contractType === ContractType.PERSOANA_FIZICA;
  return isPerson
    ? `${write(getNetAmountRounded(gross) ?? 0)} lei NET (${write(gross)} lei BRUT)`
    : `${write(gross)} lei`;
}

/** All that the doctor waits for. */
export const awaitedTransfersText = (profile: DoctorProfile): string =>
  awaitedTransfers(profile)
    .map((transfer) => transferText(profile, transfer, (amount) => formatNumber(amount, 'en-US', '1.0-0')))
    .join(' + ');

/** Why the account that the fees would go to needs a second look, if it does. */
export function ibanNotice(profile: DoctorProfile): string | undefined {
  const { activeContractDocument, feeTransfers = [] } = profile;
  if (!activeContractDocument) return 'Niciun contract activ de unde să se preia IBAN-ul!';
  const updatedAt = activeContract(profile)?.IBANUpdatedAt;
  if (!updatedAt) return 'Niciun IBAN setat!';
  const paidAt = feeTransfers.findLast(({ committedDate }) => committedDate)?.committedDate;
  if (!paidAt || updatedAt <= paidAt) return undefined;
  const date = formatDate(updatedAt, 'dd.MM.yyyy @ HH:mm', 'en-US');
  return `IBAN-ul a fost actualizat dupa ultimul transfer la data de: ${date}!`;
}
