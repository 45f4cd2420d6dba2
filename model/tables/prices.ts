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

// The tiers cost the same today; each can change without the others.
export const PriceTier1: Tariff = { ...standardTariff };
export const PriceTier2: Tariff = { ...standardTariff };
export const PriceTierDynamic: Tariff = { ...standardTariff };

export const DefaultPriceSettings = PriceTier1;
/** Of a question whose doctor the platform picks, and of a medical-test interpretation. */
export const AutoPriceSettings = PriceTier2;
/** Of a question to the first available doctor. */
export const DynamicPriceSettings = PriceTierDynamic;

export interface TitleCategory {
  /** Stored in doctors' profiles and shown. */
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

/** Lei that an administrator may set for the answer to one question. */
export const MAX_DOCTOR_FEE = 500;
/** Withheld from the withdrawals of doctors who work as private persons. */
export const DOCTOR_FEE_TRANSFER_TAX_PERCENTAGE = 10;
export const DOCTOR_REFERRAL_DISCOUNT_PERCENTAGE = 20;
export const AMBASSADOR_REFERRAL_DISCOUNT_PERCENTAGE = 20;

/** The value-added-tax rate that prices include. */
export const VAT = 0.19;

/** The doctor's share of a practice-page price, VAT included. */
export const DOCTOR_SHARE_FROM_FINAL_PRICE = 0.7;
/** The platform's share of a practice-page price without VAT. */
export const VIRTUAL_PRACTICE_PLATFORM_FEE = 1 - DOCTOR_SHARE_FROM_FINAL_PRICE * (1 + VAT);
