import type { DoctorProfile } from './doctor-profile';
import type { PictureReference } from './picture';

export type UserRole = 'patient' | 'doctor' | 'admin';

/** An account. It carries the profile of its role and no other. */
export interface User {
  _id: string;
  /** The first is the user's address; an account from a social login may have none. */
  emails?: { address: string; verified?: boolean }[];
  /** The presence of a key tells that the account signs in that way. */
  services?: Partial<Record<'password' | 'google' | 'facebook' | 'apple', unknown>>;
  /** The first entry is the user's role. */
  roles?: UserRole[];
  createdAt?: Date;
  lastActiveAt?: Date;
  /** The device of the last sign-in. */
  userEnv?: UserEnv;
  /** "en" for those whose mails are in English. The platform keeps it for itself. */
  language?: string;
  /** Acquisition tags, joined by commas. */
  userSource?: string;
  marketingCommunicationOptions?: ConsentKey[];
  notifications?: UserNotifications;
  /** Newest first. */
  searchHistory?: SearchHistoryEntry[];
  patientProfile?: PatientProfile;
  doctorProfile?: DoctorProfile;
  adminProfile?: AdminProfile;
}

/** What the user agreed to be told; without a suffix by e-mail. */
export type ConsentKey = `${'dynamic' | 'account' | 'marketing'}${'' | '-sms'}`;

export interface PatientProfile {
  firstName: string;
  lastName: string;
  profilePicture?: PictureReference | null;
  phone?: string;
  sharedOnFacebook?: boolean;
  mobilpay?: SavedCard;
  /** Wallet balance, lei. */
  credits?: number;
  /** Ids of the doctors whose practice page the patient came through, the latest last. */
  myDoctors?: string[];
  isAmbassador?: boolean;
  ambassadorActivationDate?: Date;
  ambassadorReferralCodeSeen?: boolean;
  referralCodeSeen?: boolean;
  freePriorityFeatureExpiryDate?: Date | null;
  freeCharactersFeatureExpiryDate?: Date | null;
  /** The administrators' note on the patient. */
  notes?: { note?: string; noteUpdatedAt?: Date };
}

export interface SavedCard {
  /** Stars stand for the hidden digits. */
  panMasked?: string;
  /** Some records hold the date as a text. */
  tokenExpirationDate?: Date | string;
}

export interface AdminProfile {
  firstName?: string;
  lastName?: string;
  profilePicture?: PictureReference | null;
}

export interface UserNotifications {
  /** Newest first. */
  notifications?: UserNotification[];
  unAcknowledgedNotifications?: number;
}

export interface UserNotification {
  description?: string;
  createdAt?: Date;
  viewed?: boolean;
  /** The app path to open, without a leading slash. */
  link?: string;
}

/** A specialty or a doctor that the user chose in a search. */
export interface SearchHistoryEntry {
  type: 'Specialty' | 'Doctor';
  categoryName?: string;
  doctorId?: string;
  /** Times chosen. */
  count?: number;
  lastUsed?: Date;
}

/** The device and browser of a user; what the user agent doesn't tell is null. */
export interface UserEnv {
  userId: string | null;
  date?: Date;
  appVersion: string;
  isPhoneApp: boolean;
  screenWidth: number | null;
  screenHeight: number | null;
  /** Browser name. */
  name: string | null;
  /** Browser version. */
  version: string | null;
  /** Device model. */
  product: string | null;
  manufacturer: string | null;
  /** Rendering engine. */
  layout: string | null;
  os: string | null;
  /** Browser, version and system in one readable line. */
  description: string | null;
  prerelease: string | null;
  userAgent: string | null;
}
