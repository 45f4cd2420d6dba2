/*
 * Checks the rounding of amounts and the division of a price into VAT, base price, doctor's share
 * and commission. The expected amounts follow from the VAT rate and platform fee in the price
 * table, so they change with it.
 */
import { expect, test } from 'vitest';
import { computeBasePrice, computeDoctorShare, computeVat, roundNumber, splitPrice } from './vat';

test.each([
  ['two decimals, with halves rounded up', 1.005, 1.01],
  ['two decimals, with halves rounded up', 2.675, 2.68],
  ['two decimals, with negative halves rounded towards zero', -1.005, -1],
  ['two decimals', 15.966, 15.97],
  ['two decimals', -15.966, -15.97],
])('amounts are rounded to %s: %d becomes %d', (_how, value, rounded) => {
  // `toBe` compares exactly, so the result must be the very number that the literal denotes.
  expect(roundNumber(value)).toBe(rounded);
});

test.each([
  ['price', 100, 15.97, 84.03, 70],
  ['price', 25, 3.99, 21.01, 17.5],
  ['price', 60, 9.58, 50.42, 42],
  ['price', 19.99, 3.19, 16.8, 13.99],
  ['refund', -100, -15.97, -84.03, -70],
  ['price', 0, 0, 0, 0],
])(
  "a %s of %d lei is split into %d lei VAT and a base price of %d lei, and the doctor's share is %d lei",
  (_kind, price, vat, base, doctor) => {
    expect(computeVat(price)).toBe(vat);
    // The base price is what the rounded VAT leaves, for example 100 - 15.97 = 84.03.
    expect(computeBasePrice(price)).toBe(base);
    expect(computeDoctorShare(price)).toBe(doctor);
  },
);

test('if no VAT is charged, the net price and the final price are the same', () => {
  expect(computeVat(100, 0)).toBe(0);
  expect(computeBasePrice(100, 0)).toBe(100);
});

test.each([100, 25, 19.99, 119, 500, 0.01])(
  "the doctor's fee, the VAT and the commission add up to the price of %d lei",
  (price) => {
    const { fee, vat, commission } = splitPrice(price);
    // The commission is a difference that isn't rounded again, so the sum may be off by a tiny
    // binary fraction. For 19.99 the parts are 13.99, 3.19 and 2.81.
    expect(fee + vat + commission).toBeCloseTo(price, 10);
    expect(splitPrice(null)).toEqual({ fee: 0, vat: 0, commission: 0 });
  },
);
