import type { ContractType } from '../tables/contracts';
import type { PictureReference } from './picture';

export interface DoctorProfile {
  prefix?: string;
  firstName: string;
  lastName: string;
  /** An id from `TitlePrefixes`. */
  titlePrefix?: string;
  /** An id from `TitleCategories`. Determines the doctor's default prices. */
  titleCategory?: string;
  /** The specialty, one of `DoctorCategories`. */
  category?: string;
  /** The index of `category` in `DoctorCategories`. */
  specialityIndex?: number;
  /** Additional specialties, as free text. */
  supraCategory?: string;
  profilePicture?: PictureReference | null;
  location?: string;
  phone?: string;
  about?: string;
  summary?: DoctorSummary;
  social?: DoctorSocialLinks;
  /** Missing until the doctor has agreed or refused. */
  linkedInConsent?: boolean;
  currentWorkPlace?: DoctorWorkPlace[];
  workExperience?: DoctorWorkExperience[];
  education?: DoctorEducation[];
  papers?: DoctorPaper[];
  conferences?: DoctorConference[];
  certifications?: DoctorCertification[];
  memberships?: DoctorMembership[];
  medicalArticles?: DoctorArticle[];

  /** "green" means that the doctor accepts questions. */
  status?: 'green' | 'orange' | 'red';
  /** True if the platform has activated the profile. */
  verified?: boolean;
  /** True if the list of doctors doesn't show this doctor. */
  hidden?: boolean;
  editProfileFreeze?: boolean;
  forceShowContract?: boolean;
  freeAnswer?: boolean;
  videoMeeting?: boolean;
  /** The doctor's own prices. `getPriceSettingsForDoctor` adds missing prices. */
  priceSettings?: PriceSettings;
  virtualPractice?: VirtualPracticeSettings;
  badges?: DoctorBadges;
  activity?: DoctorActivity;
  feedbacks?: DoctorTestimonial[];
  medicalTests?: DoctorMedicalTest[];
  /** Oldest first. */
  feeTransfers?: FeeTransfer[];
  /** The keys are the same as in `DoctorDocumentsSettings`. */
  documents?: Partial<Record<string, DoctorDocument>>;
  /** The key in `documents` of the contract in force. */
  activeContractDocument?: string;
  identityCard?: DoctorIdentityCard;
  contract?: DoctorContract;
  onboarding?: DoctorOnboarding;
  unreadNewsCount?: number;
  referralCodeSeen?: boolean;
  appRatingReview?: AppRatingReview;
}

export interface DoctorSummary {
  specialty?: string;
  title?: string;
  /** Years. */
  experience?: number | string;
}

export interface DoctorSocialLinks {
  linkedInUrl?: string;
  personalWebsiteUrl?: string;
}

export interface DoctorWorkPlace {
  workplace?: string;
  address?: string;
  googleMaps?: string;
  phone?: string;
  website?: string;
}

export interface DoctorWorkExperience {
  workplace?: string;
  position?: string;
  /** A year, such as "2015". */
  startDate?: string | null;
  /** A year, or "Prezent" for a current position. */
  endDate?: string | null;
}

export interface DoctorEducation {
  university?: string;
  degree?: string;
  /** A year, such as "2015". */
  startDate?: string | null;
  endDate?: string | null;
}

export interface DoctorPaper {
  title?: string;
  authors?: string;
}

export interface DoctorConference {
  name?: string;
  organizer?: string;
  location?: string;
}

export interface DoctorCertification {
  title?: string;
  issuer?: string;
}

export interface DoctorMembership {
  institution?: string;
}

export interface DoctorArticle {
  title?: string;
  url?: string;
}

/** Amounts in lei. The patient pays the price, including VAT. The doctor receives the fee. */
export interface PriceSettings {
  basePrice: number;
  baseFee: number;
  followupPrice: number;
  followupFee: number;
  /** The price of a phone or video consultation for which the doctor proposes times. */
  videoConsultationBasePrice?: number;
  videoMeetingBasePrice: number;
  videoMeetingFee: number;
  videoMeetingFollowupPrice: number;
  videoMeetingFollowupFee: number;
}

export interface VirtualPracticeSettings {
  /** True if administrators have turned on the practice. */
  enabled?: boolean;
  /** True if the doctor accepts questions on the practice page. */
  status?: boolean;
  /** The last segment of the practice page's URL. */
  username?: string;
  description?: string;
  /** Lei. 0 makes first questions free. */
  basePrice?: number;
  /** Lei. 0 makes follow-ups free. */
  followupPrice?: number;
  discountCodes?: VirtualPracticeDiscountCode[];
  remoteConsultation?: RemoteConsultationSettings;
}

