/*
 * Checks who is responsible for a question, who gets the patient's next message and which doctors
 * can be asked at all. The first tests vary the answers and the assigned doctors of a small
 * question. The availability table then changes one thing about a fully available doctor, tries
 * each way of sending and compares the names of those that remain open.
 */
import { expect, test } from 'vitest';
import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import { canBeAsked, continuesInPractice, doctorOf, doctorsOf, doctorToAsk } from './question-doctors';

/**
 * A and B have answered in this order and C is only assigned, so each expected letter shows which
 * source was used.
 */
const answers = [{ doctorId: 'A' }, { doctorId: 'B' }];
const assignedDoctors = [{ doctorId: 'C' }];

test('a question belongs to the doctor who answered it, or else to the assigned doctor, or else to the doctor whom the patient chose', () => {
  const question = { _id: 'Q', chosenDoctor: 'auto' };
  expect(doctorOf({ ...question, answers, assignedDoctors })).toBe('A');
  expect(doctorOf({ ...question, answers: [], assignedDoctors })).toBe('C');
  // For "dynamic", an assigned doctor isn't displayed before there is an answer.
  expect(doctorOf({ ...question, chosenDoctor: 'dynamic', assignedDoctors })).toBe('dynamic');
  expect(doctorOf(question)).toBe('auto');
  // With two proposals the later one decides, unlike ordinary answers, where the first one does.
  const proposals = answers.map((answer) => ({ ...answer, remoteConsultation: {} }));
  expect(doctorOf({ ...question, answers: proposals })).toBe('B');
  expect(doctorsOf({ ...question, answers, assignedDoctors })).toEqual(['A', 'B']);
  // Empty lists must count as missing, or the chosen doctor would be lost.
  expect(doctorsOf({ ...question, answers: [], assignedDoctors: [] })).toEqual(['auto']);
});

test("a patient's next message goes to the doctor who has answered or asked for details", () => {
  const asking = { doctorId: 'A', freeClarificationRequired: true };
  // The intersection with object removes undefined from the type, which a rest parameter needs.
  const toAsk = (...given: Question['answers'] & object) =>
    doctorToAsk({ _id: 'Q', chosenDoctor: 'C', answers: given });
  // In order: without answers the chosen doctor stays; a request for details goes back to A; B's
  // real answer outranks A's earlier request; of two real answers the first counts.
  expect([toAsk(), toAsk(asking), toAsk(asking, { doctorId: 'B' }), toAsk(...answers)]).toEqual([
    'C',
    'A',
    'B',
    'A',
  ]);
  // The same two answers in reverse order give A, because the request for details now comes last
  // and is still open.
  expect(toAsk({ doctorId: 'B' }, asking)).toBe('A');
  // The assigned doctor C gets the details, although A requested them.
  expect(doctorToAsk({ _id: 'Q', answers: [asking], assignedDoctors })).toBe('C');
});

/**
 * Open in every way. Rows are spread over it only one level deep, so a row that changes
 * virtualPractice must give the whole object.
 */
const doctor: DoctorProfile = {
  firstName: 'Ana',
  lastName: 'Pop',
  verified: true,
  status: 'green',
  virtualPractice: { enabled: true, status: true },
};
const practice = { isVirtualPractice: true };
const free = { isFree: true };
/**
 * The names are compared as one string, so they must keep the order of the keys in the object of
 * ways below.
 */
const everyKind = 'question, practice, meeting in practice, free, free in practice, clarification';
test.each<[title: string, change: Partial<DoctorProfile>, taken: string]>([
  ['a doctor who is online can receive every kind of question', {}, everyKind],
  ["a doctor whose verification status isn't loaded counts as verified", { verified: undefined }, everyKind],
  [
    "patients can't send new questions to a doctor who lost verification, but can answer the doctor's requests for details",
    { verified: false },
    'clarification',
  ],
  [
    'a doctor who is available only on the own practice page gets no paid questions from the rest of the site',
    { status: 'red' },
    'practice, free, free in practice, clarification',
  ],
  [
    'a doctor whose practice page is offline can receive no paid questions there',
    { virtualPractice: { enabled: true, status: false } },
    'question, meeting in practice, free, free in practice, clarification',
  ],
  [
    'a doctor whose practice page is disabled by the platform can receive no new questions there',
    { virtualPractice: { enabled: false, status: true } },
    'question, meeting in practice, free, clarification',
  ],
  [
    "patients can't request a video meeting with a doctor who offers none",
    { videoMeeting: false },
    'question, practice, free, free in practice, clarification',
  ],
])('%s', (_title, change, taken) => {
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
  // A doctor whose profile isn't loaded can't be asked, not even for free.
  expect(canBeAsked({ doctorId: 'gone' }, free)).toBe(false);
});

test("a follow-up to a colleague's practice needs an open practice, but the details that a colleague has requested don't", () => {
  const question: Question = { _id: 'Q', type: { isForVirtualPractice: true }, chosenDoctor: 'A' };
  const closed = { ...doctor, virtualPractice: { enabled: true, status: false } };
  const continues = (doctorId: string, asked: DoctorProfile) =>
    continuesInPractice(question, { doctorId, doctor: asked });
  // A is the chosen doctor, so an existing practice is enough even when closed. B is a colleague
  // and needs it open.
  expect([continues('A', closed), continues('B', closed), continues('B', doctor)]).toEqual([
    true,
    false,
    true,
  ]);
  // This changes the shared question, so it must come after the expectations above.
  question.answers = [{ doctorId: 'B', freeClarificationRequired: true }];
  expect(continues('B', closed)).toBe(true);
});

// Only an explicit false closes a specialty; if no specialties are loaded, the question can be
// sent.
test('patients can ask the first available doctor unless the specialty has this option turned off', () => {
  const asked = { doctorId: 'dynamic', specialties: { Cardiologie: true, Pediatrie: false } };
  const isOpen = (preference: string) => canBeAsked(asked, { preference });
  expect([isOpen('Cardiologie'), isOpen('Pediatrie'), canBeAsked({ doctorId: 'dynamic' })]).toEqual([
    true,
    false,
    true,
  ]);
});
