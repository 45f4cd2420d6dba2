import type { DiscountCode } from '../records/discount-code';
import type { PatientProfile } from '../records/user';
import type { CodesFilter } from '../rules/panel-lists';
import type { DiscountType, ValueType } from '../tables/codes';
import type { QuestionType } from '../tables/question-kinds';

export interface MarketingCodeForm {
  discountType: typeof DiscountType.MARKETING;
  code: string;
  /** The number of days until the code expires. 0 means at the end of today, null means never. */
  noDaysAvailable: number | null;
  /** Null means every kind of question. */
  targetQuestionType: QuestionType | null;
  ownerId: string;
  valueType: ValueType;
  value: number | null;
  /** Null means one use in total. */
  usageLimitGlobal: number | null;
  usageLimitPerUser: number | null;
}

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

export interface DiscountCodeMethods {
  codesCount(type: string, search: string, activated: CodesFilter['activated']): number;
  codeExists(code: string): boolean;
  getCodeById(codeId: string): DiscountCode | undefined;
  getCodeUsages(codeId: string): CodeUsage[];
  updateCodeStatus(codeId: string, active: boolean): void;
  generateMarketingCode(form: MarketingCodeForm): string;
  /** Creates a discount code for a free question, and returns the code's id. A null argument means no restriction. */
  generateFreeQuestionCode(
    userId: string,
    ownerId: string,
    doctorId: string | null,
    questionType: QuestionType | null,
    days: number | null,
  ): string;
}
