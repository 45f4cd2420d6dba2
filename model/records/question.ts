import type { DiscountType, ValueType } from '../tables/codes';
import type { KeptOption } from '../tables/extras';
import type { BilingualText } from './medical-test';
import type { UserEnv } from './user';
import type { ConsultationDate, VideoMeetingDetails } from './video-meeting';

/** A patient's question. Follow-ups are separate questions in the same conversation. */
export interface Question {
  _id: string;
  /** The id of the conversation's first question. In the first question, this is its own id. */
  baseId?: string;
  /** Position in the conversation, starting at 0. */
  index?: number;
  /** The id of the previous question in the conversation. */
  parentId?: string;
  /** The id of the next question in the conversation. */
  childId?: string;
  /** The patient's user id. */
  owner?: string;
  /** A doctor's id, or "auto", "interpret-medical-test" or "dynamic" if the patient didn't choose a doctor. */
  chosenDoctor?: string;
  /** The preferred specialty, if the patient didn't choose a doctor. */
  preference?: string;
  createdAt?: Date;
  /** Determines when the conversation expires. */
  updatedAt?: Date;

  title?: string;
  description?: string;
  patientDetails?: PatientDetails;
  files?: QuestionFile[];
  video?: QuestionFile | null;
  medicalTests?: QuestionMedicalTest[];
  medicalImagistics?: QuestionMedicalImagistic[];
  type?: QuestionTypeInfo;
  /** True if the patient replies to a doctor's request for more details. */
  isFreeClarification?: boolean;
  isVideoMeeting?: boolean;
  videoMeetingDetails?: VideoMeetingDetails;
  remoteConsultation?: RemoteConsultation;
  /** Agreed calls that were cancelled or missed. */
  failedCalls?: FailedCall[];
  /** Marketing source tags, separated by commas. */
  source?: string;
  userSource?: string;
  userEnv?: UserEnv;
  /** Milliseconds. */
  advertisedResponseTime?: { initialDoctor?: number };
  /** True for the patient's first paid question. */
  firstQuestion?: boolean;

  assignedDoctors?: AssignedDoctor[];
  /** Doctors who rejected the question or were unassigned. */
  formerDoctors?: string[];
  numberOfGroupsAssigned?: number;
  assignedAt?: Date;
  acceptedBy?: string;
  acceptedAt?: Date;
  seenByDoctorsArray?: SeenByDoctor[];
  /** Only in older records, instead of `seenByDoctorsArray`. */
  seenByDoctor?: boolean;
  answers?: QuestionAnswer[];
  /** True if the question was closed. */
  noAnswerNeeded?: boolean;
  timeExceededNotificationSentAt?: Date;
  note?: QuestionNote;

  /** The first entry is the current payment status. */
  transactions?: QuestionTransaction[];
  discountProperties?: DiscountProperties;
  /** The part of the price that is covered by credits, in lei. */
  credits?: number;
}

export interface QuestionTypeInfo extends Partial<Record<KeptOption, boolean>> {
  /** Usually one of the `QuestionName` values. */
  name?: string;
  /** Lei. 0 for a free question. */
  price?: number;
  /** Lei. */
  doctorFee?: number;
  /** True if later price changes no longer affect `doctorFee`. */
  hasFinalFee?: boolean;
  responseTimeHours?: number;
  /** True if the prices of the doctor's practice page apply. */
  isForVirtualPractice?: boolean;
  /** If this question is a copy, the id of the original question. */
  duplicateQuestionId?: string;
}

export interface QuestionFile {
  /** The name of the stored file. */
  uuid: string;
  /** MIME type. Missing in older records, usually of pictures. */
  type?: string;
  admin?: boolean;
}

export interface PatientDetails {
  nickname?: string;
  age?: number;
  /** The Romanian values are for animals. */
  gender?: 'male' | 'female' | 'other' | 'mascul' | 'femela' | 'altul' | 'nu stiu';
  city?: string;
  /** An id from `EmotionalStates`. */
  emotionalState?: number;
  veterinary?: VeterinaryDetails;
}

export interface VeterinaryDetails {
  animalType?: string;
  breed?: string;
  /** Kilograms. */
  weight?: number;
  sterilised?: 'yes' | 'no' | 'doesnt apply';
}

export interface QuestionMedicalTest {
  medicalTestType?: BilingualText;
  medicalTestSubtype?: BilingualText;
  interpretationType?: BilingualText | OlderInterpretationType;
  files?: (QuestionFile | OlderMedicalTestFile)[];
  uploadLink?: string;
  uploadLinkInfo?: string;
  /** Lei. */
  price?: number;
  fee?: number;
}

export interface OlderInterpretationType {
  ro: { name: string };
  en: { name: string };
}

export interface OlderMedicalTestFile {
  fileId: string;
  /** "pdf" for a PDF. Any other value means a picture. */
  fileType?: string;
}

export interface QuestionMedicalImagistic {
  medicalImagisticType?: BilingualText;
  medicalImagisticSubtype?: BilingualText[];
  interpretationType?: BilingualText;
  files?: QuestionFile[];
  archive?: (QuestionFile & { name?: string })[];
  uploadLink?: string;
  uploadLinkInfo?: string;
  /** Lei. */
  price?: number;
  fee?: number;
}

export interface AssignedDoctor {
  doctorId: string;
  assignedAt?: Date;
}

export interface SeenByDoctor {
  doctorId: string;
  seenAt?: Date;
}

export interface QuestionAnswer {
  doctorId: string;
  answer?: string | null;
  createdAt?: Date;
  updatedAt?: Date;
  files?: QuestionFile[];
  seen?: boolean;
  /** True if the doctor requests more details instead of answering. */
  freeClarificationRequired?: boolean;
  imagesInClarifications?: boolean;
  remoteConsultation?: ConsultationProposal;
  feedback?: AnswerFeedback;
}

export interface AnswerFeedback {
  thumbsUpOrDown?: 'up' | 'down';
  userFeedbackText?: string;
  nickname?: string;
  /** The text after editing by administrators, displayed instead of the patient's text. */
  enchantedFeedbackText?: string;
  createdAt?: Date;
  approved?: boolean;
  thumbApproved?: boolean;
  ignored?: boolean;
  /** True if the doctor's public profile may display the feedback. */
  visibleToAll?: boolean;
  feedbackImage?: string;
}

export interface ConsultationProposal {
  consultationDates?: ConsultationDate[];
  finalConsultationDate?: ConsultationDate;
  videoConsultationPlatform?: string;
  patientConsultationURL?: string;
  doctorConsultationURL?: string;
}

export interface RemoteConsultation extends ConsultationProposal {
  voiceOrVideo?: 'voice' | 'video';
  /** Minutes. */
  maxDuration?: number;
  phone?: string;
}

export interface FailedCall {
  doctorId?: string;
  endingTime: Date;
  failedAt: Date;
}

export interface QuestionTransaction {
  /** Usually a `MobilpayErrorCode`, but the card processor has more codes. */
  errorCode?: number;
  updatedAt?: Date;
}

export interface DiscountProperties {
  code?: string;
  value?: number;
  valueType?: ValueType;
  discountType?: DiscountType;
  oldPrice?: number;
}

export interface QuestionNote {
  content?: string;
  updatedAt?: Date;
}
