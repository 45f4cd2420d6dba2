import type { QuestionFile } from '../records/question';
import type { CardPaymentForm } from './question-wizard';
import type { ConsultationDate, VideoMeetingDetails } from '../records/video-meeting';

/** What patient and doctor do in an open conversation. */
export interface OpenConversationMethods {
  markAnswerSeen(questionId: string, answerIndex: number): void;
  markQuestionSeenByDoctor(questionId: string): void;
  /** Whether the question that follows this one has been paid. */
  isQuestionPaid(childId: string): boolean;

  /** How fast the first available doctor of a specialty answers, as a text; empty where nothing is known. */
  getDynamicQuestionsSettingsResponseTimeByCategory(category: string): string;

  /** The patient corrects a question that nobody has answered. */
  editQuestion(questionId: string, title: string, description: string, files: QuestionFile[]): void;
  /** Moves a video meeting that isn't paid yet; refused with "Interval already booked" when somebody else was faster. */
  updateQuestionVideoMeetingQuestions(
    questionId: string,
    doctorId: string,
    details: VideoMeetingDetails,
  ): void;

  /**
   * Begins a new card payment of a question that isn't paid, at the price that the patient has read. Refused with "Price
   * changed" when it costs something else by now.
   */
  restorePayment(questionId: string, price: number, origin: string): CardPaymentForm;

  /** An assigned doctor takes the question, also from a colleague. */
  acceptQuestion(questionId: string): void;
  /** The files lie in the question's folder. */
  answerQuestion(
    questionId: string,
    answer: string,
    freeClarificationRequired: boolean,
    imagesInClarifications: boolean | undefined,
    files: QuestionFile[],
  ): void;
  /** Adds to an answer: the text and the files that were sent stay. */
  editAnswer(
    questionId: string,
    answerIndex: number,
    answer: string,
    files: QuestionFile[],
    notify: boolean,
  ): void;

  /**
   * The doctor's answer to a request for a remote consultation. Until the call begins the doctor can propose others, also
   * in place of a time that was agreed on. Refused with "Interval already booked" when one was promised to somebody else.
   */
  sendConsultationDatesToPatient(questionId: string, dates: ConsultationDate[]): void;
  /** The patient picks one of the doctor's proposals; refused as above. */
  sendFinalConsultationDate(questionId: string, date: ConsultationDate): void;
}
