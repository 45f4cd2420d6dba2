import type { PatientProfile, User, UserEnv } from '../../../model/records/user';
import { doctorProfile } from './doctor-profile';
import { everybody, FieldReaders, owner, staff } from './readers';

export const userEnv: FieldReaders<UserEnv> = {
  userId: owner,
  date: owner,
  appVersion: owner,
  isPhoneApp: owner,
  screenWidth: owner,
  screenHeight: owner,
  name: owner,
  version: owner,
  product: owner,
  manufacturer: owner,
  layout: owner,
  os: owner,
  description: owner,
  prerelease: owner,
  userAgent: owner,
  language: owner,
  timezone: owner,
};

const patientProfile: FieldReaders<PatientProfile> = {
  firstName: owner,
  lastName: owner,
  profilePicture: owner,
  phone: owner,
  sharedOnFacebook: owner,
  mobilpay: { panMasked: owner, tokenExpirationDate: owner },
  credits: owner,
  myDoctors: owner,
  isAmbassador: owner,
  ambassadorActivationDate: owner,
  ambassadorReferralCodeSeen: owner,
  referralCodeSeen: owner,
  freePriorityFeatureExpiryDate: owner,
  freeCharactersFeatureExpiryDate: owner,
  notes: staff,
};

/** Only doctors are seen by others at all. */
export const user: FieldReaders<User> = {
  _id: everybody,
  emails: { address: owner, verified: owner },
  services: { password: owner, google: owner, facebook: owner, apple: owner },
  roles: everybody,
  createdAt: owner,
  lastActiveAt: owner,
  userEnv,
  userSource: owner,
  marketingCommunicationOptions: owner,
  notifications: {
    notifications: { description: owner, createdAt: owner, viewed: owner, link: owner, language: owner },
    unAcknowledgedNotifications: owner,
  },
  searchHistory: { type: owner, categoryName: owner, doctorId: owner, count: owner, lastUsed: owner },
  patientProfile,
  doctorProfile,
  adminProfile: { firstName: owner, lastName: owner, profilePicture: owner },
};
