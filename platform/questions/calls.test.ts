/*
 * Checks how calls, meaning video meetings and consultations at an agreed time, behave when times
 * clash, pass or change and when doctors come and go. Each test gets a new platform with one
 * patient and two doctors, ana and dan, and moves time forward by assigning to `now`. The outcome
 * is read from three places: the stage of the call, the fees owed to the doctors and the
 * notifications users received.
 */
import { beforeEach, expect, test } from 'vitest';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import { callOf, isHeldByColleague, ratedAnswer } from '../../model/rules/calls';
import { lacksDoctor } from '../../model/rules/question-doctors';
import { DAY, HOUR } from '../../model/tables/durations';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import type { Backend } from '../backend';
import { question as questionReaders } from '../data/readers/question';
import { partFor } from '../data/readers/readers';
import { feesOwed } from '../doctors/fees';
import { createPlatform } from '../platform';
import { acceptQuestion, answerQuestion } from './answers';
import { assignDoctors, releaseDoctor, unassignDoctor } from './assignment';
import { agreeOnTime, lacksTimes, moveMeeting, openTimes, proposeTimes, remindOfCall } from './calls';
import { endQuestion, endQuestionsOf } from './endings';
import { changeFeedback } from './feedback';
import { refundPayment } from './payment';
import { freeSlot, freeSlots } from './slots';

let backend: Backend;
let now: Date;

beforeEach(() => {
  now = new Date('2026-06-01T09:00Z');
  // The platform gets a function that reads the variable, so assigning to `now` later also changes
  // its clock.
  ({ backend } = createPlatform({ port: 0, clientFolder: 'dist/client', now: () => now }));
  backend.users.insert({ _id: 'patient' });
  const schedule = [
    { date: slot(10).date, available: true, intervals: [{ ...slot(10).interval, endingTime: at(12) }] },
  ];
  for (const _id of ['ana', 'dan']) {
    backend.users.insert({
      _id,
      doctorProfile: { firstName: _id, lastName: 'Pop', verified: true } as DoctorProfile,
    });
    // Both doctors offer 4 June from 10:00 to 12:00, which makes four half-hour slots.
    backend.videoMeetingsSchedules.insert({ _id, schedule });
  }
});

/** Returns the given hour of 4 June, Romanian time. */
const at = (hour: number) => new Date(Date.UTC(2026, 5, 4) + (hour - 3) * HOUR);
/**
 * A slot lasts half an hour: `slot(10)` runs from 10:00 to 10:30.
 */
const slot = (hour: number) => ({
  date: new Date('2026-06-04T00:00Z'),
  interval: { startingTime: at(hour), endingTime: new Date(at(hour).getTime() + HOUR / 2) },
});
/**
 * The form in which consultation times are proposed. `time(10.5)` gives hour 10 and minute 30.
 */
const time = (hour: number) => ({
  date: '04.06.2026',
  hour: String(Math.floor(hour)),
  minute: hour % 1 ? '30' : '00',
});

/**
 * The approved transaction makes the question count as paid. The doctor's share is 56 of 80, the
 * amount expected in the fee checks below.
 */
const paid = (question: Partial<Question>) =>
  backend.questions.insert({
    owner: 'patient',
    title: 'Tuse',
    type: { price: 80, doctorFee: 56 },
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    ...question,
  })._id;
/**
 * Inserted with its doctor already assigned, so neither the doctor nor the patient has a
 * notification from the preparation.
 */
const meeting = (doctorId: string, hour: number) =>
  paid({
    chosenDoctor: doctorId,
    isVideoMeeting: true,
    videoMeetingDetails: slot(hour),
    assignedDoctors: [{ doctorId }],
  });
/**
 * Goes through the real steps up to the proposal, so the doctor has already been notified. The
 * patient still has to agree on the hour.
 */
function consultation(doctorId: string, hour: number): string {
  const id = paid({ remoteConsultation: { voiceOrVideo: 'voice', maxDuration: 20 } });
  assignDoctors(backend, id, [doctorId]);
  acceptQuestion(backend, id, doctorId);
  proposeTimes(backend, stored(id), doctorId, [time(hour)]);
  return id;
}
const stored = (id: string) => backend.questions.get(id)!;
/**
 * The newest notification comes first, so `told(id)[0]` is the latest one.
 */
