/*
 * Turns what a patient orders into price lines, which the caller has to add up. A new question or
 * follow-up is priced from the form, a second opinion from a stored question, and a remote
 * consultation from the doctor's offers or tariff. Forms and stored questions are first converted
 * to the same Ordered shape, so that extraLines can price the extras of both from one table.
 * Nothing is kept between calls: doctor, patient, parent question and current time all come in
 * through the pricing context.
 */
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
import { roundNumber } from './vat';

export interface PricingContext {
  /** A doctor's id, or an id such as "auto" if the patient didn't choose a doctor. */
  doctorId: string;
  /**
   * Missing for ids that stand for no particular doctor; tariffOf then falls back to
   * AutoPriceSettings.
   */
  doctor?: DoctorProfile;
  /**
   * Doesn't affect prices; canBeAsked reads it to see which specialties are turned off.
   */
  specialties?: DynamicQuestionsCategories['categories'];
  patient?: PatientProfile;
  /**
   * The question that is followed up. Its payment and age decide whether the follow-up price
   * applies.
   */
  parent?: Question;
  conversationsExpire?: boolean;
  now: Date;
}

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

/**
 * The common input of extraLines. An option can be true while its content is empty, and then it
 * gets no price line.
 */
export type Ordered = Partial<Record<ExtraOption, boolean>> &
  Pick<Question, 'files' | 'video' | 'medicalTests' | 'medicalImagistics'>;

export interface PriceLine {
  item: 'question' | 'followUp' | 'practice' | 'meeting' | 'followUpMeeting' | 'consultation' | ExtraItem;
  /** In lei. */
  price: number;
  /**
   * Set only for extras whose content is a list. A free first item is counted too, so price
   * divided by count isn't always the unit price.
   */
  count?: number;
}

/**
 * The id is tested before the doctor, so "dynamic" keeps its own tariff even if a doctor is
 * passed.
 */
export function tariffOf({ doctorId, doctor }: Pick<PricingContext, 'doctorId' | 'doctor'>): PriceSettings {
  if (doctorId === 'dynamic') return DynamicPriceSettings;
  return getPriceSettingsForDoctor(doctor) ?? AutoPriceSettings;
}

/** Returns the doctor's specialty. For the first available doctor, returns the specialty that the patient chose. */
export const specialtyAsked = (
  { doctorId, doctor }: Pick<PricingContext, 'doctorId' | 'doctor'>,
  preference: string | null | undefined,
): string | undefined => (doctorId === 'dynamic' ? (preference ?? undefined) : doctor?.category);

/**
 * Tests isFollowUp as given, as questionLines does: a follow-up that is priced as a new question
 * still gets no free image.
 */
export const firstImageIsFree = (
  pricing: Pick<PricingContext, 'doctorId' | 'doctor'>,
  { isFollowUp, preference }: Partial<Pick<PricedForm, 'isFollowUp' | 'preference'>>,
): boolean => !isFollowUp && specialtyAsked(pricing, preference) === Extras.images.firstFreeFor;

type Account = Pick<PricingContext, 'patient' | 'now'>;

/**
 * Returns the end of the patient's free period for an extra. A period that ends exactly now is
 * already over, and an extra without such a field is never free.
 */
export function freeUntil(item: ExtraItem, { patient, now }: Account): Date | undefined {
  const { freeUntil: field } = extraOf(item);
  const day = field && patient?.[field];
  return day && day > now ? day : undefined;
}

export const isIncluded = (item: ExtraItem, isVirtualPractice: boolean | undefined, account: Account) =>
  !!isVirtualPractice || !!freeUntil(item, account);

/**
 * The long limit also applies without the paid option if the practice or a free period includes
 * it.
 */
export const longestText = (
  { extendedChars }: { extendedChars?: boolean },
  isVirtualPractice: boolean | undefined,
  account: Account,
): number =>
  extendedChars || isIncluded('characters', isVirtualPractice, account)
    ? COMPLEX_CHAR_COUNT_LIMIT
    : SIMPLE_CHAR_COUNT_LIMIT;

type Place = Partial<Pick<PricedForm, 'isFollowUp'>>;

/** If a conversation's first question was closed unpaid, the follow-up counts as a new question. */
const followsUp = ({ isFollowUp }: Place, { parent }: PricingContext): boolean => {
  // Without a parent, or if the parent is itself a follow-up, isFirst is falsy and isFollowUp
  // alone decides.
  const isFirst = parent?.noAnswerNeeded && !parent.parentId;
  // A refunded first question was paid once, so its follow-up still counts as a follow-up.
  const wasPaid = paymentIsSuccessful(parent) || paymentIsRefunded(parent);
  return !!isFollowUp && (!isFirst || wasPaid);
};

/** Follow-ups in expired conversations count as new questions. */
export const continuesConversation = (place: Place, pricing: PricingContext): boolean => {
  const { conversationsExpire, parent, now } = pricing;
  return followsUp(place, pricing) && !(conversationsExpire && parent && conversationHasExpired(parent, now));
};

