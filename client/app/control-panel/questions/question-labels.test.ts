import { expect, test } from 'vitest';
import type { Question } from '@model/records/question';
import { HOUR } from '@model/tables/durations';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { questionLabels, QuestionSurroundings, responseProgress } from './question-labels';

const now = new Date('2026-03-10T12:00Z');
const ago = (hours: number) => new Date(now.getTime() - hours * HOUR);
const paid = (hours: number, errorCode: number = MobilpayErrorCode.APPROVED) => ({
  transactions: [{ errorCode, updatedAt: ago(hours) }],
});
const ana = { firstName: 'Ana', lastName: 'Pop', prefix: 'Dr.' };
const labelsOf = (question: Partial<Question>, more: Partial<QuestionSurroundings> = {}) =>
  questionLabels(
    { _id: 'Q', createdAt: ago(50), ...question },
    { now, profileOf: (id) => (id === 'D' ? ana : undefined), ...more },
  ).map(({ icons, text, tooltip, colour, action }) =>
    [icons?.join('+'), text, tooltip, colour, action].filter(Boolean).join(' | '),
  );

const answer = { doctorId: 'D', answer: 'a'.repeat(150), createdAt: ago(1) };
const answered = (more: object = {}) => ({ answers: [{ ...answer, ...more }] });

test.each<[string, Partial<Question>, string]>([
  ['not paid', {}, 'credit card+exclamation triangle | n/a | Status plată: n/a | orange'],
  ['paid', paid(1), 'credit card+check | Status plată: Plata a fost acceptată [cod 0]'],
  ['paid by hand', paid(1, 1001), 'hand paper outline+check | Status plată: Plată manuală [cod 1001]'],
  ['pending', paid(1, -1), 'credit card+hourglass half | Status plată: Plată neefectuată [cod -1] | yellow'],
  ['refunded', paid(1, 1002), 'credit card+check | Status plată: Plată returnată [cod 1002] | teal'],
  [
    'declined',
    paid(1, 20),
    'credit card+exclamation triangle | Status plată: Fonduri insuficiente [cod 20] | orange',
  ],
  [
    'the price',
    { type: { price: 1250 } },
    'money bill alternate | 1,250.00 lei | Preț întrebare: 1,250.00 lei',
  ],
  [
    'no fee after a refund',
    { ...paid(1, 1002), type: { doctorFee: 22 } },
    'user md | 0.00 lei | Onorariu doctor: 0.00 lei',
  ],
  [
    'a discount',
    { discountProperties: { value: 20, valueType: 'PERCENTAGE' } },
    'gift | 20 % | Discount: 20 %',
  ],
  ['a mood', { patientDetails: { emotionalState: 2 } }, '😢 Trist | Pacientul se simte 😢 trist'],
  ['not closed yet', {}, 'flag checkered | Marchează întrebarea ca fiind încheiată | end'],
  ['closed', { noAnswerNeeded: true }, 'flag checkered+check | Întrebare marcată ca fiind încheiată | teal'],
  [
    'answered after four hours',
    { ...paid(5), ...answered() },
    'truck | 0d 4h 0m | Viteză răspuns (pentru user): 0d 4h 0m',
  ],
  [
    'answered late',
    { ...paid(28.1), ...answered(), assignedAt: ago(6) },
    'truck | 1d 3h 6m | Viteză răspuns (pentru user): 1d 3h 6m (>4h) | orange',
  ],
  ["an answer's length", answered(), 'list | 150 chr | Dr. Pop Ana - răspuns 150 caractere'],
  [
    'a short answer',
    answered({ answer: 'a'.repeat(149) }),
    'list | 149 chr | Dr. Pop Ana - răspuns 149 caractere (<150chr) | orange',
  ],
  [
    'seen by a doctor',
    { seenByDoctorsArray: [{ doctorId: 'gone' }, { doctorId: 'D', seenAt: ago(2) }] },
    'eye+user md | Dr. Ana Pop a vazut intrebarea acum 2 ore.',
  ],
  [
    'a thumb down to approve',
    answered({ feedback: { thumbsUpOrDown: 'down', thumbApproved: false } }),
    'thumbs down | Thumbs down | blue | thumbs',
  ],
  [
    'an old thumb down, which needs no approval',
    answered({ feedback: { thumbsUpOrDown: 'down' } }),
    'thumbs down | Thumbs down | thumbs',
  ],
  [
    'a feedback text to approve',
    answered({ feedback: { thumbsUpOrDown: 'up', userFeedbackText: 'Mulțumesc!' } }),
    'star | Feedback | blue | feedback',
  ],
  [
    'sent to two of five groups of doctors',
    { chosenDoctor: 'dynamic', numberOfGroupsAssigned: 2 },
    'users | 2/5 | Întrebare trimisă la 2 din 5  grupuri de doctori până acum | olive | groups',
  ],
])('the control panel shows a label for this property of a question: %s', (_, question, label) => {
  expect(labelsOf(question, { groups: { numberOfGroups: 5, eventId: 'E' } })).toContain(label);
});

test('the control panel shows no label for a property that a question does not have', () => {
  const has = (question: Partial<Question>, text: string) =>
    labelsOf(question).some((label) => label.includes(text));
  const type = { price: 60 };
  expect(has({ ...paid(1, 1001), type }, 'rambursată')).toBe(true);
  expect(has({ ...paid(1, 1002), type }, 'rambursată')).toBe(false);
  expect(has({ ...paid(1), type: { price: 0 } }, 'rambursată')).toBe(false);
  expect(has({ ...paid(1, 1001), ...answered() }, 'Viteză')).toBe(false);
  expect(has({ patientDetails: { emotionalState: 0 } }, 'simte')).toBe(false);
  expect(has(answered(), 'încheiată')).toBe(false);
  expect(labelsOf({ chosenDoctor: 'dynamic', numberOfGroupsAssigned: 2 })).toContain(
    'users | 2 | Întrebare trimisă la 2  grupuri de doctori până acum | olive',
  );
});

test.each<[string, Partial<Question>, string | undefined]>([
  ['an unpaid question', {}, undefined],
  ['a pending payment without a doctor', paid(3, -1), undefined],
  [
    'a pending payment with an assigned doctor',
    { ...paid(3, -1), assignedDoctors: [{ doctorId: 'D' }] },
    '12 3.0h / 24h',
  ],
  ['an answer that is almost late', paid(23.96), '99 24.0h / 24h'],
  ['a late answer', paid(30), '100 30.0h / 24h late'],
  ['a question to the first available doctor', { ...paid(0.5), chosenDoctor: 'dynamic' }, '50 0.5h / 1h'],
  ['an answered question', { ...paid(13), ...answered() }, '50 12.0h / 24h'],
  ['an answer that is older than the payment', { ...paid(0.5), ...answered() }, undefined],
])(
  'administrators see how much of the promised response time has passed, if it has begun: %s',
  (_, question, shown) => {
    const progress = responseProgress({ _id: 'Q', ...question }, now);
    const { percent, text, isLate } = progress ?? {};
    expect(progress && [percent, text, isLate && 'late'].filter(Boolean).join(' ')).toBe(shown);
  },
);
