import type { ReferralMethods, ReferralUse } from '../../model/contract/referrals';
import { PlatformError } from '../../model/ddp/messages';
import type { DiscountCode } from '../../model/records/discount-code';
import type { User } from '../../model/records/user';
import { withoutDiacritics } from '../../model/rules/diacritics';
import { DiscountType, ValueType } from '../../model/tables/codes';
import {
  AMBASSADOR_REFERRAL_DISCOUNT_PERCENTAGE,
  DOCTOR_REFERRAL_DISCOUNT_PERCENTAGE,
} from '../../model/tables/prices';
import { Call, Handlers, notAllowed, requireOwnOrAdmin } from '../ddp/handlers';
import { changeDoctorProfile } from '../doctors/doctor-profile';
import { isFormerAmbassador } from '../questions/codes';

type ReferralType = typeof DiscountType.DOCTOR | typeof DiscountType.AMBASSADOR;

const codesOf = ({ codes }: Call, ownerId: string, type: ReferralType): DiscountCode[] =>
  codes.find((code) => code.ownerId === ownerId && code.discountType === type);

/** The owner's name, and the first number that makes it a code of its own. */
function freeCode({ codes }: Call, name: string): string {
  const word = withoutDiacritics(name)
    .toUpperCase()
    .replace(/[^A-Z]/g, '')
    .slice(0, 10);
  for (let number = 20; ; number++) {
    const text = word + number;
    if (!codes.findOne(({ code }) => code === text)) return text;
  }
}

/** The code that the owner passes on: always the same one. */
function referralCode(call: Call, { _id, doctorProfile, patientProfile }: User, type: ReferralType): string {
  const known = codesOf(call, _id, type)[0]?.code;
  if (known) return known;
  const { firstName, lastName } = (doctorProfile ?? patientProfile)!;
  const code = freeCode(call, firstName);
  call.codes.insert({
    code,
    ownerId: _id,
    ownerName: `${firstName} ${lastName}`,
    createdAt: call.now(),
    active: true,
    discountType: type,
    valueType: ValueType.PERCENTAGE,
    value:
      type === DiscountType.DOCTOR
        ? DOCTOR_REFERRAL_DISCOUNT_PERCENTAGE
        : AMBASSADOR_REFERRAL_DISCOUNT_PERCENTAGE,
    targetQuestionType: null,
    usageLimitGlobal: null,
    usageLimitPerUser: 1,
    usages: [],
  });
  return code;
}

/** Newest first. Who came through a code is told by first name alone. */
function usesOf(call: Call, ownerId: string, type: ReferralType): ReferralUse[] {
  requireOwnOrAdmin(call, ownerId);
  const uses = codesOf(call, ownerId, type).flatMap(({ usages = [] }) => usages);
  return (uses as { userId?: string; usedAt: Date }[])
    .map(({ userId, usedAt }) => ({
      nickname: call.users.get(userId)?.patientProfile?.firstName ?? 'anonim',
      usedAt,
    }))
    .sort((a, b) => Number(b.usedAt) - Number(a.usedAt));
}

export const referralMethods = {
  generateDoctorReferralCode(call, userId) {
    const user = requireOwnOrAdmin(call, userId);
    if (!user.doctorProfile?.verified) throw notAllowed();
    return referralCode(call, user, DiscountType.DOCTOR);
  },
  getDoctorReferrals: (call, userId) => usesOf(call, userId, DiscountType.DOCTOR),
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
  getAmbassadorReferrals: (call, userId) => usesOf(call, userId, DiscountType.AMBASSADOR),
  markAmbassadorReferralCodeSeen(call, userId) {
    const { patientProfile } = requireOwnOrAdmin(call, userId);
    if (!patientProfile) throw notAllowed();
    call.users.update(userId, { patientProfile: { ...patientProfile, ambassadorReferralCodeSeen: true } });
  },
} satisfies Handlers<ReferralMethods>;
