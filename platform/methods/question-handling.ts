import type { GroupsAssignedInfo, QuestionHandlingMethods } from '../../model/contract/question-handling';
import { PlatformError } from '../../model/ddp/messages';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { callOf } from '../../model/rules/calls';
import { awaitedDoctors, awaitsAnswer } from '../../model/rules/awaited-answers';
import { paymentIsRefunded, paymentIsSuccessful } from '../../model/rules/payments';
import { pick } from '../../model/rules/pick';
import { lacksDoctor } from '../../model/rules/question-doctors';
import { promisedTime } from '../../model/rules/response-time';
import { awaitedTransfer } from '../../model/rules/withdrawals';
import { HOUR } from '../../model/tables/durations';
import { settings } from '../../model/tables/limits';
import { MAX_DOCTOR_FEE } from '../../model/tables/prices';
import { dynamicDoctor } from '../../model/tables/pseudo-doctors';
import { settingsNamed } from '../data/settings';
import { RequestContext, forAdministrators, Handlers, notAllowed } from '../ddp/handlers';
import { date, record, leiAmount, text } from '../ddp/shapes';
import { isActiveDoctor, requireDoctorProfile } from '../doctors/doctor-profile';
import { feeIsWithdrawn } from '../doctors/fees';
import { doctorWithTasks } from '../doctors/outlines';
import { notifyAboutQuestion } from '../notifications/notify';
import { assignDoctors, unassignDoctor } from '../questions/assignment';
import { markAsPaid, refundPayment, requireNoUnansweredPayment } from '../questions/payment';
import { callIsDeserted, lacksTimes, moveMeeting } from '../questions/calls';
import { deleteQuestion, endQuestion } from '../questions/endings';
import { openClarification, paidQuestion } from '../questions/thread';
import { nextGroupEvent } from '../scheduled-events/schedule';

function existing({ questions }: RequestContext, questionId: string): Question {
  const question = questions.get(questionId);
  if (!question) throw new PlatformError(404, 'Întrebarea nu mai există.');
  return question;
}

function isOverdue(question: Question, now: Date): boolean {
  const { answers, transactions, createdAt, isVideoMeeting } = question;
  const since = transactions?.[0]?.updatedAt ?? createdAt;
  if (!since || answers?.length || isVideoMeeting || !paymentIsSuccessful(question)) return false;
  return now.getTime() - since.getTime() > promisedTime(question).maxHours * HOUR;
}

/** True if administrators have to find a doctor or a new time, for example because nobody accepts the question. */
function needsDoctor(call: RequestContext, question: Question): boolean {
  if (callIsDeserted(call, question)) return true;
  if (!awaitsAnswer(question)) return lacksTimes(call, question);
  if (lacksDoctor(question)) return true;
  if (nextGroupEvent(call, question._id)) return false;
  const isHeld = awaitedDoctors(question).some((doctorId) => isActiveDoctor(call, doctorId));
  return !isHeld || (!question.acceptedBy && isOverdue(question, call.now()));
}

/** Closes or deletes a question. A patient who still waits for an answer is notified. */
function close(
  call: RequestContext,
  question: Question,
  end: (call: RequestContext, question: Question) => void,
): void {
  const isHeld = callOf(question, call.now())?.stage === 'held';
  const isAwaited = (awaitsAnswer(question) && !isHeld) || !!openClarification(call, question);
  const paid = paidQuestion(call, question);
  end(call, question);
  if (isAwaited) notifyAboutQuestion(call, paid, 'endedUnanswered');
}

const hasAskedForFees = (profile: DoctorProfile): boolean => !!awaitedTransfer(profile);
const hasDocumentsToVerify = ({ documents = {} }: DoctorProfile): boolean =>
  Object.values(documents).some((document) => document?.fileId && !document.verified);
const lacksCardDetails = ({ documents, identityCard }: DoctorProfile): boolean =>
  !!documents?.['identityCard']?.fileId && !identityCard?.cnp;

const interval = record({ startingTime: date, endingTime: date });
const slot = record({ date, interval });

