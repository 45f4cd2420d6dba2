import { expect, test } from 'vitest';
import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import { canBeAsked, doctorOf, doctorsOf, doctorToAsk } from './question-doctors';

const answers = [{ doctorId: 'A' }, { doctorId: 'B' }];
const assignedDoctors = [{ doctorId: 'C' }];

test('a question belongs to the doctor who answered it, or else to the assigned doctor, or else to the doctor whom the patient chose', () => {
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

test("a patient's next message goes to the doctor who has answered or asked for details", () => {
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
  ['who is online', {}, 'question, practice, meeting in practice, free, free in practice, clarification'],
  [
    'whose verification is unknown',
    { verified: undefined },
    'question, practice, meeting in practice, free, free in practice, clarification',
  ],
  ["who isn't verified", { verified: false }, 'clarification'],
  [
    'who is online only on the practice page',
    { status: 'red' },
    'practice, free, free in practice, clarification',
  ],
  [
    'whose practice page is offline',
    { virtualPractice: { enabled: true, status: false } },
    'question, meeting in practice, free, free in practice, clarification',
  ],
  [
    'whose practice page is disabled by the platform',
    { virtualPractice: { enabled: false, status: true } },
    'question, meeting in practice, free, clarification',
  ],
  [
    'who offers no video meetings',
    { videoMeeting: false },
    'question, practice, free, free in practice, clarification',
  ],
])('patients can send only permitted kinds of question to a doctor %s', (_name, change, taken) => {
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