export interface VirtualPracticeDiscountCode {
  /** Upper case. */
  code: string;
  /** A fraction of the price, up to 1. */
  discount: number;
  active?: boolean;
  usages?: unknown[];
}

export interface RemoteConsultationSettings {
  phoneCall?: RemoteConsultationOption;
  videoCall?: RemoteConsultationOption;
}

export interface RemoteConsultationOption {
  enabled?: boolean;
  /** Lei. */
  price?: number | null;
  /** Minutes. */
  duration?: number | null;
}

export interface DoctorBadges {
  /** `thumbsRatio` is between 0 and 1. */
  greatFeedback?: { thumbsRatio?: number; enabled?: boolean };
  /** Milliseconds. */
  fastResponses?: { meanResponseTime?: number };
  manyPatients?: { noPatients?: number };
}

export interface DoctorActivity {
  helped?: number;
  thumbsUps?: number;
  thumbsDowns?: number;
  endorsements?: number;
  thanks?: number;
}

export interface DoctorTestimonial {
  questionId?: string;
  answerIndex?: number;
  createdAt?: Date;
  nickname?: string;
  userFeedbackText?: string;
  /** The text after editing by administrators, displayed instead of the patient's text. */
  enchantedFeedbackText?: string;
  visibleToAll?: boolean;
  feedbackImage?: string;
}

/** A medical test that the doctor interprets. `medicalTestTypeId` is the id of the `MedicalTest`. */
export interface DoctorMedicalTest {
  medicalTestTypeId: string;
  /** The id of a `MedicalTestVariant`, if any. */
  variant?: string | null;
  interpretationTypeIds?: string[];
  medicalTestSubtypeIds?: string[];
}

export interface FeeTransfer {
  date?: Date;
  /** Lei before tax. */
  amount?: number;
  netAmount?: number;
  taxPercentage?: number;
  contractType?: ContractType;
  verified?: boolean;
  /** True if the fees are paid out. */
  committed?: boolean;
  committedDate?: Date;
  invoiceData?: InvoiceData;
}

export interface InvoiceData {
  fileId?: string;
  /** MIME type. */
  fileType?: string;
  numberOfQuestions?: number;
  startingDate?: Date;
}

export interface DoctorDocument {
  /** MIME type. */
  type?: string;
  fileId?: string;
  expiryDate?: Date;
  verified?: boolean;
  required?: boolean;
  contractType?: ContractType;
  IBAN?: string;
  IBANUpdatedAt?: Date | null;
  legalEntityName?: string;
}

/** Dates are strings in the format "YYYY-MM-DD". */
export interface DoctorIdentityCard {
  lastName?: string | null;
  firstName?: string | null;
  serie?: string | null;
  nr?: string | null;
  cnp?: string | null;
  /** A string in older records. */
  address?: ContractAddress | string | null;
  issuedBy?: string | null;
  validityStart?: string | null;
  validityEnd?: string | null;
}

export interface DoctorContract {
  /** "YYYY-MM-DD". */
  contractDate?: string | null;
  doctorSpeciality?: string | null;
  legalPerson?: ContractLegalPerson | null;
  legalRepresentative?: ContractLegalRepresentative | null;
}

export interface ContractLegalPerson {
  /** The legal form, such as "SRL". */
  position?: string | null;
  name?: string | null;
  address?: ContractAddress | null;
  onrc?: string | null;
  cuiCif?: string | null;
  iban?: string | null;
  bank?: string | null;
}

export interface ContractLegalRepresentative {
  position?: string | null;
  lastName?: string | null;
  firstName?: string | null;
  serie?: string | null;
  nr?: string | null;
  cnp?: string | null;
  address?: ContractAddress | null;
  issuedBy?: string | null;
  /** Only in older records: surname and given names. */
  name?: string;
  /** Older records use this field instead of `serie`. */
  ciSeries?: string;
  /** Older records use this field instead of `nr`. */
  ciNumber?: string;
}

export interface ContractAddress {
  locality?: string | null;
  street?: string | null;
  number?: string | null;
  unit?: string | null;
  stair?: string | null;
  floor?: string | null;
  apartment?: string | null;
}

export interface DoctorOnboarding {
  /** True if the staff has contacted the doctor. */
  status?: boolean;
  updatedAt?: Date;
  note?: string;
  noteUpdatedAt?: Date;
}

export interface AppRatingReview {
  rated?: boolean;
  lastPrompt?: Date;
}
