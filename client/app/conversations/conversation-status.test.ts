/*
 * Checks the status texts that patients and doctors see in their lists, and how long a card
 * payment counts as awaited. Most questions are built by `question`, which starts from an unpaid
 * question of the paid kind, so a case names just the fields that matter to it. The payment cases
 * run `resultIsAwaited` together with `statusForPatient`, because the text depends on both.
 */
import { resultIsAwaited } from '@app/payment/pending-card-payment';
import type { Question } from '@model/records/question';
import { MINUTE } from '@model/tables/durations';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { QuestionName } from '@model/tables/question-kinds';
import { statusForDoctor, statusForPatient } from './conversation-status';

const { APPROVED, PENDING, PAYMENT_REFUNDED, TRANSACTION_DECLINED } = MobilpayErrorCode;
/**
 * The check is for undefined, not for a falsy value, so an error code of 0 would still create a
 * transaction. `fields` is spread last and can replace any default, including the transactions.
 */
const question = (fields: Partial<Question>, errorCode?: number): Question => ({
  _id: 'Q1',
  type: { name: QuestionName.SIMPLE },
  transactions: errorCode === undefined ? [] : [{ errorCode }],
  ...fields,
});
/**
 * The order matters: D1 is the first to answer, and the status for doctors looks at the first
 * answer alone.
 */
const answers = [{ doctorId: 'D1' }, { doctorId: 'D2' }];

it.each([
  ['that a payment was refunded', 'Plată returnată', question({ answers }, PAYMENT_REFUNDED)],
  ['that an answer has arrived', 'Ai primit răspuns', question({ answers, noAnswerNeeded: true }, APPROVED)],
  ['no status for a question closed without an answer', '', question({ noAnswerNeeded: true }, APPROVED)],
  ['that a paid question is waiting for an answer', 'Se așteaptă răspuns', question({}, APPROVED)],
  [
    'that a free question is waiting for an answer',
    'Se așteaptă răspuns',
    question({ type: { name: QuestionName.FREE } }),
  ],
  ['an error if the patient has not finished the payment', 'Eroare la plată', question({}, PENDING)],
  ['an error for an unpaid question', 'Eroare la plată', question({})],
])("a patient's list of conversations shows %s", (_rule, text, asked) => {
  expect(statusForPatient(asked).text).toBe(text);
});

// The earlier payment was refused at 1000 ms and the patient came back from the new one at 2000
// ms. The minutes are counted from the return.
it('a patient sees no payment error until the result of the card payment arrives, or 15 minutes have passed', () => {
  const [refusedAt, returnedAt] = [new Date(1000), new Date(2000)];
  const payment = { orderId: 'O1', since: returnedAt.getTime(), previousResultAt: refusedAt.getTime() };
  // Without an error code the question has no transaction at all, as if nothing had been reported
  // yet.
  const statusAfter = (minutes: number, errorCode?: number, updatedAt?: Date) => {
    const asked = question({ transactions: errorCode === undefined ? [] : [{ errorCode, updatedAt }] });
    const now = new Date(returnedAt.getTime() + minutes * MINUTE);
    return statusForPatient(asked, resultIsAwaited(asked, payment, now)).text;
  };
  const awaited = 'Așteptăm rezultatul plății';
  // Neither a missing transaction nor a pending one counts as a result.
  expect([statusAfter(14), statusAfter(14, PENDING)]).toEqual([awaited, awaited]);
  // The refusal of the previous payment isn't the result of this one.
  expect(statusAfter(14, TRANSACTION_DECLINED, refusedAt)).toBe(awaited);
  // This refusal is dated 3000 ms, later than the previous result at 1000 ms, so it belongs to the
  // current payment and ends the wait early.
  expect(statusAfter(14, TRANSACTION_DECLINED, new Date(3000))).toBe('Eroare la plată');
  // The same old refusal that was ignored after 14 minutes is shown after 15, because the wait is
  // over.
  expect(statusAfter(15, TRANSACTION_DECLINED, refusedAt)).toBe('Eroare la plată');
  // An approval counts whatever its date. The question is paid, so there is nothing left to wait
  // for.
  expect(statusAfter(14, APPROVED, refusedAt)).toBe('Se așteaptă răspuns');
});

it('no payment result is awaited for a free question', () => {
  const free = question({ type: { name: QuestionName.FREE } });
  // Only one second lies between 1000 and 2000 ms, so the time limit cannot be the reason for the
  // result. The free kind is.
  expect(resultIsAwaited(free, { since: 1000 }, new Date(2000))).toBe(false);
});

it.each([
  [
    'that a question assigned to the doctor is waiting for an answer',
    'Se așteaptă răspuns',
    { answers, assignedDoctors: [{ doctorId: 'D1' }] },
  ],
  ['that the doctor has sent an answer', 'Ai trimis răspuns', { answers }],
  [
    'that the doctor has asked the patient for details',
    'Ai solicitat clarificări',
    { answers: [{ doctorId: 'D1', freeClarificationRequired: true }] },
  ],
  ['no status if another doctor answered first', undefined, { answers: [...answers].reverse() }],
  ['no status for an unanswered question without an assigned doctor', undefined, {}],
])("a doctor's list of conversations shows %s", (_rule, text, fields) => {
  // In the reversed list D2 answers first, so D1 gets no status although D1 has answered too.
  expect(statusForDoctor(question(fields), 'D1')?.text).toBe(text);
});
