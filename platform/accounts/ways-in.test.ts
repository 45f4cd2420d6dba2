/*
 * Signs people up and in against a running platform and checks which proofs still open an account
 * after its address, password or owner has changed. `comesBy` and `strangers` make the accounts
 * through client calls, `mailedToken` takes the links from the outbox, and the tests then try old
 * tokens, passwords and social identities again. The platform is shared, so each test keeps to its
 * own addresses and identities.
 */
import { expect, test, vi } from 'vitest';
import type { SocialProvider } from '../../model/contract/accounts';
import type { PendingAccount } from '../../model/contract/sign-up';
import type { PlatformError } from '../../model/ddp/messages';
import { hashPassword } from '../../model/rules/credentials';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';
import type { SocialIdentity } from './social-logins';

const platform = await startPlatform();

const connect = () => TestClient.connect(platform.rootUrl);
const password = hashPassword('parola străinului');
const profile = { firstName: 'Vlad', lastName: 'Rus', profilePicture: null, fbTrackingData: {} };
const refused = { error: 403 };

/**
 * Takes the part after the last slash, so a link that ends in `verify-mail/abc` gives `abc`. The
 * first match in the outbox wins, and without one the call throws, so the mail must have been sent
 * before.
 */
const mailedToken = (address: string) =>
  platform.services.outbox.messages
    .find(({ to, link }) => to === address && /verify-mail|reset-password/.test(link ?? ''))!
    .link!.split('/')
    .pop()!;

/** Comes by a provider's page, and accepts the terms where there is no account yet. */
async function comesBy(provider: SocialProvider, identity: SocialIdentity, address = '') {
  const client = await connect();
  const { socialLogins } = platform.services;
  const code = socialLogins.issueCode(provider, identity, 'state');
  const login = () => client.call('login', { social: { provider, code, state: 'state' } });
  // Without an account the login is rejected, and the details of the error carry the pending
  // account. Its id and token then serve for the sign-up and for the second login.
  const { id, token } = await login().catch(async ({ details }: PlatformError) => {
    const { _id, token } = details as unknown as PendingAccount;
    await client.call('finalizeSocialSignUp', _id, address, 'Vlad', 'Rus', false, provider.toUpperCase());
    return client.call('login', { selector: { id: _id }, token: token.userToken.sequence });
  });
  return { client, id, token };
}

/**
 * Both ways return the client, id and token of an account whose address is not confirmed yet. The
 * social identity has no `email`, so the address is the one given at sign-up.
 */
const strangers = {
  async 'a password'(email: string) {
    const client = await connect();
    await client.call('createPatientUser', email, password, profile, true);
    return { client, ...(await client.call('login', { user: { email }, password })) };
  },
  'a social login without an address': (email: string) =>
    comesBy('facebook', { id: `of ${email}`, firstName: 'Vlad', lastName: 'Rus' }, email),
};

for (const [way, signUp] of Object.entries(strangers)) {
  test.each(['the mail that asks to confirm it', 'a forgotten password'])(
    `whoever has signed up by ${way} with another's address is out once its owner comes by %s`,
    async (mail) => {
      const email = `${way.length}-${mail.length}@example.org`;
      const stranger = await signUp(email);
      const owner = await connect();
      // In the other case the token comes from the mail that the sign-up has sent.
      if (mail.includes('forgotten')) await owner.call('forgotPassword', email);
      const token = mailedToken(email);
      // By opening the mail the owner gets into no account that somebody else is in.
      await owner.call('verifyEmail', token);
      // The address isn't marked `verified` yet, and the same token still serves for the reset
      // below.
      expect(platform.data.users.get(stranger.id)!.emails).toEqual([{ address: email }]);

      const chosen = hashPassword('parola mea');
      expect(await owner.call('resetPassword', token, chosen)).toMatchObject({ id: stranger.id });
      expect(platform.data.users.get(stranger.id)).toMatchObject({
        emails: [{ address: email, verified: true }],
        services: { password: true },
      });
      // The close reaches the stranger on another connection, possibly after the owner has got the
      // answer, so the test waits for it.
      await vi.waitFor(() => expect(stranger.client.isClosed).toBe(true));
      const again = await connect();
      await expect(again.call('login', { resume: stranger.token })).rejects.toMatchObject(refused);
      await expect(again.call('login', { user: { email }, password })).rejects.toMatchObject(refused);
      await again.call('login', { user: { email }, password: chosen });
      // The identity of the social stranger must no longer lead to this account. It signs up anew,
      // with another address because the first one is in use.
      const identity = { id: `of ${email}`, firstName: 'Vlad', lastName: 'Rus' };
      expect((await comesBy('facebook', identity, `new-${email}`)).id).not.toBe(stranger.id);
    },
  );
}

