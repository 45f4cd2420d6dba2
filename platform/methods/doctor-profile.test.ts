/*
 * Checks what visitors and signed-in users get from the doctor profile methods and publications.
 * One platform runs for the whole file with its clock fixed at 10:10 UTC on 2 March 2026, and the
 * tests share its data, so each creates its own doctor and asks for it by id. Most records are
 * written straight into the platform's data and then read through a client connection, which tests
 * the form that leaves the server and not the stored one.
 */
import { expect, test } from 'vitest';
import type { DoctorProfile, DoctorTestimonial } from '../../model/records/doctor-profile';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';

const now = new Date('2026-03-02T10:10:00Z');

const platform = await startPlatform({ now: () => now });

const connect = () => TestClient.connect(platform.rootUrl);

/**
 * Inserts the user directly, without the sign-up checks, and returns the id. The e-mail address
 * contains "secret" so that the search for leaked data also covers fields outside the profile.
 */
const doctor = (profile: Partial<DoctorProfile> = {}): string =>
  platform.data.users.insert({
    roles: ['doctor'],
    emails: [{ address: 'secret@example.org' }],
    doctorProfile: { firstName: 'Ana', lastName: 'Pop', ...profile },
  })._id;

test("visitors receive a doctor's public profile with live updates, but never the doctor's private data", async () => {
  // Private values in this record contain "secret" or 999_999, while the public ones don't, so a
  // single text search can find a leak at any depth, such as the phone inside a workplace or the
  // usages inside a discount code.
  const id = doctor({
    status: 'green',
    phone: 'secret',
    currentWorkPlace: [{ workplace: 'Clinica', phone: 'secret' }],
    priceSettings: { basePrice: 60, baseFee: 999_999 } as DoctorProfile['priceSettings'],
    virtualPractice: {
      username: 'ana.pop',
      discountCodes: [{ code: 'POP20', discount: 0.2, active: true, usages: ['secret'] }],
    },
    documents: { permit: { fileId: 'secret' } },
    identityCard: { cnp: 'secret' },
    feeTransfers: [{ amount: 999_999 }],
    feedbacks: [{ questionId: 'secret' }],
  });
  const visitor = await connect();
  await visitor.subscribe('doctorProfiles', [id]);
  // Both publications send the same user, so a leak through either one would show up in the search
  // below.
  await visitor.subscribe('doctors', [id]);
  // Reads the record anew at each call, which lets the poll at the end notice the update.
  const seen = () => visitor.records('users').get(id)!.doctorProfile as DoctorProfile;
  expect(seen()).toMatchObject({
    firstName: 'Ana',
    currentWorkPlace: [{ workplace: 'Clinica' }],
    priceSettings: { basePrice: 60 },
    virtualPractice: { username: 'ana.pop', discountCodes: [{ code: 'POP20', discount: 0.2, active: true }] },
  });
  // The separator in 999_999 exists only in the source; in JSON the number is written as 999999.
  expect(JSON.stringify(visitor.received)).not.toMatch(/secret|999999/);

  // The new value replaces the profile as a whole, so the other fields have to be copied into it.
  platform.data.users.update(id, ({ doctorProfile }) => ({
    doctorProfile: { ...doctorProfile!, status: 'red' },
  }));
  // The change reaches the subscriber asynchronously, so the test has to wait for it.
  await expect.poll(() => seen().status).toBe('red');
});

test('testimonials are returned in batches, newest first, without those that the doctor hides', async () => {
  // Day 24 is the hidden testimonial and day 25, the newest, has an e-mail address as its
  // nickname.
  const testimonial = (day: number): DoctorTestimonial => ({
    createdAt: new Date(2026, 0, day),
    nickname: day === 25 ? 'nicu@example.org' : 'Mara',
    userFeedbackText: String(day),
    visibleToAll: day !== 24,
  });
  // The list is stored oldest first, so the expected order can only come from sorting.
  const id = doctor({ feedbacks: Array.from({ length: 25 }, (_, index) => testimonial(index + 1)) });
  const visitor = await connect();
  const first = await visitor.call('getDoctorFeedbacks', id, 0, 10);
  // The count covers the 24 visible testimonials out of 25, not just the batch of 10. Day 24 is
  // therefore missing between 25 and 23 below.
  expect(first).toMatchObject({ numFeedbacks: 24, showFeedbacks: true });
  expect(first.feedbacks.map(({ userFeedbackText }) => userFeedbackText).slice(0, 3)).toEqual([
    '25',
    '23',
    '22',
  ]);
  expect(first.feedbacks[0]!.nickname).toBe('nicu');
  // The range may go past the end: of 24 visible testimonials, only indexes 20 to 23 remain.
  expect((await visitor.call('getDoctorFeedbacks', id, 20, 30)).feedbacks).toHaveLength(4);
  await expect(visitor.call('getDoctorFeedbacks', 'nobody', 0, 10)).resolves.toEqual({
    numFeedbacks: 0,
    showFeedbacks: false,
    feedbacks: [],
  });
});

