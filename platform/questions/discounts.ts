import type { DiscountCode } from '../../model/records/discount-code';
import type { Question } from '../../model/records/question';
import { DiscountType } from '../../model/tables/codes';
import { settings } from '../../model/tables/limits';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';

/** One use of a code, as the code keeps it. */
export interface CodeUse {
  userId?: string;
  questionId: string;
  usedAt: Date;
}

const usesOf = ({ usages = [] }: DiscountCode) => usages as CodeUse[];

export const codeNamed = ({ codes }: Backend, text: string): DiscountCode | undefined =>
  codes.findOne(({ code }) => code === text.toUpperCase());

/** The platform's code that the question was asked with; a practice page has its doctor's own codes. */
const codeOf = (backend: Backend, { type, discountProperties }: Question) =>
  discountProperties?.code && !type?.isForVirtualPractice
    ? codeNamed(backend, discountProperties.code)
    : undefined;

/** The code may be used once more, by this user too. */
export function hasUsesLeft(code: DiscountCode, userId: string | undefined): boolean {
  const { usageLimitGlobal, usageLimitPerUser } = code;
  const own = usesOf(code).filter((use) => use.userId === userId).length;
  return own < (usageLimitPerUser ?? Infinity) && usesOf(code).length < (usageLimitGlobal ?? Infinity);
}

/** What took something off the question's price when it was asked still does. */
export function discountsStillHold(backend: Backend, question: Question): boolean {
  const { owner, credits = 0 } = question;
  const balance = backend.users.get(owner)?.patientProfile?.credits ?? 0;
  const code = codeOf(backend, question);
  return credits <= balance && (!code || (!!code.active && hasUsesLeft(code, owner)));
}

function addCredits({ users }: Backend, userId: string | undefined, amount: number): void {
  const { patientProfile } = users.get(userId) ?? {};
  if (!userId || !patientProfile || !amount) return;
  users.update(userId, {
    patientProfile: { ...patientProfile, credits: (patientProfile.credits ?? 0) + amount },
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
  if (!type?.isForVirtualPractice || !practice) return;
  const discountCodes = practice.discountCodes?.map((code) =>
    code.code === discountProperties?.code ? { ...code, usages: [...(code.usages ?? []), use] } : code,
  );
  users.update(chosenDoctor!, {
    doctorProfile: { ...doctorProfile, virtualPractice: { ...practice, discountCodes } },
  });
}
