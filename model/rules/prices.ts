import type { DoctorProfile, FeeTransfer, PriceSettings } from '../records/doctor-profile';
import { ContractType } from '../tables/contracts';
import { DefaultPriceSettings, DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE, TitleCategories } from '../tables/prices';

/** No smaller part of a leu than a ban. */
export const isSum = (lei: unknown): lei is number =>
  typeof lei === 'number' && Number(lei.toFixed(2)) === lei;

/** Sums of fractions aren't exact: 12 + 1.12 would show as 13.120000000000001. */
export const toCents = (sum: number): number => Math.round(sum * 100) / 100;

/**
 * The doctor's own tariff, else that of the title, else the default. What an own one lacks is the default's; it may be older
 * than video meetings, and names none of them for free.
 */
export function getPriceSettingsForDoctor(
  doctorProfile: Pick<DoctorProfile, 'priceSettings' | 'titleCategory'> | null | undefined,
): PriceSettings | null {
  if (!doctorProfile) return null;
  const own = doctorProfile.priceSettings;
  if (!own) {
    const title = TitleCategories.find(({ id }) => id === doctorProfile.titleCategory);
    return title?.priceSettings ?? DefaultPriceSettings;
  }
  const given = Object.entries(own).filter(
    ([name, lei]) => lei || (lei === 0 && !/^videoMeeting/.test(name)),
  );
  return { ...DefaultPriceSettings, ...Object.fromEntries(given) };
}

/** What is left of a gross amount once the tax, in whole lei, is withheld. */
export function getNetAmountRounded(amount: number | undefined): number | undefined {
  if (!amount) return undefined;
  return amount - Math.round((amount * DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE) / 100);
}

/** Only private persons have tax withheld; other withdrawals have no net amount. */
export function getNetAmountVal(transfer: FeeTransfer): number | undefined {
  if (transfer.contractType !== ContractType.PERSOANA_FIZICA) return undefined;
  return transfer.netAmount || getNetAmountRounded(transfer.amount);
}
