/*
 * Checks what the page hands to analytics services, reading the in-page queues through `reported`
 * and the calls relayed to the platform through `callsOf`. The first test enables the services
 * with made-up keys and looks for private texts in the events; the second counts page views.
 */
import { demoId } from '../platform/demo/demo-values';
import { callsOf, expect, waitUntilLoaded, test, userOf } from './fixtures';

test('analytics events contain no search texts or question titles', async ({ page, platform, signIn }) => {
  // Empty scripts take nothing out of the queues, so `reported` can still read the events there.
  await page.route(/googletagmanager|segment\.com|facebook\.net/, (route) => route.fulfill({ body: '' }));
  // Analytics services start only if the settings contain their keys.
  await page.addInitScript(() => {
    const services = { googleAnalyticsId: 'G-1', metaPixelId: '7', segmentWriteKey: 'key' };
    const PUBLIC_SETTINGS = { productionHost: 'localhost', ...services };
    let settings = {};
    // The accessor catches the page's own assignment and puts `PUBLIC_SETTINGS` last in the
    // spread, so the test's keys win.
    Object.defineProperty(window, 'runtimeConfiguration', {
      get: () => settings,
      set: (given: object) => (settings = { ...given, PUBLIC_SETTINGS }),
    });
  });
  const relayed = callsOf(page, 'logToMeta');
  const reported = () =>
    page.evaluate(() => {
      // Queued commands are `arguments` objects, which JSON would write as `{"0":…}`; `Array.from`
      // turns them into lists.
      const { dataLayer = [], analytics } = window as { dataLayer?: IArguments[]; analytics?: object };
      return JSON.stringify([dataLayer.map((command) => Array.from(command)), analytics]);
    });

  await signIn('patient');
  await page.goto('/doctors/overview?search=hemoroizi');
  // Wait for the event first, or the negative check below would pass before anything was reported.
  await expect.poll(reported).toContain('Doctor Search');
  expect(await reported()).not.toContain('hemoroizi');

  const { _id: chosenDoctor } = userOf(platform, 'doctor');
  const { _id, title } = platform.data.questions.update(demoId('plată eșuată'), { chosenDoctor })!;
  await page.goto(`/conversations/${_id}`);
  await expect(page).toHaveTitle(`${title} | Kelvora`);
  // Respond with status 204, so that the browser stays on the page.
  await page.route('**/card-payment', (route) => route.fulfill({ status: 204 }));
  const payment = page.waitForResponse('**/card-payment');
  await page.getByRole('button', { name: 'Plătește cu cardul' }).click();
  await expect.poll(reported).toContain('ClickRetryPayment');
  expect(await reported()).not.toContain(title);
  expect(JSON.stringify(relayed)).toContain('PageView');
  await payment;
});

test('a page view is reported to the analytics exactly once', async ({ page }) => {
  const relayed = callsOf(page, 'logToMeta');
  await page.goto('/');
  await waitUntilLoaded(page);
  const userAgent = await page.evaluate(() => navigator.userAgent);
  // `toMatchObject` also compares array lengths, so a second call would fail here.
  expect(relayed).toMatchObject([[{ event_name: 'PageView' }, { userAgent }]]);
});