const told = (userId: string) =>
  (backend.users.get(userId)!.notifications?.notifications ?? []).map(({ description }) => description);
/**
 * The first amount is ana's, the second dan's.
 */
const owed = () => ['ana', 'dan'].map((doctorId) => feesOwed(backend, doctorId).amount);

test("a doctor can't promise the same hour to two patients", () => {
  // Both consultations can propose 10:00, because a proposal doesn't reserve the hour. Only the
  // patient's agreement does.
  const [first, rival] = [consultation('ana', 10), consultation('ana', 10)];
  agreeOnTime(backend, stored(first), time(10));
  const [later, colleagues] = [meeting('ana', 11), meeting('dan', 10)];

  const free = freeSlots(backend, 'ana')['2026-06-04']!.map(({ startingTime }) => startingTime);
  // Of the four slots, 10:00 is taken by the agreed consultation and 11:00 by the meeting.
  expect(free).toEqual([10.5, 11.5].map(at));
  // 15:00 is open although the schedule ends at 12:00: the schedule doesn't limit the times
  // proposed for consultations.
  expect(openTimes(backend, stored(rival), 'ana', [time(10), time(15)])).toEqual([false, true]);
  // Covers each way to occupy an hour: agreeing, proposing, booking, moving a meeting, and joining
  // a colleague's meeting.
  for (const attempt of [
    () => agreeOnTime(backend, stored(rival), time(10)),
    () => proposeTimes(backend, stored(rival), 'ana', [time(11)]),
    () => freeSlot(backend, 'ana', slot(10)),
    () => moveMeeting(backend, stored(later), 'ana', slot(10)),
    () => assignDoctors(backend, colleagues, ['ana']),
  ]) {
    expect(attempt).toThrow('Interval already booked');
  }
});

test('a video meeting counts as missed if no doctor is assigned to it at its time', () => {
  const id = meeting('ana', 10);
  unassignDoctor(backend, id, 'ana');
  // Once removed from the meeting, ana can be booked again for the same slot.
  expect(freeSlot(backend, 'ana', slot(10))).toEqual(slot(10));
  now = at(11);
  expect([callOf(stored(id), now)?.stage, lacksTimes(backend, stored(id)), owed()]).toEqual([
    'missed',
    true,
    [0, 0],
  ]);
  assignDoctors(backend, id, ['dan']);
  expect(told('patient')[0]).toContain('nu a avut loc');
  // A doctor assigned afterwards doesn't turn the missed meeting into a held one and earns nothing
  // from it.
  expect([callOf(stored(id), now)?.stage, owed()]).toEqual(['missed', [0, 0]]);
  moveMeeting(backend, stored(id), 'dan', slot(11.5));
  now = at(12.1);
  // The new slot ends at 12:00, so at 12:06 the fee is due to dan, who was assigned while it took
  // place.
  expect(owed()).toEqual([0, 56]);
});

test('a doctor who is removed from a video meeting and assigned again gets the fee', () => {
  const id = meeting('ana', 10);
  unassignDoctor(backend, id, 'ana');
  assignDoctors(backend, id, ['ana']);
  now = at(11);
  acceptQuestion(backend, id, 'ana');
  answerQuestion(backend, id, 'ana', { answer: 'Scrisoarea medicală.' });
  expect([callOf(stored(id), now)?.stage, owed()]).toEqual(['held', [56, 0]]);
});

test('the patient is notified when another doctor takes over the video meeting', () => {
  const id = meeting('ana', 10);
  assignDoctors(backend, id, ['dan']);
  // While ana is still assigned, dan is only an addition, so the patient hears nothing. The
  // removal of ana below is what makes him the doctor of the meeting.
  expect([told('dan')[0], told('patient')]).toEqual([expect.stringContaining('10:00'), []]);
  unassignDoctor(backend, id, 'ana');
  expect(told('patient')[0]).toContain('cu dan Pop');

  // It is 10:36, six minutes after the meeting ended.
  now = at(10.6);
  assignDoctors(backend, id, ['ana']);
  const before = told('ana');
  moveMeeting(backend, stored(id), 'dan', slot(11));
  // Moving the meeting to dan's slot doesn't concern ana, so she gets no further message.
  expect(told('ana')).toEqual(before);
  unassignDoctor(backend, id, 'dan');
  expect(lacksDoctor(stored(id))).toBe(true);
  expect(told('patient')[0]).toContain('Te anunțăm când o preia alt doctor');
});

