/*
 * Breaks the connection between page and platform in several ways and checks that actions take
 * effect once and that the page tells the truth about them. `cutAt` drops one chosen protocol
 * message, and `loseEachMessage` repeats a scenario with the next message dropped each time until
 * a run completes without a loss. `relayConnections` silences the traffic without closing it,
 * while other tests stop the platform or block requests. The last group renames the built files
 * under an open tab, as a new release would. Most checks compare what the page shows with the
 * platform's own data.
 */
import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { AddressInfo, connect, createServer, Socket } from 'node:net';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { hashPassword } from '../model/rules/credentials';
import type { LocalPlatform } from '../platform/platform';
import { doctorId } from '../platform/demo/demo-values';
import {
  button,
  changePatient,
  clickInDialog,
  describePatient,
  expect,
  loseResponse,
  openDialog,
  test,
  userOf,
} from './fixtures';

type Way = 'to the platform' | 'to the page';

/**
 * A scenario calls `begin` just before the action under test, so that messages from loading the
 * page don't count. `hasHappened` is asked after the scenario, when the requests have been sent.
 */
interface Cut {
  begin(): void;
  /** Resolves to true if the page was disconnected. */
  hasHappened(): Promise<boolean>;
}

/** Disconnects the page at message `number`. Only handshakes, requests and responses of `methods` count. */
async function cutAt(page: Page, methods: readonly string[], number: number): Promise<Cut> {
  // Number of counted messages that may still pass. `Infinity` means that nothing is cut: it
  // applies before `begin` and again after the cut, so that the page can reconnect undisturbed.
  let left = Infinity;
  // Set at the moment of the cut, so it also serves as the sign that the cut has happened. It
  // holds the delayed request if the lost message was on its way to the platform, and otherwise a
  // function that does nothing.
  let arriveLate: (() => void) | undefined;
  // Shared by all connections of the page, unlike `calls`: a request sent before a reconnect may
  // be completed on a later connection.
  const unanswered = new Set<string>();
  await page.routeWebSocket('**/websocket', (client) => {
    const server = client.connectToServer();
    const calls = new Set<string>();
    let isCut = false;
    const pass = (way: Way, text: string, send: () => void) => {
      // After the cut, this connection swallows everything in both directions, including the
      // platform's response to a request that arrives late.
      if (isCut) return;
      const { msg, id, method, methods: written = [] } = JSON.parse(text);
      if (methods.includes(method)) [calls, unanswered].forEach((ids) => ids.add(id));
      // Handshakes count by their prefix, which covers both `connect` and `connected`. Responses
      // don't name their method, so they are recognised by the call IDs noted from the requests:
      // `result` messages carry one in `id`, `updated` messages a list in `methods`.
      const isCounted = msg.startsWith('connect') || [id, ...written].some((call) => calls.has(call));
      // The order of the conditions matters, because uncounted messages must not lower `left`.
      // With `number` 2, the first two counted messages find 2 and 1 and pass; the third finds 0
      // and is cut.
      if (!isCounted || left-- > 0) {
        if (msg === 'updated') written.forEach((call: string) => unanswered.delete(call));
        return send();
      }
      left = Infinity;
      isCut = true;
      // A lost request is kept for later delivery, because the network may delay a message instead
      // of dropping it. A lost response is simply gone.
      arriveLate = way === 'to the platform' ? send : () => undefined;
      void client.close({ code: 1011 });
    };
    // Keep the connection to the platform open, so that a delayed request can still arrive.
    client.onClose(() => undefined);
    // With a handler of its own, the route no longer forwards closing by itself, so a platform
    // that stops has to be reported to the page here. After a cut, the page's side is already
    // closed.
    server.onClose(() => !isCut && void client.close());
    client.onMessage((text) => pass('to the platform', String(text), () => server.send(text)));
    server.onMessage((text) =>
      pass('to the page', String(text), () => {
        client.send(text);
        // Delivers the delayed request over the old connection once the page has a new one. This
        // is the hardest case: the platform may execute a request that the page has already given
        // up or sent again.
        if (String(text).includes('"connected"')) arriveLate?.();
      }),
    );
  });
  return {
    begin: () => (left = number),
    hasHappened: async () => {
      // Waits until the outcome is certain: either the cut took place, or all requests were
      // completed without it. Asking at once could report `false` while a response is still on its
      // way.
      await expect.poll(() => !!arriveLate || !unanswered.size).toBe(true);
      return !!arriveLate;
    },
  };
}

