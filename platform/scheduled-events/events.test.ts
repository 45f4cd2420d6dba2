import { beforeEach, expect, test, vi } from 'vitest';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import { DAY, HOUR } from '../../model/tables/durations';
import { FlagTypes } from '../../model/tables/feature-flags';
import { settings } from '../../model/tables/limits';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { QuestionName } from '../../model/tables/question-kinds';
import { ScheduledEventType } from '../../model/tables/scheduled-events';
import type { Backend } from '../backend';
import { createPlatform } from '../platform';
import { recordPayment } from '../questions/payment';
import { runDueEvents, runEvent } from './events';
import { scheduleCallReminders, scheduleExpiryNotice } from './schedule';

let backend: Backend;
let now: Date;

beforeEach(() => {
  now = new Date('2026-06-01T09:00Z');
  ({ backend } = createPlatform({ port: 0, clientFolder: 'dist/client', now: () => now }));
  backend.flags.insert({ label: FlagTypes.SCHEDULED_EVENTS.label, active: true });
  const doctorProfile = { firstName: 'Ana', lastName: 'Pop', verified: true, status: 'green' } as const;
  backend.users.insert({ _id: 'patient' });
  for (const _id of ['a', 'b']) backend.users.insert({ _id, doctorProfile });
});

function pass(hours: number): void {
  now = new Date(now.getTime() + hours * HOUR);
  runDueEvents(backend);
}
const told = (userId: string) =>
  backend.users.get(userId)!.notifications?.notifications?.map(({ description }) => description) ?? [];

test('the next group of doctors gets a question that nobody has accepted in time', () => {
  backend.settings.insert({
    name: settings.DYNAMIC_DOCTORS_GROUPS,
    categories: { Cardiologie: { groups: [['a'], ['b']], currentGroupPointer: 0 } },
  });
  const ask = () => {
    const question = { owner: 'patient', chosenDoctor: 'dynamic', preference: 'Cardiologie' };
    const { _id } = backend.questions.insert(question);
    recordPayment(backend, _id);
    return () => backend.questions.get(_id)!.assignedDoctors!.map(({ doctorId }) => doctorId);
  };
  const assigned = ask();
  pass(0.5);
  expect(assigned()).toEqual(['a']);
  pass(1);
  expect(assigned()).toEqual(['a', 'b']);

  const [early, type] = [ask(), ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT];
  const event = backend.scheduledEvents.find(({ properties }) => properties?.type === type).at(-1)!;
  runEvent(backend, event);
  expect(early()).toEqual(['a', 'b']);
  expect(backend.scheduledEvents.get(event._id)?.executed).toBe(true);

  const taken = ask();
  backend.questions.find().forEach(({ _id }) => backend.questions.update(_id, { acceptedBy: 'a' }));
  pass(2);
  expect(taken()).toEqual(['a']);
});

test('a question for the first available doctor is assigned to doctors who come online later', () => {
  const setStatus = (doctorId: string, status: DoctorProfile['status']) =>
    backend.users.update(doctorId, ({ doctorProfile }) => ({ doctorProfile: { ...doctorProfile!, status } }));
  ['a', 'b'].forEach((doctorId) => setStatus(doctorId, 'red'));
  backend.settings.insert({
    name: settings.DYNAMIC_DOCTORS_GROUPS,
    categories: { Cardiologie: { groups: [['a', 'b']], currentGroupPointer: 0 } },
  });
  const question = { owner: 'patient', chosenDoctor: 'dynamic', preference: 'Cardiologie' };
  const { _id } = backend.questions.insert(question);
  recordPayment(backend, _id);
  pass(1);
  expect(backend.questions.get(_id)!.assignedDoctors).toBeUndefined();
  setStatus('a', 'green');
  pass(1);
  setStatus('b', 'green');
  pass(1);
  expect(backend.questions.get(_id)).toMatchObject({
    assignedDoctors: [{ doctorId: 'a' }, { doctorId: 'b' }],
    numberOfGroupsAssigned: 1,
  });
});

