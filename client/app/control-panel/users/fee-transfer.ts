import { formatDate, formatNumber } from '@angular/common';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { getNetAmountRounded } from '@model/rules/prices';
import { activeContract } from '@model/rules/withdrawals';
import { ContractType } from '@model/tables/contracts';

const asWhole = (amount: number): string => formatNumber(amount, 'en-US', '1.0-0');

/** Returns the amount of the latest withdrawal as text. For private persons, the text has the net and gross amounts. */
export function transferText(profile: DoctorProfile, write = asWhole): string {
  const gross = profile.feeTransfers?.at(-1)?.amount ?? 0;
  const isPerson = activeContract(profile)?.contractType === ContractType.PERSOANA_FIZICA;
  return isPerson
    ? `${write(getNetAmountRounded(gross) ?? 0)} lei NET (${write(gross)} lei BRUT)`
    : `${write(gross)} lei`;
}

/** Returns a warning if the doctor's IBAN is missing, or was changed after the latest payment. */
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
