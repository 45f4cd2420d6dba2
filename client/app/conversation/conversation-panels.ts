import type { Question } from '@model/records/question';
import type { UserRole } from '@model/records/user';
import { standingProposal } from '@model/rules/calls';
import { awaitedDoctors, canAnswer, holderOf } from '@model/rules/awaited-answers';
import { isClosed, paymentIsSuccessful } from '@model/rules/payments';

/** Who has a conversation open. */
export interface Reader {
  _id: string | null;
  role: UserRole | undefined;
  /** The platform has checked the doctor's papers. Until then no answer of theirs reaches a patient. */
  isVerified?: boolean;
}

/** What else panels depend on; most of it feature switches. */
export interface Circumstances {
  /** Doctors may ask back before they answer. */
  clarifications?: boolean;
  /** The same question may go to another doctor. */
  duplicateQuestions?: boolean;
  /** Doctors may report a problem. */
  patientReportProblem?: boolean;
  /** The question that follows this one has been paid. */
  isFollowUpPaid?: boolean;
  /** The doctor takes no questions now. */
  isDoctorAway?: boolean;
}

/** What the table below tells apart. */
function situationOf(question: Question, reader: Reader, circumstances: Circumstances) {
  const { acceptedBy, answers = [], assignedDoctors = [] } = question;
  const isReader = ({ doctorId }: { doctorId: string }) => doctorId === reader._id;
  const hasWritten = answers.some(isReader);
  const isDoctor = reader.role === 'doctor';
  const isAsked = isDoctor && canAnswer(question, reader._id);
  const hasAccepted = acceptedBy === reader._id;
  return {
    ...question,
    ...circumstances,
    isPatient: reader.role === 'patient',
    isDoctor,
    isAnswered: answers.length > 0,
    isClosed: isClosed(question),
    /** The doctor has yet to say whether there will be an answer. */
    isDeciding: isAsked && !hasAccepted,
    /** The doctor has taken the question and owes the answer. */
    isAnswering: isAsked && hasAccepted && !!reader.isVerified,
    awaitsVerification: isAsked && hasAccepted && !reader.isVerified,
    isTakenByOther: isAsked && !hasAccepted && !!holderOf(question),
    /** Nobody is to answer it any more. */
    isClosedForDoctor: isDoctor && assignedDoctors.some(isReader) && !hasWritten && isClosed(question),
    hasWritten,
    /** The times for a consultation that count are the doctor's own, and nobody else was asked for others. */
    hasProposed:
      !!reader._id && standingProposal(question)?.doctorId === reader._id && !awaitedDoctors(question).length,
    isPaid: paymentIsSuccessful(question),
  };
}
type Situation = ReturnType<typeof situationOf>;

/** The patient has yet to pay. */
const awaitsPatient = (now: Situation): boolean => now.isPatient && !now.isPaid && !now.isClosed;

/** The patient can ask another doctor the same. */
const canBeCopied = (now: Situation): boolean =>
  now.isPatient &&
  !!now.duplicateQuestions &&
  !now.isVideoMeeting &&
  !now.remoteConsultation &&
  !now.parentId;

/** When each panel of a conversation is there, in their order on the screen. */
const panels = {
  questionEdit: (now) => now.isPatient && !now.isAnswered && !now.isClosed,
  /** The doctor adds to an answer that was sent. A paid follow-up builds on the answer as it is. */
  answerEdit: (now) => now.hasWritten && !now.remoteConsultation && !now.isFollowUpPaid,

  /** Why a doctor finds no place for the answer. */
  awaitsVerification: (now) => now.awaitsVerification,
  takenByOther: (now) => now.isTakenByOther,
  closedForDoctor: (now) => now.isClosedForDoctor,
  acceptOrRefuse: (now) => now.isDeciding,
  consultationDates: (now) => now.isAnswering && !!now.remoteConsultation,
  /** Whoever has proposed times for a consultation can propose others, but for the time that it lasts. */
  otherConsultationDates: (now) => now.hasProposed && now.isPaid && !now.noAnswerNeeded,
  /** A remote consultation is answered with proposed times, unless doctors can't ask back at all. */
  composer: (now) => now.isAnswering && !(now.remoteConsultation && now.clarifications),
  /** A follow-up is answered as it is. */
  clarificationChoice: (now) =>
    now.isAnswering &&
    !!now.clarifications &&
    !now.isVideoMeeting &&
    !now.remoteConsultation &&
    !now.parentId,

  paymentError: awaitsPatient,
  /** The way on from a question that can't be paid for, since its doctor has left. */
  anotherDoctor: (now) => awaitsPatient(now) && !!now.isDoctorAway && canBeCopied(now),

  followUp: (now) =>
    now.isPatient && !now.childId && ((now.isAnswered && !now.remoteConsultation) || !!now.noAnswerNeeded),
  secondOpinion: (now) => now.isPaid && canBeCopied(now),
  support: (now) => now.isPatient,
  problemReport: (now) => now.isDoctor && !!now.patientReportProblem,
} satisfies Record<string, (now: Situation) => boolean>;

export type ConversationPanel = keyof typeof panels;

/** The panels that a reader finds in a conversation, besides what was written. */
export function panelsOf(
  question: Question,
  reader: Reader,
  circumstances: Circumstances,
): ReadonlySet<ConversationPanel> {
  const now = situationOf(question, reader, circumstances);
  const names = Object.keys(panels) as ConversationPanel[];
  return new Set(names.filter((name) => panels[name](now)));
}
