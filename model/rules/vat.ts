import { VAT, VIRTUAL_PRACTICE_PLATFORM_FEE } from '../tables/prices';

/** To the cent, halves up. The epsilon lifts values such as 1.005, which are stored just below their half. */
export const roundNumber = (value: number): number => Math.round((value + Number.EPSILON) * 100) / 100;

/** The tax within a price that includes it. */
export const computeVat = (price: number, rate = VAT): number => roundNumber(price - price / (1 + rate));

/** The price without its tax; both add up to the price to the cent. */
export const computeBasePrice = (price: number, rate = VAT): number =>
  roundNumber(price - computeVat(price, rate));

/** The doctor's part of a practice-page price. */
export const computeDoctorShare = (price: number, rate = VAT): number =>
  roundNumber((1 - VIRTUAL_PRACTICE_PLATFORM_FEE) * computeBasePrice(price, rate));

/** What a practice-page price is made of. The parts add up to it to the cent. */
export function splitPrice(price: number | null): Record<'fee' | 'vat' | 'commission', number> {
  const fee = computeDoctorShare(price ?? 0);
  return { fee, vat: computeVat(price ?? 0), commission: computeBasePrice(price ?? 0) - fee };
}
