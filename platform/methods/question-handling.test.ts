import { expect, test } from 'vitest';
import type { Question } from '../../model/records/question';
import { HOUR } from '../../model/tables/durations';
import { settings } from '../../model/tables/limits';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { signedIn, startPlatform } from '../ddp/test-client';
import { recordPayment } from '../questions/payment';

const platform = await startPlatform();
const { client: admin } = await signedIn(platform, { roles: ['admin'] });

const ask = (question: Partial<Question> = {}) =>
  platform.data.questions.insert({
    title: 'Tuse',
    chosenDoctor: 'auto',
    type: { name: 'Simplă', price: 60 },
    transactions: [{ errorCode: MobilpayErrorCode.PENDING }],
    ...question,
  })._id;
const stored = (id: string) => platform.data.questions.get(id);
const invoicesOf = (id: string) =>
  platform.data.invoices.find(({ question }) => question === id).map(({ price }) => price);

test("a paid question is on the administrators' to-do list until a doctor is assigned", async () => {
  const doctor = await signedIn(platform, {
    roles: ['doctor'],
    doctorProfile: { firstName: 'Ana', lastName: 'Pop', verified: true },
  });
  const tasks = async () => (await admin.call('tasks')).taskQuestions.map(({ _id }) => _id);
  const id = ask();
  expect(await tasks()).not.toContain(id);
  recordPayment(platform.backend, id);
  expect(await tasks()).toContain(id);

  await expect(doctor.client.call('assignDoctorToQuestion', doctor._id, id)).rejects.toThrow();
  await admin.call('assignDoctorToQuestion', doctor._id, id);
  expect(await tasks()).not.toContain(id);
  expect(doctor.record().notifications?.notifications).toMatchObject([{ link: `conversations/${id}` }]);
  await admin.call('unassignDoctorFromQuestion', doctor._id, id);
  expect(await tasks()).toContain(id);
  await admin.call('markQuestionAsEnded', id);
  expect(await tasks()).not.toContain(id);
});

test('a doctor can answer an unpaid question that an administrator has assigned', async () => {
  const doctorProfile = { firstName: 'Ana', lastName: 'Pop', verified: true };
  const doctor = await signedIn(platform, { roles: ['doctor'], doctorProfile });
  const chosenDoctor = platform.data.users.insert({ roles: ['doctor'], doctorProfile })._id;
  const id = ask({ chosenDoctor });
  await admin.call('assignDoctorToQuestion', doctor._id, id);
  await doctor.client.call('acceptQuestion', id);
  expect(stored(id)!.acceptedBy).toBe(doctor._id);
  await doctor.client.call('answerQuestion', id, 'Ceai.', false, false, []);
  await admin.call('enchantQuestion', id, chosenDoctor);
  expect(stored(id)!.assignedDoctors).toEqual([]);
});

test('a patient is notified when a paid question is closed without an answer', async () => {
  const patient = await signedIn(platform, { roles: ['patient'] });
  const doctorId = platform.data.users.insert({
    roles: ['doctor'],
    doctorProfile: { firstName: 'Ana', lastName: 'Pop' },
  })._id;
  const told = () => (patient.record().notifications?.notifications ?? []).length;
  const [unpaid, ended, refunded, answered] = [1, 2, 3, 4].map(() => ask({ owner: patient._id }));
  await admin.call('markQuestionAsEnded', unpaid!);
  expect(told()).toBe(0);

  for (const id of [ended!, refunded!, answered!]) recordPayment(platform.backend, id);
  await admin.call('markQuestionAsEnded', ended!);
  expect(told()).toBe(1);
  await admin.call('refundQuestion', refunded!);
  await expect(admin.call('updateQuestionDoctorFee', refunded!, 30)).rejects.toThrow();
  platform.data.questions.update(answered!, {
    answers: [{ doctorId, answer: 'Ceai.', createdAt: new Date() }],
  });
  await expect(admin.call('markQuestionAsEnded', answered!)).rejects.toMatchObject({ error: 409 });
  const before = told();
  await admin.call('deleteQuestion', refunded!);
  await admin.call('deleteQuestion', answered!);
  expect(told()).toBe(before);
});

test("a payment can't be refunded twice, and the refund gets an invoice", async () => {
  const id = ask();
  await expect(admin.call('refundQuestion', id)).rejects.toThrow();
  await admin.call('enchantQuestion', id, 'auto');
  expect(invoicesOf(id)).toEqual([60]);

  await admin.call('refundQuestion', id);
  await expect(admin.call('refundQuestion', id)).rejects.toThrow();
  await expect(admin.call('enchantQuestion', id, 'auto')).rejects.toThrow();
  expect(stored(id)!.transactions![0]!.errorCode).toBe(MobilpayErrorCode.PAYMENT_REFUNDED);
  expect(invoicesOf(id)).toEqual([60, -60]);
});

test("an administrator who marks a question as paid is warned if the patient's discount is no longer valid", async () => {
  const id = ask();
  platform.data.questions.update(id, { credits: 20 });
  await expect(admin.call('enchantQuestion', id, 'auto')).rejects.toMatchObject({
    reason: expect.stringContaining('80 lei'),
  });
  expect(invoicesOf(id)).toEqual([]);
  await admin.call('enchantQuestion', id, 'auto');
  expect(invoicesOf(id)).toEqual([80]);
});

