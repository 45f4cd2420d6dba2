/*
 * Says who may read which field of a user. Others get the id, the roles and the public part of a
 * doctor's profile, while addresses, notifications and the patient's profile are for the owner.
 * `userEnv` is exported because questions carry one as well.
 */
import type { PatientProfile, User, UserEnv } from '../../../model/records/user';
import { doctorProfile } from './doctor-profile';
import { everybody, FieldPermissions, owner, readBy, staff } from './readers';

export const userEnv: FieldPermissions<UserEnv> = {
  ...readBy(owner, ['userId', 'date', 'appVersion', 'isPhoneApp', 'screenWidth', 'screenHeight', 'name']),
  ...readBy(owner, ['version', 'product', 'manufacturer', 'layout', 'os', 'description', 'prerelease']),
  ...readBy(owner, ['userAgent']),
};

/**
 * `notes` is hidden even from the owner of the profile.
 */
const patientProfile: FieldPermissions<PatientProfile> = {
  ...readBy(owner, ['firstName', 'lastName', 'profilePicture', 'phone', 'sharedOnFacebook', 'credits']),
  ...readBy(owner, ['myDoctors', 'isAmbassador', 'ambassadorActivationDate', 'ambassadorReferralCodeSeen']),
  ...readBy(owner, ['referralCodeSeen', 'freePriorityFeatureExpiryDate', 'freeCharactersFeatureExpiryDate']),
  notes: staff,
  mobilpay: { panMasked: owner, tokenExpirationDate: owner },
};

/**
 * `language` is for staff, so the owner doesn't get it either. The parties `doctor` and `others`
 * read the same fields here, since `everybody` is what opens them.
 */
export const user: FieldPermissions<User> = {
  ...readBy(everybody, ['_id', 'roles']),
  ...readBy(owner, ['createdAt', 'lastActiveAt', 'userSource', 'marketingCommunicationOptions']),
  emails: { address: owner, verified: owner },
  services: { password: owner, google: owner, facebook: owner, apple: owner },
  userEnv,
  language: staff,
  notifications: {
    unAcknowledgedNotifications: owner,
    notifications: { description: owner, createdAt: owner, viewed: owner, link: owner },
  },
  searchHistory: { type: owner, categoryName: owner, doctorId: owner, count: owner, lastUsed: owner },
  patientProfile,
  doctorProfile,
  adminProfile: { firstName: owner, lastName: owner, profilePicture: owner },
};
