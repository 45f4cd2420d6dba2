/*
 * Answers questions about conversations and publishes the lists that clients subscribe to. Methods
 * return a result once, while publications name the records that a client should hold. What a
 * doctor sees of a thread can differ from what the patient sees, so records pass through
 * visibleQuestion or asDoctorsKnow where that matters.
 */
import type { ConversationMethods, ConversationPublications } from '../../model/contract/conversations';
import { doctorName } from '../../model/rules/doctor-title';
import { sortedBy, lastChangedFirst } from '../../model/rules/sort-order';
import { isDoctorOf, takesQuestions } from '../../model/rules/question-doctors';
import { matchesSearch } from '../../model/rules/word-search';
import { questionFilters, settings } from '../../model/tables/limits';
import { settingsNamed } from '../data/settings';
import { visibleQuestion } from '../data/visible';
import { RequestContext, Handlers, notAllowed, PublicationHandlers, requireRole } from '../ddp/handlers';
import { ownFee } from '../doctors/fees';
import { choosableDoctor } from '../doctors/outlines';
import { previewOf } from '../doctors/preview';
import { isListed, searchedTexts } from '../questions/listed';
import { slotIsFree } from '../questions/slots';
import { asDoctorsKnow } from '../questions/thread';

export const conversationMethods = {
  computeDoctorFeeForDynamicQuestion(call, questionId) {
    const { _id } = requireRole(call, 'doctor');
    const question = call.questions.get(questionId);
    if (!question || !isDoctorOf(question, _id)) throw notAllowed();
    return ownFee(call, question, _id);
  },
  // An existing account comes first. The preview kept for a deleted doctor is used only when there
  // is none.
  getDoctorUserPreview: ({ users, formerDoctors }, doctorId) =>
    previewOf(users.get(doctorId)) ?? formerDoctors.get(doctorId),
  // Returns the thread before the given index, oldest first: index 2 gives questions 0 and 1.
  // Those that the caller may not see are left out without an error.
  getPreviousQuestions: (call, baseId, index) =>
    call.questions
      .find((question) => question.baseId === baseId && question.index! < index)
      .sort((a, b) => a.index! - b.index!)
      .flatMap((question) => visibleQuestion(call, question) ?? []),
  getReferralSettings: (call) => settingsNamed(call, settings.REFERRAL_SETTINGS),
  timeSlotIsAvailable: (call, doctorId, details, exceptQuestionId) =>
    slotIsFree(call, doctorId, details, exceptQuestionId),
} satisfies Handlers<ConversationMethods>;

const nameOf = ({ users }: RequestContext, doctorId: string): string =>
  doctorName(users.get(doctorId)?.doctorProfile);

export const conversationPublications = {
  question: ({ questions }, questionId) => ({ questions: questions.find(({ _id }) => _id === questionId) }),
  questions(call, limit, filter, search) {
    const { userId } = call;
    // A visitor who isn't signed in gets an empty list instead of an error.
    if (!userId) return {};
    const isForPatients = filter === questionFilters.PATIENT;
    // For doctors, the filter judges the question as they know it, so a follow-up that isn't paid
    // and assigned to them doesn't move the thread. The record sent is still the stored question.
    const listed = call.questions
      .find((question) => isListed(isForPatients ? question : asDoctorsKnow(call, question), filter, userId))
      .filter((question) =>
        matchesSearch(
          searchedTexts(question, userId, (id) => nameOf(call, id)),
          search,
        ),
      );
    // The limit applies after searching and sorting, so it keeps the matches that changed last.
    return { questions: sortedBy(listed, lastChangedFirst).slice(0, limit) };
  },
  code: ({ codes }, text) => ({ codes: codes.find(({ code }) => code === text) }),
  invoice: ({ invoices }, questionId) => ({
    invoices: invoices.find(({ question }) => question === questionId),
  }),
  duplicateQuestionDoctors: ({ users }) => ({
    users: {
      records: users.find(({ doctorProfile }) => takesQuestions(doctorProfile) && !doctorProfile?.hidden),
      part: choosableDoctor,
    },
  }),
} satisfies PublicationHandlers<ConversationPublications>;
