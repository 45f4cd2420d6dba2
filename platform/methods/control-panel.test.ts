/*
 * Tests the filters, searches and access rules of the control panel's lists and methods. All tests
 * share one platform with a fixed clock and the records inserted below, which are chosen so that
 * each filter separates them. A test subscribes as a new administrator and compares the ids it
 * receives, including their order. Changes to a record carry over to later tests, so new records
 * or edits can affect several expectations.
 */
import { expect, test } from 'vitest';
import type { PublicationName, Publications } from '../../model/contract/contract';
import { ScheduledEventType } from '../../model/tables/scheduled-events';
import { signedIn, startPlatform } from '../ddp/test-client';

const now = new Date('2026-03-02T10:00:00Z');
/**
 * Months count from 0, so 2 is March. Bucharest is two hours ahead of UTC on these dates, so
 * `day(2)` is already 01:00 on 3 March there.
 */
const day = (date: number) => new Date(Date.UTC(2026, 2, date, 23));
const type = ScheduledEventType.SURVEY_NOTIFICATION;

const platform = await startPlatform({ now: () => now });
const { users, questions, codes, invoices, scheduledEvents } = platform.data;

/**
 * Everyone shares the surname, written with a diacritic, so searches for "turcanu" show that
 * diacritics are ignored.
 */
const person = { firstName: 'Ioana', lastName: 'Țurcanu' };
const emails = [{ address: 'mara@example.org' }];
users.insert({ _id: 'ioana', roles: ['patient'], patientProfile: person, emails });
users.insert({
  _id: 'ion',
  roles: ['patient'],
  patientProfile: { ...person, firstName: 'Ion', isAmbassador: true },
});
// The two doctors have the same name and differ in the prefix and in `verified`.
users.insert({ _id: 'new', roles: ['doctor'], doctorProfile: { ...person, prefix: 'Dr.' } });
users.insert({ _id: 'old', roles: ['doctor'], doctorProfile: { ...person, verified: true } });

/**
 * Shared by q2 and q3, while q1 has no doctor.
 */
const assigned = { assignedDoctors: [{ doctorId: 'old' }] };
questions.insert({ _id: 'q1', owner: 'ion', createdAt: day(1), type: { price: 60 } });
/**
 * The tests look for this question as "#6a6a/2": the start of `baseId`, and the index counted from
 * 1 instead of 0.
 */
const second = { baseId: '6a6ab', index: 1, ...assigned };
questions.insert({ _id: 'q2', owner: 'ion', createdAt: day(2), type: { price: 0 }, ...second });
questions.insert({ _id: 'q3', owner: 'ioana', createdAt: day(3), title: 'Durere în gât', ...assigned });

// The three marketing codes differ in one respect each: c1 has been used, c2 has not, and c3 is
// inactive.
codes.insert({ _id: 'c1', code: 'VARA15', discountType: 'MARKETING', active: true, usages: [{}] });
codes.insert({ _id: 'c2', code: 'IARNA', discountType: 'MARKETING', active: true });
codes.insert({ _id: 'c3', code: 'VARA20', discountType: 'MARKETING', active: false });

codes.insert({ _id: 'c4', code: 'F1', discountType: 'ADMIN', active: true, targetUserId: 'ion' });

// The invoices are created at 23:00 UTC, when the next day has already begun in Bucharest.
for (const date of [1, 2, 3]) invoices.insert({ _id: `i${date}`, createdAt: day(date) });

scheduledEvents.insert({ _id: 'e1', properties: { type, questionId: 'q1' }, executed: true });
scheduledEvents.insert({ _id: 'e2', properties: { type, questionId: 'q1' }, executionDate: day(9) });
/**
 * This event is inserted after e2 but is due a day earlier, so the expected order e3, e2 shows
 * sorting by date. It is also the only event with a creator.
 */
const early = { createdBy: 'ion', executionDate: day(8) };
scheduledEvents.insert({ _id: 'e3', properties: { type, questionId: 'q1' }, ...early });

/**
 * Subscribes as a new administrator and returns the ids in the order in which the client holds
 * them. The administrator's own record is left out, because it would otherwise appear in the list
 * of users.
 */
async function list<Name extends PublicationName>(
  collection: string,
  name: Name,
  ...args: Parameters<Publications[Name]>
): Promise<string[]> {
  const { _id, client } = await signedIn(platform, { roles: ['admin'] });
  await client.subscribe(name, ...args);
  return [...client.records(collection).keys()].filter((id) => id !== _id);
}

