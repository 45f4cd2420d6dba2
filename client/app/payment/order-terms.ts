/*
 * Defines what a form supplies so that `OpenOrder` can price, check and send its order.
 */
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { PricingContext, PriceLine } from '@model/rules/price-lines';

export type ReductionFields = 'promoCode' | 'benefitDiscount' | 'virtualPracticeDiscount' | 'userCredits';
/**
 * Leaves out the reduction fields, because `OpenOrder` adds them from the chosen reduction when
 * sending.
 */
type OrderForm = Omit<QuestionForm, ReductionFields> | Omit<ConsultationRequestForm, ReductionFields>;

export interface OrderTerms {
  pricing(): PricingContext;
  lines(): PriceLine[];
  form(): OrderForm & { isFollowUp?: boolean; duplicateQuestionId?: string };
  takesCredits?: boolean;
  draftKey: string;
  /**
   * Runs before the price is calculated again; a rejection stops the sending.
   */
  renew?(): Promise<unknown>;
}
