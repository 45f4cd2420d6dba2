/*
 * Tests `HelpersService` with the real `Accounts` and `Users`, but with a mocked connection, so
 * that no server is needed. Logins and impersonations work by queuing the platform's answer on
 * `call` just before the request. What the service does is then read from the cookie, from local
 * storage, or from the calls that the mocks recorded. Storage, cookie and mocks are shared by the
 * tests, and are therefore reset before each one.
 */
import { TestBed } from '@angular/core/testing';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { publicSettings } from '@model/deployment';
import type { User } from '@model/records/user';
import { hashPassword } from '@model/rules/credentials';
import { HelpersService } from './helpers.service';

const call = vi.fn();
/**
 * Two methods share one mock, so a queued answer goes to whichever of them is called next. The
 * third has its own, which keeps its calls apart.
 */
const connection = { call, callWithLatestRecords: call, callUnlessImpersonating: vi.fn() };
let helpers: HelpersService;

beforeEach(() => {
  // The mocks outlive a test: without the reset, recorded calls and unused answers would leak into
  // the next one.
  vi.resetAllMocks();
  localStorage.clear();
  sessionStorage.clear();
  // Clearing the storages leaves cookies alone. An age of 0 deletes this one, provided the path is
  // the one it was written with.
  document.cookie = 'welcomeBack=; path=/; max-age=0';
  TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: connection }] });
  helpers = TestBed.inject(HelpersService);
});

describe('login', () => {
  // There are two social logins and no password, so the first in the order of `socialLogins`,
  // `google`, decides the account type. The id, the access token and the phone number are here to
  // be left out of the cookie.
  const doctor: User = {
    _id: 'd1',
    emails: [{ address: 'stefania@exemplu.ro' }],
    roles: ['doctor'],
    services: { facebook: {}, google: { accessToken: 'secret' } },
    doctorProfile: { firstName: 'Ștefania', lastName: 'Țurcanu', prefix: 'Dr.', phone: '0721234567' },
  };

  it('the cookie that remembers the last user contains only details for the login screen', () => {
    helpers.saveUserLoginDetails(doctor);
    expect(helpers.getUserLoginDetailsFromCookies()).toEqual({
      emails: doctor.emails,
      roles: ['doctor'],
      doctorProfile: { firstName: 'Ștefania', lastName: 'Țurcanu', prefix: 'Dr.' },
      accountType: 'GOOGLE',
    });
  });

  it('the login cookie is written only when its content changes, and never for an administrator', () => {
    helpers.saveUserLoginDetails(doctor);
    // The spy starts after the first save, so only later writes count.
    const write = vi.spyOn(document, 'cookie', 'set');
    // The time of the last activity isn't among the stored details, so they equal those in the
    // cookie.
    helpers.saveUserLoginDetails({ ...doctor, lastActiveAt: new Date() });
    helpers.saveUserLoginDetails({ ...doctor, adminProfile: {} });
    expect(write).not.toHaveBeenCalled();
    // A password outranks social logins: the account type changes from `GOOGLE` to `EMAIL`, which
    // makes a write necessary.
    helpers.saveUserLoginDetails({ ...doctor, services: { password: {} } });
    expect(write).toHaveBeenCalledOnce();
    write.mockRestore();
  });

  it('a profile picture that is stored as a data URL isn’t written to the login cookie', () => {
    // With 9000 characters, this picture alone exceeds the roughly 4 KB that browsers accept for a
    // cookie.
    const profilePicture = `data:image/png;base64,${'A'.repeat(9000)}`;
    const profile = { firstName: 'Ștefania', lastName: 'Țurcanu', profilePicture };
    helpers.saveUserLoginDetails({ ...doctor, doctorProfile: profile, patientProfile: profile });
    expect(helpers.getUserLoginDetailsFromCookies()?.emails).toEqual(doctor.emails);
    expect(document.cookie.length).toBeLessThan(4000);
  });

  it('unsent drafts stay with the previous user when another user signs in', () => {
    helpers.saveUserLoginDetails(doctor);
    // At the first save no cookie names a former user, so no drafts are put aside.
    expect(localStorage.getItem('drafts')).toBeNull();
    helpers.saveUserLoginDetails({ ...doctor, emails: [{ address: 'ion@exemplu.ro' }] });
    expect(localStorage.getItem('drafts')).toContain('stefania@exemplu.ro');
  });

  // The first content isn't Base64 and the second isn't complete JSON. The other two are valid
  // JSON, but lack an e-mail address or the account type.
  it.each([
    ['has invalid characters', '%%%'],
    ['is cut off', btoa('{"emails":')],
    ['is empty', btoa('[]')],
    ['has no account type', btoa(JSON.stringify({ emails: doctor.emails }))],
  ])('the cookie that remembers the last user is ignored if the content %s', (_fault, cookie) => {
    document.cookie = `welcomeBack=${cookie}; path=/`;
    expect(helpers.getUserLoginDetailsFromCookies()).toBeNull();
  });
});

it("searches from before the login are added to the user's account only once", () => {
  const stored = 'W3sidHlwZSI6IlNwZWNpYWx0eSIsImNhdGVnb3J5TmFtZSI6Ik1lZGljaW7EgyBkZSBmYW1pbGllIn1d';
  localStorage.setItem('searchHistory', stored);
  helpers.saveSearchHistory();
  // The first call has removed the entry from local storage, so this one finds nothing to send.
  helpers.saveSearchHistory();
  expect(connection.callUnlessImpersonating.mock.calls).toEqual([
    ['saveSearchHistoryFromLocalStorage', [{ type: 'Specialty', categoryName: 'Medicină de familie' }]],
  ]);
});

