/*
 * Checks password resets and changes, e-mail confirmation and doctors' sign-up through client
 * connections to one platform that is started once. Helpers create a signed-in patient and read a
 * token out of a sent message, much as its recipient would. The password and confirmation tests
 * pair each success with refusals: used tokens, other logins and strangers must fail with 403,
 * while sign-up data that isn't valid must fail with 400. The data is shared, so tests that store
 * an address use one of their own.
 */
import { expect, test } from 'vitest';
import { hashPassword } from '../../model/rules/credentials';
import { notificationChannelOf } from '../../model/rules/notification-consents';
import type { NewDoctorProfile } from '../../model/contract/doctor-signup';
import type { User } from '../../model/records/user';
import { startPlatform, TestClient } from '../ddp/test-client';

const platform = await startPlatform();

const connect = () => TestClient.connect(platform.rootUrl);
/**
 * The token is the last part of the link, so a link that ends in 'reset-password/abc' gives 'abc'.
 * If no message matches, this throws and the test fails.
 */
const mailedToken = (address: string, path: string) =>
  platform.services.outbox.messages
    .find(({ to, link }) => to === address && link?.includes(path))!
    .link!.split('/')
    .pop()!;

async function patient(account: Partial<User> = {}) {
  const user = platform.data.users.insert({ roles: ['patient'], ...account });
  // Clients send the hash of a password when they sign in, so the stored password has to start
  // from the same hash.
  await platform.services.credentials.setPassword(user._id, hashPassword('parola veche'));
  const client = await connect();
  // Signs in with a one-time token, which leaves the password itself untested here. The token
  // returned by the login is a different one and can be used later to resume it.
  const login = {
    selector: { id: user._id },
    token: platform.services.credentials.issue(user._id, 'one-time-login'),
  };
  const { id: userId, token } = await client.call('login', login);
  return { client, userId, token };
}

test('a password reset ends all logins and invalidates all links for resetting the password', async () => {
  const email = 'reset@example.org';
  const elsewhere = await patient({ emails: [{ address: email }] });
  const client = await connect();
  await expect(client.call('forgotPassword', { email: '' })).rejects.toMatchObject({ error: 403 });
  await client.call('forgotPassword', { email });
  // Read before the second request, so that the test holds a token from each message and can try
  // both after the reset.
  const earlier = mailedToken(email, 'reset-password');
  await client.call('forgotPassword', { email: ` ${email.toUpperCase()} ` });
  const token = mailedToken(email, 'reset-password');

  // '12345' is not a password hash. The new password is checked before the token, so this failure
  // leaves the token usable for the real reset below.
  await expect(client.call('resetPassword', token, '12345' as never)).rejects.toMatchObject({ error: 400 });
  const connections = () => platform.data.connections.find().length;
  const before = connections();
  await client.call('resetPassword', token, hashPassword('parola nouă'));
  // The patient's first connection must be closed, while the one that made the reset stays open,
  // hence one fewer. The count is polled because a closed connection may disappear slightly after
  // the call has returned.
  await expect.poll(connections).toBe(before - 1);
  // The first token was used by the reset. The second was never used, but must stop working too,
  // or an old message could change the password again.
  for (const used of [token, earlier]) {
    await expect(client.call('resetPassword', used, hashPassword('altă parolă'))).rejects.toMatchObject({
      error: 403,
    });
  }
  // The connection was closed above; this checks that the saved login can't simply open a new one.
  await expect(client.call('login', { resume: elsewhere.token })).rejects.toMatchObject({ error: 403 });
  await expect(
    client.call('login', { user: { email }, password: hashPassword('parola veche') }),
  ).rejects.toMatchObject({
    error: 403,
  });
  await client.call('login', { user: { email }, password: hashPassword('parola nouă') });
});

test('changing a password needs the current password, and ends all other logins', async () => {
  const { client, userId } = await patient();
  // This connection isn't signed in, so even the correct current password is refused.
  await expect(
    (await connect()).call('changePassword', hashPassword('parola veche'), hashPassword('parola nouă')),
  ).rejects.toMatchObject({ error: 403 });
  await expect(
    client.call('changePassword', hashPassword('greșită'), hashPassword('parola nouă')),
  ).rejects.toMatchObject({ error: 403 });
  await client.call('changePassword', hashPassword('parola veche'), hashPassword('parola nouă'));

  const { credentials } = platform.services;
  const selector = { id: userId };
  // Two logins of the same user: one is resumed below and becomes the login that makes the change,
  // and the other stands for a second device.
  const [here, elsewhere] = [credentials.issue(userId, 'login'), credentials.issue(userId, 'login')];
  const link = credentials.issue(userId, 'one-time-login');
  const confirmation = credentials.issue(userId, 'verify-email');
  await client.call('login', { resume: here });
  await client.call('changePassword', hashPassword('parola nouă'), hashPassword('a treia parolă'));
  const other = await connect();
  // Neither the second device nor a one-time link issued before the change may still give access.
  for (const attempt of [{ resume: elsewhere }, { selector, token: link }]) {
    await expect(other.call('login', attempt)).rejects.toMatchObject({ error: 403 });
  }
  await expect(other.call('verifyEmail', confirmation)).rejects.toMatchObject({ error: 403 });
  // The login that made the change survives it and can even be resumed on another connection.
  await expect(other.call('login', { resume: here })).resolves.toMatchObject({ id: userId });

  // A login with the wrong user id doesn't use up the token.
  const token = credentials.issue(userId, 'one-time-login');
  await expect(other.call('login', { selector: { id: 'x' }, token })).rejects.toMatchObject({ error: 403 });
  await expect(other.call('login', { selector, token })).resolves.toMatchObject({ id: userId });
});

