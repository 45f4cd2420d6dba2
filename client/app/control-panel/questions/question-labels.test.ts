/*
 * Tests the labels and the answer timer that the control panel shows for a question. Small
 * builders make partial questions with times relative to a fixed `now`, and `labelsOf` turns each
 * label into one line of text, so that a table row can state its expected result as a string. The
 * first table checks that labels appear, the test after it that they are left out, and the last
 * table checks the timer.
 */
import { expect, test } from 'vitest';
import type { Question } from '@model/records/question';
import { HOUR } from '@model/tables/durations';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { questionLabels, QuestionSurroundings, responseProgress } from './question-labels';

/**
 * Fixed, so that durations and dates don't depend on when the tests run. In Romania it is 14:00 at
 * this moment, as winter time is two hours ahead of UTC.
 */
const now = new Date('2026-03-10T12:00Z');
/**
 * Negative hours lie in the future: `ago(-1)` is 13:00 UTC, which the row about the video meeting
 * expects as 15:00 Romanian time.
 */
const ago = (hours: number) => new Date(now.getTime() - hours * HOUR);
/**
 * A question with one transaction, last updated the given number of hours ago. Without a code it
 * counts as approved.
 */
const paid = (hours: number, errorCode: number = MobilpayErrorCode.APPROVED) => ({
  transactions: [{ errorCode, updatedAt: ago(hours) }],
});
const ana = { firstName: 'Ana', lastName: 'Pop', prefix: 'Dr.' };
/**
 * Joins the parts of a label in a fixed order: icons, text, tooltip, colour, action. Missing parts
 * are dropped, so 'truck | 0d 4h 0m | …' without a colour at the end also proves that the label
 * has none. Only the doctor "D" has a profile; for other ids, such as 'gone', `profileOf` returns
 * undefined.
 */
const labelsOf = (question: Partial<Question>, more: Partial<QuestionSurroundings> = {}) =>
  questionLabels(
    { _id: 'Q', createdAt: ago(50), ...question },
    { now, profileOf: (id) => (id === 'D' ? ana : undefined), ...more },
  ).map(({ icons, text, tooltip, colour, action }) =>
    [icons?.join('+'), text, tooltip, colour, action].filter(Boolean).join(' | '),
  );

/**
 * Written one hour before `now` and exactly 150 characters long, the shortest length that isn't
 * marked as short; the row with 149 characters expects orange.
 */
const answer = { doctorId: 'D', answer: 'a'.repeat(150), createdAt: ago(1) };
/**
 * The given fields replace or extend those of `answer`, so a row states just what differs.
 */
const answered = (more: object = {}) => ({ answers: [{ ...answer, ...more }] });

// Each row holds the end of the test's name, the question and one expected label. The waiting time
// runs from the payment to the answer: paid 5 hours ago and answered 1 hour ago gives 4 hours,
// which isn't late. Paid 28.1 hours ago gives 27.1 hours, or 1d 3h 6m, which is late; the
// `assignedAt` of 6 hours ago doesn't shorten it.
test.each<[string, Partial<Question>, string]>([
  ['that it is not paid', {}, 'credit card+exclamation triangle | n/a | Status plată: n/a | orange'],
  ['that it is paid', paid(1), 'credit card+check | Status plată: Plata a fost acceptată [cod 0]'],
  [
    'that an administrator marked the question as paid',
    paid(1, 1001),
    'hand paper outline+check | Status plată: Plată manuală [cod 1001]',
  ],
  [
    'a pending payment',
    paid(1, -1),
    'credit card+hourglass half | Status plată: Plată neefectuată [cod -1] | yellow',
  ],
  ['a refund', paid(1, 1002), 'credit card+check | Status plată: Plată returnată [cod 1002] | teal'],
  [
    'a declined payment',
    paid(1, 20),
    'credit card+exclamation triangle | Status plată: Fonduri insuficiente [cod 20] | orange',
  ],
  [
    'its price',
    { type: { price: 1250 } },
    'money bill alternate | 1,250.00 lei | Preț întrebare: 1,250.00 lei',
  ],
  [
    'the time of a booked video meeting',
    {
      ...paid(1),
      videoMeetingDetails: { date: now, interval: { startingTime: ago(-1), endingTime: ago(-1.5) } },
    },
    'calendar | 10.03.2026 15:00 | Consultație: marți, 10 martie, 15:00 - 15:30 (ora României)',
  ],
  [
    'the agreed time of a requested call',
    {
      ...paid(1),
      remoteConsultation: { maxDuration: 20 },
      answers: [
        {
          doctorId: 'D',
          remoteConsultation: { finalConsultationDate: { date: '11.03.2026', hour: '09', minute: '30' } },
        },
      ],
    },
    'calendar | 11.03.2026 09:30 | Consultație: miercuri, 11 martie, 09:30 - 09:50 (ora României)',
  ],
  [
    "a doctor's fee of 0 lei after a refund",
    { ...paid(1, 1002), type: { doctorFee: 22 } },
    'user md | 0.00 lei | Onorariu doctor: 0.00 lei',
  ],
  [
    'a discount',
    { discountProperties: { value: 20, valueType: 'PERCENTAGE' } },
    'gift | 20 % | Discount: 20 %',
  ],
  ["the patient's mood", { patientDetails: { emotionalState: 2 } }, '😢 Trist | Pacientul se simte 😢 trist'],
  ['a button to close it', {}, 'flag checkered | Marchează întrebarea ca fiind încheiată | end'],
  [
    'that it is closed',
    { noAnswerNeeded: true },
    'flag checkered+check | Întrebare marcată ca fiind încheiată | teal',
  ],
  [
    'how long the patient has waited for the answer',
    { ...paid(5), ...answered() },
    'truck | 0d 4h 0m | Viteză răspuns (pentru user): 0d 4h 0m',
  ],
  [
    'that the answer came late',
    { ...paid(28.1), ...answered(), assignedAt: ago(6) },
    'truck | 1d 3h 6m | Viteză răspuns (pentru user): 1d 3h 6m (>4h) | orange',
  ],
  ["the answer's length", answered(), 'list | 150 chr | Dr. Pop Ana - răspuns 150 caractere'],
  [
    'that the answer is short',
    answered({ answer: 'a'.repeat(149) }),
    'list | 149 chr | Dr. Pop Ana - răspuns 149 caractere (<150chr) | orange',
  ],
  [
    'which doctor has seen it',
    { seenByDoctorsArray: [{ doctorId: 'gone' }, { doctorId: 'D', seenAt: ago(2) }] },
    'eye+user md | Dr. Ana Pop a vazut intrebarea acum 2 ore.',
  ],
  [
    'that a thumb down awaits approval',
    answered({ feedback: { thumbsUpOrDown: 'down', thumbApproved: false } }),
    'thumbs down | Thumbs down | blue | thumbs',
  ],
  [
    'an old thumb down that needs no approval',
    answered({ feedback: { thumbsUpOrDown: 'down' } }),
    'thumbs down | Thumbs down | thumbs',
  ],
  [
    'that a feedback text awaits approval',
    answered({ feedback: { thumbsUpOrDown: 'up', userFeedbackText: 'Mulțumesc!' } }),
    'star | Feedback | blue | feedback',
  ],
  [
    'that it was sent to two of five groups of doctors',
    { chosenDoctor: 'dynamic', numberOfGroupsAssigned: 2 },
    'users | 2/5 | Întrebare trimisă la 2 din 5  grupuri de doctori până acum | olive | groups',
  ],
])('the labels of a question in the control panel show %s', (_, question, label) => {
  // Needs one label that equals the expected string in full; other labels may be present. The
  // groups are passed for each row, but they matter to the last one, where 2 of 5 groups gives
  // "2/5".
  expect(labelsOf(question, { groups: { numberOfGroups: 5, eventId: 'E' } })).toContain(label);
});

