import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import type { ReferralSettings } from '../records/settings-record';
import type { VideoMeetingDetails } from '../records/video-meeting';
import type { QuestionFilter } from '../tables/limits';

/** Who handles a question, as its conversation shows them. */
export interface UserPreview {
  _id: string;
  doctorProfile: Pick<
    DoctorProfile,
    'prefix' | 'firstName' | 'lastName' | 'profilePicture' | 'category' | 'titleCategory'
  >;
}

/** What the screens of questions and their conversations call. */
export interface ConversationMethods {
  /** What the calling doctor earns with the answer to a question that several doctors were sent, in lei. */
  computeDoctorFeeForDynamicQuestion(questionId: string): number;
  /** Any doctor, whether online or not. */
  getDoctorUserPreview(doctorId: string): UserPreview | undefined;
  /** The questions before this position in the thread, oldest first. */
  getPreviousQuestions(baseId: string, index: number): Question[];
  getReferralSettings(): ReferralSettings | undefined;
  /** Whether nobody has paid for the slot, but for the question that asks for it. */
  timeSlotIsAvailable(doctorId: string, details: VideoMeetingDetails, exceptQuestionId?: string): boolean;
}

export interface ConversationPublications {
  question(questionId: string): void;
  /** The caller's conversations, each by its latest question; the last changed first. */
  questions(limit: number, filter: QuestionFilter | '', search: string): void;
  /** The discount code with exactly this text. */
  code(code: string): void;
  /** A question's invoices: of its payment and of a refund. */
  invoice(questionId: string): void;
  /** The doctors who can give a second opinion. */
  duplicateQuestionDoctors(): void;
}
