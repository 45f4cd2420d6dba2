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
  ['a refunded question', 'Plată returnată', question({ answers }, PAYMENT_REFUNDED)],
  ['an answered question', 'Ai primit răspuns', question({ answers, noAnswerNeeded: true }, APPROVED)],
  ['a question closed without an answer', '', question({ noAnswerNeeded: true }, APPROVED)],
  ['a paid question', 'Se așteaptă răspuns', question({}, APPROVED)],
  ['a free question', 'Se așteaptă răspuns', question({ type: { name: QuestionName.FREE } })],
  ['a question whose payment was not finished', 'Eroare la plată', question({}, PENDING)],
  ['a question without a payment', 'Eroare la plată', question({})],
])('in the list of conversations, a patient sees %s with the status "%s"', (_state, text, asked) => {
  expect(statusForPatient(asked).text).toBe(text);
});

it('a patient sees no payment error while the result of the card payment is pending', () => {
  expect(statusForPatient(question({}, PENDING), true).text).toBe('Așteptăm rezultatul plății');
  expect(statusForPatient(question({}, APPROVED), true).text).toBe('Se așteaptă răspuns');
});

it.each([
  [
    'a question assigned to this doctor',
    'Se așteaptă răspuns',
    { answers, assignedDoctors: [{ doctorId: 'D1' }] },
  ],
  ['a question that this doctor has answered', 'Ai trimis răspuns', { answers }],
  [
    'a question for which this doctor has asked for details',
    'Ai solicitat clarificări',
    { answers: [{ doctorId: 'D1', freeClarificationRequired: true }] },
  ],
  ['a question that another doctor answered first', undefined, { answers: [...answers].reverse() }],
  ['a question of another doctor', undefined, {}],
])('in the list of conversations, a doctor sees %s with the status "%s"', (_state, text, fields) => {
  expect(statusForDoctor(question(fields), 'D1')?.text).toBe(text);
});
