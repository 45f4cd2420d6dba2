import type { Question } from '@model/records/question';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { QuestionName } from '@model/tables/question-kinds';
import { statusForDoctor, statusForPatient } from './conversation-status';

const { APPROVED, PENDING, PAYMENT_REFUNDED } = MobilpayErrorCode;
const question = (fields: Partial<Question>, errorCode?: number): Question => ({
  _id: 'Q1',
  type: { name: QuestionName.SIMPLE },
  transactions: errorCode === undefined ? [] : [{ errorCode }],
  ...fields,
});
const answers = [{ doctorId: 'D1' }, { doctorId: 'D2' }];

it.each([
  ['Plată returnată', question({ answers }, PAYMENT_REFUNDED)],
  ['Ai primit răspuns', question({ answers, noAnswerNeeded: true }, APPROVED)],
  ['', question({ noAnswerNeeded: true }, APPROVED)],
  ['Se așteaptă răspuns', question({}, APPROVED)],
  ['Se așteaptă răspuns', question({ type: { name: QuestionName.FREE } })],
  ['Eroare la plată', question({}, PENDING)],
  ['Eroare la plată', question({})],
])('in the list of conversations, a patient sees the status "%s"', (text, asked) => {
  expect(statusForPatient(asked).text).toBe(text);
});

it('a patient sees no payment error while the result of the card payment is pending', () => {
  expect(statusForPatient(question({}, PENDING), true).text).toBe('Așteptăm rezultatul plății');
  expect(statusForPatient(question({}, APPROVED), true).text).toBe('Se așteaptă răspuns');
});

it.each([
  ['Se așteaptă răspuns', { answers, assignedDoctors: [{ doctorId: 'D1' }] }],
  ['Ai trimis răspuns', { answers }],
  ['Ai solicitat clarificări', { answers: [{ doctorId: 'D1', freeClarificationRequired: true }] }],
  [undefined, { answers: [...answers].reverse() }],
  [undefined, {}],
])('in the list of conversations, a doctor sees the status "%s"', (text, fields) => {
  expect(statusForDoctor(question(fields), 'D1')?.text).toBe(text);
});
