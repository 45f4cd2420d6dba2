/*
 * Checks how a doctor's prices are completed from the default tables and how a withdrawal's net
 * amount is found. All inputs are small literals, so the expected numbers can be followed by hand.
 */
import { expect, test } from 'vitest';
import type { PriceSettings } from '../records/doctor-profile';
import { ContractType } from '../tables/contracts';
import { DefaultPriceSettings, PriceTier2 } from '../tables/prices';
import { getNetAmountVal, getPriceSettingsForDoctor } from './prices';

test('if a doctor has set only some prices, the missing prices are the default prices', () => {
  // The two zeros differ: followupPrice keeps its 0, while videoMeetingFee counts as missing and
  // becomes 100.
  const own = { basePrice: 90, followupPrice: 0, videoMeetingBasePrice: 250, videoMeetingFee: 0 };
  // The cast lets an incomplete object with a null price pass the type check.
  const priceSettings = { ...own, followupFee: null } as unknown as PriceSettings;
  expect(getPriceSettingsForDoctor({ priceSettings, titleCategory: 'Medic Primar' })).toEqual({
    ...DefaultPriceSettings,
    ...own,
    videoMeetingFee: 100,
  });
  // The defaults must go into a new object and leave the doctor's record unchanged.
  expect(priceSettings.videoMeetingFee).toBe(0);
});

test("a doctor without own prices gets the prices for the doctor's title, or the default prices", () => {
  // toBe compares identity: the shared table itself is returned, so callers must not modify it.
  expect(getPriceSettingsForDoctor({ titleCategory: 'Medic Primar' })).toBe(PriceTier2);
  expect(getPriceSettingsForDoctor({ titleCategory: 'Vraci' })).toBe(DefaultPriceSettings);
  expect(getPriceSettingsForDoctor({})).toBe(DefaultPriceSettings);
  // Null rather than default prices lets tariffOf choose AutoPriceSettings.
  expect(getPriceSettingsForDoctor(undefined)).toBeNull();
});

// Rounding whole lei makes 204 and 205 end alike: 20.4 becomes 20 and 20.5 becomes 21, and both
// leave 184.
test.each([
  ['a doctor who withdraws 125 lei gets 112 lei, after 10 % tax rounded to 13 lei', { amount: 125 }, 112],
  ['a doctor who withdraws 105 lei gets 94 lei, after 10 % tax rounded to 11 lei', { amount: 105 }, 94],
  ['a doctor who withdraws 204 lei gets 184 lei, after 10 % tax rounded to 20 lei', { amount: 204 }, 184],
  ['a doctor who withdraws 205 lei gets 184 lei, after 10 % tax rounded to 21 lei', { amount: 205 }, 184],
  ["a withdrawal's stored net amount is displayed, not recalculated", { amount: 125, netAmount: 100 }, 100],
  [
    "a withdrawal's stored net amount of 0 lei is treated as missing and calculated from the gross amount",
    { amount: 125, netAmount: 0 },
    112,
  ],
  ["if a withdrawal's gross amount is 0 lei, no net amount is calculated", { amount: 0 }, undefined],
  ["if a withdrawal's gross amount is unknown, no net amount is calculated", {}, undefined],
  ["no tax is deducted for a doctor's company", { amount: 125, contractType: ContractType.SRL }, undefined],
])('%s', (_title, transfer, net) => {
  // The row is spread last, so its contractType can replace the default one.
  expect(getNetAmountVal({ contractType: ContractType.PERSOANA_FIZICA, ...transfer })).toBe(net);
});
