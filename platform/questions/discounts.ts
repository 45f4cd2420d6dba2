import type { VirtualPracticeSettings } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { cutToBani, reducedPrice } from '../../model/rules/question-price';
import { DiscountType, ValueType } from '../../model/tables/codes';
import { settings } from '../../model/tables/limits';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';
import { refused } from '../ddp/shapes';
import { canUseCode, codeNamed, CodeUse, hasUsesLeft, usesOf, worthOf } from './codes';

export interface Lowering {
  doctorId: string;
  promoCode?: string;
  /** More than 0: the patient wants to use credits. */
  userCredits?: number;
  isFollowUp: boolean;
  /** On a practice page only its doctor's codes count. */
  practice?: VirtualPracticeSettings;
}

/** What is left of a price after the code or the credits that the patient has chosen, and what the question keeps of it. */
export function lowered(
  backend: Backend,
  price: number,
  { _id, patientProfile }: User,
  { doctorId, promoCode: code, userCredits, isFollowUp, practice }: Lowering,
): Pick<Question, 'discountProperties' | 'credits'> & { price: number } {
  if (code && price) {
    const worth = practice
      ? worthInPractice(practice, code)
      : canUseCode(backend, code, { userId: _id, doctorId, isFollowUp }) && worthOnPlatform(backend, code);
    if (!worth) throw refused();
    return { price: reducedPrice(price, worth), discountProperties: { code, ...worth, oldPrice: price } };
  }
  if (!userCredits) return { price };
  const credits = Math.min(price, patientProfile?.credits ?? 0);
  return { price: cutToBani(price - credits), credits };
}

function worthInPractice({ discountCodes = [] }: VirtualPracticeSettings, text: string) {
  const found = discountCodes.find(({ code, active }) => active && code === text.toUpperCase());
  return found && { value: Math.round(found.discount * 100), valueType: ValueType.PERCENTAGE };
}

function worthOnPlatform(backend: Backend, text: string) {
  const code = codeNamed(backend, text)!;
  return { ...worthOf(backend, code), discountType: code.discountType };
}

/** The platform's code that the question was asked with. */
const codeOf = (backend: Backend, { type, discountProperties }: Question) =>
  discountProperties?.code && !type?.isForVirtualPractice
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

function addCredits({ users }: Backend, userId: string | undefined, amount: number): void {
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

  if (code?.discountType !== DiscountType.USER) return;
  const { rewardValue = 0 } = settingsNamed(backend, settings.REFERRAL_SETTINGS) ?? {};
  addCredits(backend, code.ownerId, rewardValue);
}

function usePracticeCode({ users }: Backend, question: Question, use: CodeUse): void {
  const { type, chosenDoctor, discountProperties } = question;
  const { doctorProfile } = users.get(chosenDoctor) ?? {};
  const practice = doctorProfile?.virtualPractice;
  if (!type?.isForVirtualPractice || !discountProperties?.code || !practice) return;
  const discountCodes = practice.discountCodes?.map((code) =>
    code.code === discountProperties.code ? { ...code, usages: [...(code.usages ?? []), use] } : code,
  );
  users.update(chosenDoctor!, {
    doctorProfile: { ...doctorProfile, virtualPractice: { ...practice, discountCodes } },
  });
}
