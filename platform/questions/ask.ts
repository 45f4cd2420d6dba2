/*
 * Turns a submitted form into a stored question, with its receiver, price and attachments settled
 * on the server. The form is first combined with the records it refers to: the question it follows
 * up, or the one it asks a second opinion on. From these come the receiving doctor, the price
 * lines and the charge, in that order, because each step uses the result of the one before. The
 * refusals written out here come before the files are moved and the question is inserted, so a
 * refused request leaves no question behind.
 */
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { awaitsClarification } from '../../model/rules/awaited-answers';
import { interpretationFee } from '../../model/rules/interpretations';
import { newId } from '../../model/rules/new-id';
import { calculateBill } from '../../model/rules/bill';
import {
  PricingContext,
  longestText,
  orderedAgain,
  orderedBy,
  PricedForm,
  questionLines,
  secondOpinionLines,
} from '../../model/rules/price-lines';
import { originalId } from '../../model/rules/payments';
import { pick } from '../../model/rules/pick';
import { continuesInPractice, doctorToAsk, isPseudoDoctor } from '../../model/rules/question-doctors';
import { isPhone } from '../../model/rules/normalize-phone';
import { extraContents, ExtraOption, extraOptions, Extras } from '../../model/tables/extras';
import { FlagTypes } from '../../model/tables/feature-flags';
import { dynamicDoctor } from '../../model/tables/pseudo-doctors';
import { DoctorCategories } from '../../model/tables/specialties';
import type { Backend } from '../backend';
import { isFlagOn } from '../data/flags';
import { refused } from '../ddp/shapes';
import { moveToQuestionFolder } from './attachments';
import { paidByPlatform, priceFor } from './discounts';
import { imagingAnew, interpretationsOf, withFees } from './interpretations';
import { requireNoAwaitedResult, requirePayments } from './payment';
import { CheckedForm, questionForm } from './question-form';
import { questionType } from './question-type';
import {
  advertisedResponseTime,
  followedQuestion,
  practiceOf,
  QuestionRequest,
  requestedBy,
  requireAvailableDoctor,
} from './request';
import { freeSlot } from './slots';
import { paidQuestion } from './thread';

/** Saves a patient's new question, and calculates its price from the platform's own records. */
export function askQuestion(backend: Backend, owner: User, request: QuestionRequest): Question {
  const sent = questionForm(request.form);
  const parent = followedQuestion(backend, owner, request);
  const original = copiedQuestion(backend, owner, request.doctorId, sent);
  // For a free clarification the receiver comes from the parent, so from here on `doctorId` can
  // differ from `request.doctorId`.
  const { doctorId, isFreeClarification } = receiverOf(backend, request.doctorId, parent, sent);
  const doctor = backend.users.get(doctorId)?.doctorProfile;
  // The order of the spreads matters: the options worked out by `optionsOf` replace the sent ones,
  // and a follow-up keeps its parent's preference whatever the client sent.
  const form = {
    ...sent,
    ...optionsOf(sent, original),
    preference: parent?.preference ?? sent.preference,
    isFreeClarification,
  };
  const requested = requestedBy(backend, owner, { ...request, doctorId }, form);
  // A follow-up to a colleague costs the practice's price only if the patient has read this price: the practice may have
  // opened since.
  const chosenDoctor = parent && paidQuestion(backend, parent).chosenDoctor;
  // If the parent was paid to ana and the follow-up goes to her colleague dan, `doctorId ===
  // chosenDoctor` is false, so the practice applies only when the form says `isVirtualPractice`.
  // If it goes to ana again, the form's flag doesn't matter.
  const isForPractice = parent
    ? continuesInPractice({ ...parent, chosenDoctor }, { doctorId, doctor }) &&
      (doctorId === chosenDoctor || form.isVirtualPractice)
    : form.isVirtualPractice;
  const practice = practiceOf(doctor, isForPractice);
  // The creation time also serves as `now` for the text limit and the prices, so both are judged
  // at the same moment.
  const account = { patient: owner.patientProfile, now: requested.createdAt };
  // A blank description is accepted only for a video meeting. The pseudo-doctor needs a known
  // specialty as preference, because the groups of doctors are looked up by it, and a second
  // opinion needs a receiver with a doctor profile.
  const isContradictory =
    form.description.length > longestText(form, !!practice, account) ||
    (!form.isVideoMeeting && !form.description.trim()) ||
    (form.isFreeClarification && !awaitsClarification(parent)) ||
    // A video meeting has its own price, so it can't be a free clarification or a second opinion.
    (form.isVideoMeeting && (form.isFreeClarification || original)) ||
    (doctorId === dynamicDoctor._id && !DoctorCategories.includes(form.preference ?? '')) ||
    (original && !doctor);
  if (isContradictory) throw refused();

  // `isVirtualPractice` is overwritten with whether a practice was really found, so the price
  // doesn't depend on the form's claim.
  const priced: PricedForm & { description: string } = {
    ...form,
    ...interpretationsOf(backend, doctorId, form),
    isFollowUp: !!parent,
    isVirtualPractice: !!practice,
  };
  const pricing: PricingContext = {
    doctorId,
    doctor,
    ...account,
    parent,
    conversationsExpire: isFlagOn(backend, FlagTypes.SCHEDULED_EVENTS),
  };
  // A second opinion is priced from the original question, any other question from the form.
  const lines = original ? secondOpinionLines(original, pricing) : questionLines(priced, pricing);
  const payer = { userId: owner._id, doctorId, isFollowUp: !!parent, practiceDoctor: practice && doctor };
  const charge = priceFor(backend, lines, payer, form);
  // Whatever `priceFor` returns besides the price is kept in `reduction` and stored with the
  // question below.
  const { price, ...reduction } = charge;
  // This has to follow the pricing, because the check is told whether the question ends up free.
  requireAvailableDoctor(backend, doctorId, { ...priced, isFree: !price });
  if (price) requirePayments(backend);
  const videoMeetingDetails = form.isVideoMeeting
    ? freeSlot(backend, doctorId, form.videoMeetingDetails)
    : undefined;

  // The id is needed before the insert: it names the folder of the files, and a first question is
  // its own `baseId`.
  const _id = newId();
  // A second opinion takes over the contents recorded in the original. Its files aren't moved,
  // since they are no longer in the patient's temporary folder.
  const attached = pick(original ?? orderedBy(priced), extraContents);
  // Tests what the client sent, not `form.isFreeClarification`, which is also true when the doctor
  // merely answers for free.
  if (!original && sent.isFreeClarification) {
    attached.medicalImagistics = imagingAnew(paidQuestion(backend, parent!), sent.medicalImagistics);
  }
  if (!original) moveToQuestionFolder(backend, owner._id, _id, attached);
  // The later keys replace those of `requested`. A first question has index 0, its follow-up 1,
  // and a follow-up to that one 2, all with the same `baseId`. `isFree` is taken from the bill of
  // the lines alone, not from the charged price, so the two can disagree.
  const question = backend.questions.insert({
    ...requested,
    _id,
    baseId: parent?.baseId ?? _id,
    index: parent ? (parent.index ?? 0) + 1 : 0,
    parentId: parent?._id,
    preference: isPseudoDoctor(doctorId) ? form.preference : undefined,
    advertisedResponseTime: advertisedResponseTime(backend, doctorId, form.preference),
    description: form.description,
    patientDetails: { ...requested.patientDetails, veterinary: form.veterinary },
    ...attached,
    ...reduction,
    type: {
      ...questionType(priced, pricing, {
        price,
        onPlatform: paidByPlatform(charge),
        isFree: !calculateBill(lines).price,
        interpretationFee: interpretationFee(attached),
      }),
      duplicateQuestionId: original && originalId(original),
    },
    isFreeClarification: form.isFreeClarification || undefined,
    isVideoMeeting: form.isVideoMeeting || undefined,
    videoMeetingDetails,
  });
  keepPhone(backend, owner, form.phoneNumber);
  return question;
}