export const questionHandlingMethods = forAdministrators({
  tasks(call) {
    const { questions, users } = call;
    const doctors = (belongs: (profile: DoctorProfile) => boolean) =>
      users.find(({ doctorProfile }: User) => doctorProfile && belongs(doctorProfile)).map(doctorWithTasks);
    return {
      taskQuestions: questions
        .find((question) => needsDoctor(call, question))
        .sort((a, b) => Number(a.createdAt) - Number(b.createdAt))
        .map((question) =>
          pick(question, [
            '_id',
            'title',
            'isFreeClarification',
            'type',
            'createdAt',
            'assignedDoctors',
            'answers',
          ]),
        ),
      taskDoctors: doctors(hasAskedForFees),
      unverifiedDoctors: doctors(hasDocumentsToVerify),
      identityCards: doctors(lacksCardDetails),
    };
  },
  getQuestionsGroupsAssignedInfo(call, questionIds) {
    const { categories } = settingsNamed(call, settings.DYNAMIC_DOCTORS_GROUPS) ?? {};
    const infoOf = ({ _id, preference = '' }: Question): GroupsAssignedInfo => ({
      numberOfGroups: categories?.[preference]?.groups.length ?? 0,
      eventId: nextGroupEvent(call, _id)?._id,
    });
    const dynamic = call.questions.find(
      ({ _id, chosenDoctor }) => chosenDoctor === dynamicDoctor._id && questionIds.includes(_id),
    );
    return Object.fromEntries(dynamic.map((question) => [question._id, infoOf(question)]));
  },

  assignDoctorToQuestion(call, doctorId, questionId) {
    requireDoctorProfile(call, doctorId);
    assignDoctors(call, existing(call, questionId)._id, [doctorId]);
  },
  unassignDoctorFromQuestion: (call, doctorId, questionId) => unassignDoctor(call, questionId, doctorId),
  updateQuestionDoctorFee(call, questionId, fee) {
    const question = existing(call, questionId);
    if (paymentIsRefunded(question)) throw new PlatformError(400, 'Plata întrebării a fost restituită.');
    if (feeIsWithdrawn(call, question)) throw new PlatformError(400, 'Onorariul a fost deja retras.');
    const doctorFee = leiAmount(0, MAX_DOCTOR_FEE)(fee);
    call.questions.update(questionId, { type: { ...question.type, doctorFee, hasFinalFee: true } });
  },
  updateVideoMeetingTimeSlotInterval(call, questionId, details, _ownerId, doctorId) {
    moveMeeting(call, existing(call, questionId), doctorId, slot(details));
  },

  updateQuestionNote(call, questionId, content) {
    call.questions.update(existing(call, questionId)._id, {
      note: { content: text()(content ?? ''), updatedAt: call.now() },
    });
  },
  addImageByAdmin(call, questionId, _field, uuid, type) {
    const { type: kind } = existing(call, questionId);
    const key = `questions/${questionId}/${uuid}`;
    if (!call.files.get(key)) throw notAllowed();
    // The files of a second opinion are in the folder of the original question.
    if (kind?.duplicateQuestionId) call.files.move(key, `questions/${kind.duplicateQuestionId}/${uuid}`);
    call.questions.update(questionId, ({ files = [] }) => ({
      files: [...files, { uuid, type: text()(type), admin: true }],
    }));
  },

  markQuestionAsEnded(call, questionId) {
    const question = existing(call, questionId);
    if (question.answers?.length) throw new PlatformError(409, 'Întrebarea a primit răspuns între timp.');
    close(call, question, endQuestion);
  },
  enchantQuestion: (call, questionId, _chosenDoctor) => markAsPaid(call, existing(call, questionId)),
  refundQuestion: (call, questionId) => refundPayment(call, existing(call, questionId)),
  deleteQuestion(call, questionId) {
    const question = existing(call, questionId);
    requireNoUnansweredPayment(call, question);
    close(call, question, deleteQuestion);
  },
} satisfies Handlers<QuestionHandlingMethods>);
