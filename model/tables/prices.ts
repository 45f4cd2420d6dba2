import type { PriceSettings } from '../records/doctor-profile';

type Tariff = Readonly<Required<PriceSettings>>;

const standardTariff: Tariff = {
  basePrice: 60,
  baseFee: 22,
  followupPrice: 25,
  followupFee: 12,
  videoConsultationBasePrice: 125,
  videoMeetingBasePrice: 200,
  videoMeetingFee: 100,
  videoMeetingFollowupPrice: 180,
  videoMeetingFollowupFee: 90,
};

// All tiers have the same prices now, but each can change separately.
export const PriceTier1: Tariff = { ...standardTariff };
export const PriceTier2: Tariff = { ...standardTariff };
export const PriceTierDynamic: Tariff = { ...standardTariff };

export const DefaultPriceSettings = PriceTier1;
/** For questions to "auto" and "interpret-medical-test", where the platform chooses the doctor. */
export const AutoPriceSettings = PriceTier2;
/** For questions to the first available doctor. */
export const DynamicPriceSettings = PriceTierDynamic;

export interface TitleCategory {
  /** Stored in doctors' profiles and displayed. */
  id: string;
  priceSettings: Tariff;
}

export const TitleCategories: TitleCategory[] = [
  { id: 'Medic Primar', priceSettings: PriceTier2 },
  { id: 'Medic Specialist', priceSettings: PriceTier2 },
  { id: 'Medic Rezident', priceSettings: PriceTier1 },
  { id: 'Medic Generalist', priceSettings: PriceTier1 },
  { id: 'Altă titulatură', priceSettings: PriceTier1 },
];

/** The highest fee in lei that administrators can set for one question. */
export const MAX_DOCTOR_FEE = 500;
/** Only doctors who work as private persons pay this tax. */
export const DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE = 10;
export const DOCTOR_REFERRAL_DISCOUNT_PERCENTAGE = 20;
export const AMBASSADOR_REFERRAL_DISCOUNT_PERCENTAGE = 20;

export const VAT = 0.19;

/** On practice pages, doctors receive this fraction of the price including VAT. */
export const DOCTOR_SHARE_FROM_FINAL_PRICE = 0.7;
/** On practice pages, the platform receives this fraction of the price excluding VAT. */
export const VIRTUAL_PRACTICE_PLATFORM_FEE = 1 - DOCTOR_SHARE_FROM_FINAL_PRICE * (1 + VAT);
