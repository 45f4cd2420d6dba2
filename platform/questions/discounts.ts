/*
 * Works out what a patient pays once a promo code or credits are applied, and books that discount
 * when it is used. priceFor computes a charge, withCharge turns a charge into question fields, and
 * useDiscounts takes the credits and records the use of the code. Between those steps,
 * discountsStillHold repeats the checks against current data. Platform codes are records in
 * backend.codes, while a practice's codes sit inside its doctor's profile. The two are told apart
 * by discountType and isForVirtualPractice, so both must stay on the question.
 */
import type { DiscountCode } from '../../model/records/discount-code';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import { cutToBani, practiceCode, practiceReduction, calculateBill, Reduction } from '../../model/rules/bill';
import type { PriceLine } from '../../model/rules/price-lines';
import { pick } from '../../model/rules/pick';
import { computeDoctorShare } from '../../model/rules/vat';
import { DiscountType } from '../../model/tables/codes';
import { settings } from '../../model/tables/limits';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';
import { refused } from '../ddp/shapes';
import { rewardAmbassador } from './ambassador-rewards';
import { codeNamed, codeObstacle, CodePurpose, CodeUse, hasUsesLeft, usesOf, worthOf } from './codes';

interface Payer extends CodePurpose {
  /** Set for questions in a practice, where only its doctor's own codes are valid. */
  practiceDoctor?: DoctorProfile;
}

export function priceFor(
  backend: Backend,
  lines: readonly PriceLine[],
  payer: Payer,
  { promoCode, userCredits }: { promoCode?: string; userCredits?: number },
): Charge {
  // This first bill has no reduction. Its price becomes oldPrice, from which withoutDiscounts
  // later restores the full price.
  const { price: oldPrice } = calculateBill(lines);
  // A free question returns before any code is looked up, so even an unknown code isn't refused
  // here, and no discount is stored.
  if (!oldPrice) return { price: 0 };
  if (!promoCode) {
    // The amount that the caller sends only switches credits on. The sum itself comes from the
    // patient's profile.
    const credits = userCredits ? creditsOf(backend, payer.userId) : 0;
    const { total: price, off } = calculateBill(lines, { by: 'credits', credits });
    return { price, credits: off || undefined };
  }
  const chosen = reductionNow(backend, promoCode, payer);
  if (!chosen) throw refused();
  const { code, worth, discountType } = chosen;
  const { total: price } = calculateBill(lines, chosen);
  return { price, discountProperties: { code, ...worth, discountType, oldPrice } };
}

const creditsOf = ({ users }: Backend, userId: string | undefined): number =>
  users.get(userId)?.patientProfile?.credits ?? 0;

/**
 * Returns undefined if the code can't be used now. In a practice, the search ends with its
 * doctor's codes, and platform codes aren't tried.
 */
function reductionNow(
  backend: Backend,
  text: string,
  { practiceDoctor, ...purpose }: Payer,
): (Reduction & Pick<DiscountCode, 'discountType'>) | undefined {
  if (practiceDoctor) {
    const code = practiceCode(practiceDoctor, text);
    return code?.active ? practiceReduction(code) : undefined;
  }
  // This check has to come first: the non-null assertion below relies on it to catch a text that
  // matches no code.
  if (codeObstacle(backend, text, purpose)) return undefined;
  const code = codeNamed(backend, text)!;
  return { by: 'code', ...pick(code, ['code', 'discountType']), worth: worthOf(backend, code) };
}

interface Charge extends Pick<Question, 'discountProperties' | 'credits'> {
  /** In lei. */
  price: number;
}

/** Returns the part of the price that the platform pays for the patient, in lei. */
export const paidByPlatform = ({ price, credits = 0, discountProperties }: Charge): number =>
  discountProperties?.discountType ? discountProperties.oldPrice! - price : credits;

/**
 * A practice fee without hasFinalFee is computed from the patient's part plus the platform's part,
 * so credits don't lower it: price 40 with credits 10 gives a share of 50. A practice's own code
 * without a discountType does lower it.
 */
function withCharge({ type }: Question, charge: Charge): Partial<Question> {
  const { price, credits, discountProperties } = charge;
  const goesByPrice = type?.isForVirtualPractice && !type.hasFinalFee;
  const doctorFee = goesByPrice ? computeDoctorShare(price + paidByPlatform(charge)) : type?.doctorFee;
  return { type: { ...type, price, doctorFee }, credits, discountProperties };
}

