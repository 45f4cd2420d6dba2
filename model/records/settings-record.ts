/** The platform's named settings; the name tells the form. */
export type SettingsRecord =
  ReferralSettings | DynamicQuestionsCategories | FaqSettings | SpecialtiesMappings | DynamicDoctorsGroups;

export interface ReferralSettings {
  _id: string;
  name: 'referral-settings';
  /** Lei credited to the referrer. */
  rewardValue?: number;
  /** Lei off for the referred user. */
  discountValue?: number;
}

/** Questions to the first available doctor, by specialty. */
export interface DynamicQuestionsCategories {
  _id: string;
  name: 'dynamic_questions_categories';
  /** Whether the specialty offers them. */
  categories?: Partial<Record<string, boolean>>;
  /** The response time shown. */
  categories_response_time?: Partial<Record<string, string>>;
}

/** The help page's questions, by the user's role. */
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
  /** By specialty: further specialties that a search recommends with it, in their keys' order. */
  mappings?: Partial<Record<string, Record<string, string>>>;
}

export interface DynamicDoctorsGroups {
  _id: string;
  name: 'dynamic_doctors_groups';
  /** By specialty. */
  categories?: Partial<Record<string, DynamicDoctorsCategory>>;
}

export interface DynamicDoctorsCategory {
  /** Each group lists doctors' user ids. */
  groups: string[][];
  /** The group that receives the next "dynamic" question. */
  currentGroupPointer: number;
}
