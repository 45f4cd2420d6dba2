/**
 * Declares the calls for rejected questions, reported problems and doctors' opinions; none returns
 * a value.
 */
export interface StaffMessageMethods {
  rejectQuestion(questionId: string, reason: string): void;
  /** `description` has at most 5000 characters. */
  reportProblem(questionId: string, description: string): void;
  doctorAppReview(doctorId: string, isLiked: boolean): void;
  doctorAppFeedback(doctorId: string, text: string): void;
}