/**
 * Copies the charge of the second question onto the first, whose other type fields stay.
 */
export const asCharged = (question: Question, { type, credits, discountProperties }: Question) =>
  withCharge(question, { price: type?.price ?? 0, credits, discountProperties });

export const withoutDiscounts = (question: Question): Partial<Question> => {
  const { type, credits = 0, discountProperties } = question;
  // With a code, oldPrice is the full price. With credits, the two parts are added: 45 paid plus
  // 15 in credits gives 60. Leaving out the other charge fields makes them undefined in the
  // result.
  return withCharge(question, {
    price: discountProperties?.oldPrice ?? cutToBani((type?.price ?? 0) + credits),
  });
};

/** Returns the discount code that was used for the question, unless it belongs to a doctor's practice. */
const codeOf = (backend: Backend, { type, discountProperties }: Question) =>
  discountProperties?.code && (discountProperties.discountType || !type?.isForVirtualPractice)
    ? codeNamed(backend, discountProperties.code)
    : undefined;

/** True if the patient still has the credits for the question, and its code has uses left. */
export function discountsAreLeft(backend: Backend, question: Question): boolean {
  const { owner, credits = 0 } = question;
  // For a practice's own code this is undefined, so only the credits count here. Such a code is
  // checked by reductionNow in discountsStillHold.
  const code = codeOf(backend, question);
  return credits <= creditsOf(backend, owner) && (!code || hasUsesLeft(backend, code, owner));
}

export function discountsStillHold(backend: Backend, question: Question): boolean {
  const { owner: userId, chosenDoctor: doctorId = '', parentId, type, discountProperties } = question;
  const practiceDoctor = type?.isForVirtualPractice ? backend.users.get(doctorId)?.doctorProfile : undefined;
  // Rebuilds the payer from the stored question, so that reductionNow can judge its code again.
  const payer = { userId, doctorId, isFollowUp: !!parentId, practiceDoctor };
  const code = discountProperties?.code;
  return discountsAreLeft(backend, question) && (!code || !!reductionNow(backend, code, payer));
}

export function addCredits({ users }: Backend, userId: string | undefined, amount: number): void {
  const { patientProfile } = users.get(userId) ?? {};
  // Zero is skipped as well, including the -0 that useDiscounts passes for a question without
  // credits.
  if (!userId || !patientProfile || !amount) return;
  users.update(userId, {
    patientProfile: { ...patientProfile, credits: cutToBani((patientProfile.credits ?? 0) + amount) },
  });
}

/**
 * Call this once per question, because each call takes the credits and adds a usage again.
 */
export function useDiscounts(backend: Backend, question: Question): void {
  const { _id: questionId, owner, credits = 0 } = question;
  addCredits(backend, owner, -credits);

  const use: CodeUse = { userId: owner, questionId, usedAt: backend.now() };
  const code = codeOf(backend, question);
  if (code) backend.codes.update(code._id, { usages: [...usesOf(code), use] });
  else usePracticeCode(backend, question, use);

  if (code?.discountType === DiscountType.AMBASSADOR) rewardAmbassador(backend, code.ownerId);
  // Beyond this point the code belongs to a user, who is rewarded with credits. Without a
  // configured rewardValue, the amount is 0 and nothing changes.
  if (code?.discountType !== DiscountType.USER) return;
  const { rewardValue = 0 } = settingsNamed(backend, settings.REFERRAL_SETTINGS) ?? {};
  addCredits(backend, code.ownerId, rewardValue);
}

function usePracticeCode({ users }: Backend, question: Question, use: CodeUse): void {
  const { type, chosenDoctor, discountProperties } = question;
  const { doctorProfile } = users.get(chosenDoctor) ?? {};
  const practice = doctorProfile?.virtualPractice;
  if (!type?.isForVirtualPractice || !discountProperties?.code || !practice) return;
  // The comparison below is by identity, so it needs the very object from this profile's list, not
  // a copy.
  const used = practiceCode(doctorProfile, discountProperties.code);
  const discountCodes = practice.discountCodes?.map((code) =>
    code === used ? { ...code, usages: [...(code.usages ?? []), use] } : code,
  );
  // The update replaces the whole doctorProfile, so the profile and the practice are both spread
  // to keep their other fields.
  users.update(chosenDoctor!, {
    doctorProfile: { ...doctorProfile, virtualPractice: { ...practice, discountCodes } },
  });
}
