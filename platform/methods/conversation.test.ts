/*
 * Runs the handlers of one conversation against a started platform, from accepting and answering a
 * question to editing it, following it up and agreeing on a time. Signed-in clients make the
 * calls, while the tests write straight to platform.data to set up states such as a payment or a
 * lost verification. The tests share one platform, so each creates its own people and questions.
 * Within a test the order of steps matters, because later expectations build on the record that
 * earlier calls left.
 */
import { expect, test } from 'vitest';
import type { Question } from '../../model/records/question';
import { questionFilters } from '../../model/tables/limits';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { signedIn, startPlatform } from '../ddp/test-client';

const platform = await startPlatform();

const people = async () => {
  // The patient comes first and the three verified doctors after, which is the order that the
  // tests rely on when they destructure the result.
  const patient = await signedIn(platform, { roles: ['patient'] });
  const doctors = [1, 2, 3].map(() =>
    signedIn(platform, { roles: ['doctor'], doctorProfile: { verified: true } as never }),
  );
  return [patient, ...(await Promise.all(doctors))] as const;
};
type Person = Awaited<ReturnType<typeof people>>[number];

/**
 * Inserts the question directly, so no handler validates it. Values in "more" come last and can
 * replace the defaults, including the assigned doctors. record() reads the stored question anew on
 * each call, so it shows later changes.
 */
const ask = (owner: Person, doctors: Person[], more: Partial<Question> = {}) => {
  const assignedDoctors = doctors.map(({ _id }) => ({ doctorId: _id, assignedAt: new Date(2026, 0, 1) }));
  const { _id } = platform.data.questions.insert({
    owner: owner._id,
    title: 'Tuse',
    assignedDoctors,
    ...more,
  });
  return { _id, record: () => platform.data.questions.get(_id)! };
};
const refused = { error: 403 };

test('a doctor must accept a question before answering it', async () => {
  const [patient, ana, dan, stranger] = await people();
  const question = ask(patient, [ana, dan]);
  // No file with this uuid is stored, so storedFiles drops it and the saved answer is expected to
  // have an empty file list.
  const answer = (doctor: Person, text = 'Ceai.') =>
    doctor.client.call('answerQuestion', question._id, text, false, undefined, [{ uuid: 'not-there' }]);

  await expect(stranger.client.call('acceptQuestion', question._id)).rejects.toMatchObject(refused);
  // Ana is assigned here but has not accepted yet, which is not enough to answer.
  await expect(answer(ana)).rejects.toMatchObject(refused);
  // Verification is read on every call, so withdrawing it takes effect for a doctor who is already
  // signed in.
  platform.data.users.update(ana._id, { doctorProfile: {} as never });
  await expect(ana.client.call('acceptQuestion', question._id)).rejects.toMatchObject(refused);
  platform.data.users.update(ana._id, { doctorProfile: { verified: true } as never });
  await ana.client.call('acceptQuestion', question._id);
  // Dan was assigned as well, but Ana accepted first, so he gets a conflict instead of a plain
  // refusal.
  await expect(answer(dan)).rejects.toMatchObject({ error: 409 });
  // Both texts come from the doctor who accepted, so it is the text that is refused: one is blank,
  // the other has 20,001 characters.
  for (const text of [' ', 'x'.repeat(20_001)])
    await expect(answer(ana, text)).rejects.toMatchObject({ error: 400 });
  platform.data.users.update(ana._id, { doctorProfile: {} as never });
  await expect(answer(ana)).rejects.toMatchObject(refused);
  platform.data.users.update(ana._id, { doctorProfile: { verified: true } as never });
  await answer(ana);
  await expect(answer(ana)).rejects.toMatchObject({ reason: 'Ai răspuns deja.' });
  // Answering clears the assigned doctors and keeps the assignment date of the answering doctor on
  // the question itself.
  expect(question.record()).toMatchObject({
    answers: [{ doctorId: ana._id, answer: 'Ceai.', files: [] }],
    assignedDoctors: [],
    assignedAt: new Date(2026, 0, 1),
  });
  expect(patient.record().notifications).toMatchObject({ unAcknowledgedNotifications: 1 });

  const edit = (doctor: Person, text: string) =>
    doctor.client.call('editAnswer', question._id, 0, text, [], false);
  // An edit may only extend the sent answer. "Cafea." does not begin with "Ceai.", and Dan's text
  // does but he did not write the answer.
  await expect(edit(ana, 'Cafea.')).rejects.toMatchObject(refused);
  await expect(edit(dan, 'Ceai. Cafea.')).rejects.toMatchObject(refused);
  await edit(ana, 'Ceai. Și somn.');
  expect(question.record().answers![0]!.answer).toBe('Ceai. Și somn.');
  // The text and files are unchanged, so editAnswer returns before it notifies anybody. The count
  // stays at 1 although notify is true.
  await ana.client.call('editAnswer', question._id, 0, 'Ceai. Și somn.', [], true);
  expect(patient.record().notifications).toMatchObject({ unAcknowledgedNotifications: 1 });
});

