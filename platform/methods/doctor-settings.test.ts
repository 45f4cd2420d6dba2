/*
 * Runs the administrators' methods for a doctor's settings and documents against a real platform
 * and checks the stored profile, notifications and scheduled reminders. The platform and the
 * administrator are shared by all tests, while a new doctor is signed in before each one. The
 * helpers read the current doctor's data at the moment of the call, so they can be used again
 * after every change.
 */
import { beforeEach, expect, test } from 'vitest';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import type { DoctorDocumentKey } from '../../model/tables/documents';
import { DAY } from '../../model/tables/durations';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';
import { doctorSettingsMethods } from './doctor-settings';
import { documentReviewMethods } from './document-review';

const now = new Date('2026-03-02T10:00:00Z');
const days = (count: number) => new Date(now.getTime() + count * DAY);
/**
 * The content is just the four characters with which a PDF file begins, encoded as a data URL.
 */
const pdf = { type: 'application/pdf', src: `data:application/pdf;base64,${btoa('%PDF')}` };
let doctor: { _id: string; client: TestClient };

const platform = await startPlatform({ now: () => now });
const { client: admin } = await signedIn(platform, { roles: ['admin'] });
beforeEach(async () => {
  const doctorProfile = { firstName: 'Ana', lastName: 'Pop' };
  doctor = await signedIn(platform, { roles: ['doctor'], doctorProfile });
});

const profile = (): DoctorProfile => platform.data.users.get(doctor._id)!.doctorProfile!;
const document = (key: DoctorDocumentKey) => profile().documents?.[key];
/**
 * Selects by doctor, because events of doctors from earlier tests stay in the shared data.
 */
const reminders = () =>
  platform.data.scheduledEvents
    .find(({ properties }) => properties?.doctorId === doctor._id)
    .map(({ executionDate }) => executionDate);

test("doctors can't verify their own documents or change the settings reserved for administrators", async () => {
  // Going through the method tables means that a method added to them later is tested too. The
  // cast only satisfies the type checker: the arguments don't suit every method, so the expected
  // 403 also shows that the role is checked before the arguments.
  for (const name of Object.keys({ ...doctorSettingsMethods, ...documentReviewMethods })) {
    const call = doctor.client.call(name as 'updateDoctorHidden', true, doctor._id);
    await expect(call, name).rejects.toMatchObject({ error: 403 });
  }
});

test("administrators can change a doctor's settings, but can't save unsafe links", async () => {
  await admin.call('updateOnlineStatus', true, doctor._id);
  await admin.call('updateDoctorVirtualPracticeActivated', true, doctor._id);
  await admin.call('updateDoctorWebsite', 'https://example.org', doctor._id);
  await admin.call('updateDoctorSpecialtyCategory', 'Urologie', doctor._id);
  await admin.call('updateKelvoraArticles', [{ title: 'Somn', url: 'https://example.org/somn' }], doctor._id);
  expect(profile()).toMatchObject({
    status: 'green',
    virtualPractice: { enabled: true },
    social: { personalWebsiteUrl: 'https://example.org' },
    category: 'Urologie',
    medicalArticles: [{ title: 'Somn', url: 'https://example.org/somn' }],
  });
  // Null removes the category instead of being refused as an unknown one.
  await admin.call('updateDoctorSpecialtyCategory', null, doctor._id);
  expect(profile().category).toBeUndefined();
  // A link of this kind would run a script when opened, so both the single link and the links in a
  // list must refuse it.
  const unsafe = 'javascript:alert(1)';
  await expect(admin.call('updateDoctorWebsite', unsafe, doctor._id)).rejects.toMatchObject({ error: 400 });
  const article = [{ title: 'Somn', url: unsafe }];
  await expect(admin.call('updateKelvoraArticles', article, doctor._id)).rejects.toMatchObject({
    error: 400,
  });

  await admin.call('updateDoctorSmsNotifications', true, doctor._id);
  await admin.call('updateDoctorSmsNotificationsDynamic', true, doctor._id);
  await admin.call('updateDoctorSmsNotifications', false, doctor._id);
  const { marketingCommunicationOptions } = platform.data.users.get(doctor._id)!;
  // Switching the account SMS off leaves the other SMS consent in place. The calls never set
  // 'account', so it shows that existing consents survive as well.
  expect(marketingCommunicationOptions).toEqual(['account', 'dynamic-sms']);
});

