/*
 * Starts one local platform with demo data and checks it through WebSocket and HTTP clients,
 * comparing what they receive with the stored records. The tests share this platform, its stopped
 * clock and its login file, so they run in order and see each other's changes; some therefore undo
 * a change or restore a spy at the end. `connect` opens an anonymous connection, and `signIn` logs
 * in the demo account of a role. The restart test assigns a new object to `platform`, so read that
 * variable at the time of use.
 */
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { hashPassword } from '../model/rules/credentials';
import type { UserEnv, UserRole } from '../model/records/user';
import { freePort, TestClient } from './ddp/test-client';
import { addDemoData, demoLogins } from './demo/demo-data';
import { createPlatform, LocalPlatform } from './platform';

/**
 * A new temporary folder for each run keeps out logins from earlier runs. The path stays the same
 * within a run, so that a second platform can read what the first one saved.
 */
const loginsFile = join(mkdtempSync(join(tmpdir(), 'kelvora-')), 'logins.json');
let platform: LocalPlatform;
/**
 * The platform's clock stands still at this moment, so periods measured with it don't run out
 * during the tests.
 */
const now = new Date();

/**
 * The demo data goes in before the server listens, so the first client already finds it. A second
 * call replaces the shared platform, but uses the same login file.
 */
async function startPlatform(port: number) {
  platform = createPlatform({ port, clientFolder: 'dist/client', loginsFile, now: () => now });
  await addDemoData(platform);
  await platform.start();
}

beforeAll(async () => startPlatform(await freePort()));
afterAll(() => platform.stop());

const connect = () => TestClient.connect(platform.rootUrl);

async function signIn(role: UserRole) {
  const client = await connect();
  const { email, password } = demoLogins.find((login) => login.role === role)!;
  // `login` holds the rest of the result, including the token that tests use to resume the login
  // elsewhere.
  const { id: userId, ...login } = await client.call('login', {
    user: { email },
    password: hashPassword(password),
  });
  return { client, userId, ...login };
}

test("the server sends a user's data only after a login with the correct password", async () => {
  const [{ email, password }] = demoLogins as [(typeof demoLogins)[0]];
  const client = await connect();
  await expect(
    client.call('login', { user: { email }, password: hashPassword('altă parolă') }),
  ).rejects.toMatchObject({
    reason: 'Incorrect password',
  });
  // A refused login must leave the connection without any user record.
  expect(client.records('users').size).toBe(0);

  const { id: userId } = await client.call('login', { user: { email }, password: hashPassword(password) });
  // Compares the full list of keys, so a record of another user would make the test fail.
  expect([...client.records('users').keys()]).toEqual([userId]);
  expect(client.records('users').get(userId)).toMatchObject({ emails: [{ address: email }] });
});

test('at login, the server accepts the password in plain text as well as hashed', async () => {
  const [{ email, password }] = demoLogins as [(typeof demoLogins)[0]];
  // The cast gets the plain text past the client's types, which expect the hashed form.
  const login = (await connect()).call('login', { user: { email }, password: password as never });
  await expect(login).resolves.toMatchObject({ tokenExpires: expect.any(Date) });
});

test('a login survives restarts of the local server until the user logs out', async () => {
  const { userId, token } = await signIn('patient');

  // Stopping and starting the same object keeps its records and logins, so this part tests the
  // restart without relying on the file.
  await platform.stop();
  await platform.start();
  await expect((await connect()).call('login', { resume: token })).resolves.toMatchObject({
    id: userId,
    token,
  });

  await platform.stop();
  // This platform is a new object with nothing in memory from the former one, so the login has to
  // come from the file. The demo user must also get the same id again.
  await startPlatform(Number(new URL(platform.rootUrl).port));
  const client = await connect();
  await expect(client.call('login', { resume: token })).resolves.toMatchObject({ id: userId, token });

  await client.call('logout');
  expect(client.records('users').size).toBe(0);
  // The refusal shows that logging out ends the token itself, not just the login of this
  // connection.
  await expect(client.call('login', { resume: token })).rejects.toMatchObject({ error: 403 });
});

test("logging out in one browser window also logs out the other windows, but not the user's other devices", async () => {
  const { client, userId, token } = await signIn('patient');
  // The other window resumes the same token, while the other device has a token of its own from a
  // separate login.
  const [otherWindow, otherDevice] = [await connect(), (await signIn('patient')).client];
  await otherWindow.call('login', { resume: token });
  await client.call('logout');
  // This change is a marker. Once the other device has received it, the update has gone out, and
  // its absence in the other window means something.
  platform.data.users.update(userId, { userSource: 'after the logout' });
  await expect
    .poll(() => otherDevice.records('users').get(userId))
    .toMatchObject({ userSource: 'after the logout' });
  expect(otherWindow.isClosed).toBe(true);
  expect(otherWindow.records('users').get(userId)).not.toMatchObject({ userSource: 'after the logout' });
});

