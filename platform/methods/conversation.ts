/*
 * Handles what patients and doctors do inside one conversation: editing, accepting, answering,
 * marking as seen, paying again and agreeing on a time. Each change first establishes who is
 * calling, through ownQuestion or ownOpen for the patient and through the doctor role for the
 * other side, and then cleans the input before anything is stored. Answers, calls and slots have
 * their own modules, which get a checked caller and do the rest. Handlers share no state except
 * the records reached through the call.
 */
import type { OpenConversationMethods } from '../../model/contract/conversation';
import { PlatformError } from '../../model/ddp/messages';
import type { Question, QuestionAnswer, QuestionFile } from '../../model/records/question';
import { isBlankLetter } from '../../model/rules/medical-letter';
import { longestText } from '../../model/rules/price-lines';
import { isOpen, paymentIsSuccessful } from '../../model/rules/payments';
import { isDoctorOf } from '../../model/rules/question-doctors';
import { Extras } from '../../model/tables/extras';
import { settings, TITLE_MAX_CHARS } from '../../model/tables/limits';
import { ANSWER_MAX_CHARS, MAX_ATTACHMENTS } from '../../model/tables/question-kinds';
import { settingsNamed } from '../data/settings';
import { RequestContext, Handlers, notAllowed, requireRole, requireUser } from '../ddp/handlers';
import { filledText, refused, text } from '../ddp/shapes';
import { notifyAboutQuestion } from '../notifications/notify';
import { acceptQuestion, answerQuestion } from '../questions/answers';
import { agreeOnTime, proposeTimes } from '../questions/calls';
import { proposedTimes } from '../questions/proposed-times';
import { restorePayment } from '../questions/payment';
import { freeSlot } from '../questions/slots';

/**
 * A question that doesn't exist has no owner to match, so it is refused in the same way as
 * somebody else's. The caller can't tell the two apart.
 */
function ownQuestion(call: RequestContext, questionId: string): Question {
  const question = call.questions.get(questionId);
  if (question?.owner !== requireUser(call)._id) throw notAllowed();
  return question;
}

/** Returns the caller's own question. Throws if the question is already answered or closed. */
function ownOpen(call: RequestContext, questionId: string): Question {
  const question = ownQuestion(call, questionId);
  if (!isOpen(question)) {
    // A question can be closed without an answer, so the message depends on whether there is one.
    const hasAnswer = question.answers?.length;
    throw new PlatformError(409, hasAnswer ? 'Doctorul a răspuns între timp.' : 'Întrebarea este încheiată.');
  }
  return question;
}

/**
 * Merges the change into the answer at this index and keeps its other fields. The new list is
 * computed from the answers that update hands over, not from a copy read earlier. An index outside
 * the list changes nothing.
 */
const changeAnswer = (
  call: RequestContext,
  questionId: string,
  index: number,
  change: Partial<QuestionAnswer>,
) =>
  call.questions.update(questionId, ({ answers = [] }) => ({
    answers: answers.map((answer, at) => (at === index ? { ...answer, ...change } : answer)),
  }));

/**
 * Keeps only files that are stored in the folder of this question, and drops other names without
 * an error. Copying just uuid and type prevents a client from saving additional properties.
 */
const storedFiles = ({ files }: RequestContext, questionId: string, named: QuestionFile[]): QuestionFile[] =>
  named
    .filter(({ uuid }) => files.get(`questions/${questionId}/${uuid}`))
    .map(({ uuid, type }) => ({ uuid, type }));

/**
 * Text that is empty or too long fails in filledText. The second check catches a medical letter
 * that has text but was not filled in.
 */
function answerOf(value: unknown): string {
  const answer = filledText(ANSWER_MAX_CHARS)(value);
  if (isBlankLetter(answer)) throw new PlatformError(400, 'Scrisoarea medicală nu este completată.');
  return answer;
}

/** Returns the id of the calling doctor. Only verified doctors may answer patients. */
function answeringDoctor(call: RequestContext): string {
  const { _id, doctorProfile } = requireRole(call, 'doctor');
  if (!doctorProfile?.verified) throw notAllowed();
  return _id;
}

