export interface ProfileMethods {
  /** "green" means that the doctor is online. */
  updateDoctorProfileStatus(status: 'green' | 'red', doctorId: string): void;
  getDoctorReferralsCount(doctorId: string): number;
  getAmbassadorReferralsCount(userId: string): number;
  /** Returns true if the doctor may get questions to the first available doctor of this specialty. */
  doctorCanReceiveDynamicQuestions(doctorId: string, category: string): boolean;
  /** An empty text removes the phone number. */
  updateDoctorPhoneNumber(phone: string, doctorId: string): void;
  /** An empty text removes the phone number. `isForQuestion` also turns on SMS about questions. */
  updatePatientPhoneNumber(phone: string, userId: string, isForQuestion?: true): void;
}