test('a patient without an e-mail address can add an unused address, and confirm it by e-mail', async () => {
  const { client, userId } = await patient();
  await patient({ emails: [{ address: 'taken@example.org' }] });
  await expect(client.call('updatePatientEmail', 'Taken@example.org')).rejects.toMatchObject({ error: 403 });
  await client.call('updatePatientEmail', 'new@example.org');
  // A patient who adds an e-mail address agrees to be notified of answers by e-mail.
  expect(platform.data.users.get(userId)!.marketingCommunicationOptions).toContain('account');
  // This way of adding an address works only while the account has none. The new address counts at
  // once, although it isn't confirmed yet.
  await expect(client.call('updatePatientEmail', 'other@example.org')).rejects.toMatchObject({ error: 403 });

  const token = mailedToken('new@example.org', 'verify-mail');
  // A stranger who gets the e-mail can't sign in with its link.
  const stranger = await connect();
  await expect(stranger.call('verifyEmail', token)).rejects.toMatchObject({ error: 403 });
  await expect(stranger.call('assignedQuestionsCount')).rejects.toMatchObject({ error: 403 });
  // The refused call must not leave the stranger signed in, so no user record may have been sent
  // to this connection.
  expect(stranger.records('users').size).toBe(0);
  expect(platform.data.users.get(userId)!.emails).toEqual([{ address: 'new@example.org' }]);

  // The token still works, because the stranger was refused before it was revoked. Once the owner
  // has used it, the next attempt fails.
  await expect(client.call('verifyEmail', token)).resolves.toMatchObject({ id: userId });
  expect(platform.data.users.get(userId)!.emails).toEqual([{ address: 'new@example.org', verified: true }]);
  await expect(client.call('verifyEmail', token)).rejects.toMatchObject({ error: 403 });
});

/**
 * A complete application that is accepted as it stands. The refusal cases below replace one field
 * each, so a refusal can come only from that field.
 */
const application = {
  firstName: 'Ana',
  lastName: 'Pop',
  location: 'Cluj',
  phone: '0712 345 678',
  titleCategory: 'Medic Primar',
  category: 'Parenting',
} as NewDoctorProfile;

test("a doctor's sign-up ignores the profile fields that only the platform may set", async () => {
  const client = await connect();
  const picture = 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUg==';
  const boast = {
    ...application,
    profilePicture: picture,
    verified: true,
    freeAnswer: true,
    feeTransfers: [{ amount: 9 }],
  };
  // Sign-up takes the password as plain text, unlike the login below, which sends its hash. The
  // address is typed with a capital here and without one there, and both must lead to the same
  // account.
  await client.call('createDoctorUser', 'Doctor@example.org', '123456', boast, true);

  const { id: userId } = await client.call('login', {
    user: { email: 'doctor@example.org' },
    password: hashPassword('123456'),
  });
  const { roles, doctorProfile } = platform.data.users.get(userId)!;
  expect(roles).toEqual(['doctor']);
  // Two of the fields that were sent get the platform's own starting values, while freeAnswer
  // isn't stored at all.
  expect(doctorProfile).toMatchObject({
    firstName: 'Ana',
    specialityIndex: 65,
    verified: false,
    feeTransfers: [],
  });
  expect(doctorProfile).not.toHaveProperty('freeAnswer');

  // The profile holds a path instead of the image data that was sent. Swapping its beginning for
  // 'cdn' gives the address at which the platform serves the image, without a leading slash
  // because the root address ends in one.
  const stored = doctorProfile!.profilePicture!.replace('/profile-picture', 'cdn');
  const served = await fetch(platform.rootUrl + stored);
  expect(served.headers.get('content-type')).toBe('image/png');
});

test('a doctor who signs up without accepting optional messages gets e-mails about the account', async () => {
  const client = await connect();
  await client.call('createDoctorUser', 'quiet@example.org', '123456', application, false);
  const doctor = platform.data.users.findOne(({ emails }) => emails?.[0]?.address === 'quiet@example.org');
  // Declining optional messages doesn't silence messages about the account itself; these still go
  // out by e-mail.
  expect(notificationChannelOf(doctor)).toBe('email');
});

// Each row holds the end of the test's title and the fields that override the valid application.
// The HTML page is labelled as a PNG image, so a check of the declared type alone would let it
// through.
test.each([
  [
    'a link in the profile contains code',
    { social: { linkedInUrl: 'javascript:alert(1)//https://a.ro', personalWebsiteUrl: null } },
  ],
  [
    'the profile picture contains code',
    { profilePicture: `data:image/svg+xml;base64,${btoa('<svg onload="alert(1)"/>')}` },
  ],
  [
    'the profile picture is really an HTML page',
    { profilePicture: `data:image/png;base64,${btoa('<html>')}` },
  ],
  ["the specialty doesn't exist", { category: 'Magie' }],
])("a doctor's sign-up is refused if %s", async (_, part) => {
  const client = await connect();
  const call = client.call(
    'createDoctorUser',
    'evil@example.org',
    '123456',
    { ...application, ...part },
    false,
  );
  await expect(call).rejects.toMatchObject({ error: 400 });
  // A refusal must come before anything is stored, so that no account is left behind that would
  // block the address.
  expect(
    platform.data.users.findOne(({ emails }) => emails?.[0]?.address === 'evil@example.org'),
  ).toBeUndefined();
});
