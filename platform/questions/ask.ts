import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { awaitsClarification } from '../../model/rules/listed-questions';
import { newId } from '../../model/rules/new-id';
import { reckon } from '../../model/rules/order';
import {
  Asked,
  hasFreeCharacters,
  hasFreePriority,
  PricedForm,
  questionLines,
  secondOpinionLines,
} from '../../model/rules/order-lines';
import { pick } from '../../model/rules/pick';
import { doctorsToAsk, isPseudoDoctor } from '../../model/rules/question-doctors';
import { FlagTypes } from '../../model/tables/feature-flags';
import { COMPLEX_CHAR_COUNT_LIMIT, PhoneRegex, SIMPLE_CHAR_COUNT_LIMIT } from '../../model/tables/limits';
import { dynamicDoctor } from '../../model/tables/pseudo-doctors';
import { DoctorCategories } from '../../model/tables/specialties';
import type { Backend } from '../backend';
import { isOn } from '../data/flags';
import { refused } from '../ddp/shapes';
import { keepAttachments } from './attachments';
import { paidByPlatform, priceFor } from './discounts';
import {
  copiedInterpretationFee,
  imagingAnew,
  interpretationFee,
  interpretationsOf,
  storedImaging,
  storedTest,
} from './interpretations';
import { requireNoAwaitedResult, requirePayments } from './payment';
import { CheckedForm, questionForm } from './question-form';
import { questionType } from './question-type';
import {
  advertisedResponseTime,
  followedQuestion,
  practiceOf,
  QuestionRequest,
  requestedBy,
  requireDoctor,
} from './request';
import { freeSlot } from './slots';
import { paidQuestion } from './thread';

/**
 * Stores a patient's question, which is then to be paid. What it costs is reckoned here, from the platform's own
 * records: the form only says what the patient has chosen. A question is stored whole, or refused and not at all.
 */
export function askQuestion(backend: Backend, owner: User, request: QuestionRequest): Question {
  const sent = questionForm(request.form);
  const parent = followedQuestion(backend, owner, request);
  const original = copiedQuestion(backend, owner, sent);
  // Of a doctor who answers free of charge by now, patients ask it as any follow-up.
  const isFreeClarification =
    sent.isFreeClarification ||
    (!sent.isVideoMeeting &&
      !!backend.users.get(request.doctorId)?.doctorProfile?.freeAnswer &&
      awaitsClarification(parent));
  // The question may have gone to a colleague while the patient was writing.
  const doctorId = isFreeClarification && parent ? doctorsToAsk(parent)[0]! : request.doctorId;
  const doctor = backend.users.get(doctorId)?.doctorProfile;
  const form = {
    ...sent,
    ...includedExtras(sent, { patient: owner.patientProfile, now: backend.now() }, original),
    preference: parent?.preference ?? sent.preference,
    isFreeClarification,
  };
  const requested = requestedBy(backend, owner, { ...request, doctorId }, form);
  const practice = practiceOf(doctor, parent, form.isVirtualPractice);
  const limit = form.extendedChars ? COMPLEX_CHAR_COUNT_LIMIT : SIMPLE_CHAR_COUNT_LIMIT;
  if (form.description.length > limit) throw refused();
  if (!form.isVideoMeeting && !form.description.trim()) throw refused();
  if (form.isFreeClarification && !awaitsClarification(parent)) throw refused();
  // A meeting has a price of its own.
  if (form.isVideoMeeting && (form.isFreeClarification || form.duplicateQuestionId)) throw refused();
  if (doctorId === dynamicDoctor._id && !DoctorCategories.includes(form.preference ?? '')) throw refused();

  const priced: PricedForm = {
    ...form,
    ...interpretationsOf(backend, doctorId, form),
    isFollowUp: !!parent,
    isVirtualPractice: !!practice,
  };
  const asked: Asked = {
    doctorId,
    doctor,
    patient: owner.patientProfile,
    parent,
    conversationsExpire: isOn(backend, FlagTypes.SCHEDULED_EVENTS),
    now: requested.createdAt,
  };
  if (original && !doctor) throw refused();
  const lines = original ? secondOpinionLines(original, doctor!) : questionLines(priced, asked);
  const payer = { userId: owner._id, doctorId, isFollowUp: !!parent, practiceDoctor: practice && doctor };
  const bill = priceFor(backend, lines, payer, form);
  const { price, ...reduction } = bill;
  requireDoctor(
    { doctorId, doctor },
    {
      isVirtualPractice: !!practice,
      isVideoMeeting: form.isVideoMeeting,
      isFree: !price,
      isFreeClarification: form.isFreeClarification,
    },
  );
  if (price) requirePayments(backend);
  const videoMeetingDetails = form.isVideoMeeting
    ? freeSlot(backend, doctorId, form.videoMeetingDetails)
    : undefined;

  const _id = newId();
  const attached: Attached = original
    ? pick(original, ['files', 'video', 'medicalTests', 'medicalImagistics'])
    : attachmentsIn(form, priced);
  if (!original && sent.isFreeClarification) {
    attached.medicalImagistics = imagingAnew(paidQuestion(backend, parent!), sent.medicalImagistics);
  }
  if (!original) keepAttachments(backend, owner._id, _id, attached);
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
      ...questionType(priced, asked, {
        price,
        onPlatform: paidByPlatform(bill),
        isFree: !reckon(lines).price,
        interpretationFee: original
          ? copiedInterpretationFee(backend, doctorId, original)
          : interpretationFee(priced),
      }),
      // The files of a copy's copy still lie with the first question.
      duplicateQuestionId: original && (original.type?.duplicateQuestionId ?? original._id),
    },
    isFreeClarification: form.isFreeClarification || undefined,
    isVideoMeeting: form.isVideoMeeting || undefined,
    videoMeetingDetails,
  });
  keepPhone(backend, owner, form.phoneNumber);
  return question;
}