test("an unpaid video meeting doesn't block the doctor's time slot for other patients, but a paid meeting does", async () => {
  const id = doctor();
  const today = new Date('2026-03-02');
  const at = (time: string) => new Date(`2026-03-02T${time}:00Z`);
  // The schedule has the doctor's own id. Only today can give free slots: the interval on 4 March
  // has no length, and 3 March isn't marked as available.
  platform.data.videoMeetingsSchedules.insert({
    _id: id,
    schedule: [
      { date: new Date('2026-03-04'), intervals: [{ startingTime: now, endingTime: now }], available: true },
      { date: today, intervals: [{ startingTime: at('10:00'), endingTime: at('12:15') }], available: true },
      { date: new Date('2026-03-03'), intervals: [{ startingTime: at('10:00'), endingTime: at('12:00') }] },
    ],
  });
  const book = (start: string, end: string, errorCode: number) =>
    platform.data.questions.insert({
      chosenDoctor: id,
      assignedDoctors: [{ doctorId: id }],
      transactions: [{ errorCode }],
      videoMeetingDetails: { date: today, interval: { startingTime: at(start), endingTime: at(end) } },
    });
  // These two meetings differ in payment state, and only the approved one may take its slot away.
  book('10:30', '11:00', MobilpayErrorCode.APPROVED);
  book('11:00', '11:30', MobilpayErrorCode.PENDING);

  const free = await (await connect()).call('getDoctorAvailableIntervals', id);
  // The window from 10:00 to 12:15 is offered in half hours. The slot at 10:00 has already begun
  // at 10:10, the one at 10:30 is paid for, and one at 12:00 would end after 12:15, which leaves
  // 11:00 and 11:30.
  expect(free).toEqual({
    '2026-03-02': [
      { startingTime: at('11:00'), endingTime: at('11:30') },
      { startingTime: at('11:30'), endingTime: at('12:00') },
    ],
  });
});

test('a schedule is refused if its days are too far away or its time windows are too long', async () => {
  const { client, _id } = await signedIn(platform, { roles: ['doctor'] });
  // The day and its time window are separate arguments, so a case can make just one of them wrong.
  const save = (day: string, from: string, to: string) => {
    const interval = { startingTime: new Date(from), endingTime: new Date(to) };
    const schedule = [{ date: new Date(day), intervals: [interval], available: true }];
    return client.call('saveVideoMeetingsSchedule', { schedule });
  };
  const refused = { error: 400 };
  // Here the day is fine, but the window ends in the year 270000.
  await expect(save('2026-03-04', '2026-03-04T10:00Z', '+270000-01-01')).rejects.toMatchObject(refused);
  await expect(save('3026-03-04', '3026-03-04T10:00Z', '3026-03-04T11:00Z')).rejects.toMatchObject(refused);
  await expect(save('2026-06-04', '2026-06-04T10:00Z', '2026-06-04T11:00Z')).rejects.toMatchObject(refused);
  // The day is near, but the window lies three months after it, so checking the day alone wouldn't
  // be enough.
  await expect(save('2026-03-04', '2026-06-04T10:00Z', '2026-06-04T11:00Z')).rejects.toMatchObject(refused);
  // A day must be given as midnight UTC; this one has a time of 01:00.
  await expect(save('2026-03-04T01:00Z', '2026-03-04T10:00Z', '2026-03-04T11:00Z')).rejects.toMatchObject(
    refused,
  );
  await save('2026-03-04', '2026-03-04T10:00Z', '2026-03-04T11:00Z');
  const free = await client.call('getDoctorAvailableIntervals', _id);
  // A single key also shows that none of the refused schedules was stored.
  expect(Object.keys(free)).toEqual(['2026-03-04']);
});

test("visitors find a doctor's practice page by the user name in its URL", async () => {
  const [first, second] = [doctor({ virtualPractice: { username: 'a-b.c' } }), doctor()];
  const visitor = await connect();
  // Case is ignored, but punctuation counts: without its dot the name finds nobody, and the answer
  // is null.
  for (const [name, found] of [
    ['a-b.c', first],
    ['A-b.C', first],
    ['a-bc', null],
  ] as const) {
    expect(await visitor.call('getDoctorIdByVirtualPracticeUsername', name)).toBe(found);
  }
  await expect(visitor.call('saveMyDoctor', first)).rejects.toMatchObject({ error: 403 });

  const patientProfile = { firstName: 'Ion', lastName: 'Rusu' };
  const patient = await signedIn(platform, { roles: ['patient'], patientProfile });
  // The list grows to [first] and [first, second], then saving the first doctor again moves it to
  // the end: [second, first]. The repeated call and the unknown id change nothing.
  for (const id of [first, second, first, first, 'nobody']) await patient.client.call('saveMyDoctor', id);
  expect(patient.record().patientProfile!.myDoctors).toEqual([second, first]);
});
