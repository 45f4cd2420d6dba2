/** One use of a referral code. */
export interface ReferralUse {
  /** How the person who used it is shown. */
  nickname: string;
  usedAt: Date;
}

/** What the referral pages of doctors and of ambassadors call, each for the caller. */
export interface ReferralMethods {
  /** The doctor's code, made at the first call. */
  generateDoctorReferralCode(userId: string): string;
  getDoctorReferrals(userId: string): ReferralUse[];
  /** The doctor has opened the page: the menu marks its entry as new no more. */
  markDoctorReferralCodeSeen(userId: string): void;
  /** The patient's code, made at the first call; refused before the first question. */
  generateAmbassadorReferralCode(userId: string): string;
  getAmbassadorReferrals(userId: string): ReferralUse[];
  markAmbassadorReferralCodeSeen(userId: string): void;
}