test('a patient can edit a question until it is answered', async () => {
  const [patient, ana] = await people();
  const question = ask(patient, [ana]);
  const edit = (person: Person, text = 'De ieri.', files: { uuid: string }[] = []) =>
    person.client.call('editQuestion', question._id, 'Tuse seacă', text, files);
  await expect(edit(ana)).rejects.toMatchObject(refused);
  await edit(patient);
  // This question has no type that would allow a longer description, and 751 characters are too
  // many for it.
  await expect(edit(patient, 'a'.repeat(751))).rejects.toBeDefined();
  // The question has no files and is not a video meeting, so there is room for none.
  await expect(edit(patient, 'De ieri.', [{ uuid: 'a' }])).rejects.toBeDefined();
  await expect(edit(patient, '')).rejects.toBeDefined();
  expect(question.record()).toMatchObject({ title: 'Tuse seacă', description: 'De ieri.' });
  platform.data.questions.update(question._id, { isVideoMeeting: true });
  // A video meeting may go without a description and has room for six attachments even when none
  // are stored. The seventh is refused. The uuid is not stored, so the accepted call still saves
  // no files.
  await edit(patient, '', Array(6).fill({ uuid: 'a' }));
  await expect(edit(patient, '', Array(7).fill({ uuid: 'a' }))).rejects.toMatchObject({ error: 400 });
  platform.data.questions.update(question._id, { remoteConsultation: { voiceOrVideo: 'voice' } });
  await edit(patient, '');
  // An answer closes the question to edits, and the refusal tells the patient why.
  platform.data.questions.update(question._id, { answers: [{ doctorId: ana._id }] });
  await expect(edit(patient)).rejects.toMatchObject({ reason: 'Doctorul a răspuns între timp.' });

  // Ana wrote the answer, but only the owner of the question can mark it as seen.
  await expect(ana.client.call('markAnswerSeen', question._id, 0)).rejects.toMatchObject(refused);
  await patient.client.call('markAnswerSeen', question._id, 0);
  expect(question.record().answers![0]!.seen).toBe(true);
});

test("a doctor can't see a follow-up until it is paid and assigned to this doctor", async () => {
  const [patient, ana, tooLate] = await people();
  // The thread starts with a question that Ana answered, and its childId points to the follow-up
  // inserted below. The third person was assigned to the first question but did not answer it.
  const first = ask(patient, [tooLate], {
    baseId: 'Thread',
    index: 0,
    childId: 'Next',
    answers: [{ doctorId: ana._id }],
  });
  const next = { baseId: 'Thread', index: 1, transactions: [{ errorCode: MobilpayErrorCode.PENDING }] };
  ask(patient, [], { ...next, _id: 'Next' });
  const latest = (person: Person) => person.client.call('latestQuestionId', first._id);
  // The patient sees the follow-up while its payment is pending, but for Ana the thread still ends
  // at the first question.
  expect(await latest(patient)).toBe('Next');
  expect(await latest(ana)).toBe(first._id);
  // This subscription stays open, so the checks below also show that the list follows later
  // changes to the thread.
  await ana.client.subscribe('questions', 10, questionFilters.DOCTOR_ANSWERED, '');
  expect([...ana.client.records('questions').keys()]).toEqual([first._id]);

  const isAskedOf = (doctorId: string) =>
    platform.data.questions.update('Next', {
      transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
      assignedDoctors: [{ doctorId }],
    });
  // Payment alone is not enough: the follow-up is now paid but assigned to another doctor.
  isAskedOf('colleague');
  expect(await latest(ana)).toBe(first._id);
  expect([...ana.client.records('questions').keys()]).toEqual([first._id]);
  isAskedOf(ana._id);
  expect(await latest(ana)).toBe('Next');
  // The follow-up now stands for the thread, and Ana has not answered it, so the thread leaves her
  // list of answered questions.
  expect([...ana.client.records('questions').keys()]).toEqual([]);
  expect(await latest(tooLate)).toBe(first._id);
});

