/** What users write to the platform's staff from a conversation. */
export interface StaffMessageMethods {
  /** The calling doctor gives the question back, and says why. */
  rejectQuestion(questionId: string, reason: string): void;
  /** Up to 5000 characters. */
  reportProblem(questionId: string, description: string): void;
  /** Whether the doctor would give the phone app five stars. */
  doctorAppReview(doctorId: string, isLiked: boolean): void;
  doctorAppFeedback(doctorId: string, text: string): void;
}
