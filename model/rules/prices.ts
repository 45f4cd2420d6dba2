import type { DoctorProfile, FeeTransfer, PriceSettings } from '../records/doctor-profile';
import { ContractType } from '../tables/contracts';
import { DefaultPriceSettings, DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE, TitleCategories } from '../tables/prices';

export const isMoneyAmount = (lei: unknown): lei is number =>
  typeof lei === 'number' && Number(lei.toFixed(2)) === lei;

/** Returns the doctor's own prices, completed by default prices. */
export function getPriceSettingsForDoctor(
  doctorProfile: Pick<DoctorProfile, 'priceSettings' | 'titleCategory'> | null | undefined,
): PriceSettings | null {
  if (!doctorProfile) return null;
  const own = doctorProfile.priceSettings;
  if (!own) {
    const title = TitleCategories.find(({ id }) => id === doctorProfile.titleCategory);
    return title?.priceSettings ?? DefaultPriceSettings;
  }
  // Video-meeting prices of 0 count as missing.
  const given = Object.entries(own).filter(
    ([name, lei]) => lei || (lei === 0 && !/^videoMeeting/.test(name)),
  );
  return { ...DefaultPriceSettings, ...Object.fromEntries(given) };
}

/** The tax is rounded to whole lei. */
export function getNetAmountRounded(amount: number | undefined): number | undefined {
  if (!amount) return undefined;
  return amount - Math.round((amount * DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE) / 100);
}

/** Tax is withheld only from doctors who work as private persons. */
export function getNetAmountVal(transfer: FeeTransfer): number | undefined {
  if (transfer.contractType !== ContractType.PERSOANA_FIZICA) return undefined;
  return transfer.netAmount || getNetAmountRounded(transfer.amount);
}
