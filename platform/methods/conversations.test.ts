/*
 * Checks the lists of conversations and who may upload files, read fees and see a doctor's
 * preview. Questions are inserted straight into the data of one shared platform, and clients then
 * read them through subscriptions and calls. Since the tests share this platform, each signs in
 * its own people, and lists are checked per reader.
 */
import { expect, test } from 'vitest';
import type { Question } from '../../model/records/question';
import { QuestionFilter, questionFilters } from '../../model/tables/limits';
import { DefaultPriceSettings } from '../../model/tables/prices';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';

const platform = await startPlatform();

const patient = () => signedIn(platform, { roles: ['patient'] });
/**
 * The first name starts with a Romanian letter so that the search for "stefan" also shows that
 * diacritics are ignored.
 */
const doctor = () =>
  signedIn(platform, { roles: ['doctor'], doctorProfile: { firstName: 'Ștefan', lastName: 'Pop' } });

test('the lists of conversations are filtered by state, and searched by title, reference and person', async () => {
  const [ion, ana] = [await patient(), await doctor()];
  const day = (date: number) => new Date(2026, 0, date);
  // By default a question belongs to Ion and is assigned to Ana. Each case below changes only what
  // it needs.
  const ask = (title: string, updatedAt: Date, more: Partial<Question> = {}) =>
    platform.data.questions.insert({
      title,
      updatedAt,
      owner: ion._id,
      assignedDoctors: [{ doctorId: ana._id }],
      ...more,
    });
  // Ion owns four of the five questions, but three are expected in his list, because one with a
  // childId gives way to its follow-up.
  ask('followed up', day(1), { childId: 'other', answers: [{ doctorId: 'another' }] });
  ask('waiting', day(2), { baseId: 'K3xa52', patientDetails: { nickname: 'Mara' } });
  ask('answered', day(4), { answers: [{ doctorId: ana._id }], assignedDoctors: [] });
  // Inserted after the answered question but changed a day before it, so the expected order must
  // come from updatedAt and not from insertion.
  ask('waiting longer', day(3));
  ask('of somebody else', day(5), { owner: 'another', assignedDoctors: [] });

  // Opens a new connection for each list, so records of an earlier subscription can't mix with the
  // result. The reader signs in with a token issued on the spot.
  const titles = async (reader: { _id: string }, ...args: [number, QuestionFilter, string]) => {
    const client = await TestClient.connect(platform.rootUrl);
    const token = platform.services.credentials.issue(reader._id, 'one-time-login');
    await client.call('login', { selector: { id: reader._id }, token });
    await client.subscribe('questions', ...args);
    return [...client.records('questions').values()].map(({ title }) => title);
  };
  // Three questions match, and the limit of 2 cuts off the one that changed first, "waiting".
  expect(await titles(ion, 2, questionFilters.PATIENT, '')).toEqual(['answered', 'waiting longer']);
  expect(await titles(ion, 10, questionFilters.PATIENT, 'stefan')).toHaveLength(3);
  expect(await titles(ana, 10, questionFilters.DOCTOR_ASSIGNED, '')).toEqual(['waiting longer', 'waiting']);
  expect(await titles(ana, 10, questionFilters.DOCTOR_ANSWERED, '')).toEqual(['answered']);
  const waitingFor = (search: string) => titles(ana, 10, questionFilters.DOCTOR_ASSIGNED, search);
  // Search ignores case and accepts the beginning of a word.
  expect(await waitingFor('LONG')).toEqual(['waiting longer']);
  // Doctors don't find their questions by their own name, although patients do.
  expect(await waitingFor('stefan')).toEqual([]);
  // All words must match, though in different places: "waiting" is in the title and "K3XA" begins
  // the reference K3xa52.
  expect(await waitingFor('waiting #K3XA')).toEqual(['waiting']);
  // The reference may be followed by a number after a slash, and the patient's nickname is
  // searched as well.
  expect(await waitingFor('k3xa/1 mara')).toEqual(['waiting']);
});

test("strangers can't upload files to a user's folder or question", async () => {
  const [ion, ana, stranger] = [await patient(), await doctor(), await patient()];
  const question = platform.data.questions.insert({
    owner: ion._id,
    assignedDoctors: [{ doctorId: ana._id }],
  });
  const folder = `questions/${question._id}`;
  const address = await ion.client.call('getPresignedUrl', `temp/${ion._id}/a.mp4`, 'video/mp4');
  const headers = { 'content-type': 'video/mp4' };
  expect((await fetch(address, { method: 'PUT', body: 'film', headers })).status).toBe(200);
  const stored = await ion.client.fetch(`media/temp/${ion._id}/a.mp4`);
  expect([stored.headers.get('content-type'), await stored.text()]).toEqual(['video/mp4', 'film']);
  // The owner and the assigned doctor may both upload to the question's folder, so neither call
  // may throw.
  for (const party of [ion, ana]) await party.client.call('getPresignedUrl', `${folder}/a`, '');

  // The third key starts in the stranger's own folder but leads out of it to Ion's. The last two
  // are in no user's or question's folder.
  for (const key of [`${folder}/a`, `temp/${ion._id}/a`, `temp/${stranger._id}/../${ion._id}/a`, 'a', '']) {
    await expect(stranger.client.call('getPresignedUrl', key, 'image/png')).rejects.toMatchObject({
      error: 403,
    });
  }
});

test("patients and other doctors can't read the fee that a doctor gets for a question", async () => {
  const [ion, ana, stranger] = [await patient(), await doctor(), await doctor()];
  const { _id } = platform.data.questions.insert({
    owner: ion._id,
    chosenDoctor: 'dynamic',
    type: { doctorFee: DefaultPriceSettings.baseFee },
    assignedDoctors: [{ doctorId: ana._id }, { doctorId: 'another' }],
  });
  expect(await ana.client.call('computeDoctorFeeForDynamicQuestion', _id)).toBe(DefaultPriceSettings.baseFee);
  // Ion owns the question but is not a doctor, and the stranger is a doctor but not of this
  // question. Each fails a different check with the same error.
  for (const { client } of [ion, stranger]) {
    await expect(client.call('computeDoctorFeeForDynamicQuestion', _id)).rejects.toMatchObject({
      error: 403,
    });
  }

  const preview = await ion.client.call('getDoctorUserPreview', ana._id);
  expect(preview).toMatchObject({ _id: ana._id, doctorProfile: { firstName: 'Ștefan', lastName: 'Pop' } });
  // Ion is a patient, so his id gives no preview.
  expect(await ion.client.call('getDoctorUserPreview', ion._id)).toBeUndefined();
  // Patients still see the name of a doctor whose account was deleted.
  const admin = await signedIn(platform, { roles: ['admin'] });
  await admin.client.call('deleteUser', ana._id);
  expect(await ion.client.call('getDoctorUserPreview', ana._id)).toEqual(preview);
});
