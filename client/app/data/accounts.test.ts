/*
 * Checks how `Accounts` resumes, replaces and ends logins, without a server: `call` plays the
 * answers that a test has queued. Before each test, a login of user u1 is stored and a new service
 * is created. The tests then look at the calls sent, the signed-in user and what remains in the
 * browser's storage, since another tab or a reload would continue from there.
 */
import { TestBed } from '@angular/core/testing';
import type { Credentials, Login } from '@model/contract/accounts';
import { PlatformError } from '@model/ddp/messages';
import { hashPassword } from '@model/rules/credentials';
import { Accounts } from './accounts';
import { PlatformConnection } from './platform-connection';
import { CONNECTION_LOST, ConnectionError, NOT_SENT } from './connection-errors';

const login: Login = { id: 'u1', token: 'stored', tokenExpires: new Date() };
/**
 * Shared by the tests, so it is reset before each one. Otherwise an unused queued answer would
 * reach the next test.
 */
const call = vi.fn<(method: string, credentials?: Credentials) => Promise<unknown>>();
const callUnlessImpersonating = vi.fn();
/**
 * The connection reads this variable through a function, so a test can simulate a reconnect by
 * assigning a new value.
 */
let session: string | undefined;
let accounts: Accounts;

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
  // Stored before the service is injected, so that the service starts with a login to resume.
  localStorage.setItem('login', JSON.stringify({ userId: login.id, token: login.token }));
  call.mockReset();
  session = 'first';
  const connection = { call, callUnlessImpersonating, session: () => session };
  TestBed.configureTestingModule({
    providers: [{ provide: PlatformConnection, useValue: connection }],
  });
  accounts = TestBed.inject(Accounts);
});

it('a user who logs out before a login has finished stays logged out', async () => {
  let answer: (login: Login) => void;
  // The login stays unanswered until the test calls `answer`, which leaves room for the logout in
  // between.
  call.mockImplementationOnce(() => new Promise<Login>((resolve) => (answer = resolve)));

  const resumed = accounts.resume();
  accounts.logout();
  answer!(login);
  await resumed;
  expect(accounts.userId()).toBeNull();
  expect(localStorage.getItem('login')).toBeNull();
});

it('a logout is sent immediately, and repeated after each reconnect until the server confirms it', async () => {
  accounts.logout();
  // Checked without awaiting anything, which proves that the call is sent synchronously.
  expect(call.mock.calls).toEqual([['logout']]);
  // A new connection isn't logged in, so the ended login is resumed first and then logged out.
  const ending = [['login', { resume: 'stored' }], ['logout']];
  // The rounds build on each other: the logout stays unconfirmed after the first two failures, so
  // the next round can repeat it. The 403 comes last because it settles the matter: the server no
  // longer accepts the token.
  for (const [failure, isEnded] of [
    [new ConnectionError(CONNECTION_LOST), false],
    [new PlatformError(500), false],
    [new PlatformError(403), true],
  ] as const) {
    call.mockReset();
    // Answers are used in the order of the calls, so the login fails and the logout succeeds. That
    // success alone doesn't count as a confirmation.
    call.mockRejectedValueOnce(failure).mockResolvedValueOnce(undefined);
    // There is no login left to resume, so there is no promise to wait for.
    expect(accounts.resume()).toBeUndefined();
    // A timer runs after the pending promise callbacks, so the storage is up to date when it is
    // checked.
    await new Promise((resolve) => setTimeout(resolve));
    expect(call.mock.calls).toEqual(ending);
    expect(localStorage.length).toBe(isEnded ? 0 : 1);
  }
});

it('opening an e-mail verification link of another user logs the current user out', async () => {
  // The first round verifies the current user and ends nothing. The second signs in u2, so the
  // token that u1 received in the first round is put on the list of logins to end.
  for (const id of ['u1', 'u2']) {
    call.mockResolvedValueOnce({ ...login, id, token: `${id}'s` });
    await accounts.verifyEmail('token');
    expect(accounts.userId()).toBe(id);
    expect(localStorage.getItem('ended-logins')).toBe(id === 'u1' ? null : `["u1's"]`);
  }
});