describe('the device record', () => {
  const signIn = async () => {
    // Answers the login request, after which `Accounts` knows the user `u1`.
    connection.call.mockResolvedValueOnce({ id: 'u1', token: 't' });
    await TestBed.inject(Accounts).loginWithPassword('ana@exemplu.ro', hashPassword('secret'));
  };

  it("the platform's staff is notified if the data about a user's device can't be saved", async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    await signIn();
    // Queued after the login, so that the failure hits `updateUserEnv`. The report that follows
    // gets the mock's default answer.
    connection.call.mockRejectedValueOnce(new Error('no room'));
    await helpers.saveUserEnv();
    expect(connection.call).toHaveBeenCalledWith(
      'logSlackMessage',
      'Nu s-a putut salva env pentru utilizatorul: [u1] datorita erorii: [Error: no room]',
      'errors',
    );
  });

  it('the data about the device is not saved while an administrator acts as another user', async () => {
    await signIn();
    connection.call.mockResolvedValueOnce({ id: 'u2', token: 't2' });
    await TestBed.inject(Accounts).impersonate('u2');
    // Forgets the requests of the login and the impersonation, which would fail the check below.
    connection.call.mockClear();
    await helpers.saveUserEnv();
    expect(connection.call).not.toHaveBeenCalled();
  });

  // The names and versions come from the parser, while the description is put together by the
  // service. The parser throws on an empty user agent, and the service then has to return null for
  // each detail.
  it.each([
    [
      'Safari on an iPhone is recognized by its user agent',
      'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.4 Mobile/15E148 Safari/604.1',
      {
        name: 'Safari',
        os: 'iOS 17.4',
        product: 'iPhone',
        manufacturer: 'Apple',
        description: 'Safari 17.4 (iOS 17.4)',
      },
    ],
    [
      'Chrome on Android is recognized by its user agent',
      'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/126.0.0.0 Mobile Safari/537.36',
      { name: 'Chrome', os: 'Android 10', product: null, description: 'Chrome 126.0.0.0 (Android 10)' },
    ],
    ['an empty user agent causes no error', '', { name: null, version: null, os: null, description: null }],
  ])('%s', async (_rule, userAgent, expected) => {
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
    // Nobody has signed in here, hence the null `userId`.
    expect(await helpers.getUserEnv()).toMatchObject({
      ...expected,
      userAgent,
      userId: null,
      prerelease: null,
    });
    vi.restoreAllMocks();
  });
});

describe('push notifications', () => {
  // Acts as the loaded push service, which runs a command at once instead of queuing it.
  const push = { push: (command: () => void) => command(), sendTags: vi.fn(), deleteTags: vi.fn() };

  beforeEach(async () => {
    // The tags are sent after a delay of 2000 ms, which the tests skip by advancing the clock.
    vi.useFakeTimers();
    // A host name with `localhost` in it would end the registration early.
    vi.stubGlobal('location', { hostname: 'app.example.ro' });
    vi.stubGlobal('OneSignal', push);
    // The tags need a role as well as a user id; without this record, no role would be known.
    Users.write('u1', { _id: 'u1', roles: ['patient'] });
    connection.call.mockResolvedValueOnce({ id: 'u1', token: 't' });
    await TestBed.inject(Accounts).loginWithPassword('ana@exemplu.ro', hashPassword('secret'));
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    // The settings are one object for all tests, and the last test needs this one to be absent.
    delete publicSettings.oneSignalWeb;
  });

  it('the push service knows the user of a device until the logout', () => {
    publicSettings.oneSignalWeb = { 'app.example.ro': { appId: 'push', safariWebId: 'web.push' } };
    // An array has a `push` method too, so it collects commands just as the page's queue does
    // before the script has loaded.
    const queue: (() => void)[] = [];
    vi.stubGlobal('OneSignal', queue);
    helpers.registerOneSignalTags();
    // Outside the phone app, nothing is awaited before the command is queued, so it is in the
    // array as soon as the clock has moved.
    vi.advanceTimersByTime(2000);
    // When the service's script has loaded, it replaces the queue, and then runs the queued commands.
    vi.stubGlobal('OneSignal', push);
    queue.forEach((command) => command());
    expect(push.sendTags).toHaveBeenCalledExactlyOnceWith({ userId: 'u1', role: 'patient' });
    helpers.unregisterOneSignalTags();
    expect(push.deleteTags).toHaveBeenCalledExactlyOnceWith(['userId', 'role']);
  });

  it('the push service gets no user id while an administrator acts as another user', async () => {
    publicSettings.oneSignalWeb = { 'app.example.ro': { appId: 'push', safariWebId: 'web.push' } };
    connection.call.mockResolvedValueOnce({ id: 'u2', token: 't2' });
    await TestBed.inject(Accounts).impersonate('u2');
    // With the role known and the service configured, only the impersonation can be what prevents
    // the tags.
    Users.write('u2', { _id: 'u2', roles: ['patient'] });
    helpers.registerOneSignalTags();
    vi.advanceTimersByTime(2000);
    expect(push.sendTags).not.toHaveBeenCalled();
  });

  it('the push service is not called if it is not configured', () => {
    // A failed attempt to send tags would be logged, so the silence shows that no attempt was
    // made.
    const info = vi.spyOn(console, 'info');
    helpers.registerOneSignalTags();
    vi.advanceTimersByTime(2000);
    helpers.unregisterOneSignalTags();
    for (const call of [push.sendTags, push.deleteTags, info]) expect(call).not.toHaveBeenCalled();
  });
});
