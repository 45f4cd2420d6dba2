export interface ReferralUse {
  nickname: string;
  usedAt: Date;
}

export interface ReferralMethods {
  /** Returns the doctor's referral code, and creates the code if the doctor has none. */
  generateDoctorReferralCode(userId: string): string;
  getDoctorReferrals(userId: string): ReferralUse[];
  markDoctorReferralCodeSeen(userId: string): void;
  /** Returns the patient's referral code. Fails if the patient has never asked a question. */
  generateAmbassadorReferralCode(userId: string): string;
  getAmbassadorReferrals(userId: string): ReferralUse[];
  markAmbassadorReferralCodeSeen(userId: string): void;
}