it('a login with a token is sent again if the connection breaks before the response', async () => {
  call.mockRejectedValueOnce(new ConnectionError(CONNECTION_LOST)).mockResolvedValueOnce(login);
  const greet = vi.fn();
  accounts.onLogin(greet);
  await accounts.loginWithToken({ id: 'u1' }, 'token');
  expect(call).toHaveBeenCalledTimes(2);
  // The repeated call must not look like a second login to listeners.
  expect(greet).toHaveBeenCalledOnce();
});

// These errors say nothing about the token itself, so the stored login must survive them.
it.each([500, 'too-many-requests', NOT_SENT])(
  'a stored login is tried again after the temporary error %s',
  async (code) => {
    vi.useFakeTimers();
    call.mockRejectedValueOnce(new PlatformError(code)).mockResolvedValueOnce(login);
    const greet = vi.fn();
    accounts.onLogin(greet);

    const resumed = accounts.resume();
    // The retry waits for a timer. Running the timers before awaiting `resumed` keeps the test
    // from hanging.
    await vi.runAllTimersAsync();
    await resumed;
    expect(greet).toHaveBeenCalledOnce();
    expect(accounts.userId()).toBe('u1');
    vi.useRealTimers();
  },
);

it('after a failed login with a stored token, a reconnect ends the retries, because it repeats the login itself', async () => {
  vi.useFakeTimers();
  call.mockRejectedValue(new PlatformError(500));
  // Not awaited, because the server keeps failing and the promise need not settle.
  void accounts.resume();
  await vi.advanceTimersByTimeAsync(1000);
  // The session changes while a retry is still pending. When its time comes, the retry must notice
  // this and give up, so `call` stays at one use even after another minute.
  session = 'second';
  await vi.advanceTimersByTimeAsync(60_000);
  expect(call).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

it('if the session of a browser tab has expired, the tab reloads and continues with the session of the other tabs', async () => {
  const reload = vi.fn();
  vi.stubGlobal('location', { reload });
  for (const [who, kept] of [
    ['another user has logged in in another tab', localStorage],
    ['an administrator was impersonating a user in this tab', sessionStorage],
  ] as const) {
    // `beforeEach` has already created a service, and the second round needs another one that
    // starts with the login stored in that round.
    TestBed.resetTestingModule();
    const connection = { call, callUnlessImpersonating, session: () => session };
    TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: connection }] });
    kept.setItem('login', JSON.stringify({ userId: 'u1', token: 'stored' }));
    accounts = TestBed.inject(Accounts);
    // Written after the service was created, as if another tab had logged in meanwhile. In the
    // first round this replaces the tab's own entry. In the second, the tab's login is in
    // `sessionStorage` and both exist side by side.
    localStorage.setItem('login', JSON.stringify({ userId: 'u2', token: 'new' }));
    call.mockRejectedValue(new PlatformError(403));

    // Cleared so that the reload is counted separately for each round.
    reload.mockClear();
    await accounts.resume();
    expect(reload, who).toHaveBeenCalledOnce();
    // The refused login is gone, but the one of the other tabs is untouched, so the reloaded page
    // finds u2.
    expect({ ...localStorage }).toEqual({ login: JSON.stringify({ userId: 'u2', token: 'new' }) });
    expect(sessionStorage.length).toBe(0);
  }
  vi.unstubAllGlobals();
});

it("an impersonation ends when the administrator's own login ends in another tab", () => {
  // A login in `sessionStorage` belongs to this tab alone and marks it as impersonating, while
  // `localStorage` holds the administrator's own login.
  sessionStorage.setItem('login', localStorage.getItem('login')!);
  localStorage.removeItem('login');
  // Browsers send storage events only to other tabs, so the test has to send it itself.
  dispatchEvent(new StorageEvent('storage', { key: 'login' }));
  expect([accounts.userId(), accounts.isLoginLost()]).toEqual([null, true]);
});

