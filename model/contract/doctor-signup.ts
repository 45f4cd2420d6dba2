/*
 * Describes the call that creates a doctor's account and the profile it takes, which is the stored
 * profile type with some fields loosened to accept null.
 */
import type {
  DoctorEducation,
  DoctorProfile,
  DoctorSocialLinks,
  DoctorSummary,
  DoctorWorkExperience,
  DoctorWorkPlace,
} from '../records/doctor-profile';

/**
 * Works one level deep and keeps optional fields optional. Nested objects and list elements
 * therefore need their own `Nullable` in the profile below.
 */
type Nullable<T> = { [Key in keyof T]: T[Key] | null };

/** A doctor's profile at sign-up. Empty fields may be null. */
export interface NewDoctorProfile
  extends
    Pick<
      DoctorProfile,
      'prefix' | 'profilePicture' | 'activity' | 'status' | 'verified' | 'feeTransfers' | 'specialityIndex'
    >,
    Nullable<
      Pick<DoctorProfile, 'firstName' | 'lastName' | 'location' | 'phone' | 'titleCategory' | 'category'>
    > {
  summary: Nullable<DoctorSummary>;
  social: Nullable<DoctorSocialLinks>;
  /**
   * The fields of an entry may be null, but the list itself may not: no experience is an empty
   * list.
   */
  workExperience: Nullable<DoctorWorkExperience>[];
  education: Nullable<DoctorEducation>[];
  currentWorkPlace: Nullable<DoctorWorkPlace>[];
}

export interface DoctorSignupMethods {
  createDoctorUser(
    email: string,
    password: string,
    profile: NewDoctorProfile,
    marketingAgreement: boolean,
  ): void;
}
