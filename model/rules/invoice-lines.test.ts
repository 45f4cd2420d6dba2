/*
 * Checks the contents of invoices built from only the fields that matter to a case; the helper
 * fills in an id and a type.
 */
import { describe, expect, it } from 'vitest';
import type { Invoice } from '../records/invoice';
import { invoiceLines } from './invoice-lines';

const invoice = (fields: Partial<Invoice>) => invoiceLines({ _id: 'i', type: 'Simplă', ...fields });

describe('invoiceLines', () => {
  it('the invoice splits the price of a purchase or refund into base price and VAT', () => {
    // 49 / 1.19 is 41.18 after rounding, which leaves 7.82 for VAT, so both parts add up to the
    // price again.
    expect(invoice({ price: 49, vat: 0.19 })).toMatchObject({
      vatRate: '19',
      vat: 7.82,
      quantity: 1,
      unitPrice: 41.18,
      basePrice: 41.18,
      total: 49,
    });
    // For a refund the quantity carries the minus sign, and the unit price stays positive.
    expect(invoice({ price: -100, vat: 0.19 })).toMatchObject({
      isRefund: true,
      vat: -15.97,
      quantity: -1,
      unitPrice: 84.03,
      basePrice: -84.03,
      total: -100,
    });
    expect(invoice({ price: 49 })).toMatchObject({ vatRate: undefined, vat: 0, basePrice: 49 });
    expect(invoice({ price: 10, vat: 0.055 }).vatRate).toBe('5.5');
  });

  it('the invoice contains the Romanian date, the reference, the address and the product', () => {
    // 23:30 UTC on 31 January is already 01:30 on 1 February in Romania. The index counts from 0,
    // so 2 is shown as 3.
    const lines = invoice({ createdAt: new Date('2026-01-31T23:30Z'), base: 'abcdef', index: 2 });
    expect(lines).toMatchObject({
      date: '01/02/2026',
      reference: 'ABCD/3',
      address: 'BUCURESTI, ROMANIA',
      product: 'Întrebare Simplă',
    });
    expect(invoice({ type: 'Cerere consultație video', city: 'Iași' })).toMatchObject({
      product: 'Cerere consultație video',
      address: 'Iași, ROMANIA',
      reference: undefined,
    });
  });
});
