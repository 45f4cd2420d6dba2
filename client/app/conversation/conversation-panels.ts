/*
 * Decides which parts of the conversation screen a user gets, as a pure function of the question,
 * the reader and some circumstances. `situationOf` first condenses these into one flat object of
 * facts, and each predicate in `panels` then reads only that object. `panelsOf` runs all the
 * predicates and returns the names of those that hold. The predicates are independent, so several
 * panels can show together, and two panels exclude each other only if their conditions do.
 */
import type { Question } from '@model/records/question';
import type { UserRole } from '@model/records/user';
import { standingProposal } from '@model/rules/calls';
import { awaitedDoctors, canAnswer, holderOf, isWaitingFor } from '@model/rules/awaited-answers';
import { isClosed, paymentIsSuccessful } from '@model/rules/payments';

/** The user who has the conversation open. */
export interface Reader {
  _id: string | null;
  role: UserRole | undefined;
  isVerified?: boolean;
}

export interface Circumstances {
  /** The feature flag that lets doctors request clarification before they answer. */
  clarifications?: boolean;
  /** The feature flag that lets patients send a copy of their question to another doctor. */
  duplicateQuestions?: boolean;
  /** The feature flag that lets doctors report a problem with a question. */
  patientReportProblem?: boolean;
  isFollowUpPaid?: boolean;
  isDoctorAway?: boolean;
}

/**
 * The derived facts come after the two spreads, so they win over a field of the same name. For a
 * doctor who is asked, exactly one of `isDeciding`, `isAnswering` and `awaitsVerification` is
 * true. `isTakenByOther` can only be true together with `isDeciding`.
 */
function situationOf(question: Question, reader: Reader, circumstances: Circumstances) {
  const { acceptedBy, answers = [], assignedDoctors = [] } = question;
  const isReader = ({ doctorId }: { doctorId: string }) => doctorId === reader._id;
  const hasWritten = answers.some(isReader);
  const isDoctor = reader.role === 'doctor';
  const isAsked = isDoctor && canAnswer(question, reader._id);
  // Without a user, `_id` is null, which doesn't equal an undefined `acceptedBy`, so a question
  // that nobody has accepted isn't attributed to the reader.
  const hasAccepted = acceptedBy === reader._id;
  return {
    ...question,
    ...circumstances,
    isPatient: reader.role === 'patient',
    isDoctor,
    isAnswered: answers.length > 0,
    isClosed: isClosed(question),
    isDeciding: isAsked && !hasAccepted,
    isAnswering: isAsked && hasAccepted && !!reader.isVerified,
    awaitsVerification: isAsked && hasAccepted && !reader.isVerified,
    // A follow-up doesn't mean that another doctor has taken the question.
    isTakenByOther:
      isAsked &&
      !hasAccepted &&
      (!!holderOf(question) || !isWaitingFor({ ...question, childId: undefined }, reader._id!)),
    /** True if the question was closed before this doctor answered. */
    isClosedForDoctor: isDoctor && assignedDoctors.some(isReader) && !hasWritten && isClosed(question),
    hasWritten,
    hasProposed: standingProposal(question)?.doctorId === reader._id && !awaitedDoctors(question).length,
    isPaid: paymentIsSuccessful(question),
  };
}
type Situation = ReturnType<typeof situationOf>;

/**
 * Shared by `paymentError` and `anotherDoctor`, so the offer of another doctor can't appear
 * without the payment panel.
 */
const mustPay = (now: Situation): boolean => now.isPatient && !now.isPaid && !now.isClosed;

const canBeCopied = (now: Situation): boolean =>
  now.isPatient &&
  !!now.duplicateQuestions &&
  !now.isVideoMeeting &&
  !now.remoteConsultation &&
  !now.parentId;

/**
 * The order of the keys is the order of the names in the result. `satisfies` checks the predicates
 * but keeps the exact keys, from which `ConversationPanel` is derived, so a new panel needs only a
 * new entry here.
 */
const panels = {
  questionEdit: (now) => now.isPatient && !now.isAnswered && !now.isClosed,
  answerEdit: (now) => now.hasWritten && !now.remoteConsultation && !now.isFollowUpPaid,

  awaitsVerification: (now) => now.awaitsVerification,
  takenByOther: (now) => now.isTakenByOther,
  closedForDoctor: (now) => now.isClosedForDoctor,
  acceptOrRefuse: (now) => now.isDeciding,
  consultationDates: (now) => now.isAnswering && !!now.remoteConsultation,
  otherConsultationDates: (now) => now.hasProposed && now.isPaid && !now.noAnswerNeeded,
  /** While the feature flag `clarifications` is on, consultation requests get no written answer. */
  composer: (now) => now.isAnswering && !(now.remoteConsultation && now.clarifications),
  clarificationChoice: (now) =>
    now.isAnswering &&
    !!now.clarifications &&
    !now.isVideoMeeting &&
    !now.remoteConsultation &&
    !now.parentId,

  paymentError: mustPay,
  anotherDoctor: (now) => mustPay(now) && !!now.isDoctorAway && canBeCopied(now),

  continuation: (now) => now.isPatient && !!now.childId,
  // A refund alone doesn't allow a follow-up to a first question. With a `parentId`, the refunded
  // question is itself a follow-up, and the patient may ask again.
  followUp: (now) =>
    now.isPatient &&
    !now.childId &&
    ((now.isAnswered && !now.remoteConsultation) || !!now.noAnswerNeeded || (!!now.parentId && now.isClosed)),
  secondOpinion: (now) => now.isPaid && canBeCopied(now),
  support: (now) => now.isPatient,
  problemReport: (now) => now.isDoctor && !!now.patientReportProblem,
} satisfies Record<string, (now: Situation) => boolean>;

export type ConversationPanel = keyof typeof panels;

export function panelsOf(
  question: Question,
  reader: Reader,
  circumstances: Circumstances,
): ReadonlySet<ConversationPanel> {
  const now = situationOf(question, reader, circumstances);
  const names = Object.keys(panels) as ConversationPanel[];
  return new Set(names.filter((name) => panels[name](now)));
}
