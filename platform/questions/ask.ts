import type { DoctorProfile, VirtualPracticeSettings } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { newId } from '../../model/rules/new-id';
import { isDoctorOf } from '../../model/rules/question-doctors';
import { Asked, PricedForm, questionPrice } from '../../model/rules/question-price';
import { secondOpinionLines } from '../../model/rules/second-opinion-price';
import { FlagTypes } from '../../model/tables/feature-flags';
import { COMPLEX_CHAR_COUNT_LIMIT, SIMPLE_CHAR_COUNT_LIMIT } from '../../model/tables/limits';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '../../model/tables/pseudo-doctors';
import { DoctorCategories } from '../../model/tables/specialties';
import { userEnvironment } from '../accounts/user-env';
import type { Backend } from '../backend';
import { isOn } from '../data/flags';
import { refused } from '../ddp/shapes';
import { keepAttachments } from './attachments';
import { lowered } from './discounts';
import { interpretationsOf, storedImaging, storedTest } from './interpretations';
import { CheckedForm, questionForm } from './question-form';
import { requirePayments } from './payment';
import { questionType } from './question-type';
import { freeSlot } from './slots';

export interface QuestionRequest {
  /** As the client sent it. */
  form: unknown;
  /** A doctor's user id or a pseudo-doctor's. */
  doctorId: string;
  parentId?: string | null;
  /** Acquisition tags, joined by commas. */
  source?: string | null;
  userEnv: unknown;
}

const pseudoDoctorIds = [autoDoctor, dynamicDoctor, interpretMedicalTestDoctor].map(({ _id }) => _id);

/** The doctor's profile; a pseudo-doctor has none. */
export function askedDoctor({ users }: Backend, doctorId: string): DoctorProfile | undefined {
  if (pseudoDoctorIds.includes(doctorId)) return undefined;
  const { doctorProfile } = users.get(doctorId) ?? {};
  if (!doctorProfile?.verified) throw refused();
  return doctorProfile;
}

/** The question that the patient follows up: the own thread's last one, once it has been dealt with. */
function followedQuestion(
  { questions }: Backend,
  owner: User,
  { parentId, doctorId }: QuestionRequest,
): Question | undefined {
  if (!parentId) return undefined;
  const parent = questions.get(parentId);
  const isDone = parent?.answers?.length || parent?.noAnswerNeeded;
  const isTheirs = parent?.owner === owner._id && !parent.childId;
  if (!isDone || !isTheirs) throw refused();
  if (parent.chosenDoctor !== doctorId && !isDoctorOf(parent, doctorId)) throw refused();
  return parent;
}

/** The doctor's practice, if the question is asked there. A thread stays where it began. */
function practiceOf(
  doctor: DoctorProfile | undefined,
  parent: Question | undefined,
  isAskedThere: boolean,
): VirtualPracticeSettings | undefined {
  const practice = doctor?.virtualPractice;
  if (parent ? !parent.type?.isForVirtualPractice : !isAskedThere) return undefined;
  if (!practice?.enabled || (!parent && !practice.status)) throw refused();
  return practice;
}

/**
 * Stores a patient's question, which is then to be paid. What it costs is reckoned here, from the platform's own
 * records: the form only says what the patient has chosen. A question is stored whole, or refused and not at all.
 */