test('the control panel hides buttons and labels that do not apply to a question, such as "refund" if the patient paid nothing', () => {
  // Searches for a part of the text anywhere in a label, so a false result means that no label
  // mentions it.
  const has = (question: Partial<Question>, text: string) =>
    labelsOf(question).some((label) => label.includes(text));
  const type = { price: 60 };
  // A payment marked by hand, with code 1001, can still be refunded. The two lines below lose the
  // button because the payment was already returned or the price is 0.
  expect(has({ ...paid(1, 1001), type }, 'rambursată')).toBe(true);
  expect(has({ ...paid(1, 1002), type }, 'rambursată')).toBe(false);
  expect(has({ ...paid(1), type: { price: 0 } }, 'rambursată')).toBe(false);
  // After a payment marked by hand, no answering speed is shown, although the question has an
  // answer.
  expect(has({ ...paid(1, 1001), ...answered() }, 'Viteză')).toBe(false);
  expect(has({ patientDetails: { emotionalState: 0 } }, 'simte')).toBe(false);
  // An answered question shows neither the button to close it nor the label that it is closed, as
  // both texts contain this word.
  expect(has(answered(), 'încheiată')).toBe(false);
  // No groups are passed here, so the total is unknown: the label reads "2" instead of "2/5" and
  // has no action.
  expect(labelsOf({ chosenDoctor: 'dynamic', numberOfGroupsAssigned: 2 })).toContain(
    'users | 2 | Întrebare trimisă la 2  grupuri de doctori până acum | olive',
  );
});

// Expected strings hold the percentage, the elapsed and allowed hours, and 'late' if overdue. The
// percentage is rounded down: 3 of 24 hours is 12.5 and shows 12, and 23.96 hours shows 99
// although the text already reads 24.0h. It stops at 100, as after 30 hours. An answer ends the
// count, so paid 13 hours ago and answered 1 hour ago gives 12 of 24 hours, or 50.
test.each<[string, Partial<Question>, string | undefined]>([
  ['does not start before the payment', {}, undefined],
  ['does not start while the payment is pending', paid(3, -1), undefined],
  [
    'starts despite a pending payment if a doctor is already assigned to the question',
    { ...paid(3, -1), assignedDoctors: [{ doctorId: 'D' }] },
    '12 3.0h / 24h',
  ],
  ['shows no delay shortly before the 24-hour deadline', paid(23.96), '99 24.0h / 24h'],
  ['shows a delay after the 24-hour deadline', paid(30), '100 30.0h / 24h late'],
  ['runs for one hour if any doctor may answer', { ...paid(0.5), chosenDoctor: 'dynamic' }, '50 0.5h / 1h'],
  ['stops when the doctor answers', { ...paid(13), ...answered() }, '50 12.0h / 24h'],
  ['is hidden if the answer is older than the payment', { ...paid(0.5), ...answered() }, undefined],
])("in the control panel, the timer for a doctor's answer %s", (_, question, shown) => {
  const progress = responseProgress({ _id: 'Q', ...question }, now);
  const { percent, text, isLate } = progress ?? {};
  // Without progress the result stays undefined rather than an empty string, which is what the
  // rows for a hidden timer expect.
  expect(progress && [percent, text, isLate && 'late'].filter(Boolean).join(' ')).toBe(shown);
});
