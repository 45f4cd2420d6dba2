import type { DoctorProfile } from './doctor-profile';
import type { PictureReference } from './picture';

export type UserRole = 'patient' | 'doctor' | 'admin';

export interface User {
  _id: string;
  /** The first entry is the user's address. */
  emails?: { address: string; verified?: boolean }[];
  services?: Partial<Record<'password' | 'google' | 'facebook' | 'apple', unknown>>;
  /** The first entry is the user's role. */
  roles?: UserRole[];
  createdAt?: Date;
  lastActiveAt?: Date;
  userEnv?: UserEnv;
  /** "en" if the user reads the app in English. */
  language?: string;
  /** Marketing source tags, separated by commas. */
  userSource?: string;
  marketingCommunicationOptions?: ConsentKey[];
  notifications?: UserNotifications;
  /** Newest first. */
  searchHistory?: SearchHistoryEntry[];
  patientProfile?: PatientProfile;
  doctorProfile?: DoctorProfile;
  adminProfile?: AdminProfile;
}

/** Keys with "-sms" are consents to SMS, all other keys to e-mails. */
export type ConsentKey = `${'dynamic' | 'account' | 'marketing'}${'' | '-sms'}`;

export interface PatientProfile {
  firstName: string;
  lastName: string;
  profilePicture?: PictureReference | null;
  phone?: string;
  sharedOnFacebook?: boolean;
  mobilpay?: SavedCard;
  /** Lei. */
  credits?: number;
  /** The ids of doctors whose practice page the patient has visited. The latest visit is last. */
  myDoctors?: string[];
  isAmbassador?: boolean;
  ambassadorActivationDate?: Date;
  ambassadorReferralCodeSeen?: boolean;
  referralCodeSeen?: boolean;
  freePriorityFeatureExpiryDate?: Date | null;
  freeCharactersFeatureExpiryDate?: Date | null;
  notes?: { note?: string; noteUpdatedAt?: Date };
}

export interface SavedCard {
  panMasked?: string;
  /** A string in some records. */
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
  /** The app path that the notification opens, without a leading slash. */
  link?: string;
}

export interface SearchHistoryEntry {
  type: 'Specialty' | 'Doctor';
  categoryName?: string;
  doctorId?: string;
  count?: number;
  lastUsed?: Date;
}

export interface UserEnv {
  userId: string | null;
  date?: Date;
  appVersion: string;
  isPhoneApp: boolean;
  screenWidth: number | null;
  screenHeight: number | null;
  /** Browser name. */
  name: string | null;
  version: string | null;
  /** Device model. */
  product: string | null;
  manufacturer: string | null;
  /** The browser's rendering engine. */
  layout: string | null;
  os: string | null;
  description: string | null;
  prerelease: string | null;
  userAgent: string | null;
}
