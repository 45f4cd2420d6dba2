import { VAT, VIRTUAL_PRACTICE_PLATFORM_FEE } from '../tables/prices';

/** Rounds to two decimals. The epsilon corrects values such as 1.005, which are stored slightly too low. */
export const roundNumber = (value: number): number => Math.round((value + Number.EPSILON) * 100) / 100;

export const computeVat = (price: number, rate = VAT): number => roundNumber(price - price / (1 + rate));

/** Subtracts the rounded VAT, so that the base price and the VAT add up to the price. */
export const computeBasePrice = (price: number, rate = VAT): number =>
  roundNumber(price - computeVat(price, rate));

export const computeDoctorShare = (price: number, rate = VAT): number =>
  roundNumber((1 - VIRTUAL_PRACTICE_PLATFORM_FEE) * computeBasePrice(price, rate));

export function splitPrice(price: number | null): Record<'fee' | 'vat' | 'commission', number> {
  const fee = computeDoctorShare(price ?? 0);
  return { fee, vat: computeVat(price ?? 0), commission: computeBasePrice(price ?? 0) - fee };
}