test('doctors and patients are reminded of video meetings, and patients are warned before a conversation expires', () => {
  const startingTime = new Date(now.getTime() + 30 * HOUR);
  const interval = { startingTime, endingTime: new Date(startingTime.getTime() + HOUR / 2) };
  const question = { owner: 'patient', title: 'Tuse', updatedAt: now };
  const answered = { ...question, answers: [{ doctorId: 'b' }] };
  const schedule = [{ date: startingTime, available: true, intervals: [interval] }];
  backend.videoMeetingsSchedules.insert({ _id: 'a', schedule });
  const meeting = backend.questions.insert({
    ...question,
    chosenDoctor: 'a',
    videoMeetingDetails: { date: startingTime, interval },
  });
  recordPayment(backend, meeting._id);
  pass(6);
  pass(23);
  expect([told('patient').length, told('a').length]).toEqual([3, 3]);
  expect(told('a')[0]).toMatch(/\(ora României\)/);
  pass(25);
  expect(told('a')).toHaveLength(3);
  pass(1);
  expect(told('a')[0]).toContain('Timpul de răspuns pentru „Tuse” a trecut');

  const inThreeWeeks = new Date(now.getTime() + 21 * DAY);
  const ahead = { date: inThreeWeeks, interval: { startingTime: inThreeWeeks, endingTime: inThreeWeeks } };
  [
    answered,
    { ...answered, childId: 'next' },
    { ...answered, transactions: [{ errorCode: MobilpayErrorCode.PAYMENT_REFUNDED }] },
    { ...answered, type: { name: QuestionName.FREE }, videoMeetingDetails: ahead },
  ].forEach((fields) => scheduleExpiryNotice(backend, backend.questions.insert(fields)));
  pass(12 * 24);
  expect(told('patient')).toHaveLength(4);
  // The conversation was last changed on 1 June, so 15 June is its last day.
  expect(told('patient')[0]).toContain('„Tuse” expiră luni, 15 iunie, la ora 24:00 (ora României)');
});

test('a scheduled event that an administrator has run early does not run again on its date', () => {
  const answers = [{ doctorId: 'b' }];
  const question = backend.questions.insert({ owner: 'patient', title: 'Tuse', updatedAt: now, answers });
  scheduleExpiryNotice(backend, question);
  runEvent(backend, backend.scheduledEvents.find()[0]!);
  pass(13 * 24);
  expect(told('patient')).toHaveLength(1);
});

test('when scheduled events are switched on again, the missed events run unless they are outdated', () => {
  backend.settings.insert({
    name: settings.DYNAMIC_DOCTORS_GROUPS,
    categories: { Cardiologie: { groups: [['a'], ['b']], currentGroupPointer: 0 } },
  });
  const [flag] = backend.flags.find();
  const ask = (title: string, fields = {}) =>
    backend.questions.insert({ owner: 'patient', title, updatedAt: now, ...fields });
  const open = ask('Tuse', { chosenDoctor: 'dynamic', preference: 'Cardiologie' });
  recordPayment(backend, open._id);
  const callIn = (title: string, hours: number) => {
    const startingTime = new Date(now.getTime() + hours * HOUR);
    const interval = { startingTime, endingTime: new Date(startingTime.getTime() + HOUR / 2) };
    const paid = {
      type: { name: QuestionName.FREE },
      chosenDoctor: 'a',
      assignedDoctors: [{ doctorId: 'a' }],
    };
    scheduleCallReminders(backend, ask(title, { ...paid, videoMeetingDetails: { interval } }));
  };
  callIn('Trecut', 20);
  // Both reminders of this consultation come due while events are switched off, but only the later reminder is sent.
  callIn('Viitor', 24.7);
  const failing = { type: ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION, doctorId: 'a', document: 'none' };
  backend.scheduledEvents.insert({ properties: failing, executionDate: now });
  vi.spyOn(console, 'error').mockImplementation(() => undefined);

  backend.flags.update(flag!._id, { active: false });
  const before = told('a');
  pass(24);
  expect(told('a')).toEqual(before);
  backend.flags.update(flag!._id, { active: true });
  pass(0);
  const after = told('a');
  expect(after.slice(0, -before.length)).toEqual([expect.stringContaining('Viitor')]);
  expect(backend.questions.get(open._id)!.assignedDoctors!.map(({ doctorId }) => doctorId)).toEqual([
    'a',
    'b',
  ]);
  const outcomes = backend.scheduledEvents
    .find(({ executionDate }) => executionDate! <= now)
    .map(({ executed, problem }) => problem ?? executed);
  expect(outcomes.sort()).toEqual(['failed', 'missed', 'missed', true, true]);

  pass(0);
  expect(told('a')).toEqual(after);
  expect(console.error).toHaveBeenCalledTimes(1);
});
