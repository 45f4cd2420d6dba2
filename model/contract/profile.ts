export interface ProfileMethods {
  /** "green" means that the doctor accepts questions. */
  updateDoctorProfileStatus(status: 'green' | 'red', doctorId: string): void;
  getDoctorReferralsCount(doctorId: string): number;
  getAmbassadorReferralsCount(userId: string): number;
  doctorCanReceiveDynamicQuestions(doctorId: string, category: string): boolean;
  /** An empty text removes the phone number. */
  updateDoctorPhoneNumber(phone: string, doctorId: string): void;
  /** An empty text removes the phone number. `isForQuestion` also turns on SMS about questions. */
  updatePatientPhoneNumber(phone: string, userId: string, isForQuestion?: true): void;
}
