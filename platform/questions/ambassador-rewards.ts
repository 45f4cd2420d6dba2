/*
 * Rewards a patient for the use of their ambassador codes and tells them about it. The uses are
 * counted, a level is looked up for exactly that number, and its reward is granted before the
 * message goes out. Call `rewardAmbassador` once after each use: a skipped count skips its level,
 * and a repeated call grants the same reward again.
 */
import type { User } from '../../model/records/user';
import { monthsAfter } from '../../model/rules/months-after';
import {
  AMBASSADOR_LEVELS,
  DEFAULT_MESSAGE_EN,
  DEFAULT_SUBJECT,
  DEFAULT_SUBJECT_EN,
  DEFAUTL_MESSAGE,
} from '../../model/tables/ambassador-levels';
import { DiscountType, ValueType } from '../../model/tables/codes';
import type { Backend } from '../backend';
import { languageOfUser, notifyUser } from '../notifications/notify';
import { addCode, codesOf, unusedRandomCode, isFormerAmbassador, usesOf } from './codes';

/**
 * The code takes `value` percent off and can be used once in total, by whoever uses it first.
 */
function giveCode(backend: Backend, owner: User, value: number): string {
  const code = unusedRandomCode(backend);
  const worth = { valueType: ValueType.PERCENTAGE, value };
  addCode(backend, owner, { code, discountType: DiscountType.REWARD, ...worth, usageLimitGlobal: 1 });
  return code;
}

export function rewardAmbassador(backend: Backend, ownerId: string | undefined): void {
  const owner = backend.users.get(ownerId);
  const patientProfile = owner?.patientProfile;
  if (!ownerId || !patientProfile || isFormerAmbassador(owner)) return;
  const friends = codesOf(backend, ownerId, DiscountType.AMBASSADOR).flatMap(usesOf).length;
  // An exact match, not a threshold. If a level asks for 5 uses, the sixth doesn't find it again
  // and leads to the default message unless it has a level of its own.
  const level = AMBASSADOR_LEVELS.find(({ referredUsers }) => referredUsers === friends);
  const { discount, free } = level?.reward ?? {};
  if (free) {
    const until = monthsAfter(backend.now(), 12);
    backend.users.update(ownerId, { patientProfile: { ...patientProfile, [free]: until } });
  }
  // No code is created if the level is absent or has no discount.
  const code = discount && giveCode(backend, owner, discount);
  const language = languageOfUser(owner);
  const words = {
    ro: [
      level?.notificationSubject ?? DEFAULT_SUBJECT,
      level?.notificationMessage ?? DEFAUTL_MESSAGE,
      'Codul tău',
    ],
    en: [
      level?.notificationSubjectEn ?? DEFAULT_SUBJECT_EN,
      level?.notificationMessageEn ?? DEFAULT_MESSAGE_EN,
      'Your code',
    ],
  } as const;
  const [subject, text, codeLabel] = words[language];
  const notification = {
    subject,
    text: code ? `${text}\n\n${codeLabel}: ${code}` : text,
    link: 'profile/ambassador-referral',
    language,
  };
  // Messages with a reward code use a topic that users can't turn off.
  notifyUser(backend, ownerId, notification, code ? 'payment' : 'account');
}
