/*
 * Checks through real client connections who can get into an account, and who loses access when it
 * is reclaimed, reset or deleted. The helpers sign people up by password or social login and read
 * tokens from the mails in the outbox. All tests run against one platform and share its data, so
 * each uses its own addresses and identities. The last test works on the credential store
 * directly.
 */
import { expect, test } from 'vitest';
import type { SocialProvider } from '../../model/contract/accounts';
import type { PendingAccount } from '../../model/contract/sign-up';
import type { PlatformError } from '../../model/ddp/messages';
import { hashPassword } from '../../model/rules/credentials';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';
import type { SocialIdentity } from './social-logins';

const platform = await startPlatform();

const connect = () => TestClient.connect(platform.rootUrl);
const words = 'parola străinului';
const password = hashPassword(words);
const profile = { firstName: 'Vlad', lastName: 'Rus', profilePicture: null, fbTrackingData: {} };
const refused = { error: 403 };

/**
 * Takes the last path segment of the link in the first matching mail. An address can have both a
 * verification mail and a reset mail, so the tests rely on the newest mail coming first.
 */
const mailedToken = (address: string) =>
  platform.services.outbox.messages
    .find(({ to, link }) => to === address && /verify-mail|reset-password/.test(link ?? ''))!
    .link!.split('/')
    .pop()!;

/** Signs in with a social login, and signs up first if the person has no account. */
async function comesBy(provider: SocialProvider, identity: SocialIdentity, address = '') {
  const client = await connect();
  const { socialLogins } = platform.services;
  const code = socialLogins.issueCode(provider, identity, 'state');
  const login = () => client.call('login', { social: { provider, code, state: 'state' } });
  // For a person without an account, the login fails and the error's `details` carry the pending
  // account. The social code is used up by then, so the second login uses the sign-up token
  // instead.
  const { id, token } = await login().catch(async ({ details }: PlatformError) => {
    const { _id, token } = details as unknown as PendingAccount;
    await client.call('finalizeSocialSignUp', _id, address, 'Vlad', 'Rus', false, provider.toUpperCase());
    return client.call('login', { selector: { id: _id }, token: token.userToken.sequence });
  });
  return { client, id, token };
}

/**
 * Two ways to occupy an address that belongs to somebody else. The Facebook identity contains no
 * e-mail address, so the address comes only from what the stranger enters at sign-up. Both return
 * the open client, the user id and the login token, which the test later expects to be useless.
 */
const strangers = {
  async 'a password'(email: string) {
    const client = await connect();
    await client.call('createPatientUser', email, words, profile, true);
    return { client, ...(await client.call('login', { user: { email }, password })) };
  },
  'a Facebook login': (email: string) =>
    comesBy('facebook', { id: `of ${email}`, firstName: 'Vlad', lastName: 'Rus' }, email),
};

for (const [way, signUp] of Object.entries(strangers)) {
  test(`the owner of an e-mail address can reclaim an account that a stranger created with this address and ${way}`, async () => {
    const email = `${way.length}@example.org`;
    const stranger = await signUp(email);
    const owner = await connect();
    // The owner of the e-mail address can't confirm an account that a stranger has created.
    await expect(owner.call('verifyEmail', mailedToken(email))).rejects.toMatchObject(refused);
    expect(platform.data.users.get(stranger.id)!.emails).toEqual([{ address: email }]);

    await owner.call('forgotPassword', { email });
    const chosen = hashPassword('parola mea');
    // The reset gives the owner the stranger's existing account, not a new one. Opening the mailed
    // link also proves that the address is the owner's, so it counts as verified from here on.
    expect(await owner.call('resetPassword', mailedToken(email), chosen)).toMatchObject({ id: stranger.id });
    expect(platform.data.users.get(stranger.id)).toMatchObject({
      emails: [{ address: email, verified: true }],
      services: { password: true },
    });
    // The server closes the connection on its own, at a moment the test can't await directly,
    // hence the polling.
    await expect.poll(() => stranger.client.isClosed).toBe(true);
    const again = await connect();
    await expect(again.call('login', { resume: stranger.token })).rejects.toMatchObject(refused);
    await expect(again.call('login', { user: { email }, password })).rejects.toMatchObject(refused);
    // This login shows that the two refusals above come from the old token and the old password,
    // not from a locked account.
    await again.call('login', { user: { email }, password: chosen });
    // This is the identity the stranger used for Facebook. It must no longer lead to the reclaimed
    // account, so `comesBy` signs up again and needs an address that isn't taken.
    const identity = { id: `of ${email}`, firstName: 'Vlad', lastName: 'Rus' };
    expect((await comesBy('facebook', identity, `new-${email}`)).id).not.toBe(stranger.id);
  });
}