test('to be paid for replacing a colleague in a video meeting, a doctor must accept the task before the meeting ends', () => {
  const [accepted, late] = [meeting('ana', 10), meeting('ana', 11)];
  for (const id of [accepted, late]) assignDoctors(backend, id, ['dan']);
  acceptQuestion(backend, accepted, 'dan');
  expect(told('patient')[0]).toContain('cu dan Pop');
  // The first meeting ended at 10:30. As dan accepted it beforehand, its fee is his and not ana's.
  now = at(10.6);
  expect(owed()).toEqual([0, 56]);
  now = at(12);
  acceptQuestion(backend, late, 'dan');
  // The second meeting ended at 11:30 and dan accepted it at 12:00, so its fee goes to ana. His 56
  // is still the one from the first meeting.
  expect(owed()).toEqual([56, 56]);
});

test('when all times proposed for a consultation have become unavailable, the doctor gets one notification, not several', () => {
  const id = consultation('ana', 10);
  // Has to come before the rival agrees on 12:00, since a time that is already taken can't be
  // proposed.
  proposeTimes(backend, stored(id), 'ana', [time(10), time(12)]);
  const rival = consultation('ana', 12);
  agreeOnTime(backend, stored(rival), time(12));
  // At 10:30 the first proposed time has passed, and the second belongs to the rival consultation.
  now = at(10.5);
  const before = told('ana').length;
  for (const hour of [10, 12]) expect(() => agreeOnTime(backend, stored(id), time(hour))).toThrow();
  // `slice(0, -before)` leaves the notifications added since the count. It needs `before` above
  // zero, because `slice(0, -0)` is empty. Two failed attempts must add exactly one message.
  expect(told('ana').slice(0, -before)).toEqual([expect.stringContaining('Propune altele')]);
});

test('a consultation goes to the doctor whose proposed time the patient chooses', () => {
  const id = consultation('ana', 10);
  now = at(9);
  assignDoctors(backend, id, ['dan']);
  acceptQuestion(backend, id, 'dan');
  // The hour was proposed by ana, so the consultation becomes hers although dan has accepted it
  // too.
  agreeOnTime(backend, stored(id), time(10));
  expect(told('dan')[0]).toContain('nu mai așteaptă un răspuns de la tine');
  expect(() => proposeTimes(backend, stored(id), 'dan', [time(12)])).toThrow();
  assignDoctors(backend, id, ['ana']);
  expect(told('ana')[0]).toContain('Ai o consultație telefonică');
  proposeTimes(backend, stored(id), 'ana', [time(11)]);
  // A new proposal before the agreed hour withdraws the agreement, and the patient has to choose
  // again.
  expect(callOf(stored(id), now)?.stage).toBe('proposed');
});

test("a patient's feedback about a missed consultation is deleted when the doctor proposes a new time", () => {
  const id = consultation('ana', 10);
  agreeOnTime(backend, stored(id), time(10));
  now = at(11);
  changeFeedback(backend, id, 0, { thumbsUpOrDown: 'down' });
  proposeTimes(backend, stored(id), 'ana', [time(12)]);
  // The rating was about the call at 10:00 that didn't happen, so it mustn't count for the one at
  // 12:00.
  expect(stored(id).answers![0]!.feedback).toBeUndefined();
});

test("a doctor who isn't assigned to a consultation can't propose times for it", () => {
  const id = consultation('ana', 10);
  agreeOnTime(backend, stored(id), time(10));
  now = at(11);
  expect(() => proposeTimes(backend, stored(id), 'dan', [time(12)])).toThrow();
  // The refused proposal leaves ana's fee for the agreed call untouched.
  expect(owed()).toEqual([56, 0]);
});

