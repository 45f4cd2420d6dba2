import { expect, test } from 'vitest';
import { computeBasePrice, computeDoctorShare, computeVat, roundNumber, splitPrice } from './vat';

test.each([
  [1.005, 1.01],
  [2.675, 2.68],
  [-1.005, -1],
  [15.966, 15.97],
  [-15.966, -15.97],
])('the amount %d is rounded to %d', (value, rounded) => {
  expect(roundNumber(value)).toBe(rounded);
});

test.each([
  [100, 15.97, 84.03, 70],
  [25, 3.99, 21.01, 17.5],
  [60, 9.58, 50.42, 42],
  [19.99, 3.19, 16.8, 13.99],
  [-100, -15.97, -84.03, -70],
  [0, 0, 0, 0],
])(
  'a price of %d lei contains %d lei VAT and a base price of %d lei, and the doctor receives %d lei',
  (price, vat, base, doctor) => {
    expect(computeVat(price)).toBe(vat);
    expect(computeBasePrice(price)).toBe(base);
    expect(computeDoctorShare(price)).toBe(doctor);
  },
);

test('without VAT, the base price equals the price', () => {
  expect(computeVat(100, 0)).toBe(0);
  expect(computeBasePrice(100, 0)).toBe(100);
});

test.each([100, 25, 19.99, 119, 500, 0.01])(
  "the doctor's fee, the VAT and the commission add up to the price of %d lei",
  (price) => {
    const { fee, vat, commission } = splitPrice(price);
    expect(fee + vat + commission).toBeCloseTo(price, 10);
    expect(splitPrice(null)).toEqual({ fee: 0, vat: 0, commission: 0 });
  },
);