test('only the patient can choose the time of a consultation, from the times that the doctor has proposed', async () => {
  const [patient, ana] = await people();
  const question = ask(patient, [ana], {
    acceptedBy: ana._id,
    remoteConsultation: { voiceOrVideo: 'video' },
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
  });
  const time = { date: '01.02.2100', hour: '10', minute: '30' };
  const propose = (...times: (typeof time)[]) =>
    ana.client.call('sendConsultationDatesToPatient', question._id, times);
  // Each impossible time is sent beside a valid one, which shows that a single bad entry refuses
  // the whole proposal.
  for (const impossible of [{ date: '01.02.2026' }, { date: 'mâine' }]) {
    await expect(propose(time, { ...time, ...impossible })).rejects.toMatchObject({ error: 400 });
  }
  await propose(time);
  const agree = (person: Person, hour: string) =>
    person.client.call('sendFinalConsultationDate', question._id, { ...time, hour });
  await expect(agree(ana, '10')).rejects.toMatchObject(refused);
  // The owner is calling, but 11:30 was not among the proposed times.
  await expect(agree(patient, '11')).rejects.toMatchObject({
    reason: expect.stringContaining('a propus alte ore') as string,
  });
  const settle = (errorCode: number) =>
    platform.data.questions.update(question._id, { transactions: [{ errorCode }] });
  // Whether the consultation still takes place depends on the payment at the moment of agreeing,
  // not at the moment of proposing.
  settle(MobilpayErrorCode.PAYMENT_REFUNDED);
  await expect(agree(patient, '10')).rejects.toMatchObject({ reason: 'Consultația nu mai are loc.' });
  settle(MobilpayErrorCode.APPROVED);
  await agree(patient, '10');
  // A time can be agreed on once. Even the same choice is a conflict the second time.
  await expect(agree(patient, '10')).rejects.toMatchObject({ error: 409 });
  expect(question.record().answers![0]!.remoteConsultation).toMatchObject({ finalConsultationDate: time });
  const reminder = platform.data.scheduledEvents.findOne(
    ({ properties }) =>
      properties?.questionId === question._id && properties.type === 'Remote Consultation Reminder',
  );
  // The date is read day first, so this is 1 February. At UTC+2, 10:30 is 08:30Z, which puts the
  // reminder half an hour before the start.
  expect(reminder!.executionDate).toEqual(new Date('2100-02-01T08:00Z'));
});

test('a patient can move an unpaid video meeting only to a free time slot', async () => {
  const [patient, ana] = await people();
  const date = new Date(2100, 1, 1);
  // Months count from 0 in Date, so 1 is February. Each slot lasts half an hour from the full
  // hour.
  const slot = (hour: number) => ({
    date,
    interval: { startingTime: new Date(2100, 1, 1, hour), endingTime: new Date(2100, 1, 1, hour, 30) },
  });
  const window = { startingTime: new Date(2100, 1, 1, 9), endingTime: new Date(2100, 1, 1, 11) };
  platform.data.videoMeetingsSchedules.insert({
    _id: ana._id,
    schedule: [{ date, available: true, intervals: [window] }],
  });
  const meeting = { isVideoMeeting: true, chosenDoctor: ana._id };
  // This paid meeting occupies 9:00. The question below is unpaid and names the same slot, so it
  // is the one that has to move.
  ask(patient, [ana], {
    ...meeting,
    videoMeetingDetails: slot(9),
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
  });
  const question = ask(patient, [], { ...meeting, videoMeetingDetails: slot(9) });
  const move = (hour: number) =>
    patient.client.call('updateQuestionVideoMeetingQuestions', question._id, ana._id, slot(hour));
  // 9:00 is taken by the paid meeting, and 11:00 starts when the doctor's window of 9 to 11 ends.
  // Both give the same error, whose code is a string here. 10:00 lies inside the window and is
  // free.
  await expect(move(9)).rejects.toMatchObject({ error: 'Interval already booked' });
  await expect(move(11)).rejects.toMatchObject({ error: 'Interval already booked' });
  await move(10);
  expect(question.record().videoMeetingDetails).toEqual(slot(10));
});
