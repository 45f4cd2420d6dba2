import type {
  DoctorArticle,
  DoctorContract,
  DoctorIdentityCard,
  PriceSettings,
} from '../records/doctor-profile';

export interface ContractData {
  identityCard: DoctorIdentityCard;
  contract: DoctorContract;
}

/** What administrators set of a doctor's profile. */
export interface DoctorSettingsMethods {
  /** Whether the profile is activated. */
  updateDoctorVerifiedStatus(value: boolean, doctorId: string): void;
  updateOnlineStatus(value: boolean, doctorId: string): void;
  /** Whether the doctor has a practice page at all. */
  updateDoctorVirtualPracticeActivated(value: boolean, doctorId: string): void;
  updateVirtualPracticeOnlineStatus(value: boolean, doctorId: string): void;
  /** Of questions to this doctor. */
  updateDoctorSmsNotifications(value: boolean, doctorId: string): void;
  /** Of questions to the first available doctor. */
  updateDoctorSmsNotificationsDynamic(value: boolean, doctorId: string): void;
  /** An empty address removes the stored one. */
  updateDoctorWebsite(url: string, doctorId: string): void;
  updateDoctorLinkedIn(url: string, doctorId: string): void;
  updateDoctorSpecialtyCategory(category: string | null, doctorId: string): void;
  updateDoctorTitleCategory(titleCategory: string | null, doctorId: string): void;
  /** Whether the list of doctors leaves this one out. */
  updateDoctorHidden(value: boolean, doctorId: string): void;
  updateEditProfileFreezeStatus(value: boolean, doctorId: string): void;
  /** The complete list. */
  updateKelvoraArticles(articles: DoctorArticle[], doctorId: string): void;
  updateDoctorProfileContract(data: ContractData, doctorId: string): void;
  /** The doctor's own tariff; null: the one that the title has. */
  updateDoctorPriceSettings(prices: PriceSettings | null, doctorId: string): void;
}
