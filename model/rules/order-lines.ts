import type { DoctorProfile, PriceSettings, RemoteConsultationOption } from '../records/doctor-profile';
import type { Question } from '../records/question';
import type { ConsultationRequestForm, QuestionForm } from '../records/question-form';
import type { PatientProfile } from '../records/user';
import { AutoPriceSettings, DefaultPriceSettings, DynamicPriceSettings } from '../tables/prices';
import { QuestionPrices } from '../tables/question-kinds';
import { DERMATOLOGY_CATEGORY } from '../tables/specialties';
import { conversationHasExpired } from './conversation-expiry';
import { getPriceSettingsForDoctor } from './prices';

/** Who is asked by whom, after what, and when: all that counts for the price besides what the patient fills in. */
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
  now: Date;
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
    | 'followUp'
    | 'practice'
    | 'meeting'
    | 'followUpMeeting'
    | 'consultation'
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

/** The tariff of a question to this doctor or pseudo-doctor. */
export function tariffOf({ doctorId, doctor }: Pick<Asked, 'doctorId' | 'doctor'>): PriceSettings {
  if (doctorId === 'dynamic') return DynamicPriceSettings;
  return getPriceSettingsForDoctor(doctor) ?? AutoPriceSettings;
}

/** The specialty that is to answer: the doctor's, or the one whose first available doctor is asked. */
export const specialtyAsked = (
  { doctorId, doctor }: Pick<Asked, 'doctorId' | 'doctor'>,
  preference: string | null | undefined,
): string | undefined => (doctorId === 'dynamic' ? (preference ?? undefined) : doctor?.category);

/** Skin is judged by its look: the first picture of a new question is free. */
export const firstImageIsFree = (
  asked: Pick<Asked, 'doctorId' | 'doctor'>,
  { isFollowUp, preference }: Partial<Pick<PricedForm, 'isFollowUp' | 'preference'>>,
): boolean => !isFollowUp && specialtyAsked(asked, preference) === DERMATOLOGY_CATEGORY;

const isAhead = (date: Date | null | undefined, now: Date): boolean => !!date && date > now;

/** The patient has the extra for free until some day. */
export const hasFreeCharacters = ({ patient, now }: Pick<Asked, 'patient' | 'now'>): boolean =>
  isAhead(patient?.freeCharactersFeatureExpiryDate, now);
export const hasFreePriority = ({ patient, now }: Pick<Asked, 'patient' | 'now'>): boolean =>
  isAhead(patient?.freePriorityFeatureExpiryDate, now);

/** The question goes on where the last one ended, at a lower price; after a long pause it is a new one. */
export const continuesConversation = (
  { isFollowUp }: Partial<Pick<PricedForm, 'isFollowUp'>>,
  { conversationsExpire, parent, now }: Asked,
): boolean => !!isFollowUp && !(conversationsExpire && parent && conversationHasExpired(parent, now));

/** What makes up the price of a question, a follow-up, a clarification or a video meeting. */
export function questionLines(form: Partial<PricedForm>, asked: Asked): PriceLine[] {
  const { doctor } = asked;
  const { isFollowUp, isVideoMeeting, files = [], medicalTests = [], medicalImagistics = [] } = form;
  if (form.isFreeClarification || (doctor?.freeAnswer && !isVideoMeeting)) return [];

  if (form.isVirtualPractice) {
    const { basePrice = 0, followupPrice = 0 } = doctor?.virtualPractice ?? {};
    // Every extra is included.
    return [{ item: 'practice', price: isFollowUp ? followupPrice : basePrice }];
  }

  const tariff = tariffOf(asked);
  const isContinued = continuesConversation(form, asked);
  // Whatever a meeting is to be about is looked at there.
  if (isVideoMeeting) {
    return isContinued
      ? [{ item: 'followUpMeeting', price: tariff.videoMeetingFollowupPrice }]
      : [{ item: 'meeting', price: tariff.videoMeetingBasePrice }];
  }

  const lines: PriceLine[] = [
    isContinued
      ? { item: 'followUp', price: tariff.followupPrice }
      : { item: 'question', price: tariff.basePrice },
  ];
  if (form.extendedChars) {
    lines.push({ item: 'characters', price: hasFreeCharacters(asked) ? 0 : EXTRA_CHARACTERS });
  }
  if (form.priority) lines.push({ item: 'priority', price: hasFreePriority(asked) ? 0 : EXTRA_PRIORITY });
  if (form.attachImage && files.length) {
    const paid = files.length - (firstImageIsFree(asked, form) ? 1 : 0);
    lines.push({ item: 'images', price: EXTRA_IMAGE * paid, count: files.length });
  }
  if (form.attachVideo && form.video) lines.push({ item: 'video', price: EXTRA_VIDEO });
  if (form.medicalTestsInterpretation && medicalTests.length) {
    const prices = medicalTests.map(({ medicalTestType: type }) => type?.interpretation.price?.ro);
    lines.push({ item: 'medicalTests', price: sum(prices), count: prices.length });
  }
  if (form.medicalImagisticsInterpretation && medicalImagistics.length) {
    const prices = medicalImagistics.map(
      ({ medicalImagisticType: type, medicalImagisticSubtype: segments }) =>
        (type?.interpretation.price?.ro ?? 0) * (segments?.length ?? 0),
    );
    lines.push({ item: 'medicalImagistics', price: sum(prices), count: prices.length });
  }
  return lines;
}

/** What it costs to send a question once more, to another doctor: a new question with the extras of the first. */
export function secondOpinionLines(
  { type, files = [], video, medicalTests = [], medicalImagistics = [] }: Question,
  doctor: Pick<DoctorProfile, 'priceSettings' | 'titleCategory'>,
): PriceLine[] {
  const interpreted = (item: PriceLine['item'], entries: { price?: number }[]): PriceLine | false =>
    !!entries.length && { item, price: sum(entries.map(({ price }) => price)), count: entries.length };
  const lines: (PriceLine | false)[] = [
    { item: 'question', price: getPriceSettingsForDoctor(doctor)!.basePrice },
    !!type?.extendedChars && { item: 'characters', price: EXTRA_CHARACTERS },
    !!type?.priority && { item: 'priority', price: EXTRA_PRIORITY },
    !!files.length && { item: 'images', price: EXTRA_IMAGE * files.length, count: files.length },
    !!video && { item: 'video', price: EXTRA_VIDEO },
    interpreted('medicalTests', medicalTests),
    interpreted('medicalImagistics', medicalImagistics),
  ];
  return lines.filter((line) => line !== false);
}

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
  asked: Pick<Asked, 'doctorId' | 'doctor'>,
): PriceLine[] {
  const price = isVirtualPractice
    ? voiceOrVideo && remoteOffers(asked.doctor)[voiceOrVideo]?.price
    : (tariffOf(asked).videoConsultationBasePrice ?? DefaultPriceSettings.videoConsultationBasePrice);
  return [{ item: 'consultation', price: price ?? 0 }];
}
