import type { Question } from '../records/question';

export interface FeedbackMethods {
  userFeedbackThumbs(isUp: boolean, answerIndex: number, questionId: string, last: false): void;
  userFeedbackText(text: string, nickname: string, answerIndex: number, questionId: string): void;

  approveFeedback(
    questionId: string,
    isApproved: boolean,
    doctorId: string,
    title: string,
    answerIndex: number,
  ): boolean;
  /** Returns questions with recent positive feedback that isn't approved or ignored yet. */
  getPositiveFeedbacks(): Question[];
  ignoreFeedback(questionId: string, answerIndex: number): void;
  /** Changes the displayed text and nickname. The patient's original text stays stored. */
  updateFeedback(questionId: string, text: string, nickname: string, answerIndex: number): void;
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
  generateFeedbackImage(questionId: string): string;
  deleteFeedbackImage(questionId: string): void;
}