test('a doctor whose video meeting was taken over by another doctor is free at that time', () => {
  const id = meeting('ana', 10);
  // Written directly to the record, to get a meeting that ana has answered but is no longer
  // assigned to.
  backend.questions.update(id, { answers: [{ doctorId: 'ana' }], assignedDoctors: [] });
  moveMeeting(backend, stored(id), 'dan', slot(11));
  const read = partFor('doctor', stored(id), questionReaders)!;
  expect(['ana', 'dan'].map((doctorId) => isHeldByColleague(read, doctorId, now))).toEqual([true, false]);
  // The only answer is ana's, and dan is the one who holds the meeting, so there is no answer to
  // rate yet.
  expect(ratedAnswer(read, now)).toBe(-1);
  expect(freeSlot(backend, 'ana', slot(11))).toEqual(slot(11));
  expect(() => freeSlot(backend, 'dan', slot(11))).toThrow('Interval already booked');
  unassignDoctor(backend, id, 'dan');
  expect(told('patient')[0]).toContain('dan Pop nu poate ține consultația');
});

test('a consultation whose proposed times have passed can get new times or another doctor', () => {
  const id = consultation('ana', 10);
  now = at(11);
  expect(() => agreeOnTime(backend, stored(id), time(10))).toThrow();
  proposeTimes(backend, stored(id), 'ana', [time(12)]);
  now = at(13);
  // An hour after the proposed time the patient isn't yet considered left without times. A day
  // later this is the case.
  expect(lacksTimes(backend, stored(id))).toBe(false);
  now = new Date(at(13).getTime() + DAY);
  expect(lacksTimes(backend, stored(id))).toBe(true);

  assignDoctors(backend, id, ['dan']);
  // Assigning another doctor starts the wait for proposals anew.
  expect(lacksTimes(backend, stored(id))).toBe(false);
  acceptQuestion(backend, id, 'dan');
  const agreed = { ...time(10), date: '08.06.2026' };
  proposeTimes(backend, stored(id), 'dan', [agreed]);
  expect(told('ana')[0]).toContain('nu mai așteaptă un răspuns de la tine');
  agreeOnTime(backend, stored(id), agreed);
  expect(owed()).toEqual([0, 0]);
  // This is 10:10 in Romania, in the middle of the 20-minute call that began at 10:00, so its time
  // can't be changed any more.
  now = new Date('2026-06-08T07:10Z');
  expect(() => proposeTimes(backend, stored(id), 'dan', [{ ...agreed, hour: '15' }])).toThrow('a început');
  // At 10:21 the call is over and the fee is due.
  now = new Date('2026-06-08T07:21Z');
  expect(owed()).toEqual([0, 56]);
});

/**
 * Records a transfer of ana's whole fee, so that a second fee for the same question would show up
 * as a new debt.
 */
function withdraw(): void {
  const { doctorProfile } = backend.users.get('ana')!;
  const feeTransfers = [{ amount: 56, date: now }];
  backend.users.update('ana', { doctorProfile: { ...doctorProfile!, feeTransfers } });
}