test('a patient who confirms the own address, or resets the password later, keeps the other ways in', async () => {
  const email = 'vlad@example.org';
  const identity = { id: 'vlad', firstName: 'Vlad', lastName: 'Rus' };
  const { client, id, token } = await comesBy('facebook', identity, email);
  // Here the client that signed up opens the mail itself, so its token and its social login go on
  // working.
  await client.call('verifyEmail', mailedToken(email));
  expect((await comesBy('facebook', identity)).id).toBe(id);
  expect(await (await connect()).call('login', { resume: token })).toMatchObject({ id });

  const elsewhere = await connect();
  await elsewhere.call('forgotPassword', email);
  await elsewhere.call('resetPassword', mailedToken(email), hashPassword('parola nouă'));
  expect((await comesBy('facebook', identity)).id).toBe(id);
});

test('whoever comes by the social login of a deleted account gets a new one', async () => {
  const admin = await signedIn(platform, { roles: ['admin'] });
  const identity = { id: 'deleted', email: 'deleted@example.org', firstName: 'Vlad', lastName: 'Rus' };
  const { id } = await comesBy('google', identity);
  await admin.client.call('deleteUser', id);
  // The second call goes through the sign-up again, as its first login finds no account.
  expect((await comesBy('google', identity)).id).not.toBe(id);
});

test('an administrator who was removed is out of all visits, and of the files that they opened', async () => {
  const [first, second] = [
    await signedIn(platform, { roles: ['admin'] }),
    await signedIn(platform, { roles: ['admin'] }),
  ];
  const patient = platform.data.users.insert({ roles: ['patient'] });
  platform.services.files.put(`temp/${patient._id}/1`, { type: 'image/png', bytes: Buffer.from('poză') });
  const visitor = first.client;
  // The visits are nested: first as the second administrator, then as the patient. The second
  // administrator stays, so the visit to the patient ends only if it is traced back to the first.
  await visitor.call('login', { impersonate: second._id });
  // One proof is one login: a second one can't hide by which it was made.
  const both = { resume: 'x', impersonate: patient._id };
  await expect(visitor.call('login', both)).rejects.toMatchObject(refused);
  const { token } = await visitor.call('login', { impersonate: patient._id });
  const proof = await visitor.call('proveReader');
  // Sends the same request with the same proof each time, so the change from 200 to 404 comes from
  // the removal.
  const file = () => fetch(`${platform.rootUrl}media/temp/${patient._id}/1?reader=${proof}`);
  expect((await file()).status).toBe(200);

  await second.client.call('deleteUser', first._id);
  await vi.waitFor(() => expect(visitor.isClosed).toBe(true));
  expect((await file()).status).toBe(404);
  await expect((await connect()).call('login', { resume: token })).rejects.toMatchObject(refused);
});

test('what has ended is thrown away', async () => {
  const { credentials } = platform.services;
  const { _id, client } = await signedIn(platform, { roles: ['patient'] });
  // Counts the stored tokens themselves, because one that is merely refused would still take up
  // memory.
  const count = () => (credentials as unknown as { tokens: Map<string, unknown> }).tokens.size;
  const before = count();
  await client.call('proveReader');
  expect(count()).toBe(before + 1);
  // Takes the reader proof along with the login: with 5 tokens before, the count goes to 6 and
  // then to 4.
  credentials.revoke(_id, 'login');
  expect(count()).toBe(before - 1);
});
