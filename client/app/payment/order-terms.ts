import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { PricingContext, PriceLine } from '@model/rules/price-lines';

/** What a form says of codes and credits. */
export type Reducing = 'promoCode' | 'benefitDiscount' | 'virtualPracticeDiscount' | 'userCredits';
/** As it is sent, but for codes and credits. */
type OrderForm = Omit<QuestionForm, Reducing> | Omit<ConsultationRequestForm, Reducing>;

/** What is asked for and what it costs, as it stands at the moment. */
export interface OrderTerms {
  asked(): PricingContext;
  lines(): PriceLine[];
  form(): OrderForm & { isFollowUp?: boolean; duplicateQuestionId?: string };
  /** The patient may pay with the credits of the wallet. */
  takesCredits?: boolean;
  /** Where the order waits until it is sent. */
  draftKey?: string;
  /** Asks for what the price hangs on and doesn't come by itself. */
  renew?(): Promise<unknown>;
}
