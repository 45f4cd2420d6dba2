/** What the profile page and the notification preferences call. */
export interface ProfileMethods {
  /** Whether the doctor may be sent questions. */
  updateDoctorProfileStatus(status: 'green' | 'red', doctorId: string): void;
  /** How many times the doctor's code was used. */
  getDoctorReferralsCount(doctorId: string): number;
  /** How many people the ambassador brought. */
  getAmbassadorReferralsCount(userId: string): number;
  /** Whether questions to the first available doctor of the specialty may reach this doctor. */
  doctorCanReceiveDynamicQuestions(doctorId: string, category: string): boolean;
  /** An empty number removes the stored one. */
  updateDoctorPhoneNumber(phone: string, doctorId: string): void;
  /** An empty number removes the stored one. The last argument is there where it was left at a waiting question. */
  updatePatientPhoneNumber(phone: string, userId: string, isForQuestion?: true): void;
}