it("a social login accepts a code only from the platform's page in its own popup", async () => {
  vi.useFakeTimers();
  // An empty object is enough, because just its identity is compared with the source of a message.
  const popup = {};
  const open = vi.spyOn(window, 'open').mockReturnValue(popup as Window);
  call.mockResolvedValue(login);
  // Not awaited yet, because it waits for the message that is sent below.
  const signedIn = accounts.loginWithSocial('google', { requestPermissions: [] });
  // The expected origin and the random state are read from the address that the popup was opened
  // with.
  const { origin, searchParams } = open.mock.calls[0]![0] as URL;
  const state = searchParams.get('state');
  const answer = { source: popup, origin, data: { code: 'right', state } };
  // The first three messages differ from the right one in a single respect: source, origin or
  // state. The right one comes last, so a wrongly accepted code would arrive first and show up in
  // the call.
  for (const message of [
    { ...answer, source: window, data: { code: 'of another window', state } },
    { ...answer, origin: 'https://foreign.example', data: { code: 'of a foreign page', state } },
    { ...answer, data: { code: 'of another login', state: 'other' } },
    answer,
  ])
    dispatchEvent(Object.assign(new Event('message'), message));
  await signedIn;
  expect(call).toHaveBeenCalledExactlyOnceWith('login', {
    social: { provider: 'google', code: 'right', state },
  });
  vi.restoreAllMocks();
  vi.useRealTimers();
});

// Unlike the temporary errors above, these mean that the token will not work again, so there is no
// retry.
it.each([403, 404, 'login-expired'])(
  'the browser deletes a stored login that the server refuses with error %s',
  async (code) => {
    call.mockRejectedValue(new PlatformError(code));
    await accounts.resume();
    expect(accounts.isLoginLost()).toBe(true);
    expect(localStorage.length).toBe(0);
  },
);

it('on a phone, a login with Google is cancelled if Google’s page hasn’t opened after 20 seconds', async () => {
  vi.useFakeTimers();
  // `assign` does nothing here, so the page stays open as if the other one never loaded.
  vi.stubGlobal('location', { assign: vi.fn() });
  // The expectation is attached before the clock moves. Otherwise the rejection would come while
  // nobody handles it.
  const outcome = expect(
    accounts.loginWithSocial('google', { requestPermissions: [], redirectUrl: 'http://localhost:1/' }),
  ).rejects.toMatchObject({ error: 'login-cancelled' });
  vi.advanceTimersByTime(20_000);
  await outcome;
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it('until the logout, signing up again with the same credentials creates no second account', async () => {
  accounts.logout();
  call.mockClear();
  // Creating the account and logging in are separate steps. This one always succeeds, so the
  // failure below hits the login.
  const create = vi.fn(async () => undefined);
  // The credentials are built anew on each call, so they have to be recognised by their content,
  // not as the same object.
  const signUp = () =>
    accounts.signUp(create, { user: { email: 'a@b.ro' }, password: hashPassword('secret') });
  // The first sign-up creates the account but fails to log in. The second must skip the creation
  // and just repeat the login.
  call.mockRejectedValueOnce(new PlatformError(500)).mockResolvedValueOnce({ ...login, id: 'new' });
  await expect(signUp()).rejects.toMatchObject({ error: 500 });
  await signUp();
  // The user may click again before the next page opens.
  await signUp();
  expect(create).toHaveBeenCalledOnce();
  // One failed and one successful login. The third sign-up sends nothing, because the user is
  // already signed in.
  expect(call).toHaveBeenCalledTimes(2);
  expect(accounts.userId()).toBe('new');

  // After a logout, create a new account, because the first one may have been deleted.
  accounts.logout();
  call.mockResolvedValueOnce({ ...login, id: 'next' });
  await signUp();
  // One account before the logout and one after it, although the credentials are the same.
  expect(create).toHaveBeenCalledTimes(2);
  expect(accounts.userId()).toBe('next');
});
