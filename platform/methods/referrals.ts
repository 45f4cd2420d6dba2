import type { ReferralMethods, ReferralUse } from '../../model/contract/referrals';
import { PlatformError } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import { withoutDiacritics } from '../../model/rules/diacritics';
import { DiscountType, ValueType } from '../../model/tables/codes';
import {
  AMBASSADOR_REFERRAL_DISCOUNT_PERCENTAGE,
  DOCTOR_REFERRAL_DISCOUNT_PERCENTAGE,
} from '../../model/tables/prices';
import { RequestContext, Handlers, notAllowed, requireOwnOrAdmin } from '../ddp/handlers';
import { changeDoctorProfile } from '../doctors/doctor-profile';
import { addCode, codesOf, isFormerAmbassador, usesOf } from '../questions/codes';

type ReferralType = typeof DiscountType.DOCTOR | typeof DiscountType.AMBASSADOR;

function freeCode({ codes }: RequestContext, name: string): string {
  const word = withoutDiacritics(name)
    .toUpperCase()
    .replace(/[^A-Z]/g, '')
    .slice(0, 10);
  for (let number = 20; ; number++) {
    const text = word + number;
    if (!codes.findOne(({ code }) => code === text)) return text;
  }
}

function referralCode(call: RequestContext, owner: User, type: ReferralType): string {
  const known = codesOf(call, owner._id, type)[0]?.code;
  if (known) return known;
  const { firstName } = (owner.doctorProfile ?? owner.patientProfile)!;
  const code = freeCode(call, firstName);
  addCode(call, owner, {
    code,
    discountType: type,
    valueType: ValueType.PERCENTAGE,
    value:
      type === DiscountType.DOCTOR
        ? DOCTOR_REFERRAL_DISCOUNT_PERCENTAGE
        : AMBASSADOR_REFERRAL_DISCOUNT_PERCENTAGE,
    usageLimitPerUser: 1,
  });
  return code;
}

/** Returns who has used the owner's codes, newest first. Doctors get only the names that patients wrote in questions. */
export function referralsOf(call: RequestContext, ownerId: string, type: ReferralType): ReferralUse[] {
  requireOwnOrAdmin(call, ownerId);
  return codesOf(call, ownerId, type)
    .flatMap(usesOf)
    .map(({ userId, questionId, usedAt }) => {
      const name =
        type === DiscountType.DOCTOR
          ? call.questions.get(questionId)?.patientDetails?.nickname?.split(' ')[0]
          : call.users.get(userId)?.patientProfile?.firstName;
      return { nickname: name || 'anonim', usedAt };
    })
    .sort((a, b) => Number(b.usedAt) - Number(a.usedAt));
}

export const referralMethods = {
  generateDoctorReferralCode(call, userId) {
    const user = requireOwnOrAdmin(call, userId);
    if (!user.doctorProfile?.verified) throw notAllowed();
    return referralCode(call, user, DiscountType.DOCTOR);
  },
  getDoctorReferrals: (call, userId) => referralsOf(call, userId, DiscountType.DOCTOR),
  markDoctorReferralCodeSeen: (call, userId) => changeDoctorProfile(call, userId, { referralCodeSeen: true }),
  generateAmbassadorReferralCode(call, userId) {
    const user = requireOwnOrAdmin(call, userId);
    if (!user.patientProfile || isFormerAmbassador(user)) throw notAllowed();
    if (!call.questions.findOne(({ owner }) => owner === userId)) {
      throw new PlatformError(
        403,
        'Pentru a genera un cod de recomandare trebuie să trimiți cel puțin o întrebare unui doctor',
      );
    }
    return referralCode(call, user, DiscountType.AMBASSADOR);
  },
  getAmbassadorReferrals: (call, userId) => referralsOf(call, userId, DiscountType.AMBASSADOR),
  markAmbassadorReferralCodeSeen(call, userId) {
    const { patientProfile } = requireOwnOrAdmin(call, userId);
    if (!patientProfile) throw notAllowed();
    call.users.update(userId, { patientProfile: { ...patientProfile, ambassadorReferralCodeSeen: true } });
  },
} satisfies Handlers<ReferralMethods>;
