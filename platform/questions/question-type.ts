import type { QuestionTypeInfo } from '../../model/records/question';
import {
  PricingContext,
  continuesConversation,
  isIncluded,
  PricedForm,
  tariffOf,
} from '../../model/rules/price-lines';
import { computeDoctorShare } from '../../model/rules/vat';
import { extras, KeptOption } from '../../model/tables/extras';
import { QuestionDoctorFee, QuestionName, QuestionResponseTime } from '../../model/tables/question-kinds';

/** Screens know a follow-up by this word in its kind. */
function nameOf(form: PricedForm, isFree: boolean, isLong: boolean): string {
  if (form.isFreeClarification) return QuestionName.CLARIFICATION;
  if (form.isVideoMeeting) return QuestionName.VIDEO_MEETING;
  if (isFree) return QuestionName.FREE;
  if (form.isVirtualPractice) {
    return form.isFollowUp
      ? `${QuestionName.FOLLOWUP} ${QuestionName.VIRTUALPRACTICE}`
      : QuestionName.VIRTUALPRACTICE;
  }
  if (form.isFollowUp) return QuestionName.FOLLOWUP;
  return isLong ? QuestionName.COMPLEX : QuestionName.SIMPLE;
}

/** What of the price counts for the doctor's part of it. */
interface Reckoned {
  price: number;
  /** Of the price before, what the platform pays in the patient's place. */
  onPlatform: number;
  isFree: boolean;
  /** The doctor's part for medical tests and imaging. */
  interpretationFee: number;
}

/** What the doctor earns with the answer. */
function feeFor(
  form: PricedForm,
  asked: PricingContext,
  { price, onPlatform, isFree, interpretationFee }: Reckoned,
) {
  if (form.isFreeClarification) return 0;
  if (form.isVirtualPractice) return computeDoctorShare(price + onPlatform);
  if (isFree) return QuestionDoctorFee.FREE;
  const tariff = tariffOf(asked);
  const isContinued = continuesConversation(form, asked);
  if (form.isVideoMeeting) return isContinued ? tariff.videoMeetingFollowupFee : tariff.videoMeetingFee;
  return (isContinued ? tariff.followupFee : tariff.baseFee) + interpretationFee;
}

/** What the patient has chosen, or the text needs. What is included is ticked by itself. */
function keptOptions(
  form: PricedForm & { description: string },
  asked: PricingContext,
): Record<KeptOption, boolean> {
  const kept = extras.flatMap(([item, { option, content, isNeededFor }]) => {
    const isChosen = form[option] && !isIncluded(item, form.isVirtualPractice, asked);
    return content ? [] : [[option, isChosen || !!isNeededFor?.(form.description)]];
  });
  return Object.fromEntries(kept);
}

/** What a question is, what the patient pays for it, and what the doctor earns. */
export function questionType(
  form: PricedForm & { description: string },
  asked: PricingContext,
  reckoned: Reckoned,
): QuestionTypeInfo {
  const { price, isFree } = reckoned;
  const kept = keptOptions(form, asked);
  return {
    ...kept,
    name: nameOf(form, isFree, kept.extendedChars),
    price,
    doctorFee: feeFor(form, asked, reckoned),
    responseTimeHours: isFree ? QuestionResponseTime.FREE : QuestionResponseTime.STANDARD,
    isForVirtualPractice: form.isVirtualPractice || undefined,
  };
}
