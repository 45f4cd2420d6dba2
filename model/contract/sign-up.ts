import type { DoctorProfile } from '../records/doctor-profile';
import type { PatientProfile, User } from '../records/user';

/** As much of an account as its login step shows to somebody who only knows the address. */
export interface KnownAccount extends Pick<User, 'emails' | 'services' | 'roles'> {
  patientProfile?: Pick<PatientProfile, 'firstName' | 'lastName' | 'profilePicture'>;
  doctorProfile?: Pick<DoctorProfile, 'firstName' | 'lastName' | 'prefix' | 'profilePicture'>;
}

export interface NewPatientProfile {
  firstName: string;
  lastName: string;
  profilePicture: null;
  /** The advertising pixel's cookies, where there are any. */
  fbTrackingData: { fbc?: string; fbp?: string };
}

/** A person whom a provider has vouched for, until they accept the terms. It comes with the refused login. */
export interface PendingAccount extends KnownAccount {
  _id: string;
  /** Holds the one-time login token that works once the sign-up is finished. */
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
