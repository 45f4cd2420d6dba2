import type { ConsultationRequestForm, QuestionForm } from '../records/question-form';
import type { UserEnv } from '../records/user';

/** What the page posts to the card processor, as the server wrote it. */
export interface CardPaymentForm {
  /** The card processor's address. */
  action: string;
  env_key: string;
  data: string;
}

export interface CreateQuestionResult {
  /** Of a question that costs nothing. */
  questionId?: string;
  /** Of a question that is to be paid. */
  mobilpay?: CardPaymentForm;
  /** The saved card pays. */
  hasToken?: boolean;
  /** The doctor answers for free. */
  freeAnswer?: boolean;
  /** It costs nothing, whatever the reason. */
  freeQuestion?: boolean;
}

/** What asking and paying call. */
export interface QuestionWizardMethods {
  /** Whether conversations expire, after which a follow-up costs as much as a new question. */
  checkScheduledEventsActive(): boolean;
  /**
   * Whether the code, in capitals, lowers the price of such a question: never in a practice, which has codes of its own. Refuses with "Can not use own code",
   * "Cod folosit" or "Can not use referral code".
   */
  canUseCode(
    code: string,
    userId: string,
    doctorId: string,
    isFollowUp: boolean,
    currentPrice: number,
  ): boolean;
  /** The price in lei that the code, in capitals, leaves. */
  getNewPrice(code: string, currentPrice: number): number;
  /** Refuses with "Interval already booked" when somebody else has the slot by now. */
  createQuestion(
    form: QuestionForm | ConsultationRequestForm,
    doctorId: string,
    parentId: string | null | undefined,
    /** The parent's position in its thread. */
    parentIndex: number | null | undefined,
    /** Where the card processor sends the patient back to. */
    origin: string,
    /** Acquisition tags, joined by commas. */
    source: string | null,
    saveCard: boolean,
    userEnv: UserEnv,
  ): CreateQuestionResult;
}
