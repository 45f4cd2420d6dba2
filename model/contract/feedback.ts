import type { Question } from '../records/question';

/** What patients think of answers, and what doctors and administrators make of it. */
export interface FeedbackMethods {
  /** The patient's rating of an answer, a thumb up or down. Clients send false last. */
  userFeedbackThumbs(isUp: boolean, answerIndex: number, questionId: string, last: false): void;
  /** A thank-you or a complaint, by the rating. */
  userFeedbackText(text: string, nickname: string, answerIndex: number, questionId: string): void;

  /** Until then the doctor doesn't see the text. Yields whether the doctor was told of it. */
  approveFeedback(
    questionId: string,
    isApproved: boolean,
    doctorId: string,
    title: string,
    answerIndex: number,
  ): boolean;
  /** The thank-yous of the last 90 days on which no administrator has decided. */
  getPositiveFeedbacks(): Question[];
  /** The administrators do nothing with it. */
  ignoreFeedback(questionId: string, answerIndex: number): void;
  /** Corrects the text and the nickname that others read; the patient's own text stays. */
  updateFeedback(questionId: string, text: string, nickname: string, answerIndex: number): void;
  /** Until then the doctor doesn't see the rating. Yields whether the doctor was told of it. */
  toggleThumbApproval(
    questionId: string,
    doctorId: string,
    isApproved: boolean,
    answerIndex: number,
  ): boolean;

  /** Shows a thank-you on the doctor's public profile, or hides it there. */
  displayFeedbackInDoctorProfile(
    questionId: string,
    doctorId: string,
    isShown: boolean,
    answerIndex: number,
  ): void;
  /** Draws the thank-you for the first answer as a picture. Yields its file name. */
  generateFeedbackImage(questionId: string): string;
  deleteFeedbackImage(questionId: string): void;
}
