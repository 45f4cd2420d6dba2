import type {
  DoctorEducation,
  DoctorProfile,
  DoctorSocialLinks,
  DoctorSummary,
  DoctorWorkExperience,
  DoctorWorkPlace,
} from '../records/doctor-profile';

type Nullable<T> = { [Key in keyof T]: T[Key] | null };

/** The first version of a doctor's profile; null is what the doctor left out. */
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
  workExperience: Nullable<DoctorWorkExperience>[];
  education: Nullable<DoctorEducation>[];
  currentWorkPlace: Nullable<DoctorWorkPlace>[];
}

export interface DoctorSignupMethods {
  /** Creates the account of a doctor, whom the platform has yet to verify. */
  createDoctorUser(
    email: string,
    password: string,
    profile: NewDoctorProfile,
    marketingAgreement: boolean,
  ): void;
}
