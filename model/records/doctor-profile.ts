import type { ContractType } from '../tables/contracts';
import type { PictureReference } from './picture';

/** The pseudo-doctors ("auto", "dynamic", …) carry one too, with little more than a name and a picture. */
export interface DoctorProfile {
  prefix?: string;
  firstName: string;
  lastName: string;
  /** An id of `TitlePrefixes`. */
  titlePrefix?: string;
  /** An id of `TitleCategories`; it picks the default tariff. */
  titleCategory?: string;
  /** The specialty, one of `DoctorCategories`. */
  category?: string;
  /** The position of `category` in `DoctorCategories`. */
  specialityIndex?: number;
  /** Further fields of practice, free text. */
  supraCategory?: string;
  profilePicture?: PictureReference | null;
  location?: string;
  phone?: string;
  about?: string;
  summary?: DoctorSummary;
  social?: DoctorSocialLinks;
  /** May the platform link the LinkedIn profile? Absent until answered. */
  linkedInConsent?: boolean;
  currentWorkPlace?: DoctorWorkPlace[];
  workExperience?: DoctorWorkExperience[];
  education?: DoctorEducation[];
  papers?: DoctorPaper[];
  conferences?: DoctorConference[];
  certifications?: DoctorCertification[];
  memberships?: DoctorMembership[];
  /** The doctor's articles on the platform's site, listed by administrators. */
  medicalArticles?: DoctorArticle[];

  /** Only a "green" doctor is online and may be sent questions. */
  status?: 'green' | 'orange' | 'red';
  /** The platform has activated the profile. */
  verified?: boolean;
  /** Left out of the doctors list. */
  hidden?: boolean;
  editProfileFreeze?: boolean;
  forceShowContract?: boolean;
  /** The doctor answers for free. */
  freeAnswer?: boolean;
  /** The doctor offers video meetings. */
  videoMeeting?: boolean;
  /** Overrides the tariff of the title category; read it through `getPriceSettingsForDoctor`. */
  priceSettings?: PriceSettings;
  virtualPractice?: VirtualPracticeSettings;
  badges?: DoctorBadges;
  activity?: DoctorActivity;
  feedbacks?: DoctorTestimonial[];
  medicalTests?: DoctorMedicalTest[];
  /** Oldest first. */
  feeTransfers?: FeeTransfer[];
  /** By the keys of `DoctorDocumentsSettings`. */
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
  /** Whole years, stored as a number or as its text. */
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
  /** A year. */
  startDate?: string | null;
  /** A year or "Prezent". */
  endDate?: string | null;
}

export interface DoctorEducation {
  university?: string;
  degree?: string;
  /** A year. */
  startDate?: string | null;
  /** A year. */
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

/** A tariff, in lei: a price is what the patient pays, VAT included, a fee the doctor's part of it. */
export interface PriceSettings {
  basePrice: number;
  baseFee: number;
  followupPrice: number;
  followupFee: number;
  /** A consultation request with proposed dates; a doctor's own tariff lacks it. */
  videoConsultationBasePrice?: number;
  /** A video meeting booked on a slot. */
  videoMeetingBasePrice: number;
  videoMeetingFee: number;
  videoMeetingFollowupPrice: number;
  videoMeetingFollowupFee: number;
}

/** A doctor's practice page. */
export interface VirtualPracticeSettings {
  /** Switched on by the platform. */
  enabled?: boolean;
  /** Switched on by the doctor; while off, patients can't write through the practice. */
  status?: boolean;
  /** The last segment of the practice's address. */
  username?: string;
  /** The welcome message. */
  description?: string;
  /** Lei; 0 makes a first question free. */
  basePrice?: number;
  /** Lei; 0 makes a follow-up free. */
  followupPrice?: number;
  discountCodes?: VirtualPracticeDiscountCode[];
  /** Present only for doctors to whom the platform offers it. */
  remoteConsultation?: RemoteConsultationSettings;
}

export interface VirtualPracticeDiscountCode {
  /** Upper case. */
  code: string;
  /** The fraction of the price taken off. */
  discount: number;
  active?: boolean;
  /** One entry a use; a used code can't be deleted. */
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
  /** `thumbsRatio` runs from 0 to 1. */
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

/** A patient's feedback on an answer, as the doctor's profile keeps it. */
export interface DoctorTestimonial {
  questionId?: string;
  answerIndex?: number;
  createdAt?: Date;
  nickname?: string;
  userFeedbackText?: string;
  /** The administrators' edited text, shown in place of the patient's. */
  enchantedFeedbackText?: string;
  visibleToAll?: boolean;
  /** File name of the shareable picture. */
  feedbackImage?: string;
}

/** A medical test that the doctor interprets, by ids of the `MedicalTest` catalogue. */
export interface DoctorMedicalTest {
  medicalTestTypeId: string;
  /** Empty for the test's default interpretations. */
  variant?: string | null;
  interpretationTypeIds?: string[];
  medicalTestSubtypeIds?: string[];
}

/** A withdrawal of the doctor's fees. */
export interface FeeTransfer {
  /** When it was requested. */
  date?: Date;
  /** Gross, lei. */
  amount?: number;
  netAmount?: number;
  taxPercentage?: number;
  contractType?: ContractType;
  verified?: boolean;
  /** Paid out. */
  committed?: boolean;
  committedDate?: Date;
  invoiceData?: InvoiceData;
}

/** The fees that a withdrawal covers, and the invoice that the doctor uploaded for them. */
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
  /** On contracts only. */
  contractType?: ContractType;
  IBAN?: string;
  IBANUpdatedAt?: Date | null;
  legalEntityName?: string;
}

/** Its dates are texts, "YYYY-MM-DD". */
export interface DoctorIdentityCard {
  lastName?: string | null;
  firstName?: string | null;
  serie?: string | null;
  nr?: string | null;
  cnp?: string | null;
  /** Older records hold one text. */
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
  /** The legal form. */
  position?: string | null;
  name?: string | null;
  address?: ContractAddress | null;
  onrc?: string | null;
  cuiCif?: string | null;
  iban?: string | null;
  bank?: string | null;
}

export interface ContractLegalRepresentative {
  /** The representative's function. */
  position?: string | null;
  lastName?: string | null;
  firstName?: string | null;
  serie?: string | null;
  nr?: string | null;
  cnp?: string | null;
  address?: ContractAddress | null;
  issuedBy?: string | null;
  /** Older records: the surname, then the given names. */
  name?: string;
  /** Older records: `serie`. */
  ciSeries?: string;
  /** Older records: `nr`. */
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

/** The staff's contact with the doctor. */
export interface DoctorOnboarding {
  /** The doctor has been contacted. */
  status?: boolean;
  updatedAt?: Date;
  note?: string;
  noteUpdatedAt?: Date;
}

export interface AppRatingReview {
  rated?: boolean;
  lastPrompt?: Date;
}