export function askQuestion(backend: Backend, owner: User, request: QuestionRequest): Question {
  const { doctorId, source } = request;
  const form = questionForm(request.form);
  const userEnv = userEnvironment(request.userEnv);
  const doctor = askedDoctor(backend, doctorId);
  const parent = followedQuestion(backend, owner, request);
  const practice = practiceOf(doctor, parent, form.isVirtualPractice);
  const limit = form.extendedChars ? COMPLEX_CHAR_COUNT_LIMIT : SIMPLE_CHAR_COUNT_LIMIT;
  if (form.description.length > limit) throw refused();
  if (form.isFreeClarification && !parent?.answers?.[0]?.freeClarificationRequired) throw refused();
  if (doctorId === dynamicDoctor._id && !DoctorCategories.includes(form.preference ?? '')) throw refused();

  const priced: PricedForm = {
    ...form,
    ...interpretationsOf(backend, doctorId, form),
    isFollowUp: !!parent,
    isVirtualPractice: !!practice,
  };
  const now = backend.now();
  const asked: Asked = {
    doctorId,
    doctor,
    patient: owner.patientProfile,
    parent,
    conversationsExpire: isOn(backend, FlagTypes.SCHEDULED_EVENTS),
    now,
  };
  const original = copiedQuestion(backend, owner, form);
  const fullPrice = original ? secondOpinionPrice(original, doctor) : questionPrice(priced, asked);
  const { price, ...reduction } = lowered(backend, fullPrice, owner, {
    ...form,
    isFollowUp: !!parent,
    practice,
  });
  if (price) requirePayments(backend);
  const videoMeetingDetails = form.isVideoMeeting
    ? freeSlot(backend, doctorId, form.videoMeetingDetails)
    : undefined;

  const _id = newId();
  const attached = original ? attachmentsOf(original) : attachmentsIn(form, priced);
  if (!original) keepAttachments(backend, owner._id, _id, attached);
  const question = backend.questions.insert({
    _id,
    baseId: parent?.baseId ?? _id,
    index: parent ? (parent.index ?? 0) + 1 : 0,
    parentId: parent?._id,
    owner: owner._id,
    chosenDoctor: doctorId,
    preference: doctorId === dynamicDoctor._id ? form.preference : undefined,
    createdAt: now,
    updatedAt: now,
    title: form.title,
    description: form.description,
    patientDetails: patientDetails(form),
    ...attached,
    ...reduction,
    type: {
      ...questionType(priced, asked, { price, isFree: !fullPrice }),
      // The files of a copy's copy still lie with the first question.
      duplicateQuestionId: original && (original.type?.duplicateQuestionId ?? original._id),
    },
    isFreeClarification: form.isFreeClarification || undefined,
    isVideoMeeting: form.isVideoMeeting || undefined,
    videoMeetingDetails,
    source: source ?? undefined,
    userSource: owner.userSource,
    userEnv,
    assignedDoctors: [],
    answers: [],
    transactions: [{ errorCode: MobilpayErrorCode.PENDING, updatedAt: now }],
  });
  if (parent) backend.questions.update(parent._id, { childId: _id });
  return question;
}

const patientDetails = ({ nickname, age, gender, city, emotionalState, veterinary }: CheckedForm) => ({
  ...{ nickname, age, gender, city, emotionalState, veterinary },
});

type Attached = Pick<Question, 'files' | 'video' | 'medicalTests' | 'medicalImagistics'>;

const attachmentsOf = ({ files, video, medicalTests, medicalImagistics }: Question): Attached => ({
  ...{ files, video, medicalTests, medicalImagistics },
});

/** What the patient has unticked again stays out. */
const attachmentsIn = (form: CheckedForm, { medicalTests, medicalImagistics }: PricedForm): Attached => ({
  files: form.attachImage || form.isFreeClarification ? form.files : [],
  video: form.attachVideo ? form.video : undefined,
  medicalTests: medicalTests.map(storedTest),
  medicalImagistics: medicalImagistics.map(storedImaging),
});

/** For a second opinion the own question is asked once more, with its attachments. */
function copiedQuestion({ questions }: Backend, owner: User, { duplicateQuestionId }: CheckedForm) {
  if (!duplicateQuestionId) return undefined;
  const original = questions.get(duplicateQuestionId);
  if (original?.owner !== owner._id) throw refused();
  return original;
}

const secondOpinionPrice = (original: Question, doctor: DoctorProfile | undefined): number => {
  if (!doctor) throw refused();
  return secondOpinionLines(original, doctor).reduce((total, { price }) => total + price, 0);
};
