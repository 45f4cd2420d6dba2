import type { ExtraOption } from '../tables/extras';
import type { BilingualText, InterpretationType, MedicalTestSubtype } from './medical-test';
import type { PatientDetails, QuestionFile, VeterinaryDetails } from './question';
import type { ConsultationDate, VideoMeetingDetails } from './video-meeting';

export interface Asker extends Pick<PatientDetails, 'gender' | 'city'> {
  nickname?: string;
  anonymous: boolean;
  age?: number | null;
  /** An id from `EmotionalStates`. */
  emotionalState?: number | null;
  title: string;
  isVirtualPractice: boolean;
  promoCode: string;
  /** True if one of the platform's discount codes was applied. */
  benefitDiscount: boolean;
  /** The discount from a doctor's own code, as a fraction of the price. */
  virtualPracticeDiscount: number;
  /** The patient's whole credit balance in lei, or 0 if credits aren't used. */
  userCredits: number;
}

export interface QuestionForm extends Asker, Record<Exclude<ExtraOption, 'attachVideo'>, boolean> {
  /** For a second opinion, this is the original question's video. */
  attachVideo: boolean | QuestionFile | null;
  description: string;
  veterinary?: VeterinaryDetails | null;
  files: QuestionFile[];
  video?: QuestionFile | null;
  videoName?: string;
  /** Bytes. */
  attachmentSize?: number;
  /** Bytes. */
  videoSize?: number;
  medicalTests: MedicalTestEntry[];
  medicalImagistics: MedicalImagisticEntry[];
  /** The preferred specialty. */
  preference?: string | null;
  isFollowUp: boolean;
  isFreeClarification: boolean;
  isVideoMeeting?: boolean;
  videoMeetingDetails?: VideoMeetingDetails | null;
  /** The number to call if the video meeting fails. */
  phoneNumber?: string;
  /** For a second opinion: the id of the question to copy. */
  duplicateQuestionId?: string;
}

export interface ConsultationRequestForm extends Asker {
  voiceOrVideo: 'voice' | 'video';
  phone?: string;
  /** The patient's preferred times, in the time zone `timezone`. */
  consultationDates: ConsultationDate[];
  timezone: string;
}

export interface SupportedMedicalTest {
  name: BilingualText;
  subtypes: MedicalTestSubtype[];
  interpretation: InterpretationType;
  /** Text like "Ultrasound - 90 lei", in the user's language. */
  fullName: string;
}

export interface MedicalTestEntry {
  medicalTestType: SupportedMedicalTest | null;
  medicalTestSubtype: MedicalTestSubtype | null;
  files: QuestionFile[];
  /** Bytes. */
  attachmentSize?: number;
}

export interface MedicalImagisticEntry {
  medicalImagisticType: SupportedMedicalTest | null;
  /** Usually body parts. Each is charged separately. */
  medicalImagisticSubtype: MedicalTestSubtype[] | null;
  uploadMode: 'upload' | 'link';
  /** At most one archive. */
  archive: ArchiveFile[];
  uploadLink: string;
  /** Instructions for opening the link, such as a password. */
  uploadLinkInfo: string;
  /** Written reports about the medical images. */
  files: QuestionFile[];
  /** Sizes in bytes. */
  attachmentFileSize?: number;
  attachmentArchiveSize?: number;
}

/** The file is uploaded under the name `<uuid>-archive`. */
export interface ArchiveFile extends QuestionFile {
  name: string;
}
