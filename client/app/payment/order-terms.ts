import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { PricingContext, PriceLine } from '@model/rules/price-lines';

/** The form fields for discount codes and credits. */
export type ReductionFields = 'promoCode' | 'benefitDiscount' | 'virtualPracticeDiscount' | 'userCredits';
type OrderForm = Omit<QuestionForm, ReductionFields> | Omit<ConsultationRequestForm, ReductionFields>;

/** The details of an order that `OpenOrder` needs. */
export interface OrderTerms {
  asked(): PricingContext;
  lines(): PriceLine[];
  form(): OrderForm & { isFollowUp?: boolean; duplicateQuestionId?: string };
  /** True if the patient can pay with credits. */
  takesCredits?: boolean;
  /** The storage key of the order's draft. */
  draftKey?: string;
  /** Reloads data that no subscription updates, right before the order is sent. */
  renew?(): Promise<unknown>;
}
