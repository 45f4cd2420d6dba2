import type { QuestionTypeInfo } from '../../model/records/question';
import { Asked, continuesConversation, PricedForm, tariffOf } from '../../model/rules/order-lines';
import { computeDoctorShare } from '../../model/rules/vat';
import { QuestionDoctorFee, QuestionName, QuestionResponseTime } from '../../model/tables/question-kinds';
import { feeOf } from './interpretations';

/** Screens know a follow-up by this word in its kind. */
function nameOf(form: PricedForm, isFree: boolean): string {
  if (form.isFreeClarification) return QuestionName.CLARIFICATION;
  if (form.isVideoMeeting) return QuestionName.VIDEO_MEETING;
  if (isFree) return QuestionName.FREE;
  if (form.isVirtualPractice) {
    return form.isFollowUp
      ? `${QuestionName.FOLLOWUP} ${QuestionName.VIRTUALPRACTICE}`
      : QuestionName.VIRTUALPRACTICE;
  }
  if (form.isFollowUp) return QuestionName.FOLLOWUP;
  return form.extendedChars ? QuestionName.COMPLEX : QuestionName.SIMPLE;
}

const sum = (amounts: number[]): number => amounts.reduce((total, amount) => total + amount, 0);

/** What the doctor earns with the answer. */
function feeFor(form: PricedForm, asked: Asked, price: number, isFree: boolean): number {
  if (form.isFreeClarification) return 0;
  if (form.isVirtualPractice) return computeDoctorShare(price);
  if (isFree) return QuestionDoctorFee.FREE;
  const tariff = tariffOf(asked);
  const isContinued = continuesConversation(form, asked);
  if (form.isVideoMeeting) return isContinued ? tariff.videoMeetingFollowupFee : tariff.videoMeetingFee;
  const tests = form.medicalTestsInterpretation ? form.medicalTests : [];
  const imaging = form.medicalImagisticsInterpretation ? form.medicalImagistics : [];
  return sum([
    isContinued ? tariff.followupFee : tariff.baseFee,
    ...tests.map(({ medicalTestType }) => feeOf(medicalTestType)),
    ...imaging.map((entry) => feeOf(entry.medicalImagisticType, entry.medicalImagisticSubtype?.length)),
  ]);
}

/** What a question is, what the patient pays for it, and what the doctor earns. */
export function questionType(
  form: PricedForm,
  asked: Asked,
  { price, credits = 0, isFree }: { price: number; credits?: number; isFree: boolean },
): QuestionTypeInfo {
  return {
    name: nameOf(form, isFree),
    price,
    // What the platform gives in credits is not the doctor's loss.
    doctorFee: feeFor(form, asked, price + credits, isFree),
    responseTimeHours: isFree ? QuestionResponseTime.FREE : QuestionResponseTime.STANDARD,
    extendedChars: form.extendedChars,
    priority: form.priority,
    isForVirtualPractice: form.isVirtualPractice || undefined,
  };
}
