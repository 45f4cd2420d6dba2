/*
 * Checks account administration through a signed-in administrator: deleting accounts, free
 * features, approval of doctors' withdrawals and the contacts export. The tests share one platform
 * and one administrator, and most of them create an account of their own, call methods and then
 * compare the stored user. Error codes are compared too, since they tell a missing right (403)
 * from bad input (400) and from a conflict with the account's state (409).
 */
import { expect, test } from 'vitest';
import type { MethodName, Methods } from '../../model/contract/contract';
import { ContractType } from '../../model/tables/contracts';
import { signedIn, startPlatform } from '../ddp/test-client';
import { userAdministrationMethods } from './user-administration';

/**
 * The platform's clock stands still at this moment, so stored dates can be compared exactly, and
 * the expiry dates below are surely in the future or in the past.
 */
const now = new Date('2026-03-02T10:00:00Z');
const person = { firstName: 'Ioana', lastName: 'Pop' };

const platform = await startPlatform({ now: () => now });
const admin = await signedIn(platform, { roles: ['admin'], adminProfile: person });

/**
 * Takes the argument types from the contract, so a changed signature shows up here as a type
 * error.
 */
const call = <Name extends MethodName>(name: Name, ...args: Parameters<Methods[Name]>) =>
  admin.client.call(name, ...args);

test('only administrators can manage accounts', async () => {
  const { _id, client } = await signedIn(platform, { roles: ['patient'], patientProfile: person });
  // Goes through the exported object itself, so a method added later is tested without a change
  // here.
  for (const name of Object.keys(userAdministrationMethods) as (keyof typeof userAdministrationMethods)[]) {
    // The first parameter is the call's context, which the server supplies, hence `length - 1`.
    // Each argument is the patient's own id, so a method that ran despite the missing role might
    // change this account. The last check makes sure that the profile is still the same.
    const args = Array(userAdministrationMethods[name].length - 1).fill(_id) as never;
    await expect(client.call(name, ...args), name).rejects.toMatchObject({ error: 403 });
  }
  expect(platform.data.users.get(_id)?.patientProfile).toEqual(person);
});

test("a deleted account can't sign in, and administrators can't delete their own account", async () => {
  const { _id } = await signedIn(platform, { roles: ['patient'], patientProfile: person });
  // The token is issued while the account exists, so the refusal below must come from the
  // deletion.
  const token = platform.services.credentials.issue(_id, 'login');
  await call('deleteUser', _id);
  expect(platform.data.users.get(_id)).toBeUndefined();
  await expect(call('login', { resume: token })).rejects.toMatchObject({ error: 403 });
  await expect(call('deleteUser', admin._id)).rejects.toMatchObject({ error: 400 });
});

test('a deleted doctor is removed from the groups of doctors who receive questions sent to no particular doctor', async () => {
  const { _id } = await signedIn(platform, { roles: ['doctor'], doctorProfile: person });
  await call('addNewGroupToCategory', 'Cardiologie');
  await call('addDoctorToDynamicGroup', _id, 'Cardiologie', 0);
  await call('deleteUser', _id);
  const { categories } = (await call('getDynamicDoctorsGroups'))!;
  // The group itself remains, now empty.
  expect(categories!['Cardiologie']!.groups).toEqual([[]]);
});

test("an administrator who loses the administrator role can't stay signed in as another user", async () => {
  // Inserted directly, without signing in, so `lastActiveAt` is unset. It must still be unset
  // after the administrator has signed in as this patient, because that isn't the patient's own
  // activity.
  const patient = platform.data.users.insert({ roles: ['patient'], patientProfile: person });
  const { _id, client } = await signedIn(platform, { roles: ['admin'], adminProfile: person });
  const { token } = await client.call('login', { impersonate: patient._id });
  await client.call('login', { resume: token });
  expect(platform.data.users.get(patient._id)!.lastActiveAt).toBeUndefined();

  const open = platform.data.connections.find().length;
  // Takes the role away while the impersonated session is still open. Its token must stop working,
  // and its connection must be closed.
  platform.data.users.update(_id, { roles: ['patient'] });
  await expect(call('login', { resume: token })).rejects.toMatchObject({ error: 403 });
  // The connection closes some time after the update, so the count is polled until it has dropped
  // by one.
  await expect.poll(() => platform.data.connections.find()).toHaveLength(open - 1);
});

