import type { DoctorProfile, PriceSettings, RemoteConsultationOption } from '../records/doctor-profile';
import type { Question } from '../records/question';
import type { ConsultationRequestForm, QuestionForm } from '../records/question-form';
import type { DynamicQuestionsCategories } from '../records/settings-record';
import type { PatientProfile } from '../records/user';
import { ExtraContent, ExtraItem, extraOf, ExtraOption, Extras, extras, KeptOption } from '../tables/extras';
import { COMPLEX_CHAR_COUNT_LIMIT, SIMPLE_CHAR_COUNT_LIMIT } from '../tables/limits';
import { AutoPriceSettings, DynamicPriceSettings } from '../tables/prices';
import { conversationHasExpired } from './conversation-expiry';
import { orderedImaging, orderedTest } from './interpretations';
import { paymentIsRefunded, paymentIsSuccessful } from './payments';
import { getPriceSettingsForDoctor } from './prices';

/** Who is asked by whom, after what, and when: all that counts for the order besides what the patient fills in. */
export interface PricingContext {
  /** A doctor's user id or a pseudo-doctor's. */
  doctorId: string;
  /** Of a real doctor. */
  doctor?: DoctorProfile;
  /** Whether each has a first available doctor, where that is known. */
  specialties?: DynamicQuestionsCategories['categories'];
  patient?: PatientProfile;
  /** The question that is followed up. */
  parent?: Question;
  /** Conversations expire only while the platform's events are switched on. */
  conversationsExpire?: boolean;
  now: Date;
}

/** The part of the question's form that counts for its price. */
export type PricedForm = Pick<
  QuestionForm,
  | ExtraOption
  | 'isVirtualPractice'
  | 'isFollowUp'
  | 'isFreeClarification'
  | 'isVideoMeeting'
  | 'preference'
  | 'files'
  | 'video'
  | 'medicalTests'
  | 'medicalImagistics'
>;

/** Which extras are ordered, and what is added with them, as questions keep it. */
export type Ordered = Partial<Record<ExtraOption, boolean>> &
  Pick<Question, 'files' | 'video' | 'medicalTests' | 'medicalImagistics'>;

/** One thing that has its price. */
export interface PriceLine {
  item: 'question' | 'followUp' | 'practice' | 'meeting' | 'followUpMeeting' | 'consultation' | ExtraItem;
  /** Lei. */
  price: number;
  /** How many there are, where there may be several. */
  count?: number;
}

/** The tariff of a question to this doctor or pseudo-doctor. */
export function tariffOf({ doctorId, doctor }: Pick<PricingContext, 'doctorId' | 'doctor'>): PriceSettings {
  if (doctorId === 'dynamic') return DynamicPriceSettings;
  return getPriceSettingsForDoctor(doctor) ?? AutoPriceSettings;
}

/** The specialty that is to answer: the doctor's, or the one whose first available doctor is asked. */
export const specialtyAsked = (
  { doctorId, doctor }: Pick<PricingContext, 'doctorId' | 'doctor'>,
  preference: string | null | undefined,
): string | undefined => (doctorId === 'dynamic' ? (preference ?? undefined) : doctor?.category);

export const firstImageIsFree = (
  asked: Pick<PricingContext, 'doctorId' | 'doctor'>,
  { isFollowUp, preference }: Partial<Pick<PricedForm, 'isFollowUp' | 'preference'>>,
): boolean => !isFollowUp && specialtyAsked(asked, preference) === Extras.images.firstFreeFor;

type Account = Pick<PricingContext, 'patient' | 'now'>;

/** The day until which the patient has the extra for free. */
export function freeUntil(item: ExtraItem, { patient, now }: Account): Date | undefined {
  const { freeUntil: field } = extraOf(item);
  const day = field && patient?.[field];
  return day && day > now ? day : undefined;
}

/** It costs nothing here, and needn't be chosen. */
export const isIncluded = (item: ExtraItem, isVirtualPractice: boolean | undefined, account: Account) =>
  !!isVirtualPractice || !!freeUntil(item, account);

/** Characters that the patient may write. */
export const longestText = (
  { extendedChars }: { extendedChars?: boolean },
  isVirtualPractice: boolean | undefined,
  account: Account,
): number =>
  extendedChars || isIncluded('characters', isVirtualPractice, account)
    ? COMPLEX_CHAR_COUNT_LIMIT
    : SIMPLE_CHAR_COUNT_LIMIT;

type Place = Partial<Pick<PricedForm, 'isFollowUp'>>;

/** Something was paid for before it. What was closed before that is followed by a first question. */
const followsUp = ({ isFollowUp }: Place, { parent }: PricingContext): boolean => {
  const isFirst = parent?.noAnswerNeeded && !parent.parentId;
  const wasPaid = paymentIsSuccessful(parent) || paymentIsRefunded(parent);
  return !!isFollowUp && (!isFirst || wasPaid);
};

