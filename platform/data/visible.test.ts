/*
 * Fills a platform with records whose values name their rightful readers, such as `for patient`,
 * and lets five clients subscribe to the same publications. What each client received is turned
 * into text and searched for these marks, so a field that reaches the wrong user shows up wherever
 * it is nested. The marks also have to arrive where they belong, so hiding too much fails the test
 * as well.
 */
import { expect, test } from 'vitest';
import type { PublicationName, Publications } from '../../model/contract/contract';
import type { SettingsRecord } from '../../model/records/settings-record';
import { DiscountType } from '../../model/tables/codes';
import type { flagPublications } from '../../model/tables/feature-flags';
import { questionFilters, settings } from '../../model/tables/limits';
import { ScheduledEventType } from '../../model/tables/scheduled-events';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';

const platform = await startPlatform();

/**
 * Takes its names from the contract, so a new publication doesn't compile here until it is listed
 * with arguments. Those of the feature flags are left out.
 */
type Subscriptions = {
  [Name in Exclude<PublicationName, keyof typeof flagPublications>]: Parameters<Publications[Name]>[];
};

async function readAll(client: TestClient, subscriptions: Subscriptions): Promise<string> {
  const all = Object.entries(subscriptions).flatMap(([name, calls]) =>
    calls.map((args) => client.subscribe(name as PublicationName, ...(args as never))),
  );
  // Many of these subscriptions are not meant for the client at hand. A rejected one mustn't stop
  // the test, because what counts is the data that arrived.
  await Promise.allSettled(all);
  return JSON.stringify(client.received);
}