test('an administrator can move a video meeting only to a free time slot', async () => {
  const slots = [9, 10, 11].map((hour) => ({
    startingTime: new Date(Date.UTC(2099, 4, 4, hour)),
    endingTime: new Date(Date.UTC(2099, 4, 4, hour, 30)),
  }));
  const date = new Date(Date.UTC(2099, 4, 4));
  const doctorProfile = { firstName: 'Ana', lastName: 'Pop', verified: true };
  platform.data.users.insert({ _id: 'video-doctor', doctorProfile });
  platform.data.videoMeetingsSchedules.insert({
    _id: 'video-doctor',
    schedule: [{ date, available: true, intervals: slots }],
  });
  const patient = await signedIn(platform, { roles: ['patient'] });
  const meeting = (at: number) =>
    ask({
      owner: patient._id,
      chosenDoctor: 'video-doctor',
      isVideoMeeting: true,
      videoMeetingDetails: { date, interval: slots[at]! },
    });
  const [id, other] = [meeting(0), meeting(1)];
  [id, other].forEach((question) => recordPayment(platform.backend, question));
  const moveTo = (at: number) =>
    admin.call('updateVideoMeetingTimeSlotInterval', id, { date, interval: slots[at]! }, '', 'video-doctor');

  await expect(moveTo(1)).rejects.toMatchObject({ error: 'Interval already booked' });
  await moveTo(2);
  expect(stored(id)!.videoMeetingDetails).toMatchObject({ interval: slots[2], dailyCoRoomName: id });
  const reminders = platform.data.scheduledEvents
    .find(({ properties }) => properties?.questionId === id)
    .map(({ executionDate }) => (slots[2]!.startingTime.getTime() - executionDate!.getTime()) / HOUR);
  // Hours between reminder and meeting. Negative values are reminders after the meeting.
  expect(reminders).toEqual([24, 1, -24.5, -48.5]);
  // Notifications name the time zone, because the reader may be in a different zone.
  const told = patient.record().notifications?.notifications?.map(({ description }) => description);
  expect(told).toContainEqual(expect.stringContaining('14:00 - 14:30 (ora României)'));
});

test('deleting a question from a conversation connects the questions before and after it', async () => {
  const [base, middle, last] = [ask(), ask(), ask()];
  platform.data.questions.update(base, { childId: middle });
  platform.data.questions.update(middle, { parentId: base, childId: last });
  platform.data.questions.update(last, { parentId: middle });
  await admin.call('deleteQuestion', middle);
  expect([stored(base)!.childId, stored(last)!.parentId, stored(middle)]).toEqual([last, base, undefined]);
  await admin.call('deleteQuestion', last);
  expect(stored(base)!.childId).toBeUndefined();
});

test('administrators see how many groups of doctors a question can be offered to in total', async () => {
  const doctorProfile = { firstName: 'Ana', lastName: 'Pop', verified: true, status: 'green' } as const;
  platform.data.users.insert({ _id: 'a', doctorProfile });
  const record = {
    name: settings.DYNAMIC_DOCTORS_GROUPS,
    categories: { Cardiologie: { groups: [['a'], ['b']], currentGroupPointer: 0 } },
  };
  platform.data.settings.insert(record);
  const [dynamic, other] = [ask({ chosenDoctor: 'dynamic', preference: 'Cardiologie' }), ask()];
  recordPayment(platform.backend, dynamic);
  const info = await admin.call('getQuestionsGroupsAssignedInfo', [dynamic, other]);
  expect(info).toEqual({ [dynamic]: { numberOfGroups: 2, eventId: expect.any(String) } });
});

test("an administrator can add only valid notes, doctor's fees and files to a question", async () => {
  const id = ask();
  await admin.call('updateQuestionNote', id, 'sună pacientul');
  await admin.call('updateQuestionDoctorFee', id, 500);
  await expect(admin.call('updateQuestionDoctorFee', id, 501)).rejects.toThrow();
  await expect(admin.call('updateQuestionDoctorFee', id, NaN)).rejects.toThrow();
  await expect(admin.call('updateQuestionDoctorFee', id, 12.345)).rejects.toThrow();
  await expect(admin.call('updateQuestionNote', 'deleted', 'sună')).rejects.toMatchObject({ error: 404 });
  await expect(admin.call('addImageByAdmin', id, 'files', 'missing', '')).rejects.toThrow();
  platform.services.files.put(`questions/${id}/file`, { type: '', bytes: Buffer.from('x') });
  await admin.call('addImageByAdmin', id, 'files', 'file', '');
  expect(stored(id)).toMatchObject({
    note: { content: 'sună pacientul' },
    type: { name: 'Simplă', doctorFee: 500 },
    files: [{ uuid: 'file', type: '', admin: true }],
  });
});

test('a file added to a second opinion is stored with the files of the original question', async () => {
  const { files } = platform.services;
  const patient = await signedIn(platform, { roles: ['patient'] });
  const original = ask();
  const copy = ask({
    owner: patient._id,
    files: [{ uuid: 'ekg', type: 'image/png' }],
    type: { name: 'Simplă', duplicateQuestionId: original },
  });
  files.put(`questions/${original}/ekg`, { type: 'image/png', bytes: Buffer.from('x') });
  files.put(`questions/${copy}/added`, { type: 'image/png', bytes: Buffer.from('y') });
  await admin.call('addImageByAdmin', copy, 'files', 'added', 'image/png');
  const kept = [
    { uuid: 'ekg', type: 'image/png' },
    { uuid: 'added', type: 'image/png', admin: true },
  ];
  await patient.client.call('editQuestion', copy, 'Tuse', 'De ieri.', kept);
  expect(stored(copy)).toMatchObject({ description: 'De ieri.', files: kept });
  for (const { uuid } of kept) expect(files.get(`questions/${original}/${uuid}`)).toBeDefined();
});
