import { expect, test } from 'vitest';
import { hashPassword } from '../../model/rules/credentials';
import type { SocialCredential } from '../../model/contract/accounts';
import type { PendingAccount } from '../../model/contract/sign-up';
import { startPlatform, TestClient } from '../ddp/test-client';

const platform = await startPlatform();

const connect = () => TestClient.connect(platform.rootUrl);
const profile = { firstName: ' Ana ', lastName: 'Ionescu', profilePicture: null, fbTrackingData: {} };

async function choose(identity: string, redirectUrl = platform.rootUrl): Promise<Response> {
  const query = new URLSearchParams({ state: 'my-state', redirectUrl });
  return fetch(`${platform.rootUrl}social-login/google?${query}`, {
    method: 'POST',
    body: new URLSearchParams({ identity }),
    redirect: 'manual',
  });
}

async function credentialOf(identity: string): Promise<SocialCredential> {
  const { hash } = new URL((await choose(identity)).headers.get('location')!);
  const { code, state } = Object.fromEntries(new URLSearchParams(hash.slice(1)));
  return { provider: 'google', code: code!, state: state! };
}

test('a new patient can sign in with the chosen password, and an e-mail address can be used only once', async () => {
  const client = await connect();
  await client.call('createPatientUser', 'Ana@Example.org', 'parolă', profile, true);
  await expect(
    client.call('createPatientUser', ' ana@example.org ', 'parolă', profile, true),
  ).rejects.toMatchObject({ reason: 'Email already exists.' });

  const { id: userId } = await client.call('login', {
    user: { email: 'ana@example.org' },
    password: hashPassword('parolă'),
  });
  expect(client.records('users').get(userId)).toMatchObject({
    roles: ['patient'],
    patientProfile: { firstName: 'Ana', lastName: 'Ionescu' },
    marketingCommunicationOptions: ['account', 'marketing'],
  });
});

test("the welcome e-mail doesn't contain the user's name, because a spammer could enter a link as name", async () => {
  const bill = {
    ...profile,
    firstName: 'Factura: https://plata.example.com/7\u202e',
    lastName: 'Ana.Maria O’Neil',
  };
  await (await connect()).call('createPatientUser', 'bill@example.org', 'parolă', bill, true);
  const mails = platform.services.outbox.messages.filter(({ to }) => to === 'bill@example.org');
  expect(mails).toHaveLength(2);
  expect(JSON.stringify(mails)).not.toMatch(/Factura|Neil/);
  const user = platform.data.users.findOne(({ emails }) => emails?.[0]?.address === 'bill@example.org');
  expect(user!.patientProfile).toMatchObject({
    firstName: 'Factura: https plata. example. com/7',
    lastName: 'Ana. Maria O’Neil',
  });
});

test('looking up an e-mail address without being logged in returns no more user data than the login screen needs', async () => {
  platform.data.users.insert({
    roles: ['patient'],
    emails: [{ address: 'ion@example.org' }],
    services: { password: 'a hash', google: { token: 'secret' } },
    patientProfile: { firstName: 'Ion', lastName: 'Rusu', phone: '0700 000 001', credits: 30 },
  });
  const client = await connect();
  expect(await client.call('getUserByEmail', 'ion@example.org')).toEqual({
    roles: ['patient'],
    emails: [{ address: 'ion@example.org' }],
    services: { password: true, google: true },
    patientProfile: { firstName: 'Ion', lastName: 'Rusu' },
  });
  expect(await client.call('getUserByEmail', 'nimeni@example.org')).toBeUndefined();
});

test("the code of a social login can't be used again after a failed login", async () => {
  const client = await connect();
  const credential = await credentialOf('Persoană nouă');
  const forged = { social: { ...credential, state: 'another-state' } };
  await expect(client.call('login', forged)).rejects.toMatchObject({ reason: 'Login refused' });
  await expect(client.call('login', { social: credential })).rejects.toMatchObject({
    reason: 'Login refused',
  });
  expect((await choose('Persoană nouă', 'https://elsewhere.example/')).status).toBe(400);
});

test('a first social login creates an account only after the user has accepted the terms', async () => {
  const client = await connect();
  const refused = await client
    .call('login', { social: await credentialOf('Persoană nouă') })
    .catch((error: { reason: string; details: PendingAccount }) => error);
  if (!('details' in refused)) throw new Error('The login was not refused');
  const { _id, emails, token } = refused.details;
  expect(refused.reason).toBe('Social Login. Terms Agreement Error.');
  expect(platform.data.users.get(_id)).toBeUndefined();

  await client.call('finalizeSocialSignUp', _id, 'victim@example.org', 'Ioana', 'Munteanu', false, 'GOOGLE');
  const login = { selector: { id: _id }, token: token.userToken.sequence };
  // Repeat the login, as a client does after a lost response.
  for (const caller of [await connect(), client]) {
    expect(await caller.call('login', login)).toMatchObject({ id: _id });
  }
  expect(client.records('users').get(_id)).toMatchObject({ emails, services: { google: true } });
  await expect(
    client.call('finalizeSocialSignUp', _id, '', 'Ioana', 'Munteanu', false, 'GOOGLE'),
  ).rejects.toMatchObject({ error: 403 });
});

test("a stranger who signed up with somebody's e-mail address loses access once its owner logs in with Google", async () => {
  const [email, password] = ['mihai@example.org', hashPassword('parolă')];
  const intruder = await connect();
  await intruder.call('createPatientUser', email, 'parolă', profile, true);
  const { id: userId, token } = await intruder.call('login', { user: { email }, password });

  const { socialLogins } = platform.services;
  const comes = async (provider: 'google' | 'facebook') => {
    const identity = { id: 'mihai', email, firstName: 'Mihai', lastName: 'Popa' };
    const code = socialLogins.issueCode(provider, identity, 'state');
    const client = await connect();
    return { client, login: await client.call('login', { social: { provider, code, state: 'state' } }) };
  };
  const owner = await comes('google');
  expect(owner.login.id).toBe(userId);
  expect(owner.client.records('users').get(userId)).toMatchObject({
    emails: [{ address: email, verified: true }],
    services: { google: true },
  });
  expect(owner.client.records('users').get(userId)!.services).not.toHaveProperty('password');
  await expect.poll(() => intruder.isClosed).toBe(true);
  const again = await connect();
  await expect(again.call('login', { resume: token })).rejects.toMatchObject({ error: 403 });
  await expect(again.call('login', { user: { email }, password })).rejects.toMatchObject({ error: 403 });

  // The owner's login with Google stays valid after a login with Facebook.
  const { client } = await comes('facebook');
  expect(client.records('users').get(userId)).toMatchObject({ services: { google: true, facebook: true } });
  expect(owner.client.isClosed).toBe(false);
});
