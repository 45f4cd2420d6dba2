/*
 * Checks when the external scripts for analytics, advertising, notifications and feature flags are
 * added to the page, and which data reaches them. The tests share the `publicSettings` object,
 * globals on `window` and the script elements in the head; `beforeEach` fills the settings and
 * `afterEach` clears all three. Most cases replace `location`, call the loaders and then inspect
 * the scripts or the queues that the loaders leave on `window`.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { AnalyticsService } from '@app/services/analytics.service';
import { FeatureFlagClientService } from '../feature-flag-client.service';
import type { FeatureFlagClientOptions } from '@app/services/page-globals';
import { publicSettings } from '@model/deployment';
import { identifyAnalyticsUser, loadProductAnalytics } from './product-analytics';
import { injectTrackingTags } from './tracking-tags';
import { initWebPush } from './web-push';

const scripts = () => [...document.head.querySelectorAll('script')];
/**
 * Base address for the stubs. Its host equals `productionHost` in the settings below, so a test
 * gets the public site unless it overrides `hostname`.
 */
const page = {
  hostname: 'app.example.ro',
  origin: 'https://app.example.ro',
  pathname: '/doctors',
  search: '',
};
const globals = ['analytics', 'gtag', 'dataLayer', 'fbq', '_fbq', 'OneSignal', 'growthbook'] as const;

beforeEach(() => {
  vi.spyOn(console, 'info').mockReturnValue();
  // Fills the imported object in place, because the tested modules hold a reference to the same
  // object.
  Object.assign(publicSettings, {
    productionHost: 'app.example.ro',
    googleAnalyticsId: 'G-1',
    googleAdsId: 'AW-1',
    metaPixelId: '7',
    segmentWriteKey: 'segment',
    oneSignalWeb: { 'app.example.ro': { appId: 'push', safariWebId: 'web.push' } },
    growthBookApiHost: 'https://flags.example.ro',
    growthBookScript: 'https://flags.example.ro/client.js',
    growthBookClientKeys: { DEV: 'key' },
  });
});
afterEach(() => {
  scripts().forEach((script) => script.remove());
  Object.keys(publicSettings).forEach((key) => delete publicSettings[key as keyof typeof publicSettings]);
  // A queue left on `window` would carry its entries into the next test, for example into the
  // count of `analytics` calls.
  globals.forEach((name) => delete window[name]);
  vi.unstubAllGlobals();
});

it.each([
  ["a developer's local copy of the site loads no external scripts", 'localhost', undefined, []],
  ['the iOS app loads no external scripts', 'app.example.ro', 'ios', []],
  [
    'the public site loads scripts for analytics, advertising and notifications',
    'app.example.ro',
    undefined,
    ['google-tag-manager-script', 'facebook-pixel-script', ''],
  ],
])('%s', (_rule, hostname, platformId, expected) => {
  // `hostname` comes after the spread so that it replaces the one from `page`.
  vi.stubGlobal('location', { ...page, hostname });
  if (platformId) vi.stubGlobal('cordova', { platformId });
  TestBed.runInInjectionContext(injectTrackingTags);
  initWebPush();
  expect(scripts().map(({ id }) => id)).toEqual(expected);
});

it('web analytics gets page URLs without search terms', async () => {
  vi.stubGlobal('location', { ...page, search: '?search=tuse' });
  // The catch-all route with empty `children` lets any URL be opened without a component.
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  // Fake timers prevent the external scripts from loading after this test.
  vi.useFakeTimers();
  TestBed.runInInjectionContext(injectTrackingTags);
  vi.useRealTimers();
  await TestBed.inject(Router).navigateByUrl('/conversations?search=tuse');
  // The queued commands are `arguments` objects, so they are turned into arrays before they can be
  // destructured.
  const commands = (window.dataLayer as IArguments[]).map((command) => Array.from(command));
  // Keeps the details of `set` commands: `['set', details]` gives one entry, and other commands
  // give none.
  const pages = commands.flatMap(([command, details]) => (command === 'set' ? [details] : []));
  // The first entry comes from the stubbed address at load time, the second from the navigation.
  // `?search=tuse` is missing from both.
  expect(pages).toEqual([
    { page_title: 'Kelvora', page_location: 'https://app.example.ro/doctors' },
    { page_title: 'Kelvora', page_location: 'https://app.example.ro/conversations' },
  ]);
});

it('events that the web analytics tag creates by itself contain no private URLs', () => {
  vi.stubGlobal('location', page);
  vi.useFakeTimers();
  TestBed.runInInjectionContext(injectTrackingTags);
  vi.useRealTimers();
  const dataLayer = window.dataLayer!;
  // Like the tag, run the functions in the queue.
  dataLayer.splice(0).forEach((command) => typeof command === 'function' && command());
  dataLayer.push({
    event: 'gtm.linkClick',
    'gtm.elementUrl': 'https://app.example.ro/media/questions/1/ekg.png',
  });
  // This event and the link click above are expected to vanish from the queue, while the history
  // change stays with shortened URLs.
  dataLayer.push({ event: 'gtm.formSubmit', 'gtm.elementText': 'tuse' });
  dataLayer.push({
    event: 'gtm.historyChange-v2',
    'gtm.oldUrl': 'https://app.example.ro/reset-password/secret',
    'gtm.newUrl': 'https://app.example.ro/doctors/overview?search=tuse',
  });
  // The spread copies just the entries, so properties set on the queue itself, such as a replaced
  // `push`, don't affect the comparison.
  expect([...dataLayer]).toEqual([
    {
      event: 'gtm.historyChange-v2',
      'gtm.oldUrl': 'https://app.example.ro/reset-password',
      'gtm.newUrl': 'https://app.example.ro/doctors/overview',
    },
  ]);
});

