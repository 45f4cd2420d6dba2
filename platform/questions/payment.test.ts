/*
 * Checks what happens to a question when a payment result arrives: whether it is approved or
 * declined, and which invoice, doctor assignment, messages, credits and reward codes follow. Tests
 * insert records straight into the collections of a fresh platform, feed a result to
 * recordPayment, then read the stored records and the outbox back. Because questions are inserted
 * directly, the checks made at payment time are tested without those made when a patient asks. Two
 * tests also call codeObstacle, which tells whether a user could still use a discount code after
 * such payments.
 */
import { beforeEach, expect, test } from 'vitest';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { DiscountType, ValueType } from '../../model/tables/codes';
import { settings } from '../../model/tables/limits';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import type { Backend } from '../backend';
import { createPlatform } from '../platform';
import { codeObstacle } from './codes';
import { recordPayment, restorePayment } from './payment';

let backend: Backend;
// Every test needs its own platform, since several assert exact totals: invoice numbers from
// 10001, whole lists of messages, and a balance that starts at 30 credits.
beforeEach(() => {
  ({ backend } = createPlatform({ port: 0, clientFolder: 'dist/client' }));
  backend.users.insert({
    _id: 'patient',
    patientProfile: { firstName: 'Ina', lastName: 'Rusu', credits: 30 },
  });
  backend.users.insert(doctor('doctor'));
});

/**
 * The two topics in marketingCommunicationOptions matter: a question put to this doctor by name
 * sends no SMS, while one distributed among groups does. The constant may stand below beforeEach
 * because the callback runs after the module has been evaluated.
 */
const doctor = (_id: string): User => ({
  _id,
  emails: [{ address: `${_id}@example.org` }],
  marketingCommunicationOptions: ['account', 'dynamic-sms'],
  doctorProfile: {
    firstName: 'Ana',
    lastName: 'Pop',
    phone: '0700 000 000',
    verified: true,
    status: 'green',
  },
});

/**
 * A pending entry at the front is replaced by the first result instead of being kept as history.
 * The array is shared by all questions, which works because recordPayment builds a new list and
 * doesn't change this one.
 */
const pending = [{ errorCode: MobilpayErrorCode.PENDING }];
/**
 * Inserts an unpaid question and returns its id. The overrides are spread last, so a test can
 * replace any default, including the owner and the chosen doctor.
 */
const ask = (question: Partial<Question>) =>
  backend.questions.insert({
    owner: 'patient',
    chosenDoctor: 'doctor',
    title: 'Tuse',
    type: { name: 'Simplă', price: 60 },
    transactions: pending,
    ...question,
  })._id;
test.each([
  ["the patient isn't sent to an unknown website", 'http://localhost:0', 'https://elsewhere.example'],
  [
    "the patient isn't sent to a website that imitates a trusted address",
    'http://localhost:0',
    'https://localhost.elsewhere.example',
  ],
  ['the patient returns to the iPhone app', 'app://localhost', 'app://localhost'],
  ['the patient returns to the Android app', 'https://localhost', 'https://localhost/'],
])('after a card payment, %s', (_, origin, named) => {
  const { data } = backend.cardProcessor.begin(stored(ask({})), named);
  expect(backend.cardProcessor.order(data)!.origin).toBe(origin);
});

const stored = (id: string) => backend.questions.get(id)!;

