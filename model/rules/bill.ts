import type { DiscountCode } from '../records/discount-code';
import type { DoctorProfile, VirtualPracticeDiscountCode } from '../records/doctor-profile';
import { ValueType } from '../tables/codes';
import type { PriceLine } from './price-lines';

/** A discount code or credits. Each order can use only one reduction. */
export interface Reduction {
  by: 'code' | 'practiceCode' | 'credits';
  code?: string;
  worth?: Pick<DiscountCode, 'value' | 'valueType'>;
  /** The patient's credit balance in lei. */
  credits?: number;
}

export interface Bill {
  lines: readonly PriceLine[];
  /** The price before the reduction, in lei. */
  price: number;
  reduction?: Reduction;
  /** The reduction in lei. */
  off: number;
  /** The amount to pay, in lei. */
  total: number;
}

/** Rounds down to two decimals. */
export const cutToBani = (lei: number): number => Math.floor(Number((lei * 100).toFixed(4))) / 100;

export function reducedPrice(
  price: number,
  { value = 0, valueType }: Pick<DiscountCode, 'value' | 'valueType'>,
): number {
  const reduction = valueType === ValueType.FLAT ? value : (price * value) / 100;
  return cutToBani(Math.max(0, price - reduction));
}

/** Finds a discount code of the doctor's practice, ignoring case and spaces. Prefers active codes. */
export function practiceCode(
  doctor: DoctorProfile | undefined,
  text: string,
): VirtualPracticeDiscountCode | undefined {
  const codes = doctor?.virtualPractice?.discountCodes ?? [];
  const typed = text.replace(/\s/g, '').toUpperCase();
  const namesakes = codes.filter(({ code }) => code.toUpperCase() === typed);
  return namesakes.find(({ active }) => active) ?? namesakes[0];
}

export const practiceReduction = ({ code, discount }: VirtualPracticeDiscountCode): Reduction => ({
  by: 'practiceCode',
  code,
  // Round the percentage, because 0.29 * 100 is 28.999999999999996 in JavaScript.
  worth: { value: Math.round(discount * 10_000) / 100, valueType: ValueType.PERCENTAGE },
});

export function calculateBill(lines: readonly PriceLine[], reduction?: Reduction): Bill {
  const price = cutToBani(lines.reduce((sum, line) => sum + line.price, 0));
  const { worth, credits = 0 } = reduction ?? {};
  const total = worth ? reducedPrice(price, worth) : cutToBani(price - Math.min(price, credits));
  return { lines, price, reduction, off: cutToBani(price - total), total };
}

export interface BillChange {
  item: PriceLine['item'] | Reduction['by'] | 'freeAnswer';
  isGone?: boolean;
  isFree?: boolean;
}

export function billChanges(read: Bill, now: Bill): BillChange[] {
  // If the doctor has started or stopped answering for free, report only this change.
  if (read.price !== now.price && !(read.lines.length && now.lines.length)) {
    return [{ item: 'freeAnswer', isGone: !read.lines.length }];
  }
  const changes: BillChange[] = read.lines.flatMap((before) => {
    const after = now.lines.find(({ item }) => item === before.item);
    const isSame = after ? after.price === before.price && after.count === before.count : !before.price;
    return isSame ? [] : { item: before.item, isGone: !after, isFree: after?.price === 0 };
  });
  // If other items have changed, the added item usually replaces one of them, so don't report it.
  const added = now.lines.find(({ item, price }) => price && !read.lines.some((line) => line.item === item));
  if (added && !changes.length) changes.push({ item: added.item });

  const { reduction: was } = read;
  const isGone = was?.by !== now.reduction?.by;
  if (was && (isGone || (!changes.length && read.off !== now.off))) changes.push({ item: was.by, isGone });
  return changes;
}