/** Repeats the scenario on new pages, each time losing the next message, until no message is left to lose. */
async function loseEachMessage(
  browser: Browser,
  platform: LocalPlatform,
  methods: readonly string[],
  scenario: (page: Page, cut: Cut, number: number) => Promise<void>,
): Promise<void> {
  let number = 0;
  // The run in which nothing was lost is the last one, and it still raises `number`. With two
  // messages to lose, runs 0 and 1 are cut and run 2 isn't, so the loop ends with `number` at 3.
  for (let isLost = true; isLost; number++) {
    const page = await browser.newPage({ baseURL: platform.rootUrl });
    const cut = await cutAt(page, methods, number);
    await test.step(`message ${number} is lost`, () => scenario(page, cut, number));
    isLost = await cut.hasHappened();
    // Closes the context along with the page, so that the stored login of one run doesn't reach
    // the next.
    await page.context().close();
  }
  // Each method has at least two messages: the request and the response.
  expect(number).toBeGreaterThan(2 * methods.length);
}

test.describe('When the connection breaks at any moment', () => {
  test('a sign-up creates exactly one account', async ({ browser, platform }) => {
    await loseEachMessage(browser, platform, ['createPatientUser', 'login'], async (page, cut, number) => {
      // A separate address for each run keeps the accounts of earlier runs out of the count.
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
      // The notice promises that nothing was sent, so the account must not exist yet and a second
      // click has to be possible. If a delayed request created an account as well, the count below
      // would be 2.
      if (await notSent.isVisible()) {
        expect(accounts()).toBe(0);
        await signUp.click();
        await expect(welcome).toBeVisible();
      }
      expect(accounts()).toBe(1);
      await expect(page.getByRole('alert')).toHaveCount(0);
    });
  });

  test('a chat message is stored exactly once', async ({ browser, platform, signIn }) => {
    await loseEachMessage(browser, platform, ['createMessage'], async (page, cut, number) => {
      const text = `Mesajul ${number}`;
      // Searches the messages of all chats, so that a duplicate in a second chat would be found
      // too.
      const arrived = () =>
        platform.data.chats
          .find()
          .flatMap(({ messages }) => messages!.filter((message) => message.text === text));
      await signIn('patient', page);
      await page.goto('/help/chat');
      const field = page.getByPlaceholder('Scrie un mesaj');
      await field.fill(text);
      cut.begin();
      await field.press('Enter');

      const message = page.getByRole('log').locator('chat-message', { hasText: text });
      const notSent = page.getByText('nu s-a trimis nimic');
      await expect(message.or(notSent)).toBeVisible();
      if (await notSent.isVisible()) {
        expect(arrived()).toEqual([]);
        // The text has to stay in the field after a failure, so that pressing Enter again sends
        // the same message.
        await expect(field).toHaveValue(text);
        await field.press('Enter');
        await expect(message).toBeVisible();
      }
      expect(arrived()).toHaveLength(1);
      await expect(page).toHaveURL('/help/chat');
    });
  });

  test('a notification is sent exactly once', async ({ browser, platform, signIn }) => {
    // `role` is the receiver, whose stored notifications are counted; the sender is the
    // administrator in both cases. `open` leads to the dialog, where the shared steps below fill
    // in the message.
    const senders = {
      sendPlatformNotification: {
        role: 'patient',
        open: async (page: Page) => {
          await page.goto('/control-panel/users');
          await page.getByRole('button', { name: 'Trimite notificare către Maria Popa' }).click();
        },
      },
      notifyDoctors: {
        role: 'doctor',
        open: async (page: Page) => {
          // Listening begins before the navigation, because the socket opens while the page loads.
          const connection = page.waitForEvent('websocket');
          await page.goto('/control-panel/news');
          await page.getByRole('button', { name: 'Notifică doctori' }).first().click();
          await page.getByRole('combobox', { name: 'Alege un doctor' }).fill('padureanu');
          // The page needs the chosen doctor's notifications to find out whether a lost request was executed.
          const loaded = (await connection).waitForEvent('framereceived', ({ payload }) =>
            [userOf(platform, 'doctor')._id, '"notifications"'].every((part) => `${payload}`.includes(part)),
          );
          await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
          await loaded;
          await page.getByRole('switch', { name: 'App' }).filter({ visible: true }).press('Space');
        },
      },
    } as const;
    for (const [method, { role, open }] of Object.entries(senders)) {
      await loseEachMessage(browser, platform, [method], async (page, cut, number) => {
        const text = `Anunțul ${number}`;
        const received = () =>
          userOf(platform, role).notifications!.notifications!.filter(
            ({ description }) => description === text,
          );
        await signIn('admin', page);
        await open(page);
        const dialog = page.getByRole('dialog');
        await dialog.getByRole('textbox', { name: 'Mesaj', exact: true }).fill(text);
        cut.begin();
        const send = dialog.getByRole('button', { name: 'Trimite', exact: true });
        await send.click();

        const notSent = page.getByText('nu s-a trimis nimic');
        // The dialog closes on success and stays open with a notice on failure. Waiting for either
        // one keeps the check below from reading a state in between.
        await expect.poll(async () => !(await dialog.isVisible()) || (await notSent.isVisible())).toBe(true);
        if (await dialog.isVisible()) {
          expect(received()).toEqual([]);
          await send.click();
          await expect(dialog).toBeHidden();
        }
        expect(received()).toHaveLength(1);
      });
    }
  });

  test('a logout revokes the login token', async ({ browser, platform, signIn }) => {
    const { _id } = userOf(platform, 'patient');
    await loseEachMessage(browser, platform, ['login', 'logout'], async (page, cut) => {
      await signIn('patient', page);
      await page.goto('/profile/overview');
      // Read before the logout, because the page forgets the token then and the test couldn't ask
      // the platform about it any more.
      const { token } = await page.evaluate(() => JSON.parse(localStorage.getItem('login')!));
      await expect(page.getByRole('heading', { name: 'Maria Popa' })).toBeVisible();
      cut.begin();
      await page.getByRole('button', { name: 'Logout' }).click();
      await expect(page).toHaveURL('/doctors/overview');
      await expect(page.getByRole('button', { name: 'Login' })).toBeVisible();
      await expect.poll(() => platform.services.credentials.redeem(token, 'login', _id)).toBeUndefined();
      // A logout that the user asked for must not be announced as an expired session, even if the
      // page reconnects with the old token.
      await expect(page.getByText('expirat')).toHaveCount(0);
    });
  });

  for (const [way, method] of [
    ['change', 'changePassword'],
    ['reset', 'resetPassword'],
  ] as const) {
    test(`a user can complete a password ${way}`, async ({ browser, platform, signIn }) => {
      const { data, rootUrl } = platform;
      const { credentials } = platform.services;
      await loseEachMessage(browser, platform, [method], async (page, cut, number) => {
        // Each run needs its own user, since a successful run changes the password and would leave
        // the next one without the old one.
        const { _id } = data.users.insert({
          roles: ['patient'],
          patientProfile: { firstName: 'Eva', lastName: 'Ene' },
        });
        data.users.update(_id, { emails: [{ address: `eva.${number}@example.org` }] });
        // The credentials service is given hashes, both here and in `checkPassword` below, so the
        // plain text must go through `hashPassword` first.
        await credentials.setPassword(_id, hashPassword('veche'));
        if (way === 'change') await signIn(data.users.get(_id)!, page);
        const link = `reset-password/${credentials.issue(_id, 'reset-password')}`;
        await page.goto(rootUrl + (way === 'change' ? 'profile/change-password' : link));
        const fields = page.locator('input[type=password]');
        await expect(fields.last()).toBeVisible();
        if (way === 'change') await fields.first().fill('veche');
        await page.getByLabel('Parolă nouă').fill('parola nouă');
        await page.getByLabel('Repetă parola').fill('parola nouă');
        cut.begin();
        const save = page.getByRole('button', { name: 'Salvează' });
        await save.click();

        // Shown if the page can't tell whether the password was saved. The test then asks the
        // platform itself through `isNew` before it decides to save again.
        const isUnsure = page.getByText('Conexiunea');
        const next = way === 'change' ? '/profile/overview' : '/login';
        const isDone = () => new URL(page.url()).pathname === next;
        await expect.poll(async () => isDone() || (await isUnsure.isVisible())).toBe(true);
        const isNew = () => credentials.checkPassword(_id, hashPassword('parola nouă'));
        // Save again only if the password hasn't changed: a reset link can't be used twice.
        if (!isDone() && !(await isNew())) {
          await save.click();
          await expect.poll(isDone).toBe(true);
        }
        expect(await isNew()).toBe(true);
      });
    });
  }

  test('the settings page shows the notification preference that the server stored', async ({
    browser,
    platform,
    signIn,
  }) => {
    await loseEachMessage(browser, platform, ['updateMarketingCommunicationOptions'], async (page, cut) => {
      const { _id } = userOf(platform, 'patient');
      // Resets the options for each run, as all runs share one patient. `isStored` relies on this:
      // one option at the start, two once the news option has been added.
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
      // Both outcomes are allowed, but the box must agree with the platform: checked if the option
      // was stored, and unchecked again if nothing was sent.
      await expect(news).toBeChecked({ checked: isStored() });
    });
  });
});