test('a paid question is invoiced and sent to its doctor once, even if its payment is reported twice', () => {
  const id = ask({ credits: 20 });
  // A failed attempt replaces the pending entry, but nothing is sent on its way, so there is no
  // invoice and no doctor yet.
  recordPayment(backend, id, MobilpayErrorCode.INSUFFICIENT_FUNDS);
  expect(backend.invoices.find()).toEqual([]);
  expect(stored(id).assignedDoctors).toBeUndefined();

  // The approval goes in front of the failed attempt, since that one is no longer pending. The two
  // calls after it find a paid entry in front and return its code early, so even a late error
  // can't undo the payment.
  recordPayment(backend, id);
  recordPayment(backend, id);
  recordPayment(backend, id, MobilpayErrorCode.GENERIC_ERROR);
  expect(stored(id)).toMatchObject({
    transactions: [
      { errorCode: MobilpayErrorCode.APPROVED },
      { errorCode: MobilpayErrorCode.INSUFFICIENT_FUNDS },
    ],
    assignedDoctors: [{ doctorId: 'doctor' }],
    firstQuestion: true,
  });
  expect(backend.invoices.find()).toMatchObject([{ question: id, price: 60, fullName: 'Ina Rusu' }]);
  // 30 credits less the 20 used for this question leave 10. Charging them again for the repeated
  // report would show here.
  expect(backend.users.get('patient')!.patientProfile!.credits).toBe(10);
  const { notifications } = backend.users.get('doctor')!;
  expect(notifications).toMatchObject({
    notifications: [{ link: `conversations/${id}`, viewed: false }],
    unAcknowledgedNotifications: 1,
  });
  // No SMS is sent, because the doctor hasn't agreed to SMS about this topic.
  expect(backend.outbox.messages.map(({ channel, to }) => [channel, to])).toEqual([
    ['email', 'doctor@example.org'],
    ['push', 'doctor'],
  ]);
});

test('a payment is declined if another question has taken its time slot or discount meanwhile', () => {
  const [date, startingTime, endingTime] = ['00:00', '10:00', '10:30'].map(
    (at) => new Date(`2100-02-01T${at}Z`),
  );
  const interval = { startingTime: startingTime!, endingTime: endingTime! };
  const schedule = [{ date: date!, available: true, intervals: [interval] }];
  backend.videoMeetingsSchedules.insert({ _id: 'doctor', schedule });
  const code = { code: 'UNA', active: true, usageLimitGlobal: 1, discountType: DiscountType.MARKETING };
  backend.codes.insert({ ...code, valueType: ValueType.FLAT, value: 5 });
  for (const friend of ['ION', 'EVA']) {
    backend.codes.insert({
      code: friend,
      active: true,
      ownerId: friend,
      discountType: DiscountType.AMBASSADOR,
    });
  }
  const newcomer = { owner: 'newcomer' };
  // Each entry holds a question and its rival; without a rival, the question competes with an
  // identical copy. The third pair needs the full 30 credits, so no earlier pair may spend any.
  const rivals: [Partial<Question>, Partial<Question>?][] = [
    [{ videoMeetingDetails: { date: date!, interval } }],
    [{ discountProperties: { code: 'UNA' } }],
    [{ credits: 30 }],
    // A patient can use the code of only one ambassador.
    [
      { ...newcomer, discountProperties: { code: 'ION' } },
      { ...newcomer, discountProperties: { code: 'EVA' } },
    ],
  ];
  for (const [question, rival = question] of rivals) {
    // Both questions exist before either is paid, so the conflict can't show until the second
    // payment. For instance, the first takes all 30 credits and the second finds none left.
    const [first, second] = [ask(question), ask(rival)];
    expect(recordPayment(backend, first)).toBe(MobilpayErrorCode.APPROVED);
    expect(recordPayment(backend, second)).toBe(MobilpayErrorCode.TRANSACTION_DECLINED);
    expect(stored(second).assignedDoctors).toBeUndefined();
  }
  // Four approved payments give four consecutive numbers; the declined ones neither get an invoice
  // nor leave a gap.
  expect(backend.invoices.find().map(({ number }) => number)).toEqual([10_001, 10_002, 10_003, 10_004]);
});

test("a closed question can't be paid", () => {
  const id = ask({ noAnswerNeeded: true });
  // The price of 60 equals the stored one, so a changed price can't be the reason for the error.
  expect(() => restorePayment(backend, stored(id), 60, '')).toThrow();
  // An administrator can't mark the closed question as paid.
  recordPayment(backend, id, MobilpayErrorCode.MANUAL_PAYMENT);
  // A refused manual payment returns before anything is written, so the pending entry survives. A
  // card payment that comes too late is recorded as declined instead.
  expect(stored(id).transactions).toEqual(pending);
  expect(recordPayment(backend, id)).toBe(MobilpayErrorCode.TRANSACTION_DECLINED);
  expect(stored(id).assignedDoctors).toBeUndefined();
});

