export type SettingsRecord =
  ReferralSettings | DynamicQuestionsCategories | FaqSettings | SpecialtiesMappings | DynamicDoctorsGroups;

export interface ReferralSettings {
  _id: string;
  name: 'referral-settings';
  /** The credit for the referring user, in lei. */
  rewardValue?: number;
  /** The discount for the referred user, in lei. */
  discountValue?: number;
}

/** Settings for questions to the first available doctor, by specialty. */
export interface DynamicQuestionsCategories {
  _id: string;
  name: 'dynamic_questions_categories';
  categories?: Partial<Record<string, boolean>>;
  /** Response times as display texts. */
  categories_response_time?: Partial<Record<string, string>>;
}

export interface FaqSettings {
  _id: string;
  name: 'faq-settings';
  patient?: FaqEntry[];
  doctor?: FaqEntry[];
}

export interface FaqEntry {
  question: string;
  answer: string;
}

export interface SpecialtiesMappings {
  _id: string;
  name: 'specialties-mappings';
  mappings?: Partial<Record<string, Record<string, string>>>;
}

export interface DynamicDoctorsGroups {
  _id: string;
  name: 'dynamic_doctors_groups';
  /** The keys are specialties. */
  categories?: Partial<Record<string, DynamicDoctorsCategory>>;
}

export interface DynamicDoctorsCategory {
  /** Each group is a list of doctors' user ids. */
  groups: string[][];
  /** The index of the group whose turn is next. */
  currentGroupPointer: number;
}