test.each(['consultation', 'video meeting'])(
  'when a missed %s gets a new time, the doctor is paid one fee, not two',
  (kind) => {
    const isMeeting = kind === 'video meeting';
    const id = isMeeting ? meeting('ana', 10) : consultation('ana', 10);
    // A meeting is moved in one step, while a consultation needs the doctor's proposal and the
    // patient's agreement.
    const arrange = (doctorId: string, hour: number) => {
      if (isMeeting) return moveMeeting(backend, stored(id), doctorId, slot(hour));
      proposeTimes(backend, stored(id), doctorId, [time(hour)]);
      agreeOnTime(backend, stored(id), time(hour));
    };
    // Asks on behalf of an unrelated consultation whether the hour is closed for each doctor. That
    // consultation must be inserted before the first call.
    const isBusy = (hour: number) =>
      ['ana', 'dan'].map(
        (doctorId) => openTimes(backend, stored('other'), doctorId, [time(hour)])[0] === false,
      );
    backend.questions.insert({ _id: 'other', remoteConsultation: { maxDuration: 10 } });

    if (!isMeeting) agreeOnTime(backend, stored(id), time(10));
    now = at(10.6);
    expect(owed()).toEqual([56, 0]);
    // From here on ana has already received the 56 for this question.
    withdraw();
    now = at(10.7);

    arrange('ana', 11);
    expect([isBusy(11), owed()]).toEqual([
      [true, false],
      [0, 0],
    ]);
    now = at(11.6);
    // The call moved to 11:00 is over as well, but the 56 transferred earlier covers it, so
    // nothing more is owed.
    expect(owed()).toEqual([0, 0]);

    assignDoctors(backend, id, ['dan']);
    expect(told('patient')[0]).toMatch(/11:00 .* nu a avut loc/);
    expect(told('ana')[0]).toMatch(/11:00 .* dată altui doctor/);
    // The hour has already passed, so it would only mislead the new doctor.
    expect(told('dan').join()).not.toContain('11:00');
    expect(callOf(stored(id), now)?.stage).toBe('missed');
    // Patients and doctors receive a reduced copy of the question, from which the same stage must
    // follow.
    for (const reader of ['owner', 'doctor'] as const) {
      expect(callOf(partFor(reader, stored(id), questionReaders)!, now)?.stage).toBe('missed');
    }
    if (!isMeeting) {
      expect(() => proposeTimes(backend, stored(id), 'ana', [time(13)])).toThrow('altui doctor');
      acceptQuestion(backend, id, 'dan');
    }
    // The original schedule ends at 12:00, so dan needs another interval before the meeting can
    // move there.
    const schedule = [{ date: slot(12).date, available: true, intervals: [slot(12).interval] }];
    backend.videoMeetingsSchedules.update('dan', { schedule });
    arrange('dan', 12);
    expect(isBusy(12)).toEqual([false, true]);
    expect(told('patient')[0]).toContain('dan Pop');
    now = at(12.6);
    // The fee is now dan's. Although ana's 56 has been transferred, her amount stays at 0 and
    // doesn't become negative.
    expect(owed()).toEqual([0, 56]);
    // A consultation already has an answer entry from its earlier steps, but a meeting gets one
    // only when the doctor answers. Without it there would be nothing to rate.
    if (isMeeting) {
      acceptQuestion(backend, id, 'dan');
      answerQuestion(backend, id, 'dan', { answer: 'Scrisoarea medicală.' });
    }
    const read = partFor('owner', stored(id), questionReaders)!;
    expect(read.answers![ratedAnswer(read, now)]!.doctorId).toBe('dan');

    refundPayment(backend, stored(id));
    // The refund cancels the fee even though the call took place.
    expect([owed(), told('patient')[0]]).toEqual([[0, 0], expect.stringContaining('a fost restituită')]);
    expect(callOf(stored(id), now)?.stage).toBe('refunded');
    expect(() => proposeTimes(backend, stored(id), 'dan', [time(15)])).toThrow();
  },
);

test('deleting a doctor notifies the patients who have agreed on a consultation with this doctor', () => {
  const held = consultation('ana', 10);
  agreeOnTime(backend, stored(held), time(10));
  now = at(11);
  // One call of each kind lies ahead: agreed for 12:00, merely proposed for 13:00, and a meeting
  // at 14:00 whose doctor has already written an answer.
  const [agreed, proposed, prepared] = [consultation('ana', 12), consultation('ana', 13), meeting('ana', 14)];
  agreeOnTime(backend, stored(agreed), time(12));
  acceptQuestion(backend, prepared, 'ana');
  answerQuestion(backend, prepared, 'ana', { answer: 'Pregătește analizele.' });

  const before = told('patient').length;
  releaseDoctor(backend, 'ana');
  // Newest first, so the meeting inserted last leads. The proposal causes no message because no
  // hour was agreed, and neither does the call that was already held.
  expect(told('patient').slice(0, -before)).toEqual([
    expect.stringMatching(/ana Pop nu poate ține consultația .* 14:00/),
    expect.stringMatching(/ana Pop nu poate ține consultația .* 12:00/),
  ]);
  const lacking = [held, agreed, proposed, prepared].filter((id) => lacksDoctor(stored(id)));
  expect(lacking).toEqual([agreed, proposed, prepared]);
  // The proposed hour can't be accepted once its doctor is gone.
  expect(() => agreeOnTime(backend, stored(proposed), time(13))).toThrow();
});

