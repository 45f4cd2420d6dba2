import type { DiscountType, ValueType } from '../tables/codes';
import type { QuestionType } from '../tables/question-kinds';

export interface DiscountCode {
  _id: string;
  code?: string;
  ownerId?: string;
  ownerName?: string;
  createdAt?: Date;
  active?: boolean;
  discountType?: DiscountType;
  valueType?: ValueType;
  /** Percent or lei, depending on `valueType`. */
  value?: number;
  /** Null means any kind of question. */
  targetQuestionType?: QuestionType | null;
  /** Null means unlimited. */
  usageLimitGlobal?: number | null;
  /** Null means unlimited. */
  usageLimitPerUser?: number | null;
  /** If set, only this user can use the code. */
  targetUserId?: string;
  targetDoctorId?: string;
  expiresAt?: Date;
  usages?: unknown[];
}
