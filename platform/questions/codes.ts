import { PlatformError } from '../../model/ddp/messages';
import type { DiscountCode } from '../../model/records/discount-code';
import { newId } from '../../model/rules/new-id';
import { pick } from '../../model/rules/pick';
import { DiscountType, ValueType } from '../../model/tables/codes';
import { settings } from '../../model/tables/limits';
import { QuestionType } from '../../model/tables/question-kinds';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';

/** One use of a code, as the code keeps it. */
export interface CodeUse {
  userId?: string;
  questionId: string;
  usedAt: Date;
}

export const usesOf = ({ usages = [] }: DiscountCode) => usages as CodeUse[];

export const codeNamed = ({ codes }: Backend, text: string): DiscountCode | undefined =>
  codes.findOne(({ code }) => code === text.toUpperCase());

/** The code may be used once more, by this user too. */
export function hasUsesLeft(code: DiscountCode, userId: string | undefined): boolean {
  const { usageLimitGlobal, usageLimitPerUser } = code;
  const own = usesOf(code).filter((use) => use.userId === userId).length;
  return own < (usageLimitPerUser ?? Infinity) && usesOf(code).length < (usageLimitGlobal ?? Infinity);
}

const referralTypes: (DiscountType | undefined)[] = [
  DiscountType.USER,
  DiscountType.AMBASSADOR,
  DiscountType.DOCTOR,
];

/** What a code is to be used for. */
export interface CodePurpose {
  userId: string;
  doctorId: string;
  isFollowUp: boolean;
  /** Asked in the doctor's practice. */
  inPractice: boolean;
}

/** Whether the patient may use the code on such a question. Some refusals carry the reason that the patient is told. */
export function canUseCode(
  backend: Backend,
  text: string,
  { userId, doctorId, isFollowUp, inPractice }: CodePurpose,
): boolean {
  const code = codeNamed(backend, text);
  const kind = isFollowUp ? QuestionType.FOLLOW_UP : QuestionType.BASE;
  if (!code?.active || (code.targetQuestionType && code.targetQuestionType !== kind)) return false;
  if (code.targetUserId && code.targetUserId !== userId) return false;
  if (code.targetDoctorId && code.targetDoctorId !== doctorId) return false;
  // A practice has codes of its own; what the platform gives to one patient is worth the same there.
  if (inPractice && code.discountType !== DiscountType.ADMIN) return false;
  if (code.expiresAt && code.expiresAt <= backend.now()) return false;

  // A reward is for the one who has earned it, any other code for everybody else.
  const isOwn = code.ownerId === userId;
  const isReward = code.discountType === DiscountType.REWARD;
  if (isReward && !isOwn) return false;
  if (!isReward && isOwn) throw new PlatformError('Can not use own code');

  const hasUsed = (other: DiscountCode) => usesOf(other).some((use) => use.userId === userId);
  if (!hasUsesLeft(code, userId)) {
    if (hasUsed(code)) throw new PlatformError('Cod folosit');
    return false;
  }
  if (referralTypes.includes(code.discountType) && backend.codes.findOne(hasUsed)) {
    throw new PlatformError('Can not use referral code');
  }
  return true;
}

/** What the code takes off. A friend's code is worth what the platform gives to new patients. */
export function worthOf(backend: Backend, code: DiscountCode): Pick<DiscountCode, 'value' | 'valueType'> {
  if (code.discountType !== DiscountType.USER) return pick(code, ['value', 'valueType']);
  const { discountValue } = settingsNamed(backend, settings.REFERRAL_SETTINGS) ?? {};
  return { value: discountValue, valueType: ValueType.FLAT };
}

/** For a code that nobody can guess. */
export function freeText(backend: Backend): string {
  const text = newId().slice(0, 8).toUpperCase();
  return codeNamed(backend, text) ? freeText(backend) : text;
}
