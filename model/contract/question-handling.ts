import type { Question } from '../records/question';
import type { User } from '../records/user';
import type { VideoMeetingDetails } from '../records/video-meeting';

/** What administrators still have to do. */
export interface Tasks {
  /** Paid for, and sent to nobody yet. */
  taskQuestions: Question[];
  /** They have asked for their fees. */
  taskDoctors: User[];
  /** A document of theirs waits to be verified. */
  unverifiedDoctors: User[];
  /** Their identity card is here, and nobody has typed in what it says. */
  identityCards: User[];
}

/** How far a question to the first available doctor has come. */
export interface GroupsAssignedInfo {
  /** How many groups of doctors it can be sent to. */
  numberOfGroups: number;
  /** The scheduled event that sends it to the next one, while there is one. */
  eventId?: string;
}

/** What administrators do with patients' questions. */
export interface QuestionHandlingMethods {
  tasks(): Tasks;
  getQuestionsGroupsAssignedInfo(questionIds: readonly string[]): Partial<Record<string, GroupsAssignedInfo>>;

  assignDoctorToQuestion(doctorId: string, questionId: string): void;
  unassignDoctorFromQuestion(doctorId: string, questionId: string): void;
  /** Lei. */
  updateQuestionDoctorFee(questionId: string, fee: number): void;
  /** Moves a video meeting to a free slot of this doctor's; refused with "Interval already booked" when it is taken. */
  updateVideoMeetingTimeSlotInterval(
    questionId: string,
    details: VideoMeetingDetails,
    ownerId: string,
    doctorId: string,
  ): void;

  updateQuestionNote(questionId: string, content: string | null): void;
  /** Adds a file that is in the question's folder under this id. */
  addImageByAdmin(questionId: string, field: 'files', fileId: string, type: string): void;

  /** The patient may go on without an answer. */
  markQuestionAsEnded(questionId: string): void;
  /** Marks the question as paid by hand, which sends it on its way. */
  enchantQuestion(questionId: string, chosenDoctor: string | undefined): void;
  /** Gives the payment back, once. */
  refundQuestion(questionId: string): void;
  deleteQuestion(questionId: string): void;
}