test("the server sends a changed record only once, even if several of the client's subscriptions contain it", async () => {
  const client = await connect();
  await client.subscribe('featureFlags');
  await client.subscribe('maintenanceFlag');
  const { _id } = platform.data.flags.findOne(({ label }) => label === 'maintenance')!;
  const changes = () => client.received.filter((message) => message.msg === 'changed' && message.id === _id);

  platform.data.flags.update(_id, { active: true });
  // Waiting here keeps the two updates apart, so that they can't reach the client as a single
  // change.
  await expect.poll(changes).toHaveLength(1);
  platform.data.flags.update(_id, { active: false });
  await expect.poll(() => client.records('flags').get(_id)).toMatchObject({ active: false });
  // Gives a surplus message time to arrive. Two updates must give exactly 2 messages, and counting
  // at once could overlook a third.
  await client.settle();
  expect(changes()).toHaveLength(2);
});

test('a subscription repeats its query only after a change in a table that it reads', async () => {
  const { client } = await signIn('admin');
  // The spy still runs the real query and just counts how often that happens.
  const looks = vi.spyOn(platform.publications, 'onlineDoctors');
  await client.subscribe('onlineDoctors');
  await client.subscribe('unreadChats');
  const { _id } = platform.data.chats.findOne(({ closed }) => !closed)!;
  // Reading a chat changes data that `onlineDoctors` doesn't depend on, so its count stays at the
  // one run from subscribing.
  await client.call('readChat', _id);
  expect(looks).toHaveBeenCalledTimes(1);

  const { _id: doctorId, doctorProfile } = platform.data.users.findOne(
    (user) => user.doctorProfile?.status === 'green',
  )!;
  // The opposite case: a change to a user must repeat the query, and the doctor then drops out of
  // the result.
  platform.data.users.update(doctorId, { doctorProfile: { ...doctorProfile!, status: 'red' } });
  await expect.poll(() => client.records('users').has(doctorId)).toBe(false);
  // Restores the status, because the next test looks for a doctor whose status is green.
  platform.data.users.update(doctorId, { doctorProfile });
});

test("the server sends a doctor's phone number to the browser only if a screen needs it", async () => {
  const { client } = await signIn('admin');
  const { _id: doctorId, doctorProfile } = platform.data.users.findOne(
    (user) => user.doctorProfile?.status === 'green' && user.doctorProfile.phone,
  )!;
  const { firstName, phone } = doctorProfile!;
  const shown = () => client.records('users').get(doctorId)!['doctorProfile'];
  // The order matters. The client's record combines the fields from its subscriptions, so the
  // absence of the phone number can be checked only before the other two subscriptions begin.
  await client.subscribe('onlineDoctors');
  expect(shown()).toMatchObject({ firstName });
  expect(shown()).not.toHaveProperty('phone');
  await client.subscribe('user', doctorId);
  await client.subscribe('assignDoctors');
  expect(shown()).toMatchObject({ firstName, phone });
});

test("strangers can neither read nor change a patient's record", async () => {
  const patient = await signIn('patient');
  const userEnv = { date: now, appVersion: '1', isPhoneApp: false, os: 'Linux' } as UserEnv;
  const strangers = [await connect(), (await signIn('doctor')).client];
  for (const stranger of strangers) {
    await expect(stranger.call('updateUserEnv', patient.userId, userEnv)).rejects.toMatchObject({
      error: 403,
    });
    // The subscription itself succeeds, but it must not bring the patient's record.
    await stranger.subscribe('user', patient.userId);
    expect(stranger.records('users').has(patient.userId)).toBe(false);
  }
  expect(platform.data.users.get(patient.userId)!.userEnv).toBeUndefined();

  // The same call works for the patient, so the refusals above depend on who calls and not on the
  // arguments.
  await patient.client.call('updateUserEnv', patient.userId, userEnv);
  expect(patient.client.records('users').get(patient.userId)).toMatchObject({ userEnv });
});

test('the server leaves passwords and login tokens out of the user data sent to browsers', async () => {
  const { client, token } = await signIn('admin');
  for (const { _id } of platform.data.users.find()) await client.subscribe('user', _id);
  const users = [...client.records('users').values()];
  // Makes sure that the searches below cover every stored user.
  expect(users).toHaveLength(platform.data.users.find().length);

  const published = JSON.stringify(users);
  // The first element of each saved entry is the stored form of a token, so the test looks for
  // that form as well as for the token itself.
  const keptTokens = (JSON.parse(readFileSync(loginsFile, 'utf8')) as [string][]).map(([hash]) => hash);
  for (const secret of [token, ...keptTokens, ...demoLogins.map(({ password }) => password)]) {
    expect(published).not.toContain(secret);
  }
  // Each sign-in method may appear in the published data only as `true`, without its details.
  const signInDetails = users.flatMap(({ services }) => Object.values(services as object));
  expect(new Set(signInDetails)).toEqual(new Set([true]));
});