test('a card payment is declined if no doctor is left who could answer the question', () => {
  const [date, startingTime, endingTime] = ['00:00', '10:00', '10:30'].map(
    (at) => new Date(`2100-02-01T${at}Z`),
  );
  const interval = { startingTime: startingTime!, endingTime: endingTime! };
  const schedule = [{ date: date!, available: true, intervals: [interval] }];
  backend.videoMeetingsSchedules.insert({ _id: 'doctor', schedule });
  const name = settings.DYNAMIC_QUESTIONS_CATEGORIES;
  backend.settings.insert({ name, categories: { Cardiologie: false } });
  // Starts from a new default profile on each call, so a change made for one case, such as
  // verified: false, doesn't carry over to the next.
  const pay = (profile: Partial<DoctorProfile>, question: Partial<Question> = {}, result?: number) => {
    const { doctorProfile } = doctor('doctor');
    backend.users.update('doctor', { doctorProfile: { ...doctorProfile!, ...profile } });
    return recordPayment(backend, ask(question), result);
  };
  const meeting = { isVideoMeeting: true, videoMeetingDetails: { date: date!, interval } };
  const { APPROVED, MANUAL_PAYMENT, TRANSACTION_DECLINED } = MobilpayErrorCode;
  // The three cases fail for different reasons: the doctor isn't verified, the doctor offers no
  // video meetings although the slot is in the schedule, and the category is switched off.
  expect([
    pay({ verified: false }),
    pay({ videoMeeting: false }, meeting),
    pay({}, { chosenDoctor: 'dynamic', preference: 'Cardiologie' }),
  ]).toEqual([TRANSACTION_DECLINED, TRANSACTION_DECLINED, TRANSACTION_DECLINED]);
  // These go through: a red status doesn't stop a sale, a question that already has a doctor
  // doesn't depend on the chosen one, and a manual payment skips the check for an available
  // doctor.
  expect([
    pay({ status: 'red' }),
    pay({ verified: false }, { assignedDoctors: [{ doctorId: 'colleague' }] }),
    pay({ verified: false }, {}, MANUAL_PAYMENT),
  ]).toEqual([APPROVED, APPROVED, MANUAL_PAYMENT]);
});

test("a user gets a reward when a friend uses the user's discount code", () => {
  backend.settings.insert({ name: settings.REFERRAL_SETTINGS, rewardValue: 10 });
  backend.users.insert({ _id: 'friend', patientProfile: { firstName: 'Ion', lastName: 'Pop' } });
  backend.codes.insert({ code: 'ION10', active: true, ownerId: 'friend', discountType: DiscountType.USER });
  recordPayment(backend, ask({ discountProperties: { code: 'ION10' } }));
  // The friend started without a credits field, so the reward of 10 is the whole balance.
  expect(backend.users.get('friend')!.patientProfile!.credits).toBe(10);
});

