import { expect, test } from 'vitest';
import { doctorIsOnline, doctorOf, doctorsOf } from './question-doctors';

const answers = [{ doctorId: 'A' }, { doctorId: 'B' }];
const assignedDoctors = [{ doctorId: 'C' }];

test('the doctor of a question is who answered, else who was asked, else who was chosen', () => {
  const question = { _id: 'Q', chosenDoctor: 'auto' };
  expect(doctorOf({ ...question, answers, assignedDoctors })).toBe('A');
  expect(doctorOf({ ...question, answers: [], assignedDoctors })).toBe('C');
  expect(doctorOf({ ...question, chosenDoctor: 'dynamic', assignedDoctors })).toBe('dynamic');
  expect(doctorOf(question)).toBe('auto');
  expect(doctorsOf({ ...question, answers, assignedDoctors })).toEqual(['A', 'B']);
  expect(doctorsOf({ ...question, answers: [], assignedDoctors: [] })).toEqual(['auto']);
});

test('a practice has hours of its own, and somebody always answers for the platform', () => {
  const practice = { status: 'red', virtualPractice: { status: true } } as const;
  const type = { isForVirtualPractice: true };
  expect(doctorIsOnline({ _id: 'Q', chosenDoctor: 'A' }, practice)).toBe(false);
  expect(doctorIsOnline({ _id: 'Q', chosenDoctor: 'A', type }, practice)).toBe(true);
  expect(doctorIsOnline({ _id: 'Q', chosenDoctor: 'A' }, undefined)).toBe(false);
  expect(doctorIsOnline({ _id: 'Q', chosenDoctor: 'dynamic' }, undefined)).toBe(true);
});