test('each user receives only the data that this user may read', async () => {
  const { data } = platform;
  // Values without `for`, such as the last name, carry no mark and are ignored by the check. Put a
  // mark into a new field to have it covered.
  const patient = await signedIn(platform, {
    roles: ['patient'],
    emails: [{ address: 'for patient' }],
    patientProfile: {
      firstName: 'for patient',
      lastName: 'Rusu',
      phone: 'for patient',
      notes: { note: 'for staff' },
    },
  });
  const doctor = await signedIn(platform, {
    roles: ['doctor'],
    emails: [{ address: 'for doctor' }],
    doctorProfile: {
      firstName: 'Ana',
      lastName: 'Pop',
      status: 'green',
      verified: true,
      phone: 'for doctor',
      documents: { permit: { fileId: 'for doctor' } },
      onboarding: { note: 'for staff' },
    },
  });
  // A patient without any tie to the records, who has to end up with no mark at all.
  const other = await signedIn(platform, { roles: ['patient'] });
  const admin = await signedIn(platform, { roles: ['admin'], emails: [{ address: 'for staff' }] });
  // Makes the connection record that the last two checks look for.
  await patient.client.call('updateConnection');

  const question = { baseId: 'first', owner: patient._id, note: { content: 'for staff' } };
  // Holds a mark for each side, so a link that goes to the wrong side is found. It is used in the
  // question and in an answer, which have separate entries in the tree.
  const consultation = { patientConsultationURL: 'for patient', doctorConsultationURL: 'for doctor' };
  data.questions.insert({ ...question, _id: 'first', index: 0, title: 'for both', source: 'for patient' });
  data.questions.insert({
    ...question,
    _id: 'second',
    index: 1,
    title: 'for both',
    assignedDoctors: [{ doctorId: doctor._id }],
    remoteConsultation: consultation,
    answers: [{ doctorId: doctor._id, remoteConsultation: consultation }],
  });
  // The title is open to both parties, and this question has no assigned doctor. A mark `patient`
  // at the doctor would therefore mean that the whole record went too far.
  data.questions.insert({ ...question, _id: 'third', index: 2, title: 'for patient' });
  data.invoices.insert({ question: 'first', owner: patient._id, fullName: 'for patient' });
  const chat = { ownerId: patient._id, ownerType: 'patient', ownerName: 'for patient' } as const;
  // The patient owns the chat and may read `ownerName`, but not who is typing.
  data.chats.insert({ ...chat, _id: 'chat', typingUsers: { [admin._id]: 'for staff' } });
  const code = { code: 'TEN', discountType: DiscountType.ADMIN, active: true, ownerName: 'for staff' };
  data.codes.insert({ ...code, _id: 'code' });
  data.news.insert({ title: 'for doctor', isPublic: true });
  // Without `isPublic` the item itself must stay back, because the tree would let a doctor read
  // its title.
  data.news.insert({ title: 'for staff' });
  const type = ScheduledEventType.NUDGE_NOTIFICATION;
  data.scheduledEvents.insert({ properties: { type, questionId: 'first' }, createdBy: 'for staff' });
  // A field that isn't listed in `readers/` is visible to administrators only.
  const undecided: object = { undecided: 'for staff' };
  // The same extra field goes in at several depths, since unlisted names have to be dropped on
  // each level and not just at the top.
  data.users.update(patient._id, ({ patientProfile }) => ({
    ...undecided,
    patientProfile: { ...patientProfile!, ...undecided },
  }));
  // `activity` and `education` hold nothing else, which covers a nested object and the items of an
  // array.
  data.users.update(doctor._id, ({ doctorProfile }) => ({
    doctorProfile: { ...doctorProfile!, ...undecided, activity: undecided, education: [undecided] },
  }));
  data.questions.update('second', ({ answers }) => ({
    ...undecided,
    type: undecided,
    answers: answers!.map((answer) => ({ ...answer, ...undecided })),
  }));
  data.chats.update('chat', undecided);
  data.medicalTests.insert({ interpretation: [{ _id: 'any', ...undecided }] });
  // Here the mark is a key instead of a value, so the names of the categories are checked too.
  const groups: SettingsRecord = {
    _id: 'groups',
    name: settings.DYNAMIC_DOCTORS_GROUPS,
    categories: { 'for staff': { groups: [], currentGroupPointer: 0 } },
  };
  data.settings.insert(groups);

  const ids = [patient, doctor, admin].map(({ _id }) => _id);
  // The same for each client, with no regard to what it may ask for. Ids of a patient, a doctor
  // and an administrator are passed where a publication takes users, so that each kind of profile
  // is requested.
  const subscriptions: Subscriptions = {
    user: ids.map((id) => [id]),
    users: [
      ['patient', 'all', 'all', '', 0, 10],
      ['doctor', 'true', 'all', '', 0, 10],
      ['admin', 'all', 'all', '', 0, 10],
    ],
    doctors: [[], [ids]],
    doctorProfiles: [[ids]],
    doctorsPanel: [[ids]],
    assignDoctors: [[]],
    onlineDoctors: [[]],
    duplicateQuestionDoctors: [[]],
    question: [['first'], ['second'], ['third']],
    questions: Object.values(questionFilters).map((filter) => [10, filter, '']),
    'control-panel-questions': [['all', 'all', 'all', '', 0, 10]],
    chat: [['chat']],
    chats: [['', 10, 'patient', false]],
    currentChat: [[]],
    unreadChats: [[]],
    currentUsersChats: [[ids]],
    code: [['TEN']],
    codes: [[DiscountType.ADMIN, 'true', 'all', '', 0, 10]],
    codeById: [['code']],
    connections: [[ids]],
    'doctors-news': [[1]],
    invoice: [['first']],
    invoices: [[1], [{ start: '', end: '' }]],
    'medical-tests': [[]],
    'scheduled-events': [[type, 'false', '', 0, 10]],
    scheduledEventsByQuestionId: [[type, 'first']],
    settingsByName: [[settings.DYNAMIC_DOCTORS_GROUPS]],
    featureFlags: [[]],
  };

  // From the least to the most entitled: not signed in, unrelated, owner, assigned doctor,
  // administrator. The marks are in alphabetical order, because the result is sorted before it is
  // compared.
  const readers: [TestClient, string[]][] = [
    [await TestClient.connect(platform.rootUrl), []],
    [other.client, []],
    [patient.client, ['both', 'patient']],
    [doctor.client, ['both', 'doctor']],
    [admin.client, ['both', 'doctor', 'patient', 'staff']],
  ];
  for (const [client, expected] of readers) {
    const read = await readAll(client, subscriptions);
    // Picks the word after each `for `, so `for both` and `for patient` give `both` and `patient`,
    // and the set removes repeats. Without a match the result is null, which makes an empty set
    // and so equals `[]`.
    expect([...new Set(read.match(/(?<=for )\w+/g))].sort()).toEqual(expected);
  }
  // Users without access to a question receive only its id.
  expect(other.client.records('questions').get('first')).toEqual({});
  // The stranger asked for the ids of others and still gets no connection, while the administrator
  // sees the one that the patient has reported.
  expect(other.client.records('connections').size).toBe(0);
  expect(admin.client.records('connections').size).toBe(1);
});
