/*
 * Checks that the demo data is consistent in itself and with the files and tables it refers to.
 * One platform is filled once and shared by the tests, which use its data and services directly,
 * without a call to `start`. The last test pays for a question and so changes the shared data; the
 * tests before it see the data as it was added.
 */
import { existsSync } from 'node:fs';
import { beforeAll, expect, test } from 'vitest';
import { hashPassword } from '../../model/rules/credentials';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '../../model/tables/pseudo-doctors';
import { TitleCategories } from '../../model/tables/prices';
import { DoctorCategories } from '../../model/tables/specialties';
import { TitlePrefixes } from '../../model/tables/title-prefixes';
import { createPlatform, LocalPlatform } from '../platform';
import { attachmentsOf } from '../questions/attachments';
import { recordPayment } from '../questions/payment';
import { addDemoData, demoLogins } from './demo-data';

let platform: LocalPlatform;
beforeAll(async () => {
  platform = createPlatform({ port: 0, clientFolder: 'dist/client' });
  await addDemoData(platform);
});

test('each demo account has the password and role that the local server prints when it starts', async () => {
  const { data, services } = platform;
  for (const { email, password, role } of demoLogins) {
    const user = data.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
    expect(user.roles).toEqual([role]);
    // `checkPassword` gets the password in the form that `hashPassword` returns, which is also the
    // form that `addDemoData` hashes again for storage.
    expect(await services.credentials.checkPassword(user._id, hashPassword(password))).toBe(true);
  }
});

test('no demo doctor has an unknown specialty, an unknown title or a missing picture', () => {
  const doctors = platform.data.users.find(({ doctorProfile }) => doctorProfile);
  for (const { doctorProfile } of doctors) {
    const { category, titleCategory, titlePrefix, profilePicture } = doctorProfile!;
    expect(DoctorCategories).toContain(category);
    expect(TitleCategories.map(({ id }) => id)).toContain(titleCategory);
    // A title prefix is optional, so `undefined` is allowed as well.
    expect([undefined, ...TitlePrefixes.map(({ id }) => id)]).toContain(titlePrefix);
    // Turns the URL into a path relative to this folder:
    // `/profile-picture/doctors/portrait-01.svg` becomes `../media/doctors/portrait-01.svg`. A
    // doctor without a picture passes.
    const picture = profilePicture?.replace('/profile-picture/', '../media/');
    expect(!picture || existsSync(new URL(picture, import.meta.url))).toBe(true);
  }
});

test('every person, question and file that a demo question refers to exists', () => {
  const { data, services } = platform;
  const pseudoDoctors = [autoDoctor, dynamicDoctor, interpretMedicalTestDoctor].map(({ _id }) => _id);
  // The ids of pseudo-doctors count as doctors without a look at the users.
  const isDoctor = (id?: string) => pseudoDoctors.includes(id!) || !!data.users.get(id)?.doctorProfile;

  for (const question of data.questions.find()) {
    const { _id, owner, chosenDoctor, baseId, parentId, childId, assignedDoctors, answers, type } = question;
    expect(data.users.get(owner)?.patientProfile).toBeDefined();
    // The first question of a conversation needs a `baseId` too, because the lookup has to lead to
    // index 0 for each question.
    expect(data.questions.get(baseId)?.index).toBe(0);
    // Links are checked from both ends, so parent and child must name each other.
    if (parentId) expect(data.questions.get(parentId)?.childId).toBe(_id);
    if (childId) expect(data.questions.get(childId)?.parentId).toBe(_id);
    const doctors = [chosenDoctor, ...[...assignedDoctors!, ...answers!].map(({ doctorId }) => doctorId)];
    // Comparing with an empty list makes a failure show the unknown ids.
    expect(doctors.filter((id) => !isDoctor(id))).toEqual([]);
    // `storeAttachments` stores nothing for a second opinion, so its attachment names are looked
    // up under the original question.
    const folder = type?.duplicateQuestionId ?? _id;
    const missing = attachmentsOf(question).filter(
      (name) => !services.files.get(`questions/${folder}/${name}`),
    );
    expect(missing).toEqual([]);
  }
});

test('every testimonial on a profile belongs to an answer by this doctor', () => {
  const { data } = platform;
  for (const { _id, doctorProfile } of data.users.find(({ doctorProfile: profile }) => profile)) {
    for (const { questionId, answerIndex, userFeedbackText } of doctorProfile!.feedbacks ?? []) {
      // An unknown question or index gives undefined, which fails the comparison below instead of
      // throwing here.
      const answer = data.questions.get(questionId)?.answers?.[answerIndex!];
      expect([answer?.doctorId, answer?.feedback?.userFeedbackText]).toEqual([_id, userFeedbackText]);
    }
  }
});

test('exactly two questions wait for the doctor who has a demo login', () => {
  const { email } = demoLogins.find(({ role }) => role === 'doctor')!;
  const { _id } = platform.data.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
  const waiting = platform.data.questions.find(({ assignedDoctors }) =>
    assignedDoctors?.some(({ doctorId }) => doctorId === _id),
  );
  // Both the count and the empty lists matter: a third assigned question fails, and so does one
  // that already has an answer.
  expect(waiting.map(({ answers }) => answers)).toEqual([[], []]);
});

test('paying the pending demo question creates an invoice, assigns the doctor and notifies this doctor', () => {
  const { data, backend } = platform;
  const { _id, chosenDoctor } = data.questions.findOne(
    ({ transactions }) => transactions?.[0]?.errorCode === MobilpayErrorCode.PENDING,
  )!;
  // The invoice, the assignment and the notification must exist as soon as this call returns,
  // since nothing is awaited before the checks.
  recordPayment(backend, _id);
  expect(data.invoices.find(({ question }) => question === _id)).toHaveLength(1);
  expect(data.questions.get(_id)!.assignedDoctors).toMatchObject([{ doctorId: chosenDoctor }]);
  const { notifications } = data.users.get(chosenDoctor)!.notifications!;
  // The new notification is expected at the front of the doctor's list.
  expect(notifications![0]).toMatchObject({ link: `conversations/${_id}`, viewed: false });
});