test("deleting a patient notifies the doctors who no longer need to answer this patient's questions", () => {
  const [answered, asked, proposed, agreed] = [
    paid({ chosenDoctor: 'ana' }),
    paid({ chosenDoctor: 'ana' }),
    consultation('ana', 10),
    consultation('ana', 11),
  ];
  assignDoctors(backend, answered, ['ana']);
  acceptQuestion(backend, answered, 'ana');
  answerQuestion(backend, answered, 'ana', { answer: 'Ceai.' });
  assignDoctors(backend, asked, ['ana']);
  agreeOnTime(backend, stored(agreed), time(11));

  endQuestionsOf(backend, 'patient');
  const ended = [answered, asked, proposed, agreed].filter((id) => stored(id).noAnswerNeeded);
  // The answered question isn't marked, because nobody was waiting for its answer any more.
  expect(ended).toEqual([asked, proposed, agreed]);
  // The latest message is about the agreed consultation, which is cancelled. The two before it say
  // that an answer is no longer expected.
  expect(told('ana').slice(0, 3)).toEqual(
    ['nu mai are loc', 'nu mai așteaptă', 'nu mai așteaptă'].map((news) => expect.stringContaining(news)),
  );
});

test('the patient and all assigned doctors are notified when a video meeting is cancelled', () => {
  const id = meeting('ana', 10);
  assignDoctors(backend, id, ['dan']);
  refundPayment(backend, stored(id));
  for (const _id of ['ana', 'dan', 'patient']) {
    expect(told(_id)).toContainEqual(expect.stringContaining('nu mai are loc'));
  }
});

test('everybody concerned is notified when a colleague takes over the consultation of a deactivated doctor', () => {
  const [booked, agreed] = [meeting('ana', 10), consultation('ana', 11)];
  agreeOnTime(backend, stored(agreed), time(11));
  const { doctorProfile } = backend.users.get('ana')!;
  // Changes the profile directly, so nobody has been told yet that ana is unavailable.
  backend.users.update('ana', { doctorProfile: { ...doctorProfile!, verified: false } });
  // Instead of reminding the patient of a meeting that ana can't hold, this reports the problem.
  remindOfCall(backend, stored(booked));
  expect(told('patient')[0]).toContain('ana Pop nu poate ține consultația');

  assignDoctors(backend, booked, ['dan']);
  expect(told('ana')[0]).toContain('nu mai are loc');
  expect(told('patient').slice(0, 2)).toEqual([
    expect.stringContaining('cu dan Pop'),
    expect.stringContaining('ana Pop nu poate ține consultația'),
  ]);
  // With dan in charge the same call sends real reminders, to both sides.
  remindOfCall(backend, stored(booked));
  for (const reader of ['patient', 'dan']) expect(told(reader)[0]).toContain('Nu uita');
  expect(told('patient')[0]).toContain('dan Pop');

  assignDoctors(backend, agreed, ['dan']);
  expect(told('patient')[0]).toContain('ana Pop nu poate ține consultația');
  // The agreed hour was ana's and doesn't pass to dan, who has to propose his own times. That is
  // why the reminder below must not mention the old one.
  expect(told('dan')[0]).toContain('Propune-i pacientului');
  remindOfCall(backend, stored(agreed));
  expect(told('patient')[0]).not.toContain('Nu uita');
});

test("closing a question cancels the doctor's fee for a future video meeting, but not for a past one", () => {
  const [held, off] = [meeting('ana', 10), meeting('dan', 11)];
  // At 10:36 the first meeting has ended and the second is still ahead.
  now = at(10.6);
  for (const id of [held, off]) endQuestion(backend, stored(id));
  expect(() => moveMeeting(backend, stored(held), 'ana', slot(11.5))).toThrow('nu mai are loc');
  now = at(12);
  // Checked after both hours have passed, so dan's missing fee is due to the closing and not to
  // the time.
  expect(owed()).toEqual([56, 0]);
  expect([held, off].map((id) => callOf(stored(id), now)?.stage)).toEqual(['held', 'off']);
});
