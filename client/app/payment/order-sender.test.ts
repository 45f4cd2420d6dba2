/*
 * Compares one order with a stored question that differs from it in a single field per row.
 */
import type { Question } from '@model/records/question';
import { matchesOrder } from './order-sender';

it.each<[boolean, string, Partial<Question>]>([
  [true, 'was stored with surplus spaces', { title: ' Febră ' }],
  [false, 'is about a patient of another gender', { patientDetails: { gender: 'male' } }],
  [false, 'was sent to another doctor', { chosenDoctor: 'D2' }],
])('`matchesOrder` returns %s if a question with the same text %s', (isSame, _case, stored) => {
  const patientDetails = { gender: 'female' as const };
  // `stored` comes last to override the defaults. The creation time of 1 ms must exceed the start
  // time 0, or no row could match.
  const question = { title: 'Febră', chosenDoctor: 'D1', createdAt: new Date(1), patientDetails, ...stored };
  expect(
    matchesOrder({ title: 'Febră', gender: 'female' }, { doctorId: 'D1' }, 0)({ _id: 'Q1', ...question }),
  ).toBe(isSame);
});
