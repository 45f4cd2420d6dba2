import type { Question } from '../records/question';

export interface FeedbackMethods {
  userFeedbackThumbs(isUp: boolean, answerIndex: number, questionId: string, last: false): void;
  userFeedbackText(text: string, nickname: string, answerIndex: number, questionId: string): void;

  /** Doctors see only approved feedback. Returns true if the doctor was notified. */
  approveFeedback(
    questionId: string,
    isApproved: boolean,
    doctorId: string,
    title: string,
    answerIndex: number,
  ): boolean;
  /** Returns questions with positive feedback from the last 90 days that must still be approved or ignored. */
  getPositiveFeedbacks(): Question[];
  ignoreFeedback(questionId: string, answerIndex: number): void;
  /** Changes the displayed text and nickname. The patient's original text stays stored. */
  updateFeedback(questionId: string, text: string, nickname: string, answerIndex: number): void;
  /** Doctors see a patient's thumbs up or down only after approval. Returns true if the doctor was notified. */
  toggleThumbApproval(
    questionId: string,
    doctorId: string,
    isApproved: boolean,
    answerIndex: number,
  ): boolean;

  displayFeedbackInDoctorProfile(
    questionId: string,
    doctorId: string,
    isShown: boolean,
    answerIndex: number,
  ): void;
  /** Draws a patient's feedback as a picture, and returns the file name. */
  generateFeedbackImage(questionId: string): string;
  deleteFeedbackImage(questionId: string): void;
}
