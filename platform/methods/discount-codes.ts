import type { DiscountCodeMethods } from '../../model/contract/discount-codes';
import { PlatformError } from '../../model/ddp/messages';
import type { DiscountCode } from '../../model/records/discount-code';
import { listedCodes } from '../../model/rules/panel-lists';
import { HOME_ZONE, momentOf, readClock } from '../../model/rules/time-zones';
import { DiscountType, LONGEST_CODE, TYPED_CODE, ValueType } from '../../model/tables/codes';
import { QuestionType } from '../../model/tables/question-kinds';
import { Call, forAdministrators, Handlers, requireUser } from '../ddp/handlers';
import { count, filledText, matching, number, oneOf, optional, record } from '../ddp/shapes';
import { codeNamed, freeText, usesOf } from '../questions/codes';
import { namesOf } from './panel-lists';

const DAY = 86_400_000;

const kindOfQuestion = optional(oneOf(Object.values(QuestionType)));
const days = optional(number(0, 36_500));
const marketingCode = record({
  code: filledText(LONGEST_CODE),
  noDaysAvailable: days,
  targetQuestionType: kindOfQuestion,
  valueType: oneOf(Object.values(ValueType)),
  value: number(1, 120),
  usageLimitGlobal: optional(count),
});

/** Without days a code is good for what is left of this one. */
function endAfter(days: number, now: Date): Date {
  const lastMinute = { ...readClock(now, HOME_ZONE), hour: '23', minute: '59' };
  return days ? new Date(now.getTime() + days * DAY) : momentOf(lastMinute, HOME_ZONE);
}

/** An active code of the calling administrator's that nobody has used. */
function addCode(call: Call, code: Partial<DiscountCode> & { code: string }, validDays?: number): string {
  const { _id: ownerId, adminProfile } = requireUser(call);
  const now = call.now();
  return call.codes.insert({
    ownerId,
    ownerName: [adminProfile?.firstName, adminProfile?.lastName].filter(Boolean).join(' '),
    createdAt: now,
    active: true,
    expiresAt: validDays === undefined ? undefined : endAfter(validDays, now),
    usages: [],
    ...code,
  })._id;
}

export const discountCodeMethods = forAdministrators({
  codesCount: (call, type, search, activated, used) =>
    call.codes.find(listedCodes({ type, activated, used, search }, namesOf(call))).length,
  codeExists: (call, code) => !!codeNamed(call, String(code).trim()),
  getCodeById: ({ codes }, codeId) => codes.get(codeId),
  getCodeUsages({ codes, users, questions }, codeId) {
    const code = codes.get(codeId);
    return (code ? usesOf(code) : []).map(({ userId, questionId, usedAt }) => {
      const { firstName = '', lastName = '', profilePicture } = users.get(userId)?.patientProfile ?? {};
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
    codes.update(codeId, { active: active === true });
  },
  generateMarketingCode(call, form) {
    const { code, noDaysAvailable, usageLimitGlobal = 1, ...worth } = marketingCode(form);
    matching(TYPED_CODE)(code);
    const text = code.trim().toUpperCase();
    if (worth.valueType === ValueType.PERCENTAGE) number(1, 100)(worth.value);
    if (codeNamed(call, text)) throw new PlatformError(400, 'Codul exista deja');
    const marketing = { ...worth, code: text, discountType: DiscountType.MARKETING, usageLimitGlobal };
    return addCode(call, marketing, noDaysAvailable);
  },
  generateFreeQuestionCode(call, userId, _ownerId, doctorId, questionType, validDays) {
    const isKnown = call.users.get(userId)?.patientProfile && (!doctorId || call.users.get(doctorId));
    if (!isKnown) throw new PlatformError(404, 'Not found');
    const gift: Partial<DiscountCode> = {
      discountType: DiscountType.ADMIN,
      valueType: ValueType.PERCENTAGE,
      value: 100,
      targetUserId: userId,
      targetDoctorId: doctorId ?? undefined,
      targetQuestionType: kindOfQuestion(questionType),
      usageLimitGlobal: 1,
    };
    return addCode(call, { ...gift, code: freeText(call) }, days(validDays));
  },
} satisfies Handlers<DiscountCodeMethods>);
