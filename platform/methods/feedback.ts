/*
 * Lets patients rate an answer and write about it, administrators decide on that feedback, and
 * doctors publish it or turn it into a picture. The feedback is part of the answer in the question
 * record and is found by question id and answer index. Methods that change it first get the answer
 * from a helper that also checks the caller's rights, then hand a partial change to
 * changeFeedback. The usual order is rating, text, approval, then display or picture; a changed
 * rating or a newly sent text clears the approval, so the decision has to be made again.
 */
import type { FeedbackMethods } from '../../model/contract/feedback';
import { isEqual } from '../../model/ddp/ejson';
import { PlatformError } from '../../model/ddp/messages';
import type { AnswerFeedback, QuestionAnswer } from '../../model/records/question';
import { doctorName } from '../../model/rules/doctor-title';
import { newId } from '../../model/rules/new-id';
import { DiscountType } from '../../model/tables/codes';
import { DAY } from '../../model/tables/durations';
import { RequestContext, Handlers, isAdmin, notAllowed, requireRole, requireUser } from '../ddp/handlers';
import { personName, text } from '../ddp/shapes';
import { notifyAboutQuestion } from '../notifications/notify';
import { codesOf } from '../questions/codes';
import { changeFeedback } from '../questions/feedback';
import { drawTestimonial } from '../questions/testimonial-picture';

/**
 * Applies to the text sent by patients: 500 characters pass and 501 are refused.
 */
const MAX_TEXT_LENGTH = 500;
const DAYS_TO_DECIDE = 90;

/**
 * Made once here because userFeedbackText has a parameter named text, which hides the imported
 * function.
 */
const textOf = text();

/** Returns an answer to the caller's own question. Throws if there is none. */
function answerToOwn(call: RequestContext, questionId: string, answerIndex: number): QuestionAnswer {
  // An unknown question gives an empty object, so it ends in the same refusal as a missing answer
  // or another patient's question.
  const { owner, answers } = call.questions.get(questionId) ?? {};
  const answer = answers?.[answerIndex];
  if (!answer || owner !== requireUser(call)._id) throw notAllowed();
  return answer;
}

/** Returns the answer. Throws for callers who are neither its author nor an administrator. */
function ownAnswer(call: RequestContext, questionId: string, answerIndex: number): QuestionAnswer {
  const answer = call.questions.get(questionId)?.answers?.[answerIndex];
  if (!answer || (answer.doctorId !== requireUser(call)._id && !isAdmin(call))) throw notAllowed();
  return answer;
}

/** Returns the feedback for an administrator to review. Throws if the patient hasn't rated the answer. */
function feedbackOn(call: RequestContext, questionId: string, answerIndex: number): AnswerFeedback {
  requireRole(call, 'admin');
  // An unknown question, a wrong index and an unrated answer all end in the 400 below.
  const { feedback } = call.questions.get(questionId)?.answers?.[answerIndex] ?? {};
  if (!feedback) throw new PlatformError(400, 'Pacientul nu a evaluat răspunsul.');
  return feedback;
}

/** Approves a patient's feedback, or withdraws the approval. Returns true only for a new approval. */
function approve(
  call: RequestContext,
  questionId: string,
  answerIndex: number,
  change: { approved: boolean } | { thumbApproved: boolean },
): boolean {
  const feedback = feedbackOn(call, questionId, answerIndex);
  // Merges the change into a copy and compares. Feedback with approved: true plus { approved: true
  // } is equal, so a repeated approval returns here, before the write and the notification.
  if (isEqual({ ...feedback, ...change }, feedback)) return false;
  changeFeedback(call, questionId, answerIndex, change);
  // Read after the change, so that the notification is built from the question as it is now
  // stored.
  const question = call.questions.get(questionId)!;
  // The change holds one flag, either approved or thumbApproved. It counts as a release when that
  // flag is true, so a withdrawal returns false and sends nothing.
  const isReleased = Object.values(change).every(Boolean);
  if (isReleased) notifyAboutQuestion(call, question, 'thanked', question.answers![answerIndex]!);
  return isReleased;
}

/** Returns the index of the caller's answer, or of the first answer if the caller hasn't answered. */
const drawnAnswer = (call: RequestContext, questionId: string): number => {
  const { _id } = requireUser(call);
  const { answers = [] } = call.questions.get(questionId) ?? {};
  // findIndex gives -1 when the caller has no answer here, and Math.max turns that into 0. An
  // administrator then works on the first answer, while ownAnswer refuses other callers because
  // they didn't write it.
  return Math.max(
    answers.findIndex(({ doctorId }) => doctorId === _id),
    0,
  );
};

/**
 * Storing and removing a picture must use the same key, so both build it here.
 */
const pictureKey = (questionId: string, name: string) => `pictures/questions/${questionId}/feedback/${name}`;

