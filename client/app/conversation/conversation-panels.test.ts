import { expect, test } from 'vitest';
import type { Question } from '@model/records/question';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { Circumstances, ConversationPanel, panelsOf, Reader } from './conversation-panels';

const { APPROVED, PENDING, PAYMENT_REFUNDED } = MobilpayErrorCode;
const patient = { _id: 'P', role: 'patient' } as const;
const doctor = { _id: 'D', role: 'doctor', isVerified: true } as const;
const paid = { transactions: [{ errorCode: APPROVED }] };
const assigned = { ...paid, assignedDoctors: [{ doctorId: 'D' }, { doctorId: 'E' }] };
const accepted = { ...assigned, acceptedBy: 'D' };
const answered = { ...paid, answers: [{ doctorId: 'D' }] };
const allOn: Circumstances = { clarifications: true, duplicateQuestions: true, patientReportProblem: true };

const shown = (reader: Reader, question: Partial<Question>, circumstances = allOn) =>
  [...panelsOf({ _id: 'Q', ...question }, reader, circumstances)].filter((name) => !always.includes(name));
const always: ConversationPanel[] = ['support', 'problemReport'];

test.each<[string, Partial<Question>, ConversationPanel[]]>([
  ['not paid', { transactions: [{ errorCode: PENDING }] }, ['questionEdit', 'paymentError']],
  ['refunded', { transactions: [{ errorCode: PAYMENT_REFUNDED }] }, []],
  ['waiting', assigned, ['questionEdit', 'secondOpinion']],
  ['answered', answered, ['followUp', 'secondOpinion']],
  ['followed up', { ...answered, childId: 'N' }, ['secondOpinion']],
  ['a follow-up', { ...answered, parentId: 'B' }, ['followUp']],
  ['ended', { ...paid, noAnswerNeeded: true }, ['followUp', 'secondOpinion']],
  ['ended before it was paid', { noAnswerNeeded: true }, ['followUp']],
  ['a remote consultation', { ...answered, remoteConsultation: {} }, []],
])('a patient sees the parts of the conversation that fit the question: %s', (_, question, panels) => {
  expect(shown(patient, question)).toEqual(panels);
});

test.each<[string, Partial<Question>, ConversationPanel[]]>([
  ['assigned', assigned, ['acceptOrRefuse']],
  ['accepted by another doctor', { ...assigned, acceptedBy: 'E' }, ['takenByOther', 'acceptOrRefuse']],
  ['accepted', accepted, ['composer', 'clarificationChoice']],
  ['accepted follow-up', { ...accepted, parentId: 'B' }, ['composer']],
  ['accepted video meeting', { ...accepted, isVideoMeeting: true }, ['composer']],
  ['accepted remote consultation', { ...accepted, remoteConsultation: {} }, ['consultationDates']],
  [
    'consultation proposed by a colleague',
    { ...accepted, remoteConsultation: {}, answers: [{ doctorId: 'E', remoteConsultation: {} }] },
    ['consultationDates'],
  ],
  [
    'consultation with own proposals',
    { ...paid, remoteConsultation: {}, answers: [{ doctorId: 'D', remoteConsultation: {} }] },
    ['otherConsultationDates'],
  ],
  ['answered', answered, ['answerEdit']],
  ['ended', { ...accepted, noAnswerNeeded: true }, ['closedForDoctor']],
  ['refunded', { ...accepted, transactions: [{ errorCode: PAYMENT_REFUNDED }] }, ['closedForDoctor']],
  [
    'answered by another doctor, and accepted',
    { ...accepted, parentId: 'B', answers: [{ doctorId: 'E', createdAt: new Date() }] },
    ['composer'],
  ],
])('a doctor sees the parts of the conversation that fit the question: %s', (_, question, panels) => {
  expect(shown(doctor, question)).toEqual(panels);
});

test('the visible parts of a conversation depend on feature flags, payments, availability and the user', () => {
  expect(shown(doctor, accepted, {})).toEqual(['composer']);
  expect(shown(doctor, { ...accepted, remoteConsultation: {} }, {})).toEqual([
    'consultationDates',
    'composer',
  ]);
  expect(shown(doctor, answered, { isFollowUpPaid: true })).toEqual([]);
  expect(shown({ ...doctor, isVerified: false }, accepted)).toEqual(['awaitsVerification']);
  expect(shown(patient, assigned, {})).toEqual(['questionEdit']);
  const isAway = { ...allOn, isDoctorAway: true };
  expect(shown(patient, {}, isAway)).toEqual(['questionEdit', 'paymentError', 'anotherDoctor']);
  expect(shown(patient, { noAnswerNeeded: true }, isAway)).toEqual(['followUp']);
  expect([...panelsOf({ _id: 'Q', ...assigned }, { _id: 'A', role: 'admin' }, allOn)]).toEqual([]);
});
