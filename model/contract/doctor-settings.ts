/*
 * Declares setters for a doctor's settings, each taking the new value first and the doctor's id
 * last. The id is required, so the caller has to name the doctor even for a change to their own
 * settings. In the calls whose value is also text, such as a URL, swapped arguments still compile.
 */
import type {
  DoctorArticle,
  DoctorContract,
  DoctorIdentityCard,
  PriceSettings,
} from '../records/doctor-profile';

/**
 * Both parts are required, so contract details can't be sent without the identity card.
 */
export interface ContractData {
  identityCard: DoctorIdentityCard;
  contract: DoctorContract;
}

export interface DoctorSettingsMethods {
  updateDoctorVerifiedStatus(value: boolean, doctorId: string): void;
  updateOnlineStatus(value: boolean, doctorId: string): void;
  updateDoctorVirtualPracticeActivated(value: boolean, doctorId: string): void;
  updateVirtualPracticeOnlineStatus(value: boolean, doctorId: string): void;
  updateDoctorSmsNotifications(value: boolean, doctorId: string): void;
  updateDoctorSmsNotificationsDynamic(value: boolean, doctorId: string): void;
  updateDoctorWebsite(url: string, doctorId: string): void;
  updateDoctorLinkedIn(url: string, doctorId: string): void;
  /**
   * Null is an accepted value here and for the title, but it must be passed explicitly.
   */
  updateDoctorSpecialtyCategory(category: string | null, doctorId: string): void;
  updateDoctorTitleCategory(titleCategory: string | null, doctorId: string): void;
  updateDoctorHidden(value: boolean, doctorId: string): void;
  updateEditProfileFreezeStatus(value: boolean, doctorId: string): void;
  updateKelvoraArticles(articles: DoctorArticle[], doctorId: string): void;
  updateDoctorProfileContract(data: ContractData, doctorId: string): void;
  /** Sets the doctor's own prices. With null, the default prices for the doctor's title apply. */
  updateDoctorPriceSettings(prices: PriceSettings | null, doctorId: string): void;
}