export const feedbackMethods = {
  userFeedbackThumbs(call, isUp, answerIndex, questionId, _last) {
    const { feedback } = answerToOwn(call, questionId, answerIndex);
    const thumbsUpOrDown = isUp ? 'up' : 'down';
    // Sending the same rating again must not clear an approval that was already given.
    if (feedback?.thumbsUpOrDown === thumbsUpOrDown) return;
    // The approvals were given for the old rating, so a change from 'up' to 'down' needs new
    // decisions on both the rating and the text.
    changeFeedback(call, questionId, answerIndex, {
      thumbsUpOrDown,
      thumbApproved: undefined,
      approved: undefined,
    });
  },
  userFeedbackText(call, text, nickname, answerIndex, questionId) {
    const { feedback } = answerToOwn(call, questionId, answerIndex);
    // The rating must exist before the text. The type is checked first because the length of a
    // value that isn't a string would mean nothing.
    if (typeof text !== 'string' || !text || text.length > MAX_TEXT_LENGTH || !feedback?.thumbsUpOrDown) {
      throw new PlatformError(400, 'The feedback is not valid');
    }
    // Clearing ignored brings the question back to getPositiveFeedbacks. thumbApproved stays as it
    // was, because the rating itself hasn't changed.
    changeFeedback(call, questionId, answerIndex, {
      userFeedbackText: textOf(text),
      nickname: personName()(nickname ?? ''),
      approved: undefined,
      ignored: undefined,
    });
  },

  // Decides on the text, while toggleThumbApproval decides on the rating. Both share approve, and
  // the sent value is turned into a strict boolean before it is compared and stored.
  approveFeedback: (call, questionId, isApproved, _doctorId, _title, answerIndex) =>
    approve(call, questionId, answerIndex, { approved: !!isApproved }),
  getPositiveFeedbacks(call) {
    requireRole(call, 'admin');
    const since = call.now().getTime() - DAYS_TO_DECIDE * DAY;
    const waiting = call.questions.find(({ answers }) => {
      // The first answer alone decides whether a question is listed.
      const { thumbsUpOrDown, userFeedbackText, approved, ignored, createdAt } = answers?.[0]?.feedback ?? {};
      const isDecided = approved || ignored;
      // Feedback without createdAt gives NaN, which is never greater than since, so it isn't
      // listed. The same holds for feedback older than 90 days.
      return thumbsUpOrDown === 'up' && userFeedbackText && !isDecided && Number(createdAt) > since;
    });
    // Sends just the fields chosen here, so the owner and the text of the answers are left out.
    return waiting.map(({ _id, title, answers }) => ({
      _id,
      title,
      answers: answers!.map(({ doctorId, feedback }) => ({ doctorId, feedback })),
    }));
  },
  ignoreFeedback(call, questionId, answerIndex) {
    // An approval has to be withdrawn before the feedback can be ignored, so a decision made in
    // the meantime isn't overturned.
    if (feedbackOn(call, questionId, answerIndex).approved) {
      throw new PlatformError(409, 'Feedback-ul a fost aprobat între timp.');
    }
    changeFeedback(call, questionId, answerIndex, { ignored: true });
  },
  updateFeedback(call, questionId, enchantedFeedbackText, nickname, answerIndex) {
    // The result isn't needed. The call refuses callers who aren't administrators and answers
    // without a rating.
    feedbackOn(call, questionId, answerIndex);
    changeFeedback(call, questionId, answerIndex, {
      enchantedFeedbackText: textOf(enchantedFeedbackText),
      nickname: textOf(nickname),
    });
  },
  toggleThumbApproval: (call, questionId, _doctorId, isApproved, answerIndex) =>
    approve(call, questionId, answerIndex, { thumbApproved: !!isApproved }),

  displayFeedbackInDoctorProfile(call, questionId, _doctorId, isShown, answerIndex) {
    const { feedback } = ownAnswer(call, questionId, answerIndex);
    // Holds for hiding as well as showing: a doctor can change the visibility only while the
    // feedback is approved.
    if (!feedback?.approved && !isAdmin(call)) throw notAllowed();
    changeFeedback(call, questionId, answerIndex, { visibleToAll: !!isShown });
  },
  async generateFeedbackImage(call, questionId) {
    const index = drawnAnswer(call, questionId);
    const { doctorId, feedback } = ownAnswer(call, questionId, index);
    // The corrected text wins. With || an empty correction falls back to the patient's own words,
    // which ?? would not do.
    const text = feedback?.enchantedFeedbackText || feedback?.userFeedbackText;
    if (!text || !(feedback?.approved || isAdmin(call))) throw notAllowed();
    const bytes = await drawTestimonial({
      text,
      nickname: feedback?.nickname,
      doctor: doctorName(call.users.get(doctorId)?.doctorProfile),
      code: codesOf(call, doctorId, DiscountType.DOCTOR)[0]?.code,
    });
    const name = `${newId()}.png`;
    // The file is stored before its name is saved, so the feedback doesn't point to a picture that
    // isn't there yet. If drawing fails, neither step runs.
    call.files.put(pictureKey(questionId, name), { type: 'image/png', bytes });
    changeFeedback(call, questionId, index, { feedbackImage: name });
    return name;
  },
  deleteFeedbackImage(call, questionId) {
    const index = drawnAnswer(call, questionId);
    // The name must be read before it is cleared below, because it is needed to find the file.
    // Without a picture no file is removed.
    const name = ownAnswer(call, questionId, index).feedback?.feedbackImage;
    if (name) call.files.remove(pictureKey(questionId, name));
    changeFeedback(call, questionId, index, { feedbackImage: undefined });
  },
} satisfies Handlers<FeedbackMethods>;
