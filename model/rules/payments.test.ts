/*
 * Checks when a saved card can be used, when a question counts as paid or refunded, and which
 * copies of a question count as sent. The questions are partial records with only the fields that
 * the rules read. Their state comes from the `errorCode` of the first transaction, which is the
 * latest one.
 */
import { expect, test } from 'vitest';
import { QuestionName } from '../tables/question-kinds';
import { hasValidCardSaved, paymentIsRefunded, paymentIsSuccessful, sentCopies } from './payments';

test('a saved card is valid until its expiry time', () => {
  const now = new Date(2024, 5, 12, 10);
  const withCard = (mobilpay?: { tokenExpirationDate?: Date }) => ({
    patientProfile: { firstName: 'Ana', lastName: 'Pop', mobilpay },
  });
  expect(hasValidCardSaved(withCard({ tokenExpirationDate: new Date(2024, 5, 12, 10, 0, 1) }), now)).toBe(
    true,
  );
  // Expiry at this very moment is already too late, since the date must be later than `now`.
  expect(hasValidCardSaved(withCard({ tokenExpirationDate: now }), now)).toBe(false);
  for (const user of [withCard({}), withCard(), {}, undefined])
    expect(hasValidCardSaved(user, now)).toBe(false);
});

test.each([
  ['a question paid by card counts as paid', QuestionName.SIMPLE, [0], true, false],
  [
    'a question that an administrator has marked as paid counts as paid',
    QuestionName.SIMPLE,
    [1001],
    true,
    false,
  ],
  [
    'a question whose latest payment is pending does not count as paid',
    QuestionName.SIMPLE,
    [-1, 0],
    false,
    false,
  ],
  ['a refunded question counts as refunded, not as paid', QuestionName.SIMPLE, [1002], false, true],
  ['a question without payments does not count as paid', QuestionName.SIMPLE, [], false, false],
  ['a free question counts as paid', QuestionName.FREE, [-1], true, false],
])('%s', (_what, name, results, paid, refunded) => {
  // The results are listed from the latest to the earliest, so [-1, 0] is a pending payment after
  // an approved one, and the approved one no longer counts.
  const question = { type: { name }, transactions: results.map((errorCode) => ({ errorCode })) };
  expect(paymentIsSuccessful(question)).toBe(paid);
  expect(paymentIsRefunded(question)).toBe(refunded);
});

test("a patient's reply to a doctor's request for details needs no payment", () => {
  // This holds only while there is no transaction: once a result exists, that result decides.
  expect(paymentIsSuccessful({ isFreeClarification: true })).toBe(true);
});

test('a question and all its copies count as sent when a copy of a copy is paid', () => {
  // Unless told otherwise, a question gets a result that doesn't count as paid.
  const ask = (_id: string, duplicateQuestionId?: string, errorCode = 35) => ({
    _id,
    type: { duplicateQuestionId },
    transactions: [{ errorCode }],
  });
  const questions = [
    ask('original'),
    ask('copy', 'original'),
    ask('copy of the copy', 'copy', 0),
    ask('another question'),
  ];
  const paid = 'copy of the copy';
  // The chain leads from the last copy through "copy" to "original", so all three share one first
  // question and give the same answer. The unrelated question has no paid copy.
  expect(questions.map((question) => sentCopies(questions, question).map(({ _id }) => _id))).toEqual([
    [paid],
    [paid],
    [paid],
    [],
  ]);
});
