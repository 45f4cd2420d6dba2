import { expect, test } from 'vitest';
import type { PriceSettings } from '../records/doctor-profile';
import { ContractType } from '../tables/contracts';
import { DefaultPriceSettings, PriceTier2 } from '../tables/prices';
import { getNetAmountVal, getPriceSettingsForDoctor } from './prices';

test('if a doctor has set only some prices, the missing prices are the default prices', () => {
  const own = { basePrice: 90, followupPrice: 0, videoMeetingBasePrice: 250, videoMeetingFee: 0 };
  const priceSettings = { ...own, followupFee: null } as unknown as PriceSettings;
  expect(getPriceSettingsForDoctor({ priceSettings, titleCategory: 'Medic Primar' })).toEqual({
    ...DefaultPriceSettings,
    ...own,
    videoMeetingFee: 100,
  });
  expect(priceSettings.videoMeetingFee).toBe(0);
});

test("a doctor without own prices gets the prices for the doctor's title, or the default prices", () => {
  expect(getPriceSettingsForDoctor({ titleCategory: 'Medic Primar' })).toBe(PriceTier2);
  expect(getPriceSettingsForDoctor({ titleCategory: 'Vraci' })).toBe(DefaultPriceSettings);
  expect(getPriceSettingsForDoctor({})).toBe(DefaultPriceSettings);
  expect(getPriceSettingsForDoctor(undefined)).toBeNull();
});

test.each([
  [{ amount: 125 }, 112],
  [{ amount: 105 }, 94],
  [{ amount: 204 }, 184],
  [{ amount: 205 }, 184],
  [{ amount: 125, netAmount: 100 }, 100],
  [{ amount: 125, netAmount: 0 }, 112],
  [{ amount: 0 }, undefined],
  [{}, undefined],
  [{ amount: 125, contractType: ContractType.SRL }, undefined],
])('the net amount of the fee withdrawal %o is %s', (transfer, net) => {
  expect(getNetAmountVal({ contractType: ContractType.PERSOANA_FIZICA, ...transfer })).toBe(net);
});
