import type { ConsultationRequestForm, QuestionForm } from '../records/question-form';
import type { UserEnv } from '../records/user';

export interface CardPaymentForm {
  action: string;
  env_key: string;
  data: string;
}

export interface CreateQuestionResult {
  /** Missing if the patient must pay by card. */
  questionId?: string;
  mobilpay?: CardPaymentForm;
  /** True if the patient has a valid saved card. */
  hasToken?: boolean;
  freeAnswer?: boolean;
  freeQuestion?: boolean;
}

export interface QuestionWizardMethods {
  /** Returns true if conversations expire. Follow-ups in an expired conversation cost as much as new questions. */
  checkScheduledEventsActive(): boolean;
  /** Can fail with errors such as "Cod folosit". */
  canUseCode(
    code: string,
    userId: string,
    doctorId: string,
    isFollowUp: boolean,
    currentPrice: number,
  ): boolean;
  /** Returns the reduced price in lei. */
  getNewPrice(code: string, currentPrice: number): number;
  /** Fails with "Interval already booked" if the chosen video-meeting slot is taken. */
  createQuestion(
    form: QuestionForm | ConsultationRequestForm,
    doctorId: string,
    parentId: string | null | undefined,
    /** The position of the previous question in the conversation. */
    parentIndex: number | null | undefined,
    /** The card processor redirects the patient to this origin after the payment. */
    origin: string,
    /** Marketing source tags, separated by commas. */
    source: string | null,
    saveCard: boolean,
    userEnv: UserEnv,
  ): CreateQuestionResult;
}
