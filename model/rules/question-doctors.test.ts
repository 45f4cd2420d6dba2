import { expect, test } from 'vitest';
import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import { canBeAsked, doctorOf, doctorsOf, doctorToAsk } from './question-doctors';

const answers = [{ doctorId: 'A' }, { doctorId: 'B' }];
const assignedDoctors = [{ doctorId: 'C' }];

test('the doctor of a question is who answered, else who was asked, else who was chosen', () => {
  const question = { _id: 'Q', chosenDoctor: 'auto' };
  expect(doctorOf({ ...question, answers, assignedDoctors })).toBe('A');
  expect(doctorOf({ ...question, answers: [], assignedDoctors })).toBe('C');
  expect(doctorOf({ ...question, chosenDoctor: 'dynamic', assignedDoctors })).toBe('dynamic');
  expect(doctorOf(question)).toBe('auto');
  // Times for a consultation.
  const proposals = answers.map((answer) => ({ ...answer, remoteConsultation: {} }));
  expect(doctorOf({ ...question, answers: proposals })).toBe('B');
  expect(doctorsOf({ ...question, answers, assignedDoctors })).toEqual(['A', 'B']);
  expect(doctorsOf({ ...question, answers: [], assignedDoctors: [] })).toEqual(['auto']);
});

test('a patient goes on with who answered first, and clarifies to the one who has the question', () => {
  const asking = { doctorId: 'A', freeClarificationRequired: true };
  const toAsk = (...given: Question['answers'] & object) =>
    doctorToAsk({ _id: 'Q', chosenDoctor: 'C', answers: given });
  expect([toAsk(), toAsk(asking), toAsk(asking, { doctorId: 'B' }), toAsk(...answers)]).toEqual([
    'C',
    'A',
    'B',
    'A',
  ]);
  expect(toAsk({ doctorId: 'B' }, asking)).toBe('A');
  expect(doctorToAsk({ _id: 'Q', answers: [asking], assignedDoctors })).toBe('C');
});

/** Verified, here and in the practice; then one thing is switched off. */
const doctor: DoctorProfile = {
  firstName: 'Ana',
  lastName: 'Pop',
  verified: true,
  status: 'green',
  virtualPractice: { enabled: true, status: true },
};
const practice = { isVirtualPractice: true };
const free = { isFree: true };
test.each<[name: string, change: Partial<DoctorProfile>, taken: string]>([
  ['anything', {}, 'question, practice, meeting in practice, free, free in practice, clarification'],
  [
    'anything where nothing is told of papers',
    { verified: undefined },
    'question, practice, meeting in practice, free, free in practice, clarification',
  ],
  ['nothing without checked papers', { verified: false }, 'clarification'],
  ['in the practice alone', { status: 'red' }, 'practice, free, free in practice, clarification'],
  [
    'outside the practice alone',
    { virtualPractice: { enabled: true, status: false } },
    'question, meeting in practice, free, free in practice, clarification',
  ],
  [
    'nothing in a practice that the platform has closed',
    { virtualPractice: { enabled: false, status: true } },
    'question, meeting in practice, free, clarification',
  ],
  [
    'for no meeting once they are switched off',
    { videoMeeting: false },
    'question, practice, free, free in practice, clarification',
  ],
])('a doctor is asked %s', (_name, change, taken) => {
  const ways = {
    question: {},
    practice,
    'meeting in practice': { ...practice, isVideoMeeting: true },
    free,
    'free in practice': { ...practice, ...free },
    clarification: { ...practice, isFreeClarification: true },
  };
  const asked = { doctorId: 'A', doctor: { ...doctor, ...change } };
  const open = Object.entries(ways).filter(([, toSend]) => canBeAsked(asked, toSend));
  expect(open.map(([name]) => name).join(', ')).toBe(taken);
  expect(canBeAsked({ doctorId: 'gone' }, free)).toBe(false);
});

test('the first available doctor is asked where the specialty has one, as far as it is known', () => {
  const asked = { doctorId: 'dynamic', specialties: { Cardiologie: true, Pediatrie: false } };
  const isOpen = (preference: string) => canBeAsked(asked, { preference });
  expect([isOpen('Cardiologie'), isOpen('Pediatrie'), canBeAsked({ doctorId: 'dynamic' })]).toEqual([
    true,
    false,
    true,
  ]);
});