test('administrators can make the extras of a question free for a patient until a chosen date', async () => {
  const { _id } = platform.data.users.insert({ roles: ['patient'], patientProfile: person });
  const profile = () => platform.data.users.get(_id)!.patientProfile!;
  // The last argument is the state the administrator sees, not the wanted one: false switches the
  // feature on. Sending false twice, as after a double click, therefore gives true both times.
  expect(await call('toggleAmbassador', _id, false)).toBe(true);
  expect(await call('toggleAmbassador', _id, false)).toBe(true);
  expect(profile()).toMatchObject({ isAmbassador: true, ambassadorActivationDate: now });
  expect(await call('toggleAmbassador', _id, true)).toBe(false);

  expect(await call('toggleFreePriorityFeature', _id, '2027-01-31')).toBe(true);
  // The chosen day counts to its end in Romania, which is two hours ahead of UTC in January.
  expect(profile().freePriorityFeatureExpiryDate).toEqual(new Date('2027-01-31T23:59:59.999+02:00'));
  await expect(call('toggleFreePriorityFeature', _id, '2020-01-31')).rejects.toMatchObject({ error: 400 });
  await expect(call('toggleFreePriorityFeature', _id, 'soon')).rejects.toMatchObject({ error: 400 });
  // Null ends the free period and removes the stored date.
  expect(await call('toggleFreePriorityFeature', _id, null)).toBe(false);
  expect(profile().freePriorityFeatureExpiryDate).toBeUndefined();
});

test("a doctor can't withdraw fees again before the last withdrawal is approved", async () => {
  // The first transfer is approved and the second still waits. The waiting one comes last in the
  // list, which is where `commitDoctorTransfer` replaces it.
  const paid = { date: new Date(2026, 0), amount: 300, committed: true };
  const asked = { date: new Date(2026, 1), amount: 500, committed: false };
  const { _id, client } = await signedIn(platform, {
    roles: ['doctor'],
    doctorProfile: {
      ...person,
      feeTransfers: [paid, asked],
      activeContractDocument: 'contract',
      documents: { contract: { verified: true, contractType: ContractType.PERSOANA_FIZICA } },
    },
  });
  const transfers = () => platform.data.users.get(_id)!.doctorProfile!.feeTransfers!;
  const hasTask = async () => (await call('tasks')).taskDoctors.some((doctor) => doctor._id === _id);
  // An answered question with a fee of 400, so that the doctor has earned something to withdraw
  // later.
  platform.data.questions.insert({ type: { doctorFee: 400 }, answers: [{ doctorId: _id, createdAt: now }] });
  const withdraw = () => client.call('cashOutDoctorFee', { type: '', src: '', verified: false });

  // Refused because the 500 are still waiting for approval. For the same reason the account can't
  // be deleted yet.
  await expect(withdraw()).rejects.toMatchObject({ error: 400 });
  await expect(call('deleteUser', _id)).rejects.toMatchObject({ error: 409 });
  await call('uploadInvoice', { type: 'image/png', src: 'data:image/png;base64,iVBORw0KGgo=' }, _id);
  expect(await hasTask()).toBe(true);
  await call('commitDoctorTransfer', _id);
  // With the transfer approved, nothing is left to approve, so a repeated call fails instead of
  // changing the date.
  await expect(call('commitDoctorTransfer', _id)).rejects.toMatchObject({ error: 400 });
  expect(transfers()).toMatchObject([
    paid,
    { ...asked, committed: true, committedDate: now, invoiceData: { fileType: 'image/png' } },
  ]);
  expect(await hasTask()).toBe(false);
  // The same call that failed above now succeeds and adds a third transfer.
  await withdraw();
  expect(transfers()).toHaveLength(3);
});

test('the contacts export escapes quotes and spreadsheet formulas in names', async () => {
  platform.data.users.insert({
    roles: ['doctor'],
    emails: [{ address: 'a@example.org' }],
    doctorProfile: { firstName: '=1+1', lastName: 'Pop "Doc", jr.', phone: '+40 700 000 001' },
  });
  const { data, count } = await call('bulkSyncToBrevo', 'doctor');
  // Doctors from earlier tests are still stored, but accounts without an e-mail address aren't
  // exported.
  expect(count).toBe(1);
  expect(data.split('\r\n')[1]).toBe(`"a@example.org","'=1+1","Pop ""Doc"", jr.","+40 700 000 001"`);
});
