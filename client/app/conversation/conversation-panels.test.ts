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
  ['answered, with a newer follow-up question', { ...answered, childId: 'N' }, ['secondOpinion']],
  ['an answered follow-up question', { ...answered, parentId: 'B' }, ['followUp']],
  ['closed', { ...paid, noAnswerNeeded: true }, ['followUp', 'secondOpinion']],
  ['closed before it was paid', { noAnswerNeeded: true }, ['followUp']],
  ['a phone or video consultation', { ...answered, remoteConsultation: {} }, []],
])('a patient sees only the actions that are possible for this question: %s', (_, question, panels) => {
  expect(shown(patient, question)).toEqual(panels);
});

test.each<[string, Partial<Question>, ConversationPanel[]]>([
  ['not accepted yet', assigned, ['acceptOrRefuse']],
  ['accepted by another doctor', { ...assigned, acceptedBy: 'E' }, ['takenByOther', 'acceptOrRefuse']],
  ['accepted', accepted, ['composer', 'clarificationChoice']],
  ['an accepted follow-up question', { ...accepted, parentId: 'B' }, ['composer']],
  ['an accepted video meeting', { ...accepted, isVideoMeeting: true }, ['composer']],
  ['an accepted phone or video consultation', { ...accepted, remoteConsultation: {} }, ['consultationDates']],
  [
    'a consultation for which another doctor has proposed times',
    { ...accepted, remoteConsultation: {}, answers: [{ doctorId: 'E', remoteConsultation: {} }] },
    ['consultationDates'],
  ],
  [
    'a consultation for which this doctor has proposed times',
    { ...paid, remoteConsultation: {}, answers: [{ doctorId: 'D', remoteConsultation: {} }] },
    ['otherConsultationDates'],
  ],
  ['answered', answered, ['answerEdit']],
  ['closed', { ...accepted, noAnswerNeeded: true }, ['closedForDoctor']],
  ['refunded', { ...accepted, transactions: [{ errorCode: PAYMENT_REFUNDED }] }, ['closedForDoctor']],
  [
    'answered by another doctor, and accepted',
    { ...accepted, parentId: 'B', answers: [{ doctorId: 'E', createdAt: new Date() }] },
    ['composer'],
  ],
])('a doctor sees only the actions that are possible for this question: %s', (_, question, panels) => {
  expect(shown(doctor, question)).toEqual(panels);
});

test('a conversation hides actions that are switched off or not available to the user', () => {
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
