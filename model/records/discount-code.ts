import type { DiscountType, ValueType } from '../tables/codes';
import type { QuestionType } from '../tables/question-kinds';

export interface DiscountCode {
  _id: string;
  /** What a user types. */
  code?: string;
  ownerId?: string;
  ownerName?: string;
  createdAt?: Date;
  active?: boolean;
  discountType?: DiscountType;
  valueType?: ValueType;
  /** Percent or lei, as `valueType` says. */
  value?: number;
  /** Null for any kind of question. */
  targetQuestionType?: QuestionType | null;
  /** Null without a limit. */
  usageLimitGlobal?: number | null;
  /** Null without a limit. */
  usageLimitPerUser?: number | null;
  /** Whom a free question was given to, and for which doctor; nobody else can use the code. */
  targetUserId?: string;
  targetDoctorId?: string;
  expiresAt?: Date;
  /** One entry a use. */
  usages?: unknown[];
}
