/*
 * Says what the owner of a question, a doctor on it and other users may read of it. The two
 * parties share the medical content, while fees, links and the details of a discount differ
 * between them. Most readers are fixed lists, but those of feedback are functions, which `partOf`
 * calls with the feedback at hand, so that approval changes who reads it.
 */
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
import { doctor, everybody, FieldPermissions, owner, parties, readBy, staff } from './readers';
import { userEnv } from './user';

/**
 * Spread into richer kinds of files as well, which then list just the names that they add.
 */
const file: FieldPermissions<QuestionFile> = { uuid: parties, type: parties, admin: parties };
const name: FieldPermissions<BilingualText> = { ro: parties, en: parties };

/**
 * `fee` is for staff here, although a doctor may read `doctorFee` in the type of the question.
 */
const medicalTests: FieldPermissions<QuestionMedicalTest> = {
  ...readBy(parties, ['uploadLink', 'uploadLinkInfo', 'price']),
  fee: staff,
  medicalTestType: name,
  medicalTestSubtype: name,
  interpretationType: name,
  files: { ...file, fileId: parties, fileType: parties },
};
const medicalImagistics: FieldPermissions<QuestionMedicalImagistic> = {
  ...readBy(parties, ['uploadLink', 'uploadLinkInfo', 'price']),
  fee: staff,
  medicalImagisticType: name,
  medicalImagisticSubtype: name,
  interpretationType: name,
  files: file,
  archive: { ...file, name: parties },
};

const date: FieldPermissions<ConsultationDate> = readBy(parties, ['date', 'hour', 'minute', 'isFromPatient']);
/**
 * Each side gets its own consultation link and not that of the other. The tree serves for the
 * proposal in an answer and for the consultation of the question itself.
 */
const proposal: FieldPermissions<ConsultationProposal> = {
  videoConsultationPlatform: parties,
  patientConsultationURL: owner,
  doctorConsultationURL: doctor,
  consultationDates: date,
  finalConsultationDate: date,
};
const videoMeetingDetails: FieldPermissions<VideoMeetingDetails> = {
  ...readBy(parties, ['date', 'url', 'dailyCoRoomName']),
  interval: { startingTime: parties, endingTime: parties },
};

/**
 * Gets the feedback object that holds the field. Until the approval, the owner is the one party
 * that reads it.
 */
const onceApproved = ({ approved }: AnswerFeedback) => (approved ? parties : owner);
/**
 * The thumb can be approved ahead of the text: with `{ approved: false, thumbApproved: true }` a
 * doctor gets `thumbsUpOrDown` and `thumbApproved`, but no `userFeedbackText`.
 */
const thumbOnceApproved = ({ approved, thumbApproved }: AnswerFeedback) =>
  approved || thumbApproved ? parties : owner;
/**
 * While nothing is approved, a doctor gets an empty object instead of no `feedback`, because
 * `isFor` lets functions pass and `partOf` then drops the fields one by one.
 */
const feedback: FieldPermissions<AnswerFeedback> = {
  ...readBy(thumbOnceApproved, ['thumbsUpOrDown', 'thumbApproved']),
  ...readBy(onceApproved, ['userFeedbackText', 'nickname', 'enchantedFeedbackText', 'createdAt', 'approved']),
  ...readBy(onceApproved, ['ignored', 'visibleToAll', 'feedbackImage']),
};

const answers: FieldPermissions<QuestionAnswer> = {
  ...readBy(parties, ['doctorId', 'answer', 'createdAt', 'updatedAt', 'seen', 'freeClarificationRequired']),
  ...readBy(parties, ['imagesInClarifications']),
  files: file,
  remoteConsultation: proposal,
  feedback,
};

/**
 * The owner doesn't get `doctorFee`. The doctor gets no `source`, `credits` or `userEnv`, and
 * learns the `discountType` of a discount but neither its code nor its value. `note`,
 * `failedCalls` and `formerDoctors` are hidden from both.
 */
export const question: FieldPermissions<Question> = {
  // Users without access to a question get only its id, so that the screen can say that they have no access.
  _id: everybody,
  ...readBy(parties, ['baseId', 'index', 'parentId', 'childId', 'owner', 'chosenDoctor', 'preference']),
  ...readBy(parties, ['createdAt', 'updatedAt', 'title', 'description', 'isFreeClarification']),
  ...readBy(parties, ['isVideoMeeting', 'firstQuestion', 'numberOfGroupsAssigned', 'assignedAt']),
  ...readBy(parties, ['acceptedBy', 'acceptedAt', 'seenByDoctor', 'noAnswerNeeded']),
  ...readBy(parties, ['timeExceededNotificationSentAt']),
  note: staff,
  patientDetails: {
    ...readBy(parties, ['nickname', 'age', 'gender', 'city', 'emotionalState']),
    veterinary: { animalType: parties, breed: parties, weight: parties, sterilised: parties },
  },
  files: file,
  video: file,
  medicalTests,
  medicalImagistics,
  type: {
    ...readBy(parties, ['name', 'price', 'responseTimeHours', 'extendedChars', 'priority']),
    ...readBy(parties, ['isForVirtualPractice', 'duplicateQuestionId']),
    doctorFee: doctor,
    hasFinalFee: staff,
  },
  videoMeetingDetails,
  remoteConsultation: { ...proposal, voiceOrVideo: parties, maxDuration: parties, phone: parties },
  failedCalls: staff,
  ...readBy(owner, ['source', 'userSource', 'credits']),
  userEnv,
  advertisedResponseTime: { initialDoctor: parties },
  assignedDoctors: { doctorId: parties, assignedAt: parties },
  formerDoctors: staff,
  seenByDoctorsArray: { doctorId: parties, seenAt: parties },
  answers,
  transactions: { errorCode: parties, updatedAt: parties },
  discountProperties: { code: owner, value: owner, valueType: owner, discountType: parties, oldPrice: owner },
};
