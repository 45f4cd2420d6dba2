/*
 * Checks which panels a conversation offers to a patient, a doctor or an admin for a given state
 * of the question. The table rows combine shared question fragments with the fields that matter to
 * the case, and `shown` passes them through the real `panelsOf`. The model rules aren't mocked, so
 * a change in those rules can fail a row too. `toEqual` compares arrays in order, so the expected
 * names must follow the order of the keys in `panels`.
 */
import { expect, test } from 'vitest';
import type { Question } from '@model/records/question';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { Circumstances, ConversationPanel, panelsOf, Reader } from './conversation-panels';

const { APPROVED, PENDING, PAYMENT_REFUNDED } = MobilpayErrorCode;
const patient = { _id: 'P', role: 'patient' } as const;
const doctor = { _id: 'D', role: 'doctor', isVerified: true } as const;
const paid = { transactions: [{ errorCode: APPROVED }] };
/**
 * Two doctors are assigned, so that a row can let E accept or answer and check what D sees.
 */
const assigned = { ...paid, assignedDoctors: [{ doctorId: 'D' }, { doctorId: 'E' }] };
const accepted = { ...assigned, acceptedBy: 'D' };
/**
 * There is no `assignedDoctors` here: the answer alone must identify D as the doctor who has
 * written.
 */
const answered = { ...paid, answers: [{ doctorId: 'D' }] };
const allOn: Circumstances = { clarifications: true, duplicateQuestions: true, patientReportProblem: true };

/**
 * Drops the names in `always`, so that the rows list only what varies. The function can use
 * `always` before its declaration because it first runs inside a test, when the whole module has
 * been evaluated.
 */
const shown = (reader: Reader, question: Partial<Question>, circumstances = allOn) =>
  [...panelsOf({ _id: 'Q', ...question }, reader, circumstances)].filter((name) => !always.includes(name));
const always: ConversationPanel[] = ['support', 'problemReport'];

// To trace a row: `answered` has an answer and no `childId`, which gives `followUp`, and it is
// paid without a `parentId`, which gives `secondOpinion`. Adding `childId: 'N'` replaces
// `followUp` with `continuation`.
test.each<[string, Partial<Question>, ConversationPanel[]]>([
  [
    'can edit an unpaid question and sees the state of the payment',
    { transactions: [{ errorCode: PENDING }] },
    ['questionEdit', 'paymentError'],
  ],
  ['can no longer edit a refunded question', { transactions: [{ errorCode: PAYMENT_REFUNDED }] }, []],
  [
    'can ask another follow-up after the refund of an unanswered one',
    { parentId: 'B', transactions: [{ errorCode: PAYMENT_REFUNDED }] },
    ['followUp'],
  ],
  [
    'who is waiting for an answer can edit the question or send a copy to another doctor',
    assigned,
    ['questionEdit', 'secondOpinion'],
  ],
  ['can ask a follow-up or get a second opinion after an answer', answered, ['followUp', 'secondOpinion']],
  [
    'can open the follow-up to an answer, but not ask another one',
    { ...answered, childId: 'N' },
    ['continuation', 'secondOpinion'],
  ],
  ["can't get a second opinion on a follow-up question", { ...answered, parentId: 'B' }, ['followUp']],
  [
    'can ask a follow-up to a closed question',
    { ...paid, noAnswerNeeded: true },
    ['followUp', 'secondOpinion'],
  ],
  ["can't get a second opinion on a closed, unpaid question", { noAnswerNeeded: true }, ['followUp']],
  ["can't ask a follow-up after a phone or video consultation", { ...answered, remoteConsultation: {} }, []],
])('a patient %s', (_, question, panels) => {
  expect(shown(patient, question)).toEqual(panels);
});

