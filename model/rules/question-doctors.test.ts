import { expect, test } from 'vitest';
import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import { canBeAsked, doctorOf, doctorsOf, doctorToAsk } from './question-doctors';

const answers = [{ doctorId: 'A' }, { doctorId: 'B' }];
const assignedDoctors = [{ doctorId: 'C' }];

test("a question's doctor is the one who answered, or else the assigned doctor, or else the chosen doctor", () => {
  const question = { _id: 'Q', chosenDoctor: 'auto' };
  expect(doctorOf({ ...question, answers, assignedDoctors })).toBe('A');
  expect(doctorOf({ ...question, answers: [], assignedDoctors })).toBe('C');
  expect(doctorOf({ ...question, chosenDoctor: 'dynamic', assignedDoctors })).toBe('dynamic');
  expect(doctorOf(question)).toBe('auto');
  const proposals = answers.map((answer) => ({ ...answer, remoteConsultation: {} }));
  expect(doctorOf({ ...question, answers: proposals })).toBe('B');
  expect(doctorsOf({ ...question, answers, assignedDoctors })).toEqual(['A', 'B']);
  expect(doctorsOf({ ...question, answers: [], assignedDoctors: [] })).toEqual(['auto']);
});

test('follow-ups go to the first doctor who answered, and requested details to the doctor who must answer', () => {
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

/** A doctor who accepts all kinds of questions. */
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
  ['online', {}, 'question, practice, meeting in practice, free, free in practice, clarification'],
  [
    'whose verification is unknown',
    { verified: undefined },
    'question, practice, meeting in practice, free, free in practice, clarification',
  ],
  ["who isn't verified", { verified: false }, 'clarification'],
  ['online only in the practice', { status: 'red' }, 'practice, free, free in practice, clarification'],
  [
    'whose practice is offline',
    { virtualPractice: { enabled: true, status: false } },
    'question, meeting in practice, free, free in practice, clarification',
  ],
  [
    'whose practice the platform has disabled',
    { virtualPractice: { enabled: false, status: true } },
    'question, meeting in practice, free, clarification',
  ],
  [
    'without video meetings',
    { videoMeeting: false },
    'question, practice, free, free in practice, clarification',
  ],
])('a doctor %s can be asked only questions that the doctor accepts', (_name, change, taken) => {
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

test('patients can ask the first available doctor unless the specialty has this option turned off', () => {
  const asked = { doctorId: 'dynamic', specialties: { Cardiologie: true, Pediatrie: false } };
  const isOpen = (preference: string) => canBeAsked(asked, { preference });
  expect([isOpen('Cardiologie'), isOpen('Pediatrie'), canBeAsked({ doctorId: 'dynamic' })]).toEqual([
    true,
    false,
    true,
  ]);
});
