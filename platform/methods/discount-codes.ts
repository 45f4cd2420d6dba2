/*
 * Lets administrators count, inspect, switch and create discount codes. A marketing code comes
 * from a form that is checked field by field and then against rules that join several fields,
 * while a free question code gets a random name and fixed terms. Both creating methods pass the
 * finished terms to addCode and return the new id. The role check wraps the whole set, so the
 * methods contain none themselves.
 */
import type { DiscountCodeMethods } from '../../model/contract/discount-codes';
import { PlatformError } from '../../model/ddp/messages';
import { listedCodes } from '../../model/rules/panel-lists';
import { endOfHomeDay, homeDay } from '../../model/rules/time-zones';
import { DiscountType, ValueType } from '../../model/tables/codes';
import { DAY } from '../../model/tables/durations';
import { QuestionType } from '../../model/tables/question-kinds';
import { forAdministrators, Handlers, requireUser } from '../ddp/handlers';
import { positiveInteger, filledText, number, oneOf, optional, record, text } from '../ddp/shapes';
import { addCode, codeNamed, unusedRandomCode, usesOf } from '../questions/codes';
import { namesOf } from './panel-lists';

const kindOfQuestion = optional(oneOf(Object.values(QuestionType)));
const days = optional(number(0, 36_500));
const marketingCode = record({
  discountType: oneOf([DiscountType.MARKETING]),
  code: filledText(),
  noDaysAvailable: days,
  targetQuestionType: kindOfQuestion,
  valueType: oneOf(Object.values(ValueType)),
  value: number(1, 120),
  usageLimitGlobal: optional(positiveInteger),
  usageLimitPerUser: optional(positiveInteger),
  ownerId: text(),
});

/** Returns when a code expires, if ever. 0 days mean the end of today. */
function endAfter(days: number | undefined, now: Date): Date | undefined {
  // This test comes first because 0 is a real value here: undefined never expires, 0 ends today,
  // and 3 ends 3 * DAY from now.
  if (days === undefined) return undefined;
  return days ? new Date(now.getTime() + days * DAY) : endOfHomeDay(homeDay(now));
}

export const discountCodeMethods = forAdministrators({
  codesCount: (call, type, search, activated) =>
    call.codes.find(listedCodes({ type, activated, search }, namesOf(call))).length,
  codeExists: (call, code) => !!codeNamed(call, String(code).trim()),
  getCodeById: ({ codes }, codeId) => codes.get(codeId),
  getCodeUsages({ codes, users, questions }, codeId) {
    const code = codes.get(codeId);
    return (code ? usesOf(code) : []).map(({ userId, questionId, usedAt }) => {
      const { firstName = '', lastName = '', profilePicture } = users.get(userId)?.patientProfile ?? {};
      // A use whose question no longer exists is still listed, and then counts as unassigned,
      // unanswered and free.
      const { title, assignedDoctors, answers, type } = questions.get(questionId) ?? {};
      return {
        profile: { roles: ['patient'], patientProfile: { firstName, lastName, profilePicture } },
        question: {
          title,
          questionId,
          questionAssigned: !!assignedDoctors?.length,
          questionAnswered: !!answers?.length,
          questionFree: !type?.price,
        },
        usedAt,
      };
    });
  },
  updateCodeStatus({ codes }, codeId, active) {
    // Only the value true activates a code; anything else, even the text "true", deactivates it.
    codes.update(codeId, { active: active === true });
  },
  generateMarketingCode(call, form) {
    const { code: typed, noDaysAvailable, usageLimitGlobal = 1, ...worth } = marketingCode(form);
    // The name is put in capitals before the lookup, so "vara" and " Vara" both become "VARA" and
    // collide.
    const code = typed.trim().toUpperCase();
    // Called only for its error: the form allows up to 120 for both value types, so a percentage
    // of 110 is stopped here.
    if (worth.valueType === ValueType.PERCENTAGE) number(1, 100)(worth.value);
    if (codeNamed(call, code)) throw new PlatformError(400, 'Codul exista deja');
    // The caller's id follows the spread, so it replaces the owner sent in the form.
    return addCode(call, requireUser(call), {
      ...worth,
      ownerId: requireUser(call)._id,
      code,
      usageLimitGlobal,
      expiresAt: endAfter(noDaysAvailable, call.now()),
    })._id;
  },
  generateFreeQuestionCode(call, userId, _ownerId, doctorId, questionType, validDays) {
    // The target must be a patient. The doctor is optional, but one that is given must exist.
    const isKnown = call.users.get(userId)?.patientProfile && (!doctorId || call.users.get(doctorId));
    if (!isKnown) throw new PlatformError(404, 'Not found');
    return addCode(call, requireUser(call), {
      code: unusedRandomCode(call),
      discountType: DiscountType.ADMIN,
      valueType: ValueType.PERCENTAGE,
      value: 100,
      targetUserId: userId,
      targetDoctorId: doctorId ?? undefined,
      targetQuestionType: kindOfQuestion(questionType),
      usageLimitGlobal: 1,
      expiresAt: endAfter(days(validDays), call.now()),
    })._id;
  },
} satisfies Handlers<DiscountCodeMethods>);