test("an ambassador gets a reward by e-mail when enough friends have used the ambassador's code", () => {
  const emails = [{ address: 'ion@example.org' }];
  const patientProfile = { firstName: 'Ion', lastName: 'Pop' };
  const { _id } = backend.users.insert({ emails, patientProfile });
  backend.codes.insert({ code: 'ION20', active: true, ownerId: _id, discountType: DiscountType.AMBASSADOR });
  // Each payment comes from a different owner, because the reward depends on the number of
  // friends. The owner's mail is captured after every payment to show when a reward arrives.
  const mails = [1, 2, 3, 4, 5].map((friend) => {
    const owner = `friend ${friend}`;
    recordPayment(backend, ask({ owner, discountProperties: { code: 'ION20' } }));
    return backend.outbox.messages.find(({ to }) => to === 'ion@example.org')?.text;
  });
  const given = backend.codes.find(({ discountType }) => discountType === DiscountType.REWARD);
  // Five friends lead to exactly two reward codes: the first is in the mail found after friend 1,
  // the second in the one found after friend 3.
  expect(given.map(({ value }) => value)).toEqual([50, 100]);
  expect(mails[0]).toContain(given[0]!.code);
  expect(mails[2]).toContain(given[1]!.code);
  // An undefined result means that the code can be used; otherwise the result names the reason. A
  // reward code works for its owner and is unknown to anyone else.
  const obstacle = (code: string, userId: string) =>
    codeObstacle(backend, code, { userId, doctorId: 'doctor', isFollowUp: false });
  expect(obstacle(given[0]!.code!, _id)).toBeUndefined();
  expect(obstacle(given[0]!.code!, 'patient')).toBe('unknown');
  const priorityUntil = backend.users.get(_id)!.patientProfile!.freePriorityFeatureExpiryDate!;
  expect(priorityUntil > new Date()).toBe(true);

  // The code works only until its owner stops being an ambassador.
  expect(obstacle('ION20', 'new patient')).toBeUndefined();
  // Read the owner again, because the payments have changed the profile, for example by adding the
  // priority date.
  const owner = backend.users.get(_id)!;
  backend.users.update(_id, { patientProfile: { ...owner.patientProfile!, isAmbassador: false } });
  expect(obstacle('ION20', 'new patient')).toBe('unknown');
  const mailsToOwner = () => backend.outbox.messages.filter(({ to }) => to === 'ion@example.org');
  const told = mailsToOwner().length;
  // The question is inserted with the code although codeObstacle now rejects it, as if it had been
  // asked before the owner stopped being an ambassador. The owner must hear nothing more.
  recordPayment(backend, ask({ owner: 'late friend', discountProperties: { code: 'ION20' } }));
  expect(mailsToOwner()).toHaveLength(told);
});

test('an ambassador who reads English gets messages about rewards in English', () => {
  const { _id } = backend.users.insert({
    emails: [{ address: 'ann@example.org' }],
    patientProfile: { firstName: 'Ann', lastName: 'Hill' },
    language: 'en',
  });
  backend.codes.insert({ code: 'ANN20', active: true, ownerId: _id, discountType: DiscountType.AMBASSADOR });
  // One friend is enough for the first reward. The language comes from the code's owner, as the
  // paying friend has no user record here.
  recordPayment(backend, ask({ owner: 'friend 1', discountProperties: { code: 'ANN20' } }));
  const mail = backend.outbox.messages.find(({ to }) => to === 'ann@example.org');
  expect(mail).toMatchObject({ subject: 'You are a Pioneer!', linkLabel: 'Open in Kelvora' });
  expect(mail?.text).toContain('Your code: ');
});

test("a doctor's discount code works only for new patients who ask this doctor", () => {
  backend.codes.insert({ code: 'ANA20', active: true, ownerId: 'doctor', discountType: DiscountType.DOCTOR });
  const obstacle = (doctorId: string, isFollowUp = false) =>
    codeObstacle(backend, 'ANA20', { userId: 'patient', doctorId, isFollowUp });
  expect([obstacle('doctor'), obstacle('another'), obstacle('auto'), obstacle('doctor', true)]).toEqual([
    undefined,
    ...['unknown', 'unknown', 'unknown'],
  ]);
  // Paying without the code is enough: the patient is no longer new, so the code stops working
  // even for its own doctor.
  recordPayment(backend, ask({}));
  expect(obstacle('doctor')).toBe('unknown');
});

test('new questions addressed to no particular doctor are distributed among groups of doctors in rotation', () => {
  ['a', 'b', 'c'].forEach((id) => backend.users.insert(doctor(id)));
  backend.settings.insert({
    _id: 'groups',
    name: settings.DYNAMIC_DOCTORS_GROUPS,
    categories: { Cardiologie: { groups: [['a', 'b'], ['c']], currentGroupPointer: 0 } },
  });
  // The pointer starts at group 0, moves to group 1 for the second question and wraps round to
  // group 0 for the third.
  const assigned = ['', '', ''].map(() => {
    const id = ask({ chosenDoctor: 'dynamic', preference: 'Cardiologie' });
    recordPayment(backend, id);
    return stored(id).assignedDoctors!.map(({ doctorId }) => doctorId);
  });
  expect(assigned).toEqual([['a', 'b'], ['c'], ['a', 'b']]);
  // One SMS goes to each assigned doctor: 2 + 1 + 2 = 5.
  expect(backend.outbox.messages.filter(({ channel }) => channel === 'sms')).toHaveLength(5);
});