test('clicking a notification opens its question even if the connection breaks', async ({ page, signIn }) => {
  await loseResponse(page, 'currentDoctorCanViewConversation');
  await signIn('doctor');
  await page.goto('/notifications');
  await page.locator('notification-list').getByRole('button').first().click();
  await expect(page).toHaveURL(/conversations/);
});

test('a news item is added only once even if the server’s response is lost', async ({
  page,
  platform,
  signIn,
}) => {
  await loseResponse(page, 'addNews');
  await signIn('admin');
  await page.goto('/control-panel/news');
  await page.getByRole('button', { name: 'Adaugă noutate' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Titlu').fill('Program de vară');
  await dialog.getByRole('button', { name: 'Adaugă', exact: true }).click();
  await expect(dialog).toBeHidden();
  expect(platform.data.news.find(({ title }) => title === 'Program de vară')).toHaveLength(1);
});

test('pages load their data even if the server’s first response is lost', async ({
  browser,
  platform,
  signIn,
}) => {
  const ana = userOf(platform, 'doctor')._id;
  for (const [role, address, method, text] of [
    ['patient', '/doctors/overview', 'getDoctorsListCategoryInfo', 'Cardiologie'],
    ['patient', '/doctors/overview?specialty=Cardiologie', 'getDoctorsByCategory', 'Ana Pădureanu'],
    ['patient', `/doctors/${ana}`, 'getDoctorFeedbacks', 'Testimoniale'],
    ['doctor', '/profile/overview', 'getDoctorNotTransferredFees', /^\d+ lei$/],
    ['admin', '/control-panel/dashboard', 'getCpuLoad', /^\d+%$/],
  ] as const) {
    await test.step(method, async () => {
      const page = await browser.newPage({ baseURL: platform.rootUrl });
      // Message 3 is the response: messages 0 to 2 are `connect`, `connected` and the request.
      const cut = await cutAt(page, [method], 3);
      // Counting starts before the first connection, so the handshake is included. `left` goes
      // from 3 to 0 over `connect`, `connected` and the request, and the response is then cut.
      cut.begin();
      await signIn(role, page);
      await page.goto(address);
      await expect(page.locator('main').getByText(text).first()).toBeVisible();
      expect(await cut.hasHappened()).toBe(true);
      await page.context().close();
    });
  }
});

/** Relays the page's connections. `silence()` stops all traffic without disconnecting, like a sleeping phone. */
async function relayConnections(
  page: Page,
  { rootUrl }: LocalPlatform,
): Promise<{ silence(): void; end(): void }> {
  const sockets = new Set<Socket>();
  // Works on raw TCP and knows nothing of the messages. Each connection of the page gets its own
  // connection to the platform, and the two are piped into each other.
  const relay = createServer((client) => {
    const server = connect(Number(new URL(rootUrl).port), '127.0.0.1');
    for (const [from, to] of [
      [client, server],
      [server, client],
    ] as const) {
      // Either end that fails or closes takes the other with it. The error handler is needed in
      // any case, because an unhandled socket error would end the test process.
      sockets.add(from.on('error', () => to.destroy()).on('close', () => to.destroy()));
      from.pipe(to);
    }
  });
  await new Promise<void>((resolve) => relay.listen(0, '127.0.0.1', resolve));
  const { port } = relay.address() as AddressInfo;
  await page.addInitScript((own) => {
    // The base class is read before the assignment, so the new class extends the browser's own
    // `WebSocket`. Only the port is replaced: sockets go through the relay, while ordinary
    // requests still reach the platform directly.
    window.WebSocket = class extends WebSocket {
      constructor(address: string | URL) {
        super(Object.assign(new URL(address), { port: own }));
      }
    };
  }, String(port));
  return {
    // `unpipe` stops the forwarding, and `resume` goes on reading and discarding, so that neither
    // side notices a close or a jam. Connections opened afterwards are piped as usual, which lets
    // the page recover.
    silence: () => sockets.forEach((socket) => socket.unpipe().resume()),
    end: () => {
      // `close` only refuses new connections; the open ones have to be destroyed for the server to
      // end.
      relay.close();
      sockets.forEach((socket) => socket.destroy());
    },
  };
}

test('a phone with a dead connection reconnects when it wakes up', async ({ page, platform, signIn }) => {
  const { _id } = userOf(platform, 'patient');
  platform.data.users.update(_id, { marketingCommunicationOptions: ['account'] });
  const relay = await relayConnections(page, platform);
  await signIn('patient');
  await page.goto('/profile/marketing-communication');
  const group = (name: string) => page.getByRole('group', { name }).getByLabel('E-mail');
  await expect(group('Informații utile')).not.toBeChecked();

  relay.silence();
  // Changes the record while the page can't hear of it. The page still knows only `account` when
  // the box is pressed, so the expected list with `account-sms` and `marketing` proves that the
  // old state didn't overwrite the new one.
  platform.data.users.update(_id, {
    emails: [{ address: 'maria.noua@example.org' }],
    marketingCommunicationOptions: ['account', 'account-sms'],
  });
  // Browsers fire this event when a tab is shown again. It gives the page a reason to test its
  // silent connection, which never reported a close.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await group('Informații utile').press('Space');
  await expect(page.getByRole('textbox', { name: 'E-mail' })).toHaveValue('maria.noua@example.org');
  await expect
    .poll(() => platform.data.users.get(_id)!.marketingCommunicationOptions)
    .toEqual(['account', 'account-sms', 'marketing']);
  await expect(page.getByRole('alert')).toHaveCount(0);
  relay.end();
});

test('an offline logout revokes the login token after a reconnect', async ({ page, platform, signIn }) => {
  await signIn('patient');
  await page.goto('/profile/overview');
  await expect(page.getByRole('heading', { name: 'Maria Popa' })).toBeVisible();
  const { token, userId } = await page.evaluate(() => JSON.parse(localStorage.getItem('login')!));
  const isValid = () => !!platform.services.credentials.redeem(token, 'login', userId);
  await platform.stop();
  await page.getByRole('button', { name: 'Logout' }).click();
  await expect(page.getByRole('button', { name: 'Login' })).toBeVisible();
  await expect(page.getByText('Maria')).toHaveCount(0);
  const notice = page.getByText('Se restabilește conexiunea');
  await expect(notice).toBeVisible();
  // The logout couldn't reach the stopped platform, so the token is still valid. This also shows
  // that the later change is caused by the reconnect.
  expect(isValid()).toBe(true);

  await platform.start();
  await expect.poll(isValid).toBe(false);
  await expect(notice).toHaveCount(0);
});

test('after a failed offline click, the login dialog opens in English for English visitors', async ({
  page,
  platform,
}) => {
  const relay = await relayConnections(page, platform);
  // Prevents the dialog's files from being prefetched.
  await page.addInitScript(() => (window.requestIdleCallback = () => 0));
  await page.goto('/doctors/overview?lang=en');
  const login = page.getByRole('button', { name: 'Login' });
  await expect(page.getByLabel('Change language')).toBeVisible();
  relay.silence();
  // The relay silences only the socket; this blocks the files that the dialog needs. With both
  // gone, the first click can't open it.
  await page.route('**/*', (route) => route.abort());
  await login.click();
  await expect(page.getByText('The next page opens')).toBeVisible();
  await page.unroute('**/*');
  await login.click();
  await expect(page.getByRole('dialog').getByPlaceholder('E-mail address')).toBeVisible();
  relay.end();
});

test('if a page’s main script fails to load, the page reloads automatically', async ({ page }) => {
  let isReachable = false;
  // The page's `HEAD` request is taken as its probe for a working network; until then the main
  // script is blocked. Nothing in the test reloads the page, so the button appears only if the
  // page does so itself.
  page.on('request', (request) => (isReachable ||= request.method() === 'HEAD'));
  await page.route(/\/main[-\w]*\.js$/, (route) => (isReachable ? route.continue() : route.abort()));
  await page.goto('/doctors/overview');
  await expect(page.getByRole('button', { name: 'Login' })).toBeVisible();
});

test('an offline logout hides the user’s data in other tabs', async ({ context, page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/profile/overview');
  const other = await context.newPage();
  await other.goto('/control-panel/questions');
  const rows = other.locator('panel-table tbody tr');
  await expect(rows.first()).toBeVisible();
  // With the platform stopped, the logout can reach the other tab only within the browser, through
  // the context that both tabs share.
  await platform.stop();
  await page.getByRole('button', { name: 'Logout' }).click();
  await expect(rows).toHaveCount(0);
  await expect(other.getByText('Verifică conexiunea la internet')).toBeVisible();
  await platform.start();
  await expect(other.getByPlaceholder('Adresă de e-mail')).toBeVisible();
});

test('a user who loses the administrator role has to log in again', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/questions');
  await expect(page.locator('panel-table tbody tr').first()).toBeVisible();
  // Written straight to the data while the page is open: the page has to react to the change
  // without a navigation or a click.
  platform.data.users.update(userOf(platform, 'admin')._id, { roles: ['patient'] });
  await expect(page.getByPlaceholder('Adresă de e-mail')).toBeVisible();
});

/** Simulates a new release by changing the hashes in file names. */
function release(folder: string): void {
  // Matches a name with an eight-character hash before `.js` or `.css`. The extension stays
  // outside the match, so reversing turns `main-abcd1234.js` into `main-4321dcba.js`.
  const builtName = /\b(main|chunk|styles|worker)-([\w-]{8})(?=\.(js|css)\b)/g;
  const renamed = (text: string) =>
    text.replace(builtName, (_, part, hash) => `${part}-${[...hash].reverse().join('')}`);
  // The list is read in full before the first change, so files written under new names aren't
  // renamed again. File contents go through the same replacement, which keeps the references
  // between them intact.
  for (const name of readdirSync(folder).filter((file) => /\.(js|css|html)$/.test(file))) {
    const content = readFileSync(join(folder, name), 'utf8');
    // Deleting has to come before writing: `index.html` keeps its name and would otherwise be
    // removed right after it was written.
    rmSync(join(folder, name));
    writeFileSync(join(folder, renamed(name)), renamed(content));
  }
}

test.describe('In a tab that was opened before the site was updated', () => {
  test.use({
    // Gives each test its own copy of the built client, because `release` renames files in place
    // and would break the other tests that use the shared folder. The copy is deleted once `use`
    // returns, that is, after the test.
    clientFolder: async ({}, use, info) => {
      const own = info.outputPath('client');
      cpSync(process.env.CLIENT_FOLDER ?? 'dist/client', own, { recursive: true });
      await use(own);
      rmSync(own, { recursive: true });
    },
  });

  test('the language can be switched to English', async ({ clientFolder, page }) => {
    await page.goto('/doctors/overview');
    const language = page.getByLabel('Schimbă limba');
    await expect(language).toBeVisible();
    release(clientFolder);
    await language.selectOption('en');
    await expect(page.getByLabel('Change language')).toBeVisible();
  });

  test('a doctor’s page can be opened', async ({ clientFolder, page }) => {
    await page.goto('/doctors/overview?specialty=Cardiologie');
    const doctor = page.locator('doctors-list').getByRole('link', { name: 'Dr. Ana Pădureanu' });
    await expect(doctor).toBeVisible();
    release(clientFolder);
    await doctor.press('Enter');
    await expect(page.getByRole('heading', { name: 'Ana Pădureanu' })).toBeVisible();
  });

  test('the login dialog can be opened', async ({ clientFolder, page }) => {
    // The callback is never run, so work planned for idle time doesn't happen. Otherwise the
    // dialog's code might already be loaded before `release` and the test would prove nothing.
    await page.addInitScript(() => (window.requestIdleCallback = () => 0));
    await page.goto('/doctors/overview');
    await expect(page.getByRole('button', { name: 'Login' })).toBeVisible();
    release(clientFolder);
    await page.getByRole('button', { name: 'Login' }).click();
    await expect(page.getByRole('dialog').getByPlaceholder('Adresă de e-mail')).toBeVisible();
  });

  test('the conversations open after a question was sent', async ({
    clientFolder,
    page,
    platform,
    signIn,
  }) => {
    // Gives the patient enough credits to cover the question, which is why the last button reads
    // `Trimite gratuit`.
    changePatient(platform, { credits: 500 });
    await signIn('patient');
    await page.goto(`/doctors/${doctorId('Cardiologie', 2)}`);
    await button(page, 'Scrie întrebare').click();
    await describePatient(page, 'Febră de două zile');
    await openDialog(page).getByLabel('Explică problema în detaliu').fill('Are 39 de grade.');
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Aplică creditele');
    // Placed right before the last click, so that the files for the conversations have to be
    // requested by names that no longer exist, without losing the question just sent.
    release(clientFolder);
    await clickInDialog(page, 'Trimite gratuit');
    await expect(page).toHaveURL(/\/conversations/);
    await expect(page.getByText('Febră de două zile').first()).toBeVisible();
  });

  for (const [role, end, address, row] of [
    ['patient', 'a logout', '/conversations', '[conversation-preview]'],
    ['doctor', 'a forced logout', '/conversations', '[conversation-preview]'],
    ['admin', 'a logout', '/control-panel/questions', 'panel-table tbody tr'],
  ] as const) {
    test(`the ${role} sees the login page after ${end}`, async ({
      clientFolder,
      context,
      page,
      platform,
      signIn,
    }) => {
      await signIn(role);
      await page.goto('/profile/overview');
      const logout = page.getByRole('button', { name: 'Logout' });
      await expect(logout).toBeVisible();
      const other = await context.newPage();
      await other.goto(address);
      await expect(other.locator(row).first()).toBeVisible();
      release(clientFolder);
      if (end === 'a logout') {
        await logout.click();
        await expect(page.getByPlaceholder('Caută doctori')).toBeVisible();
      } else {
        // Revoking alone leaves the open connections as they are. The restart drops them, and both
        // tabs then have to log in again with a token that is no longer accepted.
        platform.services.credentials.revoke(userOf(platform, role)._id, 'login');
        await platform.stop();
        await platform.start();
        await expect(page.getByPlaceholder('Adresă de e-mail')).toBeVisible();
      }
      // The second tab wasn't touched after the release, yet it has to leave the user's data and
      // load the login page by itself.
      await expect(other.getByPlaceholder('Adresă de e-mail')).toBeVisible();
    });
  }
});
