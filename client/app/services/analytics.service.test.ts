/*
 * Checks which analytics services `AnalyticsService` reaches and which data they get. Mocks
 * replace the platform connection and the browser globals `gtag` and `analytics`, and the tests
 * read the calls recorded there. The tests share these mocks, so the hooks reset them and clear
 * both storages before each test. A case that needs a user signs in before the service is
 * injected.
 */
import { TestBed } from '@angular/core/testing';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import type { User, UserRole } from '@model/records/user';
import { hashPassword } from '@model/rules/credentials';
import { AnalyticsService } from './analytics.service';

const call = vi.fn();
/**
 * `call` and `callWithLatestRecords` share one mock, so a server call is found in
 * `call.mock.calls` whichever of the two methods the code uses.
 */
const connection = { call, callWithLatestRecords: call, callUnlessImpersonating: vi.fn() };
const gtag = vi.fn();
const productAnalytics = { identify: vi.fn(), track: vi.fn(), ready: vi.fn(), user: vi.fn() };

/**
 * The role doubles as the user's id. The user record and the server's reply have to be in place
 * before `act` runs, because the login uses up the reply that was queued for the next call. Pass
 * `act` to sign in by other means than a password.
 */
const signIn = async (
  role: UserRole,
  act = (accounts: Accounts) => accounts.loginWithPassword('', hashPassword('')),
) => {
  Users.write(role, { _id: role, roles: [role] });
  connection.call.mockResolvedValueOnce({ id: role, token: 't' });
  await act(TestBed.inject(Accounts));
};

beforeEach(() => {
  vi.resetAllMocks();
  localStorage.clear();
  sessionStorage.clear();
  Object.assign(window, { gtag, analytics: productAnalytics });
  TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: connection }] });
});
afterEach(() => {
  Object.assign(window, { gtag: undefined, analytics: undefined });
});

/**
 * The order matters: the result is compared as an array, and it follows the order of the keys in
 * `told`.
 */
const all = ['web analytics', 'server log', 'pixel', 'product analytics'];
const allButPixel = all.filter((sink) => sink !== 'pixel');
it.each([
  ['a visitor', async () => undefined, all],
  ['a patient', () => signIn('patient'), all],
  ['an administrator', () => signIn('admin'), allButPixel],
  [
    'an administrator who impersonates a patient',
    async () => {
      // The administrator has to be signed in first, as the second step starts the impersonation
      // from that session.
      await signIn('admin');
      await signIn('patient', (accounts) => accounts.impersonate('patient'));
    },
    ['server log', 'pixel'],
  ],
])(
  'the actions of %s are reported only to the permitted analytics services',
  async (_who, arrive, expected) => {
    await arrive();
    const analytics = TestBed.inject(AnalyticsService);
    analytics.log('Search');
    analytics.logFbSearch('alergii');
    analytics.segmentTrack('Search', {});

    // Signing in also goes through `connection.call`, so only calls of `logEvent` count as the
    // server log. For the pixel, a call of `callUnlessImpersonating` is enough: the mock records
    // it even during an impersonation, so 'pixel' is expected there too.
    const told = {
      'web analytics': gtag.mock.calls.length > 0,
      'server log': connection.call.mock.calls.some(([method]) => method === 'logEvent'),
      pixel: connection.callUnlessImpersonating.mock.calls.length > 0,
      'product analytics': productAnalytics.track.mock.calls.length > 0,
    };
    expect(Object.entries(told).flatMap(([sink, isTold]) => (isTold ? [sink] : []))).toEqual(expected);
  },
);

it('an event without an action is logged with the action "n/a"', () => {
  TestBed.inject(AnalyticsService).log('OpenQuestionModal');
  const event_label = 'kvid: null, gaid: ga-session-not-available';
  expect(gtag).toHaveBeenCalledWith('event', 'n/a', { event_category: 'OpenQuestionModal', event_label });
  expect(connection.call).toHaveBeenCalledWith('logEvent', 'OpenQuestionModal', 'n/a');
});

it('external analytics services receive only the permitted fields and URL parameters', () => {
  // Mixes permitted fields with private ones at several depths. `title` and `undecided` also
  // appear at the top level of `properties`, so that the filter is checked there as well as inside
  // `question`.
  const question = {
    _id: 'q1',
    title: 'Tuse',
    description: 'De două luni',
    files: [{ uuid: 'a.png' }],
    medicalTests: [{ price: 20, uploadLink: 'https://example.org/' }],
    type: { price: 60 },
    answers: [{ answer: 'Răceală' }],
    undecided: 'de la somn',
  };
  // The browser title contains the question's title, while the page details below expect only the
  // fixed one.
  document.title = 'Tuse | Kelvora';
  const analytics = TestBed.inject(AnalyticsService);
  const properties = { questionId: 'q1', question, title: 'Tuse', undecided: 1 };
  analytics.segmentTrack('Accept Question', properties);
  const told = { questionId: 'q1', question: { _id: 'q1', type: { price: 60 } } };
  const page = {
    title: 'Kelvora',
    search: '',
    referrer: '',
    path: location.pathname,
    url: location.origin + location.pathname,
  };
  expect(productAnalytics.track).toHaveBeenCalledWith('Accept Question', told, { context: { page } });

  // The first address has to lose `search` but keep its two traffic parameters. The second has to
  // lose the token in its path but keep `gclid`.
  const pages = ['/doctors/overview?search=tuse&source=ads&utm_term=a', '/verify-mail/token?gclid=1'];
  pages.forEach((address) => analytics.logFbPageView(address));
  expect(connection.callUnlessImpersonating.mock.calls.map(([, { page }]) => page)).toEqual([
    '/doctors/overview?source=ads&utm_term=a',
    '/verify-mail?gclid=1',
  ]);
});

it("an unpaid question is logged only if the visitor's traffic source is known", () => {
  const analytics = TestBed.inject(AnalyticsService);
  analytics.logAdsPostQuestionConversion('q1');
  // Without a stored source nothing may reach the server. The later comparison covers the whole
  // list of calls, so it also proves that the second attempt logs exactly once.
  expect(connection.call).not.toHaveBeenCalled();
  localStorage.setItem('source', 'google,cv-pop');
  analytics.logAdsPostQuestionConversion('q1');
  expect(connection.call.mock.calls).toEqual([
    ['logEvent', 'Ads [google,cv-pop]', 'Question[q1] posted but not paid yet'],
  ]);
});

it("a doctor's documents, contract and earnings are not sent to product analytics", () => {
  // Private entries stand next to permitted ones in the same profile. The expected traits are
  // flat: the permitted profile fields move to the top level, and `role` is added from `roles`.
  const doctor: User = {
    _id: 'd1',
    roles: ['doctor'],
    doctorProfile: {
      firstName: 'Ana',
      lastName: 'Pop',
      profilePicture: 'data:image/png;base64,',
      identityCard: { cnp: '1' },
      contract: { legalPerson: { iban: 'RO1' } },
      documents: { cv: { fileId: 'f' } },
      feeTransfers: [{ amount: 1 }],
      feedbacks: [{ userFeedbackText: 'Mulțumesc' }],
      status: 'green',
      activity: { helped: 3 },
    },
  };
  TestBed.inject(AnalyticsService).segmentIdentify(doctor);
  const traits = {
    firstName: 'Ana',
    lastName: 'Pop',
    role: 'doctor',
    status: 'green',
    activity: { helped: 3 },
  };
  // Compares just the id and the traits, so further arguments of `identify` don't affect the test.
  expect(productAnalytics.identify.mock.lastCall!.slice(0, 2)).toEqual(['d1', traits]);
});
