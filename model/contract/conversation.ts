import type { QuestionFile } from '../records/question';
import type { CardPaymentForm } from './question-wizard';
import type { ConsultationDate, VideoMeetingDetails } from '../records/video-meeting';

export interface OpenConversationMethods {
  markAnswerSeen(questionId: string, answerIndex: number): void;
  markQuestionSeenByDoctor(questionId: string): void;
  isQuestionPaid(childId: string): boolean;

  /** Returns the advertised response time of a specialty as display text. Empty if unknown. */
  getDynamicQuestionsSettingsResponseTimeByCategory(category: string): string;

  editQuestion(questionId: string, title: string, description: string, files: QuestionFile[]): void;
  /** Moves an unpaid video meeting. Fails with "Interval already booked" if the new slot is taken. */
  updateQuestionVideoMeetingQuestions(
    questionId: string,
    doctorId: string,
    details: VideoMeetingDetails,
  ): void;

  /** Starts another card payment for an unpaid question. Fails with "Price changed" if `price` is outdated. */
  restorePayment(questionId: string, price: number, origin: string): CardPaymentForm;

  /** Makes the signed-in doctor responsible, even if a colleague has already accepted the question. */
  acceptQuestion(questionId: string): void;
  /** The files must already be uploaded to the question's folder. */
  answerQuestion(
    questionId: string,
    answer: string,
    freeClarificationRequired: boolean,
    imagesInClarifications: boolean | undefined,
    files: QuestionFile[],
  ): void;
  /** Extends an answer. Text and files that were already sent can't be removed. */
  editAnswer(
    questionId: string,
    answerIndex: number,
    answer: string,
    files: QuestionFile[],
    notify: boolean,
  ): void;

  /** Proposes times for a phone or video call. Fails with "Interval already booked" if one of the times is taken. */
  sendConsultationDatesToPatient(questionId: string, dates: ConsultationDate[]): void;
  /** Accepts a time proposed by the doctor. Fails with "Interval already booked" if the time is taken. */
  sendFinalConsultationDate(questionId: string, date: ConsultationDate): void;
}