test('a user can mark only their own connection as offline', async () => {
  const patient = await signIn('patient');
  const doctor = await signIn('doctor');
  await patient.client.call('updateConnection');
  const isOnline = () =>
    !!platform.data.connections.findOne(({ userId, online }) => userId === patient.userId && online);
  expect(isOnline()).toBe(true);

  // The call doesn't fail for the doctor, but it must leave the patient's connection online.
  await doctor.client.call('clearConnection', patient.userId);
  expect(isOnline()).toBe(true);
  await patient.client.call('clearConnection', patient.userId);
  expect(isOnline()).toBe(false);
});

test("invalid requests don't crash the local server", async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const client = await connect();
  // The first text isn't valid JSON. The second is valid, but is a number instead of a message
  // object. Each must get an `error` reply, and the connection must stay usable for the
  // subscription further down.
  client.send('{');
  client.send('5');
  await client.settle();
  expect(client.received.filter(({ msg }) => msg === 'error')).toHaveLength(2);
  // This failed request is the one that writes to the error log. The refusals with 400 don't,
  // hence the single call expected at the end.
  expect((await fetch(`${platform.rootUrl}/`)).status).toBe(500);
  // `nested(2)` gives `{ a: { a: {} } }`, so a depth of 1000 is far beyond that of real arguments.
  const nested = (depth: number): object => (depth ? { a: nested(depth - 1) } : {});
  const patient = await signIn('patient');
  const env = { date: now, appVersion: '1', isPhoneApp: false, a: nested(1000) } as unknown as UserEnv;
  await expect(patient.client.call('updateUserEnv', patient.userId, env)).rejects.toMatchObject({
    error: 400,
  });
  await expect(client.subscribe('user', nested(1000) as never)).rejects.toMatchObject({ error: 400 });
  expect(log).toHaveBeenCalledTimes(1);
  log.mockRestore();
});

test("an attacker can't write fake lines into the server's log or store overlong texts in the database", async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => undefined);
  const { client, userId } = await signIn('patient');
  await client.call('logSlackMessage', 'Bună\n[urgent] \x1b[31mServerul arde', 'errors');
  // The line break has become a space and the escape character is gone, so the message stays on
  // one line and `[31m` is ordinary text.
  expect(log.mock.calls).toEqual([['[errors] Bună [urgent] [31mServerul arde']]);
  log.mockRestore();

  // The text has 8 + 7 × 1000 = 7008 characters, of which 1000 are kept.
  await client.call('saveUserSource', `google,\0${'cv-pop,'.repeat(1000)}`);
  expect(platform.data.users.get(userId)!.userSource).toHaveLength(1000);
  // An object in place of the text clears the field instead of being stored.
  await client.call('saveUserSource', { $set: 'admin' } as never);
  expect(platform.data.users.get(userId)!.userSource).toBeUndefined();
});

test('a connection gets at most 300 subscriptions, which end with the connection', async () => {
  const publish = vi.spyOn(platform.publications, 'user');
  const [client, other] = [await connect(), await connect()];
  for (let at = 0; at < 900; at++) {
    client.send({ msg: 'sub', id: `user ${at}`, name: 'user', params: [`${at}`] });
  }
  const count = (kind: string) => client.received.filter(({ msg }) => msg === kind).length;
  // Each request ends in `ready` or `nosub`, so a sum of 900 means that the whole batch has been
  // dealt with: 300 accepted and 600 refused.
  await vi.waitFor(() => expect(count('ready') + count('nosub')).toBe(900), 250_000);
  expect(count('ready')).toBe(300);

  // Connections from earlier tests may still be open, so the test compares with the count before
  // closing instead of a set number.
  const connected = platform.sessions.size;
  client.close();
  await expect.poll(() => platform.sessions.size).toBe(connected - 1);
  // Forgets the calls made while subscribing. The new user below would then repeat the query of
  // any subscription that outlived its connection.
  publish.mockClear();
  platform.data.users.insert({});
  // A full round trip on another connection gives the server time to react to the new user before
  // the check.
  await other.subscribe('featureFlags');
  expect(publish).not.toHaveBeenCalled();
  publish.mockRestore();
});

test("at startup, the local server's error messages say which file is damaged or which port is already taken", async () => {
  const { port } = new URL(platform.rootUrl);
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const damaged = join(mkdtempSync(join(tmpdir(), 'kelvora-')), 'logins.json');
  writeFileSync(damaged, '[[');
  const second = createPlatform({ port: Number(port), clientFolder: 'dist/client', loginsFile: damaged });
  // The damaged file is reported while the platform is being created, before `start`, and creating
  // it still succeeds.
  expect(log.mock.calls).toEqual([[expect.stringContaining(damaged)]]);
  await expect(second.start()).rejects.toThrow(port);
  log.mockRestore();
});
