import type { ExtraOption } from '../tables/extras';
import type { BilingualText, InterpretationType, MedicalTestSubtype } from './medical-test';
import type { PatientDetails, QuestionFile, VeterinaryDetails } from './question';
import type { ConsultationDate, VideoMeetingDetails } from './video-meeting';

/** What every request for an answer says about who asks, and how it is to be paid. */
export interface Asker extends Pick<PatientDetails, 'gender' | 'city'> {
  /** Missing while the patient stays anonymous. */
  nickname?: string;
  anonymous: boolean;
  age?: number | null;
  /** An id of `EmotionalStates`. */
  emotionalState?: number | null;
  title: string;
  /** Asked through the doctor's practice page, at its prices. */
  isVirtualPractice: boolean;
  /** Empty unless a code was applied. */
  promoCode: string;
  /** A code of the platform's was applied. The server finds out by itself what it is worth. */
  benefitDiscount: boolean;
  /** The fraction that a practice's code takes off; 0 without one. */
  virtualPracticeDiscount: number;
  /** The patient's whole balance, lei, when credits are to be used; else 0. */
  userCredits: number;
}

/**
 * What a patient fills in to ask a question. The server reckons the price from it, and believes none of its
 * discounts.
 */
export interface QuestionForm extends Asker, Record<Exclude<ExtraOption, 'attachVideo'>, boolean> {
  /** A second opinion names the video that the first question has. */
  attachVideo: boolean | QuestionFile | null;
  description: string;
  /** Of the animal, if the question is about one. */
  veterinary?: VeterinaryDetails | null;
  files: QuestionFile[];
  video?: QuestionFile | null;
  videoName?: string;
  /** Of the image that was chosen last, in bytes. */
  attachmentSize?: number;
  /** In bytes. */
  videoSize?: number;
  medicalTests: MedicalTestEntry[];
  medicalImagistics: MedicalImagisticEntry[];
  /** The specialty that the patient has chosen, which a "dynamic" question goes to. */
  preference?: string | null;
  isFollowUp: boolean;
  /** The reply to a doctor who asked for it. */
  isFreeClarification: boolean;
  isVideoMeeting?: boolean;
  videoMeetingDetails?: VideoMeetingDetails | null;
  /** Of a video meeting: where to call if the video fails. */
  phoneNumber?: string;
  /** Of a second opinion: the question that is asked again, attachments and all. */
  duplicateQuestionId?: string;
}

/** A request for a phone or video consultation, made through a doctor's practice page. */
export interface ConsultationRequestForm extends Asker {
  voiceOrVideo: 'voice' | 'video';
  /** For a phone call only. */
  phone?: string;
  /** The times that suit the patient, written in the time zone named. */
  consultationDates: ConsultationDate[];
  timezone: string;
}

/** A test of the catalogue together with one of the ways in which it is interpreted. */
export interface SupportedMedicalTest {
  name: BilingualText;
  subtypes: MedicalTestSubtype[];
  interpretation: InterpretationType;
  /** Names the test in the reader's language, with the price. */
  fullName: string;
}

/** A medical test whose report the doctor is to interpret. */
export interface MedicalTestEntry {
  medicalTestType: SupportedMedicalTest | null;
  medicalTestSubtype: MedicalTestSubtype | null;
  files: QuestionFile[];
  /** Of the file that was chosen last, in bytes. */
  attachmentSize?: number;
}

/** Medical imaging that the doctor is to interpret. It comes as an archive or as a link. */
export interface MedicalImagisticEntry {
  medicalImagisticType: SupportedMedicalTest | null;
  /** The segments to interpret; each has its price. */
  medicalImagisticSubtype: MedicalTestSubtype[] | null;
  uploadMode: 'upload' | 'link';
  /** One at most. */
  archive: ArchiveFile[];
  uploadLink: string;
  /** How to log in there. */
  uploadLinkInfo: string;
  /** The reports that came with the imaging. */
  files: QuestionFile[];
  /** Of the report and of the archive that were chosen last, in bytes. */
  attachmentFileSize?: number;
  attachmentArchiveSize?: number;
}

/** Its storage key ends in "-archive", which the `uuid` leaves out. */
export interface ArchiveFile extends QuestionFile {
  name: string;
}