/** Returns the doctor who gets the question, and whether it is a clarification that a doctor asked for. */
function receiverOf({ users }: Backend, chosen: string, parent: Question | undefined, sent: CheckedForm) {
  // If the doctor answers for free, the client doesn't set `isFreeClarification`.
  const isAnyFree = !sent.isVideoMeeting && !!users.get(chosen)?.doctorProfile?.freeAnswer;
  // A follow-up to a doctor who answers for free counts as a clarification only while the parent
  // awaits one. Otherwise it stays an ordinary follow-up.
  const isFreeClarification = sent.isFreeClarification || (isAnyFree && awaitsClarification(parent));
  const doctorId = isFreeClarification && parent ? doctorToAsk(parent)! : chosen;
  return { doctorId, isFreeClarification };
}

/**
 * A second opinion repeats the options of the original order and an ordinary question keeps the
 * sent ones. A free clarification gets every option switched off except pictures, whatever the
 * client sent.
 */
function optionsOf(sent: CheckedForm, original: Question | undefined): Record<ExtraOption, boolean> {
  if (original) return pick(orderedAgain(original), extraOptions);
  if (!sent.isFreeClarification) return pick(sent, extraOptions);
  const isPicture = (option: ExtraOption) => option === Extras.images.option;
  return Object.fromEntries(extraOptions.map((option) => [option, isPicture(option)])) as ReturnType<
    typeof optionsOf
  >;
}

/**
 * Fills in a missing phone number in the patient's profile. An existing number is kept, and an
 * invalid one is ignored without an error, as the question is already saved by then.
 */
function keepPhone({ users }: Backend, { _id, patientProfile }: User, phone: string | undefined): void {
  if (!phone || !patientProfile || patientProfile.phone) return;
  if (isPhone(phone)) users.update(_id, { patientProfile: { ...patientProfile, phone } });
}

/**
 * An unknown id and another patient's question are refused in the same way, because the owner of a
 * missing record is undefined and so differs from the user's id.
 */
function copiedQuestion(
  backend: Backend,
  owner: User,
  doctorId: string,
  { duplicateQuestionId }: CheckedForm,
) {
  if (!duplicateQuestionId) return undefined;
  const original = backend.questions.get(duplicateQuestionId);
  if (original?.owner !== owner._id) throw refused();
  requireNoAwaitedResult(backend, original);
  return withFees(backend, doctorId, original);
}
