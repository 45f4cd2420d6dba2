import type { Fields } from '../../model/ddp/messages';
import type { Chat } from '../../model/records/chat';
import type { PriceSettings, VirtualPracticeSettings } from '../../model/records/doctor-profile';
import type { AnswerFeedback, ConsultationProposal, Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { pick } from '../../model/rules/pick';
import { isDoctorOf } from '../../model/rules/question-doctors';
import { settings } from '../../model/tables/limits';
import { isAdmin, Reader } from '../ddp/handlers';
import { asDoctorsKnow } from '../questions/thread';
import type { Tables } from './data';

type RecordOf<Name extends keyof Tables> = ReturnType<Tables[Name]['find']>[number];

/** The part of a record that the caller may see, if any. */
type Views = { [Name in keyof Tables]?: (call: Reader, record: RecordOf<Name>) => object | undefined };

const everyone = (_reader: Reader, record: object) => record;
const administrators = (call: Reader, record: object) => (isAdmin(call) ? record : undefined);

const publicFields = [
  'prefix',
  'firstName',
  'lastName',
  'titlePrefix',
  'titleCategory',
  'category',
  'supraCategory',
  'profilePicture',
  'about',
  'summary',
  'social',
  'workExperience',
  'education',
  'papers',
  'conferences',
  'certifications',
  'memberships',
  'medicalArticles',
  'status',
  'verified',
  'hidden',
  'freeAnswer',
  'videoMeeting',
  'badges',
  'medicalTests',
] as const;
/** All settings of a practice but its codes, of which patients see a part. */
const publicPractice: Record<Exclude<keyof VirtualPracticeSettings, 'discountCodes'>, true> = {
  enabled: true,
  status: true,
  username: true,
  description: true,
  basePrice: true,
  followupPrice: true,
  remoteConsultation: true,
};
const practiceFields = Object.keys(publicPractice) as (keyof typeof publicPractice)[];
const prices = [
  'basePrice',
  'followupPrice',
  'videoConsultationBasePrice',
  'videoMeetingBasePrice',
  'videoMeetingFollowupPrice',
] as const;

/** A doctor as anybody may see one. */
function publicDoctor({ _id, roles, doctorProfile }: User): User | undefined {
  if (!doctorProfile) return undefined;
  const { currentWorkPlace, activity, virtualPractice, priceSettings } = doctorProfile;
  const practice = virtualPractice && {
    ...pick(virtualPractice, practiceFields),
    // The client applies a code that a patient types. Who has used it is the doctor's alone.
    discountCodes: virtualPractice.discountCodes?.map((code) => pick(code, ['code', 'active', 'discount'])),
  };
  return {
    _id,
    roles,
    doctorProfile: {
      ...pick(doctorProfile, publicFields),
      currentWorkPlace: currentWorkPlace?.map((place) => pick(place, ['workplace', 'address'])),
      activity: activity && pick(activity, ['helped']),
      virtualPractice: practice,
      // The doctor's part of each price is nobody else's business.
      priceSettings: priceSettings && (pick(priceSettings, prices) as PriceSettings),
    },
  };
}

/** All but what the staff notes about the user. */
const ownRecord = (user: User): User => ({
  ...user,
  patientProfile: user.patientProfile && { ...user.patientProfile, notes: undefined },
  doctorProfile: user.doctorProfile && { ...user.doctorProfile, onboarding: undefined },
});

/** Patient and doctor each have an address of their own for a call. */
function withoutCallAddress(
  question: Question,
  address: 'patientConsultationURL' | 'doctorConsultationURL',
): Question {
  const without = <Proposal extends ConsultationProposal>(proposal?: Proposal) =>
    proposal && { ...proposal, [address]: undefined };
  return {
    ...question,
    remoteConsultation: without(question.remoteConsultation),
    answers: question.answers?.map((answer) => ({
      ...answer,
      remoteConsultation: without(answer.remoteConsultation),
    })),
  };
}

/** Whoever is asked later in a thread reads it from its start. */
const isDoctorOfThread = ({ questions }: Reader, { baseId, index = 0 }: Question, userId: string) =>
  !!baseId &&
  !!questions.findOne(
    (later) => later.baseId === baseId && (later.index ?? 0) > index && isDoctorOf(later, userId),
  );

/** What a patient thinks of an answer reaches its doctor once an administrator has approved it. */
const approvedFeedback = (feedback?: AnswerFeedback): AnswerFeedback | undefined =>
  feedback && {
    ...(feedback.approved && feedback),
    ...(feedback.thumbApproved && pick(feedback, ['thumbsUpOrDown', 'thumbApproved'])),
  };

const withApprovedFeedback = (question: Question): Question => ({
  ...question,
  answers: question.answers?.map((answer) => ({ ...answer, feedback: approvedFeedback(answer.feedback) })),
});

export function visibleQuestion(call: Reader, question: Question): Question | undefined {
  const { userId } = call;
  const { type, discountProperties } = question;
  if (isAdmin(call)) return question;
  if (!userId) return undefined;
  if (question.owner === userId) {
    return {
      ...withoutCallAddress(question, 'doctorConsultationURL'),
      type: type && { ...type, doctorFee: undefined },
      note: undefined,
    };
  }
  if (isDoctorOf(question, userId) || isDoctorOfThread(call, question, userId)) {
    return {
      ...withApprovedFeedback(withoutCallAddress(asDoctorsKnow(call, question), 'patientConsultationURL')),
      // How the patient came and paid; a doctor learns of the own invitation code.
      source: undefined,
      userSource: undefined,
      userEnv: undefined,
      credits: undefined,
      discountProperties: discountProperties && pick(discountProperties, ['discountType']),
      note: undefined,
    };
  }
  return undefined;
}

/** What the agents are typing is theirs until they send it. */
const ownChat = (chat: Chat): Chat => ({ ...chat, typingUsers: undefined });

/**
 * What callers may see of each table's records, whichever publication brings them. A caller always gets the
 * same part of a record, so no publication hides what another one shows. Tables that aren't here are never
 * published.
 */
const views: Views = {
  users(call, user) {
    if (isAdmin(call)) return user;
    return user._id === call.userId ? ownRecord(user) : publicDoctor(user);
  },
  // The id alone is enough for a conversation's screen to see that the caller is no party to it.
  questions: (call, question) =>
    visibleQuestion(call, question) ?? (call.userId ? pick(question, ['_id']) : undefined),
  chats(call, chat) {
    if (isAdmin(call)) return chat;
    return call.userId && chat.ownerId === call.userId ? ownChat(chat) : undefined;
  },
  codes: (call, code) =>
    isAdmin(call) ? code : pick(code, ['_id', 'code', 'discountType', 'valueType', 'value']),
  connections: administrators,
  news(call, item) {
    const isForCaller = isAdmin(call) || (item.isPublic && call.user?.roles?.[0] === 'doctor');
    return isForCaller ? item : undefined;
  },
  flags: everyone,
  invoices: (call, invoice) =>
    isAdmin(call) || (call.userId && invoice.owner === call.userId) ? invoice : undefined,
  medicalTests: everyone,
  scheduledEvents: administrators,
  settings: (call, record) =>
    record.name === settings.DYNAMIC_DOCTORS_GROUPS ? administrators(call, record) : record,
};

export const visiblePart = (call: Reader, table: keyof Tables, record: object): Fields | undefined =>
  (views[table] as ((call: Reader, record: object) => Fields | undefined) | undefined)?.(call, record);
