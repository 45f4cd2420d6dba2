import type { DiscountType, ValueType } from '../tables/codes';
import type { KeptOption } from '../tables/extras';
import type { BilingualText } from './medical-test';
import type { UserEnv } from './user';
import type { ConsultationDate, VideoMeetingDetails } from './video-meeting';

/**
 * One request of a patient and all that happens to it. A conversation is a thread of questions: the base
 * question, then follow-ups and free clarifications.
 */
export interface Question {
  _id: string;
  /** The thread's base question; the base question names itself. */
  baseId?: string;
  /** Position in the thread, from 0. */
  index?: number;
  /** The question that this one follows. */
  parentId?: string;
  /** The question that follows this one; the thread's latest has none. */
  childId?: string;
  /** The patient's user id. */
  owner?: string;
  /** A doctor's user id or a pseudo-doctor's: "auto", "interpret-medical-test" or "dynamic". */
  chosenDoctor?: string;
  /** The specialty chosen for a "dynamic" question. */
  preference?: string;
  createdAt?: Date;
  /** Drives the conversation's expiry. */
  updatedAt?: Date;

  title?: string;
  description?: string;
  patientDetails?: PatientDetails;
  files?: QuestionFile[];
  video?: QuestionFile | null;
  medicalTests?: QuestionMedicalTest[];
  medicalImagistics?: QuestionMedicalImagistic[];
  type?: QuestionTypeInfo;
  /** The patient's reply to a doctor who asked for a free clarification. */
  isFreeClarification?: boolean;
  isVideoMeeting?: boolean;
  videoMeetingDetails?: VideoMeetingDetails;
  remoteConsultation?: RemoteConsultation;
  /** The calls that were agreed on and didn't take place: called off, or missed. */
  failedCalls?: FailedCall[];
  /** Acquisition tags of the question, joined by commas. */
  source?: string;
  /** Acquisition tags of its owner, joined by commas. */
  userSource?: string;
  userEnv?: UserEnv;
  /** The response time shown to the patient when sending, in milliseconds. */
  advertisedResponseTime?: { initialDoctor?: number };
  /** The patient's first paid question. */
  firstQuestion?: boolean;

  /** The doctors it was sent to. */
  assignedDoctors?: AssignedDoctor[];
  /** Those who have refused it, or from whom it was taken: the platform doesn't ask them again. */
  formerDoctors?: string[];
  /** Of a "dynamic" question: the doctor groups reached so far. */
  numberOfGroupsAssigned?: number;
  /** When it was assigned to the doctor who took it. */
  assignedAt?: Date;
  acceptedBy?: string;
  acceptedAt?: Date;
  seenByDoctorsArray?: SeenByDoctor[];
  /** Older records: seen by some doctor, the list being absent. */
  seenByDoctor?: boolean;
  answers?: QuestionAnswer[];
  /** An administrator marked it as ended. */
  noAnswerNeeded?: boolean;
  timeExceededNotificationSentAt?: Date;
  note?: QuestionNote;

  /** The first entry is the payment's state. */
  transactions?: QuestionTransaction[];
  discountProperties?: DiscountProperties;
  /** Wallet credits used, lei. */
  credits?: number;
}

/** Of the extras, those that the patient has chosen, or that the text needs. */
export interface QuestionTypeInfo extends Partial<Record<KeptOption, boolean>> {
  /** As `QuestionName` names the kinds. */
  name?: string;
  /** Lei the patient pays; 0 for a free question. */
  price?: number;
  /** Lei for the doctor. */
  doctorFee?: number;
  /** An administrator has set the fee, or a doctor has answered for it: no tariff changes it any more. */
  hasFinalFee?: boolean;
  /** Hours promised for the answer. */
  responseTimeHours?: number;
  /** Asked through a practice page: the conversation never expires. */
  isForVirtualPractice?: boolean;
  /** Of a second-opinion copy: the question whose attachments it reuses. */
  duplicateQuestionId?: string;
}

export interface QuestionFile {
  /** The file's name in the question's folder, extension included. */
  uuid: string;
  /** MIME type; older records lack it and hold pictures only. */
  type?: string;
  /** Added by an administrator, and only theirs to remove. */
  admin?: boolean;
}

