import type { DiscountCode } from '../records/discount-code';
import type { DoctorProfile, PriceSettings } from '../records/doctor-profile';
import type { Question } from '../records/question';
import type { QuestionForm } from '../records/question-form';
import type { PatientProfile } from '../records/user';
import { ValueType } from '../tables/codes';
import { AutoPriceSettings, DynamicPriceSettings } from '../tables/prices';
import { QuestionPrices } from '../tables/question-kinds';
import { DERMATOLOGY_CATEGORY } from '../tables/specialties';
import { conversationHasExpired } from './conversation-expiry';
import { getPriceSettingsForDoctor } from './prices';

/** Who is asked by whom, and after what: all that counts for the price besides what the patient fills in. */
export interface Asked {
  /** A doctor's user id or a pseudo-doctor's. */
  doctorId: string;
  /** Of a real doctor. */
  doctor?: DoctorProfile;
  patient?: PatientProfile;
  /** The question that is followed up. */
  parent?: Question;
  /** Conversations expire only while the platform's events are switched on. */
  conversationsExpire?: boolean;
  now?: Date;
}

/** The part of the question's form that counts for its price. */
export type PricedForm = Pick<
  QuestionForm,
  | 'isVirtualPractice'
  | 'isFollowUp'
  | 'isFreeClarification'
  | 'isVideoMeeting'
  | 'preference'
  | 'extendedChars'
  | 'priority'
  | 'attachImage'
  | 'files'
  | 'attachVideo'
  | 'video'
  | 'medicalTestsInterpretation'
  | 'medicalTests'
  | 'medicalImagisticsInterpretation'
  | 'medicalImagistics'
>;

/** One thing that has its price. */
export interface PriceLine {
  item:
    | 'question'
    | 'practice'
    | 'meeting'
    | 'characters'
    | 'priority'
    | 'images'
    | 'video'
    | 'medicalTests'
    | 'medicalImagistics';
  /** Lei. */
  price: number;
  /** How many there are, where there may be several. */
  count?: number;
}

const { EXTRA_CHARACTERS, EXTRA_PRIORITY, EXTRA_IMAGE, EXTRA_VIDEO } = QuestionPrices;

const sum = (prices: (number | undefined)[]): number =>
  prices.reduce<number>((total, price = 0) => total + price, 0);

/** An amount in whole bani; what is left of a fraction is the patient's. */
export const cutToBani = (lei: number): number => Math.floor(Number((lei * 100).toFixed(4))) / 100;

/** The tariff of a question to this doctor or pseudo-doctor. */
export function tariffOf({ doctorId, doctor }: Pick<Asked, 'doctorId' | 'doctor'>): PriceSettings {
  if (doctorId === 'dynamic') return DynamicPriceSettings;
  return getPriceSettingsForDoctor(doctor) ?? AutoPriceSettings;
}

/** The specialty that is to answer: where the patient names no doctor, the one that was looked at last. */
export const specialtyAsked = (
  { doctorId, doctor }: Pick<Asked, 'doctorId' | 'doctor'>,
  preference: string | null | undefined,
): string | undefined =>
  ['auto', 'dynamic'].includes(doctorId) ? (preference ?? undefined) : doctor?.category;

/** Skin is judged by its look: the first picture of a new question is free. */
export const firstImageIsFree = (
  asked: Pick<Asked, 'doctorId' | 'doctor'>,
  { isFollowUp, preference }: Pick<PricedForm, 'isFollowUp' | 'preference'>,
): boolean => !isFollowUp && specialtyAsked(asked, preference) === DERMATOLOGY_CATEGORY;

const isAhead = (date: Date | null | undefined, now: Date): boolean => !!date && date > now;

/** The patient has the extra for free until some day. */
export const hasFreeCharacters = (patient: PatientProfile | undefined, now = new Date()): boolean =>
  isAhead(patient?.freeCharactersFeatureExpiryDate, now);
export const hasFreePriority = (patient: PatientProfile | undefined, now = new Date()): boolean =>
  isAhead(patient?.freePriorityFeatureExpiryDate, now);

/** The question goes on where the last one ended, at a lower price; after a long pause it is a new one. */
export const continuesConversation = (
  { isFollowUp }: Pick<PricedForm, 'isFollowUp'>,
  { conversationsExpire, parent, now = new Date() }: Asked,
): boolean => isFollowUp && !(conversationsExpire && parent && conversationHasExpired(parent, now));

/**
 * What makes up the price of a question, before codes and credits. Its sum is the price that the patient sees at
 * every step and the one that the server charges. Empty: the question is free.
 */
export function priceLines(form: PricedForm, asked: Asked): PriceLine[] {
  const { doctor, patient, now = new Date() } = asked;
  const { isFollowUp, isVideoMeeting, files } = form;
  if (form.isFreeClarification || (doctor?.freeAnswer && !isVideoMeeting)) return [];

  if (form.isVirtualPractice) {
    const { basePrice = 0, followupPrice = 0 } = doctor?.virtualPractice ?? {};
    // Every extra is included.
    return [{ item: 'practice', price: isFollowUp ? followupPrice : basePrice }];
  }

  const tariff = tariffOf(asked);
  const isContinued = continuesConversation(form, asked);
  const lines: PriceLine[] = [];
  if (isVideoMeeting) {
    const { videoMeetingFollowupPrice, videoMeetingBasePrice } = tariff;
    lines.push({ item: 'meeting', price: isContinued ? videoMeetingFollowupPrice : videoMeetingBasePrice });
  } else {
    lines.push({ item: 'question', price: isContinued ? tariff.followupPrice : tariff.basePrice });
  }
  if (form.extendedChars) {
    lines.push({ item: 'characters', price: hasFreeCharacters(patient, now) ? 0 : EXTRA_CHARACTERS });
  }
  if (form.priority) {
    lines.push({ item: 'priority', price: hasFreePriority(patient, now) ? 0 : EXTRA_PRIORITY });
  }
  // Whatever a meeting is to be about is looked at there.
  if (isVideoMeeting) return lines;

  if (form.attachImage && files.length) {
    const paid = files.length - (firstImageIsFree(asked, form) ? 1 : 0);
    lines.push({ item: 'images', price: EXTRA_IMAGE * paid, count: files.length });
  }
  if (form.attachVideo && form.video) lines.push({ item: 'video', price: EXTRA_VIDEO });
  if (form.medicalTestsInterpretation && form.medicalTests.length) {
    const prices = form.medicalTests.map(({ medicalTestType: type }) => type?.interpretation.price?.ro);
    lines.push({ item: 'medicalTests', price: sum(prices), count: prices.length });
  }
  if (form.medicalImagisticsInterpretation && form.medicalImagistics.length) {
    const prices = form.medicalImagistics.map(
      ({ medicalImagisticType: type, medicalImagisticSubtype: segments }) =>
        (type?.interpretation.price?.ro ?? 0) * (segments?.length ?? 0),
    );
    lines.push({ item: 'medicalImagistics', price: sum(prices), count: prices.length });
  }
  return lines;
}

/** What a question costs in lei, before codes and credits. */
export const questionPrice = (form: PricedForm, asked: Asked): number =>
  cutToBani(sum(priceLines(form, asked).map(({ price }) => price)));

/** What a discount leaves of a price, in lei. */
export function reducedPrice(
  price: number,
  { value = 0, valueType }: Pick<DiscountCode, 'value' | 'valueType'>,
): number {
  const reduction = valueType === ValueType.FLAT ? value : (price * value) / 100;
  return cutToBani(Math.max(0, price - reduction));
}
