import type { BilingualText } from '../../../model/records/medical-test';
import type {
  AnswerFeedback,
  ConsultationProposal,
  Question,
  QuestionAnswer,
  QuestionFile,
  QuestionMedicalImagistic,
  QuestionMedicalTest,
} from '../../../model/records/question';
import type { ConsultationDate, VideoMeetingDetails } from '../../../model/records/video-meeting';
import { doctor, everybody, FieldReaders, owner, parties, staff } from './readers';
import { userEnv } from './user';

const file: FieldReaders<QuestionFile> = { uuid: parties, type: parties, admin: parties };
const name: FieldReaders<BilingualText> = { ro: parties, en: parties };

const medicalTests: FieldReaders<QuestionMedicalTest> = {
  medicalTestType: name,
  medicalTestSubtype: name,
  interpretationType: name,
  files: { ...file, fileId: parties, fileType: parties },
  uploadLink: parties,
  uploadLinkInfo: parties,
  price: parties,
  fee: staff,
};
const medicalImagistics: FieldReaders<QuestionMedicalImagistic> = {
  medicalImagisticType: name,
  medicalImagisticSubtype: name,
  interpretationType: name,
  files: file,
  archive: { ...file, name: parties },
  uploadLink: parties,
  uploadLinkInfo: parties,
  price: parties,
  fee: staff,
};

const date: FieldReaders<ConsultationDate> = {
  date: parties,
  hour: parties,
  minute: parties,
  timezone: parties,
  isFromPatient: parties,
};
/** Patient and doctor each have an address of their own for a call. */
const proposal: FieldReaders<ConsultationProposal> = {
  consultationDates: date,
  finalConsultationDate: date,
  videoConsultationPlatform: parties,
  patientConsultationURL: owner,
  doctorConsultationURL: doctor,
};
const videoMeetingDetails: FieldReaders<VideoMeetingDetails> = {
  date: parties,
  interval: { startingTime: parties, endingTime: parties },
  url: parties,
  dailyCoRoomName: parties,
};

/** What a patient thinks of an answer reaches its doctor once an administrator has approved it. */
const onceApproved = ({ approved }: AnswerFeedback) => (approved ? parties : owner);
const thumbOnceApproved = ({ approved, thumbApproved }: AnswerFeedback) =>
  approved || thumbApproved ? parties : owner;
const feedback: FieldReaders<AnswerFeedback> = {
  thumbsUpOrDown: thumbOnceApproved,
  userFeedbackText: onceApproved,
  nickname: onceApproved,
  enchantedFeedbackText: onceApproved,
  createdAt: onceApproved,
  approved: onceApproved,
  thumbApproved: thumbOnceApproved,
  ignored: onceApproved,
  visibleToAll: onceApproved,
  feedbackImage: onceApproved,
};

const answers: FieldReaders<QuestionAnswer> = {
  doctorId: parties,
  answer: parties,
  createdAt: parties,
  updatedAt: parties,
  files: file,
  seen: parties,
  freeClarificationRequired: parties,
  imagesInClarifications: parties,
  remoteConsultation: proposal,
  feedback,
};

export const question: FieldReaders<Question> = {
  // The id alone is enough for a conversation's screen to see that its reader is no party to it.
  _id: everybody,
  baseId: parties,
  index: parties,
  parentId: parties,
  childId: parties,
  owner: parties,
  chosenDoctor: parties,
  preference: parties,
  createdAt: parties,
  updatedAt: parties,

  title: parties,
  description: parties,
  patientDetails: {
    nickname: parties,
    age: parties,
    gender: parties,
    city: parties,
    emotionalState: parties,
    veterinary: { animalType: parties, breed: parties, weight: parties, sterilised: parties },
  },
  files: file,
  video: file,
  medicalTests,
  medicalImagistics,
  type: {
    name: parties,
    price: parties,
    doctorFee: doctor,
    hasFinalFee: staff,
    responseTimeHours: parties,
    extendedChars: parties,
    priority: parties,
    isForVirtualPractice: parties,
    duplicateQuestionId: parties,
  },
  isFreeClarification: parties,
  isVideoMeeting: parties,
  videoMeetingDetails,
  remoteConsultation: { ...proposal, voiceOrVideo: parties, maxDuration: parties, phone: parties },
  failedCalls: { doctorId: staff, endingTime: parties, failedAt: parties },
  // How the patient came and paid is no business of the doctor's.
  source: owner,
  userSource: owner,
  userEnv,
  advertisedResponseTime: { initialDoctor: parties },
  firstQuestion: parties,

  assignedDoctors: { doctorId: parties, assignedAt: parties },
  // Whoever was taken off a meeting isn't waited for there.
  formerDoctors: ({ isVideoMeeting }) => (isVideoMeeting ? parties : staff),
  numberOfGroupsAssigned: parties,
  assignedAt: parties,
  acceptedBy: parties,
  acceptedAt: parties,
  seenByDoctorsArray: { doctorId: parties, seenAt: parties },
  seenByDoctor: parties,
  answers,
  noAnswerNeeded: parties,
  timeExceededNotificationSentAt: parties,
  note: staff,

  transactions: { errorCode: parties, updatedAt: parties },
  // The doctor learns of the own invitation code.
  discountProperties: { code: owner, value: owner, valueType: owner, discountType: parties, oldPrice: owner },
  credits: owner,
};
