import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import type { ReferralSettings } from '../records/settings-record';
import type { VideoMeetingDetails } from '../records/video-meeting';
import type { QuestionFilter } from '../tables/limits';

export interface UserPreview {
  _id: string;
  doctorProfile: Pick<
    DoctorProfile,
    'prefix' | 'firstName' | 'lastName' | 'profilePicture' | 'category' | 'titleCategory'
  >;
}

export interface ConversationMethods {
  /** Returns the signed-in doctor's fee in lei for a question to the first available doctor. */
  computeDoctorFeeForDynamicQuestion(questionId: string): number;
  getDoctorUserPreview(doctorId: string): UserPreview | undefined;
  /** Returns the conversation's questions before position `index`, oldest first. */
  getPreviousQuestions(baseId: string, index: number): Question[];
  getReferralSettings(): ReferralSettings | undefined;
  /** Returns false if the time slot can't be booked. A booking by the question `exceptQuestionId` is ignored. */
  timeSlotIsAvailable(doctorId: string, details: VideoMeetingDetails, exceptQuestionId?: string): boolean;
}

export interface ConversationPublications {
  question(questionId: string): void;
  /** The most recently changed questions come first. */
  questions(limit: number, filter: QuestionFilter | '', search: string): void;
  code(code: string): void;
  invoice(questionId: string): void;
  /** The doctors who can give a second opinion. */
  duplicateQuestionDoctors(): void;
}
