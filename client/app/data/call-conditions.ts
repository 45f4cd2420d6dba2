import type { MethodName, Methods } from '@model/contract/contract';
import { isEqual } from '@model/ddp/ejson';
import type { Question } from '@model/records/question';
import { canAnswer, progressOf } from '@model/rules/awaited-answers';
import { agreedProposal, standingProposal } from '@model/rules/calls';
import { havePassed, writtenTime } from '@model/rules/consultation-dates';
import { awaitsPayment, isClosed, isOpen } from '@model/rules/payments';
import { activeContract, awaitedTransfer } from '@model/rules/withdrawals';
import type { DoctorDocumentKey } from '@model/tables/documents';
import { currentTime } from './clock';
import { Chats, Questions, ScheduledEvents, Users } from './collections';
import { recordsChanged } from './connection-errors';

type Check = () => boolean;

const meets =
  <T>(find: () => T | undefined, condition: (record: T) => boolean): Check =>
  () => {
    const record = find();
    return !!record && condition(record);
  };

/** Delays the request until the records are up to date, so that it doesn't overtake earlier requests with a condition. */
const staysInOrder = (): Check => () => true;

/** Returns a check that the value hasn't changed since this call. It fails if the record is missing. */
function unchanged<T>(find: () => T | undefined, valueOf: (record: T) => unknown): Check {
  const record = find();
  const before = record && valueOf(record);
  return record ? meets(find, (latest) => isEqual(valueOf(latest), before)) : () => false;
}

/** Each function runs at the click, and returns a check that runs right before the request is sent. */
function callConditions(userId: () => string | null): {
  [N in MethodName]?: (...args: Parameters<Methods[N]>) => Check;
} {
  const ownUser = () => Users.get(userId());
  const question = (id: string) => () => Questions.get(id);
  const profile = (doctorId: string | null) => () => Users.get(doctorId)?.doctorProfile;
  const documentOf = (doctorId: string | null, key: DoctorDocumentKey) => () => {
    const doctor = profile(doctorId)();
    return doctor && (doctor.documents?.[key] ?? {});
  };
  const sameProgress = (id: string) => unchanged(question(id), progressOf);
  // If the chat isn't loaded, let the server decide.
  const isChatOpen = (id: string) => () => !Chats.get(id)?.closed;
  const agreedTime = (asked: Question) => agreedProposal(asked)?.finalConsultationDate;

  return {
    editQuestion: (id) => meets(question(id), isOpen),
    updateQuestionVideoMeetingQuestions: (id) => meets(question(id), awaitsPayment),
    answerQuestion: (id) => {
      const isUnedited = unchanged(question(id), ({ title, description, files = [] }) => [
        title,
        description,
        files.map(({ uuid }) => uuid),
      ]);
      return meets(
        question(id),
        (asked) => isUnedited() && asked.acceptedBy === userId() && canAnswer(asked, userId()),
      );
    },
    sendConsultationDatesToPatient: (id) => unchanged(question(id), agreedTime),
    sendFinalConsultationDate: (id, date) =>
      meets(question(id), (asked) => {
        const { doctorId = null, remoteConsultation } = standingProposal(asked) ?? {};
        const proposed = remoteConsultation?.consultationDates ?? [];
        const isProposed = proposed.some((time) => writtenTime(time) === writtenTime(date));
        const isStillOffered = isProposed && profile(doctorId)()?.verified !== false;
        return isStillOffered && !agreedTime(asked) && !isClosed(asked) && !havePassed([date], currentTime());
      }),
    createMessage: isChatOpen,
    addFileToChat: isChatOpen,
    endChatByAdmin: staysInOrder,

    removeCard: () => unchanged(ownUser, ({ patientProfile }) => patientProfile?.mobilpay),
    updatePatientEmail: () => meets(ownUser, ({ emails }) => !emails?.[0]?.address),
    viewNotification: (index) =>
      unchanged(ownUser, ({ notifications }) => notifications?.notifications?.[index]?.createdAt),

    userFeedbackText: (_text, _nickname, answerIndex, id) =>
      meets(question(id), ({ answers }) => !answers?.[answerIndex]?.feedback?.userFeedbackText),
    updateFeedback: (id, _text, _nickname, answerIndex) =>
      unchanged(question(id), ({ answers }) => answers?.[answerIndex]?.feedback?.enchantedFeedbackText),

    markQuestionAsEnded: (id) =>
      meets(question(id), ({ answers, noAnswerNeeded }) => !answers?.length && !noAnswerNeeded),
    refundQuestion: sameProgress,
    deleteQuestion: sameProgress,
    enchantQuestion: sameProgress,
    assignDoctorToQuestion: (_doctorId, id) => sameProgress(id),
    unassignDoctorFromQuestion: (_doctorId, id) => sameProgress(id),
    updateQuestionDoctorFee: sameProgress,

    uploadDoctorDocument: staysInOrder,
    updateDocumentExpiryDate: staysInOrder,
    updateDocumentIBAN: staysInOrder,
    updateLegalEntityName: staysInOrder,
    // Only administrators pass `doctorId`. They can also delete verified documents.
    deleteDoctorDocument: (key, doctorId) =>
      meets(documentOf(doctorId ?? userId(), key), ({ verified }) => !!doctorId || !verified),
    updateDocumentContractType: (key, _contractType, doctorId) =>
      unchanged(documentOf(doctorId, key), ({ fileId }) => fileId),
    autogenerateDoctorDocument: (key, doctorId) => meets(documentOf(doctorId, key), ({ fileId }) => !fileId),
    // The next three methods toggle the stored value, so after somebody else's change they would undo it.
    toggleDocumentRequired: (doctorId, key) =>
      unchanged(documentOf(doctorId, key), ({ required }) => !!required),
    toggleDocumentVerified: (doctorId, key) =>
      unchanged(documentOf(doctorId, key), ({ verified }) => !!verified),
    toggleActiveContract: (doctorId, key) =>
      unchanged(profile(doctorId), ({ activeContractDocument }) => activeContractDocument === key),

    cashOutDoctorFee: () => unchanged(profile(userId()), ({ feeTransfers }) => feeTransfers?.at(-1)?.date),
    commitDoctorTransfer: (doctorId) =>
      unchanged(profile(doctorId), (doctor) => [awaitedTransfer(doctor)?.date, activeContract(doctor)?.IBAN]),
    executeEvent: (id) =>
      meets(
        () => ScheduledEvents.get(id),
        ({ executed }) => !executed,
      ),
  };
}

/**
 * Creates the function to call at a click. It returns a check for the moment of sending, which throws an error if the
 * records no longer allow the request, or undefined if the request needs no check.
 */
export function callChecks(userId: () => string | null) {
  const conditions = callConditions(userId) as Record<string, ((...args: never[]) => Check) | undefined>;
  return (method: string, args: readonly unknown[]): (() => void) | undefined => {
    const isAllowed = conditions[method]?.(...(args as never[]));
    if (!isAllowed) return undefined;
    return () => {
      if (!isAllowed()) throw recordsChanged();
    };
  };
}
