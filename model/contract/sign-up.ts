/*
 * Declares the account data and the calls for signing up by email or through a social login. A
 * password sign-up goes through createPatientUser, while a pending account from a social login is
 * completed by finalizeSocialSignUp, after which its token works.
 */
import type { DoctorProfile } from '../records/doctor-profile';
import type { PatientProfile, User } from '../records/user';

export interface KnownAccount extends Pick<User, 'emails' | 'services' | 'roles'> {
  patientProfile?: Pick<PatientProfile, 'firstName' | 'lastName' | 'profilePicture'>;
  doctorProfile?: Pick<DoctorProfile, 'firstName' | 'lastName' | 'prefix' | 'profilePicture'>;
}

export interface NewPatientProfile {
  firstName: string;
  lastName: string;
  /**
   * The type admits only null, so a new patient's profile can't carry a picture.
   */
  profilePicture: null;
  fbTrackingData: { fbc?: string; fbp?: string };
}

/** An account from a social login whose owner hasn't accepted the terms yet. */
export interface PendingAccount extends KnownAccount {
  _id: string;
  /** Contains a login token that works after `finalizeSocialSignUp`. */
  token: { userToken: { sequence: string } };
}

export interface SignUpMethods {
  getUserByEmail(email: string): KnownAccount | undefined;
  createPatientUser(
    email: string,
    password: string,
    profile: NewPatientProfile,
    acceptsMessages: boolean,
  ): void;
  finalizeSocialSignUp(
    userId: string,
    email: string,
    firstName: string,
    lastName: string,
    acceptsMessages: boolean,
    accountType: string,
  ): void;
}