// The dates of 1 and 2 milliseconds only fix an order of events. If D was assigned at 1 and E
// answered at 2, the question counts as taken; if D was assigned at 2, after an answer at 1, it
// doesn't.
test.each<[string, Partial<Question>, ConversationPanel[]]>([
  ['can accept or refuse a new question', assigned, ['acceptOrRefuse']],
  [
    'can take over a question that another doctor has accepted',
    { ...assigned, acceptedBy: 'E' },
    ['takenByOther', 'acceptOrRefuse'],
  ],
  [
    'sees that another doctor has answered, and can still accept the question',
    {
      ...paid,
      assignedDoctors: [{ doctorId: 'D', assignedAt: new Date(1) }],
      answers: [{ doctorId: 'E', createdAt: new Date(2) }],
    },
    ['takenByOther', 'acceptOrRefuse'],
  ],
  [
    "assigned after a colleague's answer doesn't see the question as taken, even if it has a follow-up",
    {
      ...paid,
      assignedDoctors: [{ doctorId: 'D', assignedAt: new Date(2) }],
      answers: [{ doctorId: 'E', createdAt: new Date(1) }],
      childId: 'N',
    },
    ['acceptOrRefuse'],
  ],
  ['can answer an accepted question or request more details', accepted, ['composer', 'clarificationChoice']],
  ["can't request more details about a follow-up question", { ...accepted, parentId: 'B' }, ['composer']],
  ["can't request more details about a video meeting", { ...accepted, isVideoMeeting: true }, ['composer']],
  ['can propose times for a consultation', { ...accepted, remoteConsultation: {} }, ['consultationDates']],
  [
    'can propose times for a consultation even if another doctor has already done so',
    { ...accepted, remoteConsultation: {}, answers: [{ doctorId: 'E', remoteConsultation: {} }] },
    ['consultationDates'],
  ],
  [
    'can replace the consultation times that they have proposed',
    { ...paid, remoteConsultation: {}, answers: [{ doctorId: 'D', remoteConsultation: {} }] },
    ['otherConsultationDates'],
  ],
  ['can edit a sent answer', answered, ['answerEdit']],
  ['can no longer answer a closed question', { ...accepted, noAnswerNeeded: true }, ['closedForDoctor']],
  [
    'can no longer answer a refunded question',
    { ...accepted, transactions: [{ errorCode: PAYMENT_REFUNDED }] },
    ['closedForDoctor'],
  ],
  [
    'who has accepted a question can answer even if another doctor has answered first',
    { ...accepted, parentId: 'B', answers: [{ doctorId: 'E', createdAt: new Date() }] },
    ['composer'],
  ],
])('a doctor %s', (_, question, panels) => {
  expect(shown(doctor, question)).toEqual(panels);
});

test('a conversation hides actions that are switched off or not available to the user', () => {
  expect(shown(doctor, accepted, {})).toEqual(['composer']);
  // With `clarifications` off, a consultation request also accepts a written answer, so both
  // panels appear.
  expect(shown(doctor, { ...accepted, remoteConsultation: {} }, {})).toEqual([
    'consultationDates',
    'composer',
  ]);
  // A paid follow-up locks the earlier answer, which removes the `answerEdit` that the table above
  // expects for `answered`.
  expect(shown(doctor, answered, { isFollowUpPaid: true })).toEqual([]);
  expect(shown({ ...doctor, isVerified: false }, accepted)).toEqual(['awaitsVerification']);
  expect(shown(patient, assigned, {})).toEqual(['questionEdit']);
  const isAway = { ...allOn, isDoctorAway: true };
  expect(shown(patient, {}, isAway)).toEqual(['questionEdit', 'paymentError', 'anotherDoctor']);
  // `noAnswerNeeded` closes the question, so `mustPay` is false and both payment panels disappear
  // although nothing was paid.
  expect(shown(patient, { noAnswerNeeded: true }, isAway)).toEqual(['followUp']);
  // Calls `panelsOf` directly, because `shown` would hide a `support` or `problemReport` panel
  // that an admin got by mistake.
  expect([...panelsOf({ _id: 'Q', ...assigned }, { _id: 'A', role: 'admin' }, allOn)]).toEqual([]);
});