// Two of the addresses hide the text in an encoded `redirect`: `verify-mail%2Fsecret` stands for
// `verify-mail/secret`, and `conversations%3Fsearch%3Dtuse` for `conversations?search=tuse`.
it.each([
  ['the token of a password reset', { pathname: '/reset-password/secret', search: '' }],
  ['the token of an e-mail verification', { pathname: '/login', search: '?redirect=verify-mail%2Fsecret' }],
  ['a search text', { pathname: '/doctors/overview', search: '?search=tuse' }],
  ['an encoded search text', { pathname: '/login', search: '?redirect=conversations%3Fsearch%3Dtuse' }],
  ['the token of a login link', { pathname: '/conversations', search: '?token=secret&uid=u1' }],
])('external scripts are not loaded while the URL contains %s', async (_secret, address) => {
  vi.useFakeTimers();
  vi.stubGlobal('location', { ...page, ...address });
  TestBed.runInInjectionContext(injectTrackingTags);
  initWebPush();
  loadProductAnalytics();
  await vi.advanceTimersByTimeAsync(5000);
  expect(scripts()).toEqual([]);
  const commands = (window.dataLayer as IArguments[]).map((command) => Array.from(command));
  // Commands may already be queued while the scripts wait, so the queue has to be free of the
  // secret as well.
  expect(JSON.stringify(commands)).not.toMatch(/secret|tuse/);
  // No navigation takes place here. The loaders have to notice the new address by themselves
  // within the next second.
  vi.stubGlobal('location', { ...page, search: '' });
  await vi.advanceTimersByTimeAsync(1000);
  // Three scripts come from the tracking tags and web push, as in the test of the public site, and
  // the fourth from product analytics.
  expect(scripts()).toHaveLength(4);
  vi.useRealTimers();
});

it('analytics events are queued until the analytics script has loaded', () => {
  loadProductAnalytics();
  // Until the script arrives, `analytics` is an array whose methods append their own name and
  // arguments.
  window.analytics!.identify('u1');
  window.analytics!.track('Search', {});
  expect([...(window.analytics as unknown as unknown[])]).toEqual([
    ['identify', 'u1'],
    ['track', 'Search', {}],
  ]);
});

it.each([
  ['a signed-in user is identified to product analytics', false, 1],
  ['an impersonated user isn’t identified to product analytics', true, 0],
])('%s', (_rule, isImpersonating, calls) => {
  const accounts = { userId: () => 'u1', isImpersonating: () => isImpersonating };
  TestBed.configureTestingModule({ providers: [{ provide: Accounts, useValue: accounts }] });
  // Has to run before `identifyAnalyticsUser`, because it creates the queue whose length is
  // checked.
  loadProductAnalytics();
  TestBed.runInInjectionContext(identifyAnalyticsUser);
  expect(window.analytics).toHaveLength(calls);
});

it('experiments of the feature-flag service are reported to product analytics', async () => {
  // The one client that the fake constructor below returns, so the test can inspect the calls made
  // by the service.
  const client = { setAttributes: vi.fn(), refreshFeatures: vi.fn(async () => undefined) };
  let options: FeatureFlagClientOptions;
  window.growthbook = {
    GrowthBook: function (given: FeatureFlagClientOptions) {
      // Keeps the options so that the test can call `trackingCallback` itself. The constructor is
      // a `function` because an arrow function can't be called with `new`; the object it returns
      // becomes the result of `new`.
      options = given;
      return client;
    } as unknown as NonNullable<typeof window.growthbook>['GrowthBook'],
  };
  const track = vi.spyOn(TestBed.inject(AnalyticsService), 'segmentTrack');
  const flags = TestBed.inject(FeatureFlagClientService);
  // Simulates the arrival of the script, which the service added when it was created.
  scripts()[0]!.dispatchEvent(new Event('load'));
  await flags.setAttributes('u1');
  // The attributes are set once without a user and once with `u1`, and the features are refreshed
  // after both, hence two calls.
  expect(client.setAttributes.mock.calls).toEqual([[{ deviceId: 'foo' }], [{ id: 'u1', deviceId: 'foo' }]]);
  expect(client.refreshFeatures).toHaveBeenCalledTimes(2);
  // Acts as the client reporting an experiment: the first key becomes `experimentId`, the second
  // `variationId`.
  options!.trackingCallback({ key: 'price' }, { key: 'low' });
  expect(track).toHaveBeenCalledWith('Experiment Viewed', { experimentId: 'price', variationId: 'low' });
});