test('a patient keeps the social login after confirming the e-mail address and after a password reset', async () => {
  const email = 'vlad@example.org';
  const identity = { id: 'vlad', firstName: 'Vlad', lastName: 'Rus' };
  const { client, id, token } = await comesBy('facebook', identity, email);
  // Here the person who confirms is signed in to the account, unlike the owner in the test above,
  // so the confirmation succeeds and the login token stays the same.
  expect(await client.call('verifyEmail', mailedToken(email))).toMatchObject({ id, token });
  expect((await comesBy('facebook', identity)).id).toBe(id);
  expect(await (await connect()).call('login', { resume: token })).toMatchObject({ id });

  const elsewhere = await connect();
  await elsewhere.call('forgotPassword', { email });
  await elsewhere.call('resetPassword', mailedToken(email), hashPassword('parola nouă'));
  // The address was already verified before this reset, so the Facebook login survives it.
  expect((await comesBy('facebook', identity)).id).toBe(id);
});

test('a person whose account was deleted gets a new account with the next social login', async () => {
  const admin = await signedIn(platform, { roles: ['admin'] });
  const identity = { id: 'deleted', email: 'deleted@example.org', firstName: 'Vlad', lastName: 'Rus' };
  const { id } = await comesBy('google', identity);
  await admin.client.call('deleteUser', id);
  // If the identity were still linked to the deleted user, this login would not lead to a new id.
  expect((await comesBy('google', identity)).id).not.toBe(id);
});

test("deleting an administrator's account also ends the administrator's login as another user", async () => {
  const [first, second] = [
    await signedIn(platform, { roles: ['admin'] }),
    await signedIn(platform, { roles: ['admin'] }),
  ];
  const patient = platform.data.users.insert({ roles: ['patient'] });
  const visitor = first.client;
  // Builds a chain on one connection: the first administrator acts as the second, and then as the
  // patient.
  await visitor.call('login', { impersonate: second._id });
  const both = { resume: 'x', impersonate: patient._id };
  // `resume` and `impersonate` together are refused. The refusal leaves the session intact, as the
  // next login still works.
  await expect(visitor.call('login', both)).rejects.toMatchObject(refused);
  const { token } = await visitor.call('login', { impersonate: patient._id });

  // The connection now belongs to the patient, so it can be closed only by tracing it back to the
  // first administrator.
  await second.client.call('deleteUser', first._id);
  await expect.poll(() => visitor.isClosed).toBe(true);
  await expect((await connect()).call('login', { resume: token })).rejects.toMatchObject(refused);
});

test("when an administrator's session ends, the impersonation sessions started from that session end too", () => {
  const { credentials } = platform.services;
  // Reads the private map, because the number of stored tokens can't be seen from outside.
  const count = () => (credentials as unknown as { tokens: Map<string, unknown> }).tokens.size;
  const before = count();
  credentials.issue('patient', 'login', credentials.issue('admin', 'login'));
  expect(count()).toBe(before + 2);
  // Names only the administrator; the patient's token must disappear because the login it depends
  // on is gone.
  credentials.revoke('admin', 'login');
  expect(count()).toBe(before);
});