/** The question goes on where the last one ended, at a lower price; after a long pause it is a new one. */
export const continuesConversation = (place: Place, asked: PricingContext): boolean => {
  const { conversationsExpire, parent, now } = asked;
  return followsUp(place, asked) && !(conversationsExpire && parent && conversationHasExpired(parent, now));
};

/** What makes up the price of a question, a follow-up, a clarification or a video meeting. */
export function questionLines(form: Partial<PricedForm>, asked: PricingContext): PriceLine[] {
  const { doctor } = asked;
  const { isFollowUp, isVideoMeeting, preference } = form;
  if (form.isFreeClarification || (doctor?.freeAnswer && !isVideoMeeting)) return [];

  if (form.isVirtualPractice) {
    const { basePrice = 0, followupPrice = 0 } = doctor?.virtualPractice ?? {};
    // Every extra is included.
    return [{ item: 'practice', price: followsUp(form, asked) ? followupPrice : basePrice }];
  }

  const tariff = tariffOf(asked);
  const isContinued = continuesConversation(form, asked);
  // Whatever a meeting is to be about is looked at there.
  if (isVideoMeeting) {
    return isContinued
      ? [{ item: 'followUpMeeting', price: tariff.videoMeetingFollowupPrice }]
      : [{ item: 'meeting', price: tariff.videoMeetingBasePrice }];
  }

  return [
    isContinued
      ? { item: 'followUp', price: tariff.followupPrice }
      : { item: 'question', price: tariff.basePrice },
    ...extraLines(orderedBy(form), asked, isFollowUp ? undefined : specialtyAsked(asked, preference)),
  ];
}

/** What the form orders. What the patient has unticked again stays out. */
export const orderedBy = (form: Partial<PricedForm>): Ordered => {
  const { files = [], video, medicalTests = [], medicalImagistics = [] } = form;
  return {
    ...Object.fromEntries(extras.map(([, { option }]) => [option, !!form[option]])),
    files: form.attachImage ? files : [],
    video: form.attachVideo ? video : undefined,
    medicalTests: form.medicalTestsInterpretation ? medicalTests.map(orderedTest) : [],
    medicalImagistics: form.medicalImagisticsInterpretation ? medicalImagistics.map(orderedImaging) : [],
  };
};

/** What a question has, ordered once more. */
export function orderedAgain(question: Question): Record<ExtraOption, boolean> & Ordered {
  const { type, files, video, medicalTests, medicalImagistics } = question;
  const options = extras.map(([, { option, content }]) => {
    const isOrdered = content ? contentOf(question, content).length : type?.[option as KeptOption];
    return [option, !!isOrdered];
  });
  return { ...Object.fromEntries(options), files, video, medicalTests, medicalImagistics };
}

/** Interpretations have their price with them. */
const contentOf = (ordered: Ordered, content: ExtraContent): { uuid?: string; price?: number }[] =>
  [ordered[content] ?? []].flat();

function extraLines(
  ordered: Ordered,
  account: Account,
  /** Of a new question. */
  specialty?: string,
): PriceLine[] {
  return extras.flatMap(([item, { option, price = 0, content, firstFreeFor }]): PriceLine | [] => {
    if (!ordered[option]) return [];
    if (!content) return { item, price: freeUntil(item, account) ? 0 : price };
    const added = contentOf(ordered, content);
    if (!added.length) return [];
    const paid = added.slice(firstFreeFor && firstFreeFor === specialty ? 1 : 0);
    const prices = paid.map((one) => price || (one.price ?? 0));
    const count = Array.isArray(ordered[content]) ? added.length : undefined;
    return { item, price: prices.reduce((sum, lei) => sum + lei, 0), count };
  });
}

/** What it costs to send a question once more, to another doctor: a new question with the extras of the first. */
export const secondOpinionLines = (question: Question, asked: PricingContext): PriceLine[] => [
  { item: 'question', price: tariffOf(asked).basePrice },
  ...extraLines(orderedAgain(question), asked),
];

type ConsultationKind = ConsultationRequestForm['voiceOrVideo'];

/** The consultations by phone and by video that the doctor's practice offers. */
export function remoteOffers(
  doctor: DoctorProfile | undefined,
): Partial<Record<ConsultationKind, RemoteConsultationOption>> {
  const { phoneCall, videoCall } = doctor?.virtualPractice?.remoteConsultation ?? {};
  return {
    video: videoCall?.enabled ? videoCall : undefined,
    voice: phoneCall?.enabled ? phoneCall : undefined,
  };
}

/** What a consultation by phone or video costs that the patient asks for. */
export function consultationLines(
  { voiceOrVideo, isVirtualPractice }: { voiceOrVideo: ConsultationKind | null; isVirtualPractice: boolean },
  asked: Pick<PricingContext, 'doctorId' | 'doctor'>,
): PriceLine[] {
  const price = isVirtualPractice
    ? voiceOrVideo && remoteOffers(asked.doctor)[voiceOrVideo]?.price
    : tariffOf(asked).videoConsultationBasePrice;
  return [{ item: 'consultation', price: price ?? 0 }];
}