test('the list of users is filtered by role and state, and searched by id, e-mail address and name', async () => {
  // Hides the collection of the same name, which is why the update below goes through
  // `platform.data`.
  const users = (...args: Parameters<Publications['users']>) => list('users', 'users', ...args);
  expect(await users('patient', null, null, '', 0, 10)).toEqual(['ioana', 'ion']);
  // The last two arguments are the number of records to skip and the most to return. Skipping one
  // leaves "ion".
  expect(await users('patient', null, null, '', 1, 10)).toEqual(['ion']);
  expect(await users('patient', null, 'ambassadors', '', 0, 10)).toEqual(['ion']);
  expect(await users('doctor', 'true', null, '', 0, 10)).toEqual(['old']);
  // The verified doctor has the same surname, yet only "new" is expected: without a state, the
  // list of doctors shows the unverified ones.
  for (const search of ['turcanu', 'Dr. Ioana Țurcanu'])
    expect(await users('doctor', null, null, search, 0, 10)).toEqual(['new']);
  // These find the same patient by address, by id or first name, and by name in reverse order with
  // a leading space. Case doesn't matter.
  for (const search of ['MARA@', 'ioana', ' turcanu ioana'])
    expect(await users('patient', null, null, search, 0, 10)).toEqual(['ioana']);
  // The searches `(a+)+$` and `.*` must not be treated as regular expressions.
  platform.data.users.update('ion', { emails: [{ address: `${'a'.repeat(40)}!@example.org` }] });
  // As a regular expression, the first search would backtrack almost endlessly on forty times "a"
  // followed by "!", and the second would match everyone.
  for (const search of ['(a+)+$', '.*'])
    expect(await users('patient', null, null, search, 0, 10)).toEqual([]);
});

test('the list of questions is filtered by state and price, and searched by text, reference and person', async () => {
  const questions = (...args: Parameters<Publications['control-panel-questions']>) =>
    list('questions', 'control-panel-questions', ...args);
  // The newest question comes first, so the limit of 2 drops q1.
  expect(await questions('all', 'all', 'all', null, 0, 2)).toEqual(['q3', 'q2']);
  // The first argument separates questions with an assigned doctor, q2 and q3, from q1, which has
  // none.
  expect(await questions('true', 'false', 'all', '', 0, 10)).toEqual(['q3', 'q2']);
  expect(await questions('false', 'all', 'paid', '', 0, 10)).toEqual(['q1']);
  expect(await questions('all', 'all', 'free', 'ion', 0, 10)).toEqual(['q2']);
  expect(await questions('all', 'all', 'all', 'q1', 0, 10)).toEqual(['q1']);
  expect(await questions('all', 'all', 'all', 'in gat', 0, 10)).toEqual(['q3']);
  // The id of a doctor finds the questions assigned to that doctor.
  expect(await questions('all', 'all', 'all', 'old', 0, 10)).toEqual(['q3', 'q2']);
  for (const reference of ['#6a6a/2', '6A6A'])
    expect(await questions('all', 'all', 'all', reference, 0, 10)).toEqual(['q2']);
});

test('the lists of codes, invoices and scheduled events apply their filters', async () => {
  expect(await list('codes', 'codes', 'MARKETING', 'true', 'all', 'vara', 0, 10)).toEqual(['c1']);
  expect(await list('codes', 'codes', 'MARKETING', 'true', 'unused', '', 0, 10)).toEqual(['c2']);
  expect(await list('codes', 'codes', 'MARKETING', 'false', 'all', '', 0, 10)).toEqual(['c3']);
  expect(await list('codes', 'codes', 'ADMIN', 'true', 'all', 'turcanu ion', 0, 10)).toEqual(['c4']);
  expect(await list('invoices', 'invoices', 1)).toEqual(['i3', 'i2', 'i1']);
  // The dates are days in Bucharest: i2 was created at 01:00 on 3 March there, and i3 at 01:00 on
  // 4 March. Counting in UTC would give i3 instead.
  expect(await list('invoices', 'invoices', { start: '2026-03-03', end: '2026-03-03' })).toEqual(['i2']);
  const events = (executed: 'true' | 'false', search: string) =>
    list('scheduled_events', 'scheduled-events', type, executed, search, 0, 10);
  expect([await events('true', 'q1'), await events('false', 'q1')]).toEqual([['e1'], ['e3', 'e2']]);
  // All three events concern a question that Ion owns, but only e3 was created by him, so the
  // search by person looks at the creator.
  expect(await events('false', 'Ion Țurcanu')).toEqual(['e3']);
});

test('only administrators can read statistics and change feature flags', async () => {
  const { flags } = platform.data;
  const { _id } = flags.insert({ label: 'video files', active: false });
  const flag = () => flags.get(_id)!;
  // Runs the four calls and waits for all of them. `allSettled` reports a refusal as a status
  // instead of throwing, so one failure doesn't hide the others.
  const changeAll = async ({ client }: Awaited<ReturnType<typeof signedIn>>) => {
    const calls = [
      client.call('getPatientCount'),
      client.call('getMemoryLoad'),
      client.call('toggleFlagState', _id, true),
      client.call('updateVideoFlagSettingForCategory', 'Neurologie', true),
    ];
    return (await Promise.allSettled(calls)).map(({ status }) => status);
  };

  for (const role of ['patient', 'doctor'] as const) {
    expect(await changeAll(await signedIn(platform, { roles: [role] }))).toEqual(Array(4).fill('rejected'));
  }
  // The refused calls must also leave the flag as it was, not just report an error.
  expect(flag()).toEqual({ _id, label: 'video files', active: false });

  const admin = await signedIn(platform, { roles: ['admin'] });
  expect(await changeAll(admin)).toEqual(Array(4).fill('fulfilled'));
  expect(flag()).toMatchObject({ active: true, categories: ['Neurologie'] });
  await admin.client.call('updateVideoFlagSettingForCategory', 'Neurologie', false);
  // Turning the category off removes it but leaves an empty list.
  expect(flag().categories).toEqual([]);
});
