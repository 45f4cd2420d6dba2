import type { DiscountCode } from '../../model/records/discount-code';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { cutToBani, practiceCode, practiceReduction, reckon, Reduction } from '../../model/rules/order';
import type { PriceLine } from '../../model/rules/order-lines';
import { pick } from '../../model/rules/pick';
import { DiscountType } from '../../model/tables/codes';
import { settings } from '../../model/tables/limits';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';
import { refused } from '../ddp/shapes';
import { rewardAmbassador } from './ambassador-rewards';
import { canUseCode, codeNamed, CodeUse, hasUsesLeft, usesOf, worthOf } from './codes';

export interface Payer {
  owner: User;
  doctorId: string;
  isFollowUp: boolean;
  /** On a practice page only its doctor's codes count. */
  practiceDoctor?: DoctorProfile;
  promoCode?: string;
  /** More than 0: the patient wants to use credits. */
  userCredits?: number;
}

/** What there is to pay after the code or the credits that the patient has chosen, and what the question keeps of it. */
export function priceFor(
  backend: Backend,
  lines: readonly PriceLine[],
  payer: Payer,
): Lowered & { price: number } {
  const { price: oldPrice } = reckon(lines);
  const chosen = oldPrice ? chosenReduction(backend, payer) : undefined;
  const { total: price, off } = reckon(lines, chosen);
  if (!chosen?.code) return { price, credits: chosen && off };
  const { code, worth, discountType } = chosen;
  return { price, discountProperties: { code, ...worth, discountType, oldPrice } };
}

function chosenReduction(
  backend: Backend,
  { owner, doctorId, isFollowUp, practiceDoctor, promoCode: text, userCredits }: Payer,
): (Reduction & Pick<DiscountCode, 'discountType'>) | undefined {
  if (!text) return userCredits ? { by: 'credits', credits: owner.patientProfile?.credits } : undefined;
  const ofPractice = practiceDoctor && practiceCode(practiceDoctor, text);
  if (ofPractice?.active) return practiceReduction(ofPractice);
  const purpose = { userId: owner._id, doctorId, isFollowUp, inPractice: !!practiceDoctor };
  if (ofPractice || !canUseCode(backend, text, purpose)) throw refused();
  const known = codeNamed(backend, text)!;
  return { by: 'code', ...pick(known, ['code', 'discountType']), worth: worthOf(backend, known) };
}

type Lowered = Pick<Question, 'discountProperties' | 'credits'>;

/** What the platform pays in the patient's place, in lei: it isn't the doctor's loss. */
export const paidByPlatform = ({ credits = 0, discountProperties }: Lowered, price: number): number =>
  discountProperties?.discountType ? discountProperties.oldPrice! - price : credits;

/** The platform's code that the question was asked with; those of a practice have no type. */
const codeOf = (backend: Backend, { type, discountProperties }: Question) =>
  discountProperties?.code && (discountProperties.discountType || !type?.isForVirtualPractice)
    ? codeNamed(backend, discountProperties.code)
    : undefined;

/** What took something off the question's price when it was asked still does. */
export function discountsStillHold(backend: Backend, question: Question): boolean {
  const { owner, credits = 0 } = question;
  const balance = backend.users.get(owner)?.patientProfile?.credits ?? 0;
  const code = codeOf(backend, question);
  return credits <= balance && (!code || (!!code.active && hasUsesLeft(code, owner)));
}

/** The question at its full price again. */
export const withoutDiscounts = ({ type, credits = 0, discountProperties }: Question): Partial<Question> => ({
  type: { ...type, price: discountProperties?.oldPrice ?? (type?.price ?? 0) + credits },
  credits: undefined,
  discountProperties: undefined,
});

export function addCredits({ users }: Backend, userId: string | undefined, amount: number): void {
  const { patientProfile } = users.get(userId) ?? {};
  if (!userId || !patientProfile || !amount) return;
  users.update(userId, {
    patientProfile: { ...patientProfile, credits: cutToBani((patientProfile.credits ?? 0) + amount) },
  });
}

/** Uses up the code and the credits of a question that has been paid, and rewards who gave the code away. */
export function useDiscounts(backend: Backend, question: Question): void {
  const { _id: questionId, owner, credits = 0 } = question;
  addCredits(backend, owner, -credits);

  const use: CodeUse = { userId: owner, questionId, usedAt: backend.now() };
  const code = codeOf(backend, question);
  if (code) backend.codes.update(code._id, { usages: [...usesOf(code), use] });
  else usePracticeCode(backend, question, use);

  if (code?.discountType === DiscountType.AMBASSADOR) rewardAmbassador(backend, code.ownerId);
  if (code?.discountType !== DiscountType.USER) return;
  const { rewardValue = 0 } = settingsNamed(backend, settings.REFERRAL_SETTINGS) ?? {};
  addCredits(backend, code.ownerId, rewardValue);
}

function usePracticeCode({ users }: Backend, question: Question, use: CodeUse): void {
  const { type, chosenDoctor, discountProperties } = question;
  const { doctorProfile } = users.get(chosenDoctor) ?? {};
  const practice = doctorProfile?.virtualPractice;
  if (!type?.isForVirtualPractice || !discountProperties?.code || !practice) return;
  const used = practiceCode(doctorProfile, discountProperties.code);
  const discountCodes = practice.discountCodes?.map((code) =>
    code === used ? { ...code, usages: [...(code.usages ?? []), use] } : code,
  );
  users.update(chosenDoctor!, {
    doctorProfile: { ...doctorProfile, virtualPractice: { ...practice, discountCodes } },
  });
}
