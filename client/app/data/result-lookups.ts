/*
 * Tells whether a request whose response got lost took effect, mostly by reading the local
 * collections. A lookup tests the state the request should have led to, compares it with what was
 * known before the request, or asks the server through `call`. Whatever serves as the earlier
 * state has to be read in the outer function: read inside the lookup, it might already contain the
 * change.
 */
import type { MethodName, Methods } from '@model/contract/contract';
import { isEqual } from '@model/ddp/ejson';
import { agreedProposal, standingProposal } from '@model/rules/calls';
import { writtenTime } from '@model/rules/consultation-dates';
import { paymentIsRefunded, paymentIsSuccessful } from '@model/rules/payments';
import { phoneOf } from '@model/rules/phone-of';
import { isDoctorOf } from '@model/rules/question-doctors';
import { isSameText } from '@model/rules/same-text';
import { currentChatOf, unclosedChatOf } from '@model/rules/support-chats';
import { Chats, Codes, DoctorsNews, MedicalTests, Questions, Users } from './collections';
import type { Found } from './exactly-once';
import { areCredentialsAccepted, falseIfRefused } from './connection-errors';
// Exported here so that one import loads both files.
export { callChecks } from './call-conditions';

/**
 * Methods that return nothing need just a yes or no. For the others, the lookup has to supply the
 * result itself, as createChat does with the other member's id.
 */
type Outcome<T> = T extends void ? boolean : Found<T>;

/**
 * Each function runs before a request, and returns a lookup. If the response gets lost, the lookup checks
 * whether the server has executed the request.
 */
export type ResultLookups = {
  [N in MethodName]?: (
    ...args: Parameters<Methods[N]>
  ) => () => Outcome<ReturnType<Methods[N]>> | Promise<Outcome<ReturnType<Methods[N]>>>;
};

/** Returns a lookup that checks whether a matching item has been added to the list since the request. */
function added<T>(items: () => readonly T[] | undefined, matches: (item: T) => boolean = () => true) {
  // Counted before the request: with 3 known items and 5 later, only those at index 3 and 4 are
  // tested. An equal older item thus doesn't count, but new items have to stand at the end of the
  // list.
  const known = items()?.length;
  return () => {
    // The list wasn't available before the request, so neither yes nor no would be founded. An
    // empty list is fine: it counts as 0.
    if (known === undefined) throw new Error('Nobody here can tell');
    return items()!.slice(known).some(matches);
  };
}
/**
 * Compares the item with itself after overwriting the given fields, so further properties don't
 * matter: { _id: 'a', name: 'x' } holds { name: 'x' }, but not { name: 'y' }.
 */
const holding = (fields: object) => (item: object) => isEqual({ ...item, ...fields }, item);

interface Platform {
  call<N extends MethodName>(name: N, ...args: Parameters<Methods[N]>): Promise<ReturnType<Methods[N]>>;
}