export function questionLines(form: Partial<PricedForm>, pricing: PricingContext): PriceLine[] {
  const { doctor } = pricing;
  const { isFollowUp, isVideoMeeting, preference } = form;
  // Free answers don't cover video meetings, which are still charged, whereas a free clarification
  // costs nothing in any form.
  if (form.isFreeClarification || (doctor?.freeAnswer && !isVideoMeeting)) return [];

  // Expiry plays no part in a practice: followsUp is called directly, so even an old conversation
  // keeps the follow-up price. Missing prices count as 0 lei.
  if (form.isVirtualPractice) {
    const { basePrice = 0, followupPrice = 0 } = doctor?.virtualPractice ?? {};
    return [{ item: 'practice', price: followsUp(form, pricing) ? followupPrice : basePrice }];
  }

  const tariff = tariffOf(pricing);
  const isContinued = continuesConversation(form, pricing);
  // The price of a video meeting includes all extras.
  if (isVideoMeeting) {
    return isContinued
      ? [{ item: 'followUpMeeting', price: tariff.videoMeetingFollowupPrice }]
      : [{ item: 'meeting', price: tariff.videoMeetingBasePrice }];
  }

  // The specialty is left out for every follow-up, even one that is priced as a new question, so
  // that extraLines grants no free first image.
  return [
    isContinued
      ? { item: 'followUp', price: tariff.followupPrice }
      : { item: 'question', price: tariff.basePrice },
    ...extraLines(orderedBy(form), pricing, isFollowUp ? undefined : specialtyAsked(pricing, preference)),
  ];
}

/**
 * Content counts only while its option is on: files that remain in the form after attachImage is
 * turned off are dropped here and cost nothing.
 */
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

/**
 * Extras with content count as ordered if the stored question has such content; the others are
 * read from the question's type.
 */
export function orderedAgain(question: Question): Record<ExtraOption, boolean> & Ordered {
  const { type, files, video, medicalTests, medicalImagistics } = question;
  const options = extras.map(([, { option, content }]) => {
    const isOrdered = content ? contentOf(question, content).length : type?.[option as KeptOption];
    return [option, !!isOrdered];
  });
  return { ...Object.fromEntries(options), files, video, medicalTests, medicalImagistics };
}

/**
 * Flattening turns a list, a single video or missing content into one array, so that callers can
 * count and slice them alike.
 */
const contentOf = (ordered: Ordered, content: ExtraContent): { uuid?: string; price?: number }[] =>
  [ordered[content] ?? []].flat();

/**
 * Follows the order of the extras table. For example, at a table price of 10 lei, three images
 * with the first one free give two paid items, a price of 20 and a count of 3.
 */
function extraLines(ordered: Ordered, account: Account, specialty?: string): PriceLine[] {
  return extras.flatMap(([item, { option, price = 0, content, firstFreeFor }]): PriceLine | [] => {
    if (!ordered[option]) return [];
    // A free period sets the price to 0 but keeps the line, so the extra is still listed.
    if (!content) return { item, price: freeUntil(item, account) ? 0 : price };
    const added = contentOf(ordered, content);
    if (!added.length) return [];
    // Without the first check, an extra that has no firstFreeFor would equal a missing specialty,
    // and its first item would be free.
    const paid = added.slice(firstFreeFor && firstFreeFor === specialty ? 1 : 0);
    // A fixed price from the table wins; only without one does each item bring its own price.
    const prices = paid.map((one) => price || (one.price ?? 0));
    const count = Array.isArray(ordered[content]) ? added.length : undefined;
    return { item, price: roundNumber(prices.reduce((sum, lei) => sum + lei, 0)), count };
  });
}

/**
 * Passes no specialty, so every image is charged, including the first.
 */
export const secondOpinionLines = (question: Question, pricing: PricingContext): PriceLine[] => [
  { item: 'question', price: tariffOf(pricing).basePrice },
  ...extraLines(orderedAgain(question), pricing),
];

type ConsultationKind = ConsultationRequestForm['voiceOrVideo'];

/**
 * Keeps only enabled offers, under the names that the consultation form uses: phoneCall becomes
 * voice and videoCall becomes video.
 */
export function remoteOffers(
  doctor: DoctorProfile | undefined,
): Partial<Record<ConsultationKind, RemoteConsultationOption>> {
  const { phoneCall, videoCall } = doctor?.virtualPractice?.remoteConsultation ?? {};
  return {
    video: videoCall?.enabled ? videoCall : undefined,
    voice: phoneCall?.enabled ? phoneCall : undefined,
  };
}

/**
 * In a practice, the price is 0 lei if no kind is chosen or its offer is disabled. Elsewhere both
 * kinds cost the same.
 */
export function consultationLines(
  { voiceOrVideo, isVirtualPractice }: { voiceOrVideo: ConsultationKind | null; isVirtualPractice: boolean },
  pricing: Pick<PricingContext, 'doctorId' | 'doctor'>,
): PriceLine[] {
  const price = isVirtualPractice
    ? voiceOrVideo && remoteOffers(pricing.doctor)[voiceOrVideo]?.price
    : tariffOf(pricing).videoConsultationBasePrice;
  return [{ item: 'consultation', price: price ?? 0 }];
}
