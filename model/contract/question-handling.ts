import type { Question } from '../records/question';
import type { User } from '../records/user';
import type { VideoMeetingDetails } from '../records/video-meeting';

export interface Tasks {
  /** Questions for which an administrator should find a doctor or a new call time. */
  taskQuestions: Question[];
  taskDoctors: User[];
  unverifiedDoctors: User[];
  /** Doctors who have uploaded an identity card, but whose personal number is missing. */
  identityCards: User[];
}

/** The progress of a question that is sent to one group of doctors after another. */
export interface GroupsAssignedInfo {
  numberOfGroups: number;
  /** The id of the scheduled event that sends the question to the next group of doctors. */
  eventId?: string;
}

export interface QuestionHandlingMethods {
  tasks(): Tasks;
  getQuestionsGroupsAssignedInfo(questionIds: readonly string[]): Partial<Record<string, GroupsAssignedInfo>>;

  assignDoctorToQuestion(doctorId: string, questionId: string): void;
  unassignDoctorFromQuestion(doctorId: string, questionId: string): void;
  /** `fee` is in lei. */
  updateQuestionDoctorFee(questionId: string, fee: number): void;
  /** Moves a video meeting. Fails with "Interval already booked" if the doctor's new time slot is taken. */
  updateVideoMeetingTimeSlotInterval(
    questionId: string,
    details: VideoMeetingDetails,
    ownerId: string,
    doctorId: string,
  ): void;

  updateQuestionNote(questionId: string, content: string | null): void;
  /** The file must already be uploaded to the question's folder. */
  addImageByAdmin(questionId: string, field: 'files', fileId: string, type: string): void;

  /** Closes an unanswered question, so that the patient can ask a follow-up. */
  markQuestionAsEnded(questionId: string): void;
  /** Marks the question as paid. */
  enchantQuestion(questionId: string, chosenDoctor: string | undefined): void;
  refundQuestion(questionId: string): void;
  deleteQuestion(questionId: string): void;
}