export function resultLookups(userId: () => string | null, { call }: Platform): ResultLookups {
  const ownAnswers = (questionId: string) => () => {
    const question = Questions.get(questionId);
    // Undefined without the question, but [] for a question without answers: added() can judge
    // only the second case.
    return question && (question.answers ?? []).filter(({ doctorId }) => doctorId === userId());
  };
  const ownMessages = (chatId: string) => () => {
    const chat = Chats.get(chatId);
    return chat && (chat.messages ?? []).filter((message) => message.userId === userId());
  };
  const ownChat = () => currentChatOf(Chats.all(), userId());
  const chatIsOver = (chatId: string) => () => ownChat()?._id !== chatId;
  const notifications = (id: string | null | undefined, text: string, isInApp: unknown) => () => {
    // Without an in-app notification there is nothing to look for: undefined makes the lookup
    // throw in added() instead of denying the request.
    const told = isInApp ? Users.get(id)?.notifications?.notifications : undefined;
    return told?.filter(({ description }) => description === text);
  };
  const latestTransfer = (doctorId: string | null) =>
    Users.get(doctorId)!.doctorProfile!.feeTransfers?.at(-1);
  const offers = (doctorId: string, testId: string) =>
    !!Users.get(doctorId)!.doctorProfile!.medicalTests?.some((test) => test.medicalTestTypeId === testId);

  return {
    acceptQuestion: (id) => () => Questions.get(id)!.acceptedBy === userId(),
    rejectQuestion: (id) => () => {
      const question = Questions.get(id);
      return !question || !isDoctorOf(question, userId()!);
    },
    answerQuestion: (id) => added(ownAnswers(id)),
    userFeedbackText: (text, _nickname, index, id) => () =>
      isSameText(Questions.get(id)!.answers![index]!.feedback?.userFeedbackText, text),
    sendConsultationDatesToPatient: (id, dates) => () => {
      const { doctorId, remoteConsultation } = standingProposal(Questions.get(id)!) ?? {};
      const times = (remoteConsultation?.consultationDates ?? []).map(writtenTime);
      // The dates must match in number and order, and the standing proposal must be this doctor's
      // own.
      return doctorId === userId() && isEqual(times, dates.map(writtenTime));
    },
    sendFinalConsultationDate: (id) => () => !!agreedProposal(Questions.get(id)!),
    deleteQuestion: (id) => () => !Questions.get(id),
    enchantQuestion: (id) => () => paymentIsSuccessful(Questions.get(id)),
    markQuestionAsEnded: (id) => () => !!Questions.get(id)!.noAnswerNeeded,
    refundQuestion: (id) => () => paymentIsRefunded(Questions.get(id)),

    cashOutDoctorFee: () => {
      // Without a transfer the date is 0, so the first transfer counts as later than before.
      const latest = () => Number(latestTransfer(userId())?.date ?? 0);
      const before = latest();
      return () => latest() > before;
    },
    commitDoctorTransfer: (doctorId) => () => !!latestTransfer(doctorId)!.committed,
    generateMarketingCode:
      ({ code }) =>
      async () =>
        (await call('codeExists', code)) && code,
    generateFreeQuestionCode: (_userId, ownerId) => {
      const known = new Set(Codes.ids());
      return () => Codes.findOne((code) => code.ownerId === ownerId && !known.has(code._id))?._id;
    },

    // Gives the chosen password as the old one too: if that is accepted, the password stays the
    // chosen one.
    changePassword: (_old, chosen) => () => areCredentialsAccepted(call('changePassword', chosen, chosen)),
    updatePatientEmail: () => () => !!Users.get(userId())!.emails?.[0]?.address,
    updatePatientPhoneNumber: (phone, id) => () => phoneOf(Users.get(id)) === phone,
    updateDoctorPhoneNumber: (phone, id) => () => phoneOf(Users.get(id)) === phone,
    deleteUser: (id) => () => !Users.get(id),

    // With the members 'me' and 'agent', user 'me' gets 'agent'. Undefined if the user has no
    // current chat.
    createChat: () => () => ownChat()?.members?.find((id) => id !== userId()),
    createChatByAdmin: (id) => () => unclosedChatOf(Chats.all(), id)?._id,
    createMessage: (id, text) => added(ownMessages(id), (message) => isSameText(message.text, text)),
    addFileToChat: (id, _content, type) => added(ownMessages(id), holding({ type })),
    endChatByAdmin: (id) => () => !!Chats.get(id)!.closed,
    endChatByOwner: chatIsOver,
    addChatFeedback: chatIsOver,
    sendPlatformNotification: (id, text, _link, { app }) => added(notifications(id, text, app)),
    notifyDoctors: ([id], text, { app }) => added(notifications(id, text, app)),
    addNews: (_title, _meta, content) => {
      // Compare ids instead of counting, because a new item may replace an old one in the list.
      const known = new Set(DoctorsNews.ids());
      return () => !!DoctorsNews.findOne((item) => !known.has(item._id) && item.content === content);
    },

    completeMultipartUpload: (_bucket, key) => () => call('fileExistsBucket', key).catch(falseIfRefused),

    addMedicalTest:
      (doctorId, { medicalTestTypeId }) =>
      () =>
        offers(doctorId, medicalTestTypeId),
    removeMedicalTest: (doctorId, testId) => () => !offers(doctorId, testId),
    addMedicalTestType: (name) => added(() => [...MedicalTests.all()], holding({ name })),
    // Unlike in ownAnswers(), a missing test counts as an empty list here, so the lookup answers
    // instead of throwing.
    addMedicalTestSubtype: (id, name) => added(() => MedicalTests.get(id)?.subtypes ?? [], holding({ name })),
    addMedicalTestVariant: (id, name) => added(() => MedicalTests.get(id)?.variants ?? [], holding({ name })),
    // Price and fee have to match as well: a new entry with the same name but another fee isn't
    // taken for this request's.
    addMedicalTestInterpretationType: (id, name, price, fee) =>
      added(() => MedicalTests.get(id)?.interpretation ?? [], holding({ name, price, fee })),
    addMedicalTestInterpretationTypeOnVariant: (id, at, name, price, fee) =>
      added(() => MedicalTests.get(id)?.variants?.[at]?.interpretation ?? [], holding({ name, price, fee })),
  };
}
