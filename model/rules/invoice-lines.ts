/*
 * Computes what is printed on an invoice from the stored record. The price includes VAT, and its
 * sign decides whether the invoice is a refund. Base price and VAT are both derived from that
 * price and the rate, and missing fields fall back to defaults.
 */
import { DEFAULT_CITY } from '../tables/locations';
import type { Invoice } from '../records/invoice';
import { referenceOf } from './anonymous-id';
import { buildAddressFromCity } from './locations';
import { homeDay } from './time-zones';
import { computeBasePrice, computeVat } from './vat';

/** The contents of an invoice. Amounts are in lei. */
export interface InvoiceLines {
  /**
   * The Romanian day with slashes, such as "01/02/2026", or empty if the invoice has no creation
   * date.
   */
  date: string;
  /** The question's reference, such as "6A6A/1". */
  reference: string | undefined;
  address: string;
  product: string;
  isRefund: boolean;
  /** "19" for 19 %. Missing without VAT. */
  vatRate: string | undefined;
  vat: number;
  /**
   * Either 1 or -1 for a refund, so that quantity times unit price gives the base price.
   */
  quantity: number;
  unitPrice: number;
  /** Without VAT. Negative for a refund. */
  basePrice: number;
  total: number;
}

/**
 * Rounding hides the errors of binary fractions: 0.07 * 100 is slightly more than 7, but is shown
 * as "7".
 */
const percent = new Intl.NumberFormat('en', { maximumFractionDigits: 2 });

export function invoiceLines(invoice: Invoice): InvoiceLines {
  // The record's "vat" is a rate such as 0.19, while the "vat" of the result is an amount.
  const { createdAt, base, index = 0, city, type = '', price = 0, vat: rate = 0 } = invoice;
  const isRefund = price < 0;
  const basePrice = computeBasePrice(price, rate);
  return {
    date: createdAt ? homeDay(createdAt).replaceAll('.', '/') : '',
    reference: base && referenceOf({ baseId: base, index }),
    address: buildAddressFromCity(city || DEFAULT_CITY),
    product: type.startsWith('Cerere') ? type : `Întrebare ${type}`,
    isRefund,
    vatRate: rate ? percent.format(rate * 100) : undefined,
    vat: computeVat(price, rate),
    quantity: isRefund ? -1 : 1,
    unitPrice: Math.abs(basePrice),
    basePrice,
    total: price,
  };
}
