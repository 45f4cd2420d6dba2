import type { DiscountCode } from '../records/discount-code';
import type { PatientProfile } from '../records/user';
import type { CodesFilter } from '../rules/panel-lists';
import type { DiscountType, ValueType } from '../tables/codes';
import type { QuestionType } from '../tables/question-kinds';

/** What an administrator fills in for a marketing code. */
export interface MarketingCodeForm {
  discountType: typeof DiscountType.MARKETING;
  code: string;
  /** Without one, or with 0, the code doesn't expire. */
  noDaysAvailable: number | null;
  /** Null for any kind of question. */
  targetQuestionType: QuestionType | null;
  ownerId: string;
  valueType: ValueType;
  value: number | null;
  /** Null for a single use. */
  usageLimitGlobal: number | null;
  usageLimitPerUser: number | null;
}

/**
 * Who used a code, and on which question, as far as they are still there. The question's states are values of the questions
 * panel's filters.
 */
export interface CodeUsage {
  profile?: {
    roles: ['patient'];
    patientProfile: Pick<PatientProfile, 'firstName' | 'lastName' | 'profilePicture'>;
  };
  question?: {
    title?: string;
    questionId: string;
    questionAssigned: boolean;
    questionAnswered: boolean;
    questionFree: boolean;
  };
  usedAt: Date;
}

/** What administrators do with discount codes. Whoever makes a code is given its id. */
export interface DiscountCodeMethods {
  /** Whether they were used doesn't matter here. */
  codesCount(type: string, search: string, activated: CodesFilter['activated']): number;
  codeExists(code: string): boolean;
  getCodeById(codeId: string): DiscountCode | undefined;
  getCodeUsages(codeId: string): CodeUsage[];
  updateCodeStatus(codeId: string, active: boolean): void;
  generateMarketingCode(form: MarketingCodeForm): string;
  /** A question as a gift. Null for any doctor, for any kind of question, and without an end. */
  generateFreeQuestionCode(
    userId: string,
    ownerId: string,
    doctorId: string | null,
    questionType: QuestionType | null,
    days: number | null,
  ): string;
}