export interface PatientDetails {
  nickname?: string;
  age?: number;
  /** "male" or "female"; of animals "mascul" or "femela". */
  gender?: 'male' | 'female' | 'other' | 'mascul' | 'femela' | 'altul' | 'nu stiu';
  city?: string;
  /** An id of `EmotionalStates`. */
  emotionalState?: number;
  /** On questions about an animal. */
  veterinary?: VeterinaryDetails;
}

export interface VeterinaryDetails {
  animalType?: string;
  breed?: string;
  /** Kilograms. */
  weight?: number;
  sterilised?: 'yes' | 'no' | 'doesnt apply';
}

/** Lab reports sent for interpretation. Two stored forms exist; each field tells its own. */
export interface QuestionMedicalTest {
  medicalTestType?: BilingualText;
  medicalTestSubtype?: BilingualText;
  interpretationType?: BilingualText | OlderInterpretationType;
  files?: (QuestionFile | OlderMedicalTestFile)[];
  /** An outside link to the reports, in place of files. */
  uploadLink?: string;
  uploadLinkInfo?: string;
  /** Lei, fixed when it was ordered: also a second opinion costs and earns the same. */
  price?: number;
  fee?: number;
}

export interface OlderInterpretationType {
  ro: { name: string };
  en: { name: string };
}

export interface OlderMedicalTestFile {
  fileId: string;
  /** "pdf" marks a PDF; anything else is a picture. */
  fileType?: string;
}

/** Imaging sent for interpretation. */
export interface QuestionMedicalImagistic {
  medicalImagisticType?: BilingualText;
  medicalImagisticSubtype?: BilingualText[];
  interpretationType?: BilingualText;
  files?: QuestionFile[];
  archive?: (QuestionFile & { name?: string })[];
  /** An outside link to the imaging, in place of an archive. */
  uploadLink?: string;
  /** How to open the link. */
  uploadLinkInfo?: string;
  /** As of a medical test. */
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
  /** The patient has read it. */
  seen?: boolean;
  /** The doctor asks for a free clarification instead of answering. */
  freeClarificationRequired?: boolean;
  /** The clarification may carry pictures. */
  imagesInClarifications?: boolean;
  remoteConsultation?: ConsultationProposal;
  feedback?: AnswerFeedback;
}

export interface AnswerFeedback {
  thumbsUpOrDown?: 'up' | 'down';
  userFeedbackText?: string;
  nickname?: string;
  /** The administrators' edited text, shown in place of the patient's. */
  enchantedFeedbackText?: string;
  createdAt?: Date;
  approved?: boolean;
  thumbApproved?: boolean;
  ignored?: boolean;
  /** Shown on the doctor's public profile. */
  visibleToAll?: boolean;
  /** File name of the shareable picture. */
  feedbackImage?: string;
}

/** Proposed times of a remote consultation and, once agreed, the time and place of the call. */
export interface ConsultationProposal {
  consultationDates?: ConsultationDate[];
  finalConsultationDate?: ConsultationDate;
  videoConsultationPlatform?: string;
  patientConsultationURL?: string;
  doctorConsultationURL?: string;
}

/** A phone or video consultation asked for through a practice page. */
export interface RemoteConsultation extends ConsultationProposal {
  voiceOrVideo?: 'voice' | 'video';
  /** Minutes. */
  maxDuration?: number;
  phone?: string;
}

export interface FailedCall {
  /** Who was to hold it, if anybody. */
  doctorId?: string;
  /** Of its hour. */
  endingTime: Date;
  /** When that was known. */
  failedAt: Date;
}

export interface QuestionTransaction {
  /** A `MobilpayErrorCode`, or a code that has no name there. */
  errorCode?: number;
  updatedAt?: Date;
}

export interface DiscountProperties {
  /** The code that the patient used; older records lack it. */
  code?: string;
  value?: number;
  valueType?: ValueType;
  discountType?: DiscountType;
  /** The price before the discount. */
  oldPrice?: number;
}

export interface QuestionNote {
  content?: string;
  updatedAt?: Date;
}
