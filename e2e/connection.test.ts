import type { Browser, Page } from '@playwright/test';
import type { LocalPlatform } from '../platform/platform';
import { expect, test, userOf } from './fixtures';

type Way = 'to the platform' | 'to the page';

interface Cut {
  /** Counts the messages from now on. */
  begin(): void;
  hasHappened(): boolean;
}

/**
 * Breaks the page's connection at one of the messages that belong to calls of these methods, or to the beginning of
 * a connection: at the one with this number, counted from `begin` in both directions. A message to the platform that
 * got lost so still arrives, after the page has its next connection.
 */
async function cutAt(page: Page, methods: readonly string[], number: number): Promise<Cut> {
  let left = Infinity;
  let arriveLate: (() => void) | undefined;
  await page.routeWebSocket('**/websocket', (client) => {
    const server = client.connectToServer();
    const calls = new Set<string>();
    let isCut = false;
    const pass = (way: Way, text: string, send: () => void) => {
      if (isCut) return;
      const { msg, id, method, methods: written = [] } = JSON.parse(text);
      if (methods.includes(method)) calls.add(id);
      const isCounted = msg.startsWith('connect') || [id, ...written].some((call) => calls.has(call));
      if (!isCounted || left-- > 0) return send();
      left = Infinity;
      isCut = true;
      arriveLate = way === 'to the platform' ? send : () => undefined;
      void client.close({ code: 1011 });
    };
    // Closing one end leaves the other as it is.
    client.onClose(() => undefined);
    server.onClose(() => !isCut && void client.close());
    client.onMessage((text) => pass('to the platform', String(text), () => server.send(text)));
    server.onMessage((text) =>
      pass('to the page', String(text), () => {
        client.send(text);
        if (String(text).includes('"connected"')) arriveLate?.();
      }),
    );
  });
  return { begin: () => (left = number), hasHappened: () => !!arriveLate };
}

/** Runs the scenario again and again, each time with the next message lost, until none is left to lose. */
async function loseEachMessage(
  browser: Browser,
  platform: LocalPlatform,
  methods: readonly string[],
  scenario: (page: Page, cut: Cut, number: number) => Promise<void>,
): Promise<void> {
  let number = 0;
  for (let isLost = true; isLost; number++) {
    const page = await browser.newPage({ baseURL: platform.rootUrl });
    const cut = await cutAt(page, methods, number);
    await test.step(`message ${number}`, () => scenario(page, cut, number));
    isLost = cut.hasHappened();
    await page.context().close();
  }
  // Each call and its result at least.
  expect(number).toBeGreaterThan(2 * methods.length);
}

test.describe('With each message lost in turn', () => {
  test('a sign-up makes one account, or says that there is none', async ({ browser, platform }) => {
    await loseEachMessage(browser, platform, ['createPatientUser', 'login'], async (page, cut, number) => {
      const email = `dan.${number}@example.org`;
      const accounts = () =>
        platform.data.users.find(({ emails }) => emails?.some(({ address }) => address === email)).length;
      await page.goto('/signup');
      await page.getByPlaceholder('Prenume').fill('Dan');
      await page.getByPlaceholder('Nume de familie').fill('Ene');
      await page.getByPlaceholder('Adresă de e-mail').fill(email);
      await page.getByPlaceholder('Parolă').fill('parola-dan');
      await expect(page.getByRole('link', { name: 'Doctori', exact: true })).toBeVisible();
      cut.begin();
      const signUp = page.getByRole('button', { name: 'Acceptă și continuă' });
      await signUp.click();

      const welcome = page.getByRole('heading', { name: 'Bine ai venit' });
      const notSent = page.getByText('nu s-a trimis nimic');
      await expect(welcome.or(notSent)).toBeVisible();
      if (await notSent.isVisible()) {
        expect(accounts()).toBe(0);
        await signUp.click();
        await expect(welcome).toBeVisible();
      }
      expect(accounts()).toBe(1);
      await expect(page.getByRole('alert')).toHaveCount(0);
    });
  });

  test('a logout is one', async ({ browser, platform, signIn }) => {
    const { _id } = userOf(platform, 'patient');
    await loseEachMessage(browser, platform, ['login', 'logout'], async (page, cut) => {
      await signIn('patient', page);
      await page.goto('/profile/overview');
      const { token } = await page.evaluate(() => JSON.parse(localStorage.getItem('login')!));
      await expect(page.getByRole('heading', { name: 'Maria Popa' })).toBeVisible();
      cut.begin();
      await page.getByRole('button', { name: 'Logout' }).click();
      await expect(page).toHaveURL('/doctors/overview');
      await expect(page.getByRole('button', { name: 'Login' })).toBeVisible();
      await expect.poll(() => platform.services.credentials.redeem(token, 'login', _id)).toBeUndefined();
      await expect(page.getByText('expirat')).toHaveCount(0);
    });
  });

  test('a preference is shown as it is stored', async ({ browser, platform, signIn }) => {
    await loseEachMessage(browser, platform, ['updateMarketingCommunicationOptions'], async (page, cut) => {
      const { _id } = userOf(platform, 'patient');
      platform.data.users.update(_id, { marketingCommunicationOptions: ['account'] });
      await signIn('patient', page);
      await page.goto('/profile/marketing-communication');
      const news = page.getByRole('group', { name: 'Informații utile' }).getByLabel('E-mail');
      await expect(news).not.toBeChecked();
      cut.begin();
      await news.press('Space');
      const isStored = () => userOf(platform, 'patient').marketingCommunicationOptions!.length === 2;
      const notSent = page.getByText('nu s-a trimis nimic');
      await expect.poll(async () => isStored() || (await notSent.isVisible())).toBe(true);
      await expect(news).toBeChecked({ checked: isStored() });
    });
  });
});