export const openConversationMethods = {
  markAnswerSeen(call, questionId, answerIndex) {
    ownQuestion(call, questionId);
    changeAnswer(call, questionId, answerIndex, { seen: true });
  },
  markQuestionSeenByDoctor(call, questionId) {
    const { _id: doctorId } = requireRole(call, 'doctor');
    const question = call.questions.get(questionId);
    if (!question || !isDoctorOf(question, doctorId)) throw notAllowed();
    const { seenByDoctorsArray = [] } = question;
    // Keeps the time when the doctor first saw the question. Later calls change nothing, so each
    // doctor is listed once.
    if (seenByDoctorsArray.some((seen) => seen.doctorId === doctorId)) return;
    call.questions.update(questionId, {
      seenByDoctorsArray: [...seenByDoctorsArray, { doctorId, seenAt: call.now() }],
    });
  },
  getDynamicQuestionsSettingsResponseTimeByCategory: (call, category) =>
    settingsNamed(call, settings.DYNAMIC_QUESTIONS_CATEGORIES)?.categories_response_time?.[category] ?? '',
  isQuestionPaid: ({ questions }, childId) => paymentIsSuccessful(questions.get(childId)),

  editQuestion(call, questionId, title, description, files) {
    const { isVideoMeeting, remoteConsultation, parentId, type = {}, ...stored } = ownOpen(call, questionId);
    // Keep what is stored about existing files, such as who added them.
    const known = (file: QuestionFile) => stored.files?.find(({ uuid }) => uuid === file.uuid);
    const account = { patient: call.user?.patientProfile, now: call.now() };
    // The limit depends on the kind of question and on the patient's profile at this moment, so it
    // is worked out anew for each edit.
    const most = longestText(type, type.isForVirtualPractice, account);
    // The description may be empty when the patient will talk to the doctor. Other questions need
    // some text.
    const corrected = (isVideoMeeting || remoteConsultation ? text(most) : filledText(most))(description);
    // Refuse additional pictures, which may cost extra. The price of a video meeting includes them.
    const room = Math.max(stored.files?.length ?? 0, isVideoMeeting ? MAX_ATTACHMENTS : 0);
    // A written question with two stored files has room for two. Either can be removed or
    // replaced, but a third is refused.
    if (files.length > room) throw refused();
    call.questions.update(questionId, {
      title: parentId ? stored.title : filledText(TITLE_MAX_CHARS)(title),
      description: corrected,
      type: { ...type, extendedChars: type.extendedChars || Extras.characters.isNeededFor(corrected) },
      files: files.flatMap((file) => known(file) ?? storedFiles(call, questionId, [file])),
      updatedAt: call.now(),
    });
  },
  updateQuestionVideoMeetingQuestions(call, questionId, _doctorId, details) {
    const question = ownOpen(call, questionId);
    if (!question.isVideoMeeting || paymentIsSuccessful(question)) throw notAllowed();
    // The doctor comes from the stored question and not from the argument, so a caller can't move
    // the meeting to another doctor's schedule. If the slot is not free, the call fails here and
    // the old time stays.
    const videoMeetingDetails = freeSlot(call, question.chosenDoctor!, details);
    call.questions.update(questionId, { videoMeetingDetails, updatedAt: call.now() });
  },

  restorePayment: (call, questionId, price, origin) =>
    restorePayment(call, ownQuestion(call, questionId), price, origin),

  acceptQuestion(call, questionId) {
    acceptQuestion(call, questionId, answeringDoctor(call));
  },
  answerQuestion(call, questionId, answer, freeClarificationRequired, imagesInClarifications, files) {
    answerQuestion(call, questionId, answeringDoctor(call), {
      answer: answerOf(answer),
      freeClarificationRequired: !!freeClarificationRequired,
      imagesInClarifications: !!freeClarificationRequired && !!imagesInClarifications,
      files: storedFiles(call, questionId, files),
    });
  },
  editAnswer(call, questionId, answerIndex, text, files, notify) {
    const { _id } = requireRole(call, 'doctor');
    const question = call.questions.get(questionId);
    // A missing question or index yields an empty object, so doctorId is undefined and the check
    // below refuses the call.
    const { doctorId, answer, files: sentFiles = [] } = question?.answers?.[answerIndex] ?? {};
    const changed = answerOf(text);
    // The patient may have read the answer already, so the new text must begin with the old one:
    // "Ceai." can become "Ceai. Și somn." but not "Cafea."
    if (!question || doctorId !== _id || !changed.startsWith(answer ?? '')) throw notAllowed();
    const isKept = (file: QuestionFile) => files.some(({ uuid }) => uuid === file.uuid);
    // Files follow the same rule as the text: more can be added, but those already sent must stay.
    if (!sentFiles.every(isKept)) throw notAllowed();
    // All sent files are kept at this point, so an equal count means that none were added.
    // Returning here avoids a new date and a needless notification.
    if (changed === answer && files.length === sentFiles.length) return;
    changeAnswer(call, questionId, answerIndex, {
      answer: changed,
      files: storedFiles(call, questionId, files),
      updatedAt: call.now(),
    });
    if (notify) notifyAboutQuestion(call, question, 'answerCompleted', { doctorId });
  },

  sendConsultationDatesToPatient(call, questionId, consultationDates) {
    const doctorId = answeringDoctor(call);
    const question = call.questions.get(questionId);
    if (!question) throw notAllowed();
    // The times are checked before proposeTimes runs, so one impossible time stops the whole
    // proposal.
    proposeTimes(call, question, doctorId, proposedTimes(consultationDates));
  },
  sendFinalConsultationDate: (call, questionId, chosen) =>
    agreeOnTime(call, ownQuestion(call, questionId), chosen),
} satisfies Handlers<OpenConversationMethods>;