test("a doctor's contract becomes active after an administrator has verified it, and a new version must be verified again", async () => {
  // Nothing has been uploaded under this key yet, so there is nothing to verify.
  await expect(admin.call('toggleDocumentVerified', doctor._id, 'contractV3')).rejects.toMatchObject({
    error: 400,
  });
  // The document is marked as required before the upload, and the check below expects the upload
  // to keep that mark.
  await admin.call('toggleDocumentRequired', doctor._id, 'contractV3');
  await admin.call('uploadDoctorDocument', 'contractV3', pdf, doctor._id);
  await admin.call('toggleDocumentVerified', doctor._id, 'contractV3');
  expect(document('contractV3')).toMatchObject({ required: true, verified: true });
  expect(profile().activeContractDocument).toBe('contractV3');
  // The doctor is notified of the activation once, although an administrator clicks twice.
  await admin.call('updateDoctorVerifiedStatus', false, doctor._id);
  // With the status set to red, the text of the activation notice must not contain "De acum".
  await admin.call('updateOnlineStatus', false, doctor._id);
  // The first press changes verified from false to true and notifies; the second finds it already
  // true.
  for (let press = 0; press < 2; press++) await admin.call('updateDoctorVerifiedStatus', true, doctor._id);
  const [news] = platform.data.users.get(doctor._id)!.notifications!.notifications!;
  expect(news!.description).not.toContain('De acum');
  expect(platform.data.users.get(doctor._id)!.notifications!.notifications).toHaveLength(1);
  // The contract became active when it was verified, so this toggle switches it off and returns
  // the new state.
  expect(await admin.call('toggleActiveContract', doctor._id, 'contractV3')).toBe(false);
  await admin.call('updateDocumentIBAN', 'contractV3', 'RO49 AAAA 1B31 0075 9384 0000', doctor._id);
  // This IBAN is too short. The next check shows that the earlier one is still stored, without its
  // spaces.
  await expect(admin.call('updateDocumentIBAN', 'contractV3', 'RO49', doctor._id)).rejects.toThrow();
  expect(document('contractV3')?.IBAN).toBe('RO49AAAA1B31007593840000');
  expect(profile().activeContractDocument).toBeUndefined();

  // An administrator can upload a contract as verified, but a doctor can't.
  await admin.call('uploadDoctorDocument', 'contractV3', { ...pdf, verified: true }, doctor._id);
  expect(document('contractV3')?.verified).toBe(true);
  const own = { ...pdf, contractType: 'PFA', verified: true } as const;
  await doctor.client.call('uploadDoctorDocument', 'contractV3', own);
  // The doctor's upload replaces a verified contract, and the flag sent along with it is ignored,
  // so the new version starts unverified.
  expect(document('contractV3')?.verified).toBe(false);
});

test("if a doctor's document gets a new expiry date, the reminder about its expiry gets a new date too", async () => {
  const remind = () => admin.call('createDocumentExpiryEventMethod', doctor._id, 'permit');
  await admin.call('uploadDoctorDocument', 'permit', pdf, doctor._id);
  // Without an expiry date there is no day from which a reminder could be counted.
  await expect(remind()).rejects.toMatchObject({ error: 400 });
  await admin.call('updateDocumentExpiryDate', 'permit', days(30), doctor._id);
  // The document isn't verified, and setting its date doesn't schedule a reminder by itself.
  expect(reminders()).toEqual([]);
  await remind();
  await remind();
  // Asking twice leaves one reminder, seven days before the expiry: 30 - 7 = 23.
  expect(reminders()).toEqual([days(23)]);
  await admin.call('updateDocumentExpiryDate', 'permit', days(40), doctor._id);
  // The existing reminder is moved, not joined by a second one: 40 - 7 = 33.
  expect(reminders()).toEqual([days(33)]);
  await admin.call('deleteDoctorDocument', 'permit', doctor._id);
  expect(reminders()).toEqual([]);

  await admin.call('uploadDoctorDocument', 'permit', pdf, doctor._id);
  await admin.call('toggleDocumentVerified', doctor._id, 'permit');
  await admin.call('updateDocumentExpiryDate', 'permit', days(50), doctor._id);
  // This time the document was verified before it got its date, and the reminder appears without a
  // separate request: 50 - 7 = 43.
  expect(reminders()).toEqual([days(43)]);
});

test("the PDF of an addendum to a doctor's contract can't be generated twice", async () => {
  const key = 'additionalDocumentForContractV2';
  await admin.call('autogenerateDoctorDocument', key, doctor._id);
  // The address is made of the stored file id and the suffix "-pdf", so the test also shows that
  // the generated file can be downloaded.
  const response = await admin.fetch(`doctors/${doctor._id}/documents/${document(key)!.fileId}-pdf`);
  expect(response.headers.get('content-type')).toBe('application/pdf');
  expect((await response.text()).slice(0, 4)).toBe('%PDF');
  await expect(admin.call('autogenerateDoctorDocument', key, doctor._id)).rejects.toMatchObject({
    error: 400,
  });
});