/**
 * What a question can have that isn't priced by its form: a second opinion the extras of the first question, which are
 * paid for once more, and a clarification those that its patient has for free.
 */
function includedExtras(
  { priority, extendedChars, isFreeClarification }: CheckedForm,
  account: Pick<Asked, 'patient' | 'now'>,
  original: Question | undefined,
): Partial<CheckedForm> {
  if (original) return { priority: !!original.type?.priority, extendedChars: !!original.type?.extendedChars };
  if (!isFreeClarification) return {};
  return {
    priority: priority && hasFreePriority(account),
    extendedChars: extendedChars && hasFreeCharacters(account),
    attachVideo: false,
    medicalTestsInterpretation: false,
    medicalImagisticsInterpretation: false,
  };
}

/** The number of a first video meeting is where the platform reaches the patient from then on. */
function keepPhone({ users }: Backend, { _id, patientProfile }: User, phone: string | undefined): void {
  if (!phone || !patientProfile || patientProfile.phone) return;
  if (new RegExp(PhoneRegex).test(phone)) users.update(_id, { patientProfile: { ...patientProfile, phone } });
}

type Attached = Pick<Question, 'files' | 'video' | 'medicalTests' | 'medicalImagistics'>;

/** What the patient has unticked again stays out. */
const attachmentsIn = (form: CheckedForm, { medicalTests, medicalImagistics }: PricedForm): Attached => ({
  files: form.attachImage || form.isFreeClarification ? form.files : [],
  video: form.attachVideo ? form.video : undefined,
  medicalTests: medicalTests.map(storedTest),
  medicalImagistics: medicalImagistics.map(storedImaging),
});

/** For a second opinion the own question is asked once more, with its attachments. */
function copiedQuestion(backend: Backend, owner: User, { duplicateQuestionId }: CheckedForm) {
  if (!duplicateQuestionId) return undefined;
  const original = backend.questions.get(duplicateQuestionId);
  if (original?.owner !== owner._id) throw refused();
  requireNoAwaitedResult(backend, original);
  return original;
}
