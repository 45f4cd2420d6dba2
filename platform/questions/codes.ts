/*
 * Looks up, creates and checks discount codes. A check goes from the code's text through its
 * targets, expiry and owner to its use limits and finally to the conditions of its type, and the
 * first obstacle found is the answer. Limits are counted from the uses stored with the codes, and
 * checking a code doesn't record a use.
 */
import type { DiscountCode } from '../../model/records/discount-code';
import type { User } from '../../model/records/user';
import { fullName } from '../../model/rules/full-name';
import { newId } from '../../model/rules/new-id';
import { paymentIsSuccessful } from '../../model/rules/payments';
import { pick } from '../../model/rules/pick';
import { DiscountType, ValueType } from '../../model/tables/codes';
import { settings } from '../../model/tables/limits';
import { QuestionType } from '../../model/tables/question-kinds';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';

export interface CodeUse {
  userId?: string;
  questionId: string;
  usedAt: Date;
}

export const usesOf = ({ usages = [] }: DiscountCode) => usages as CodeUse[];

/**
 * Capital letters in the input don't matter, but a code stored with small letters would not be
 * found.
 */
export const codeNamed = ({ codes }: Backend, text: string): DiscountCode | undefined =>
  codes.findOne(({ code }) => code === text.toUpperCase());

export const codesOf = ({ codes }: Backend, ownerId: string, type: DiscountType): DiscountCode[] =>
  codes.find((code) => code.ownerId === ownerId && code.discountType === type);

/**
 * The given fields come last, so a caller can override the defaults, such as the empty list of
 * uses.
 */
export const addCode = (
  { codes, now }: Backend,
  owner: User,
  code: Partial<DiscountCode> & { code: string },
): DiscountCode =>
  codes.insert({
    ownerId: owner._id,
    ownerName: fullName(owner),
    createdAt: now(),
    active: true,
    usages: [],
    ...code,
  });

/**
 * The type admits undefined so that includes() accepts a code without a discount type.
 */
const referralTypes: (DiscountType | undefined)[] = [
  DiscountType.USER,
  DiscountType.AMBASSADOR,
  DiscountType.DOCTOR,
];

/** Referral codes are only for users who haven't used any of the platform's codes yet. */
const comesTooLate = ({ codes }: Backend, { discountType }: DiscountCode, userId: string | undefined) =>
  referralTypes.includes(discountType) &&
  !!codes.findOne((code) => usesOf(code).some((use) => use.userId === userId));

export function hasUsesLeft(backend: Backend, code: DiscountCode, userId: string | undefined): boolean {
  const { usageLimitGlobal, usageLimitPerUser } = code;
  const own = usesOf(code).filter((use) => use.userId === userId).length;
  // A missing limit means no limit, while a limit of 0 allows no use. With a limit of 1 per user,
  // one earlier use gives 1 < 1, so none is left.
  const isLeft =
    own < (usageLimitPerUser ?? Infinity) && usesOf(code).length < (usageLimitGlobal ?? Infinity);
  return isLeft && !comesTooLate(backend, code, userId);
}

export interface CodePurpose {
  userId: string | undefined;
  doctorId: string;
  isFollowUp: boolean;
}

/** A former ambassador's code is no longer valid, and earns no rewards. */
export const isFormerAmbassador = (user: User | undefined): boolean =>
  user?.patientProfile?.isAmbassador === false;

function countsForFriend(
  backend: Backend,
  code: DiscountCode,
  { userId, doctorId, isFollowUp }: CodePurpose,
): boolean {
  switch (code.discountType) {
    // A doctor's code counts for that doctor alone, not for a follow-up, and not once the patient
    // has a paid question with whichever doctor.
    case DiscountType.DOCTOR:
      return (
        code.ownerId === doctorId &&
        !isFollowUp &&
        !backend.questions.findOne((asked) => asked.owner === userId && paymentIsSuccessful(asked))
      );
    case DiscountType.AMBASSADOR:
      return !isFormerAmbassador(backend.users.get(code.ownerId));
    default:
      return true;
  }
}

/** Returns the reason why the patient can't use the code for this question, if any. */
export function codeObstacle(
  backend: Backend,
  text: string,
  purpose: CodePurpose,
): 'unknown' | 'Can not use own code' | 'Cod folosit' | 'Can not use referral code' | undefined {
  const code = codeNamed(backend, text);
  const { userId, doctorId, isFollowUp } = purpose;
  const kind = isFollowUp ? QuestionType.FOLLOW_UP : QuestionType.BASE;
  // An inactive code gets the same answer as a missing one. A target that isn't set restricts
  // nothing.
  if (!code?.active || (code.targetQuestionType && code.targetQuestionType !== kind)) return 'unknown';
  if (code.targetUserId && code.targetUserId !== userId) return 'unknown';
  if (code.targetDoctorId && code.targetDoctorId !== doctorId) return 'unknown';
  // The code is already invalid at the exact moment of its expiry.
  if (code.expiresAt && code.expiresAt <= backend.now()) return 'unknown';

  // A reward code works only for its owner, and any other code only for other users.
  const isOwn = code.ownerId === userId;
  const isReward = code.discountType === DiscountType.REWARD;
  if (isReward && !isOwn) return 'unknown';
  if (!isReward && isOwn) return 'Can not use own code';

  if (!hasUsesLeft(backend, code, userId)) {
    // Having used this very code is reported first, because such a patient would also come too
    // late for a referral code. What remains as unknown is a code whose uses by others have
    // reached the global limit.
    if (usesOf(code).some((use) => use.userId === userId)) return 'Cod folosit';
    return comesTooLate(backend, code, userId) ? 'Can not use referral code' : 'unknown';
  }
  return countsForFriend(backend, code, purpose) ? undefined : 'unknown';
}

/**
 * The worth of a USER code comes from the current settings instead of the code, so a changed
 * setting also affects codes given out earlier. Without these settings the value is undefined.
 */
export function worthOf(backend: Backend, code: DiscountCode): Pick<DiscountCode, 'value' | 'valueType'> {
  if (code.discountType !== DiscountType.USER) return pick(code, ['value', 'valueType']);
  const { discountValue } = settingsNamed(backend, settings.REFERRAL_SETTINGS) ?? {};
  return { value: discountValue, valueType: ValueType.FLAT };
}

export function unusedRandomCode(backend: Backend): string {
  // Capitals are needed because codeNamed searches in capitals. If the text is taken, the function
  // calls itself until it finds a free one.
  const text = newId().slice(0, 8).toUpperCase();
  return codeNamed(backend, text) ? unusedRandomCode(backend) : text;
}
