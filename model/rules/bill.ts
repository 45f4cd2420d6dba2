import type { DiscountCode } from '../records/discount-code';
import type { DoctorProfile, VirtualPracticeDiscountCode } from '../records/doctor-profile';
import { ValueType } from '../tables/codes';
import type { PriceLine } from './price-lines';

/*
 * What patients pay for what they order: the one reckoning of the client, which shows the price, and of the platform,
 * which charges it. Each kind of order has its price lines; a code or credits lower their sum.
 */

/** The one thing that lowers the price: a code of the platform's or of the doctor's practice, or credits. */
export interface Reduction {
  by: 'code' | 'practiceCode' | 'credits';
  code?: string;
  /** Of a code: what it takes off. */
  worth?: Pick<DiscountCode, 'value' | 'valueType'>;
  /** Lei that the patient can pay with. */
  credits?: number;
}

export interface Bill {
  /** Without any, the order is free. */
  lines: readonly PriceLine[];
  /** Lei, before the reduction. */
  price: number;
  reduction?: Reduction;
  /** Lei that the reduction takes off. */
  off: number;
  /** Lei that are to be paid. */
  total: number;
}

/** An amount in whole bani; what is left of a fraction is the patient's. */
export const cutToBani = (lei: number): number => Math.floor(Number((lei * 100).toFixed(4))) / 100;

/** What a discount leaves of a price, in lei. */
export function reducedPrice(
  price: number,
  { value = 0, valueType }: Pick<DiscountCode, 'value' | 'valueType'>,
): number {
  const reduction = valueType === ValueType.FLAT ? value : (price * value) / 100;
  return cutToBani(Math.max(0, price - reduction));
}

/** A code of the doctor's practice, however it is written. Of several that go by one name, one that is on counts. */
export function practiceCode(
  doctor: DoctorProfile | undefined,
  text: string,
): VirtualPracticeDiscountCode | undefined {
  const codes = doctor?.virtualPractice?.discountCodes ?? [];
  const namesakes = codes.filter(({ code }) => code.toUpperCase() === text.toUpperCase());
  return namesakes.find(({ active }) => active) ?? namesakes[0];
}

export const practiceReduction = ({ code, discount }: VirtualPracticeDiscountCode): Reduction => ({
  by: 'practiceCode',
  code,
  // 0.29 alone would become 28.999999999999996.
  worth: { value: Math.round(discount * 10_000) / 100, valueType: ValueType.PERCENTAGE },
});

/** What there is to pay. The sum of the lines is what the patient sees at every step before the checkout. */
export function calculateBill(lines: readonly PriceLine[], reduction?: Reduction): Bill {
  const price = cutToBani(lines.reduce((sum, line) => sum + line.price, 0));
  const { worth, credits = 0 } = reduction ?? {};
  const total = worth ? reducedPrice(price, worth) : cutToBani(price - Math.min(price, credits));
  return { lines, price, reduction, off: cutToBani(price - total), total };
}

/** Something that a bill is made of, or that makes it empty, and what has become of it since the bill was read. */
export interface BillChange {
  item: PriceLine['item'] | Reduction['by'] | 'freeAnswer';
  isGone?: boolean;
  /** It costs nothing any more. */
  isFree?: boolean;
}

/** How a bill of now differs from the one that the patient has read: whoever pays, pays what was read. */
export function billChanges(read: Bill, now: Bill): BillChange[] {
  // Where the doctor answers free of charge there are no lines, and nothing else counts.
  if (read.price !== now.price && !(read.lines.length && now.lines.length)) {
    return [{ item: 'freeAnswer', isGone: !read.lines.length }];
  }
  const changes: BillChange[] = read.lines.flatMap((before) => {
    const after = now.lines.find(({ item }) => item === before.item);
    const isSame = after ? after.price === before.price && after.count === before.count : !before.price;
    return isSame ? [] : { item: before.item, isGone: !after, isFree: after?.price === 0 };
  });
  // What takes the place of something else is told with that.
  const added = now.lines.find(({ item, price }) => price && !read.lines.some((line) => line.item === item));
  if (added && !changes.length) changes.push({ item: added.item });

  const { reduction: was } = read;
  const isGone = was?.by !== now.reduction?.by;
  if (was && (isGone || (!changes.length && read.off !== now.off))) changes.push({ item: was.by, isGone });
  return changes;
}
