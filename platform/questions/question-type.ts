import type { QuestionTypeInfo } from '../../model/records/question';
import {
  PricingContext,
  continuesConversation,
  isIncluded,
  PricedForm,
  tariffOf,
} from '../../model/rules/price-lines';
import { computeDoctorShare, roundNumber } from '../../model/rules/vat';
import { extras, KeptOption } from '../../model/tables/extras';
import { QuestionDoctorFee, QuestionName, QuestionResponseTime } from '../../model/tables/question-kinds';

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

interface Reckoned {
  price: number;
  /** Part of the original price that the platform pays for the patient, in lei. */
  onPlatform: number;
  isFree: boolean;
  interpretationFee: number;
}

function feeFor(
  form: PricedForm,
  pricing: PricingContext,
  { price, onPlatform, isFree, interpretationFee }: Reckoned,
) {
  if (form.isFreeClarification) return 0;
  if (form.isVirtualPractice) return computeDoctorShare(price + onPlatform);
  if (isFree) return QuestionDoctorFee.FREE;
  const tariff = tariffOf(pricing);
  const isContinued = continuesConversation(form, pricing);
  if (form.isVideoMeeting) return isContinued ? tariff.videoMeetingFollowupFee : tariff.videoMeetingFee;
  return roundNumber((isContinued ? tariff.followupFee : tariff.baseFee) + interpretationFee);
}

function keptOptions(
  form: PricedForm & { description: string },
  pricing: PricingContext,
): Record<KeptOption, boolean> {
  const kept = extras.flatMap(([item, { option, content, isNeededFor }]) => {
    const isChosen = form[option] && !isIncluded(item, form.isVirtualPractice, pricing);
    return content ? [] : [[option, isChosen || !!isNeededFor?.(form.description)]];
  });
  return Object.fromEntries(kept);
}

export function questionType(
  form: PricedForm & { description: string },
  pricing: PricingContext,
  reckoned: Reckoned,
): QuestionTypeInfo {
  const { price, isFree } = reckoned;
  const kept = keptOptions(form, pricing);
  return {
    ...kept,
    name: nameOf(form, isFree, kept.extendedChars),
    price,
    doctorFee: feeFor(form, pricing, reckoned),
    responseTimeHours: isFree ? QuestionResponseTime.FREE : QuestionResponseTime.STANDARD,
    isForVirtualPractice: form.isVirtualPractice || undefined,
  };
}
