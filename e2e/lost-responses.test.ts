/*
 * Checks what happens to a request when the connection breaks around it: it must take effect once,
 * or the user must learn that it wasn't sent or needs checking. Both disconnect helpers route the
 * page's WebSocket and pick out the first request for one server method. `breakAt` follows a
 * timetable, while `disconnectAt` stays down until the test reconnects, which leaves time for a
 * newer change. The tables supply the page actions, and the loops below them register the tests.
 * The helpers must run before the page opens its socket, because routing affects only new ones.
 */
import type { Locator, Page, WebSocketRoute } from '@playwright/test';
import { hashPassword } from '../model/rules/credentials';
import { ContractType } from '../model/tables/contracts';
import { demoLogins } from '../platform/demo/demo-data';
import { demoId, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  button,
  changeDoctor,
  changePatient,
  describePatient,
  openDialog,
  expect,
  clickInDialog,
  test,
  userOf,
} from './fixtures';

interface Break {
  /** The time of each disconnect and reconnect, in milliseconds after the request. */
  gaps: readonly (readonly [number, number])[];
  /** When the platform receives the request, in milliseconds after sending. Undefined if never. */
  taken?: number;
}
/**
 * In the third case, the page is offline from 500 to 510 ms and from 2500 to 13,000 ms. The
 * platform takes the request at 3000 ms, while the page is down for the second time.
 */
const breaks: Record<string, Break> = {
  'the connection breaks before the request arrives, and the user tries again': { gaps: [[0, 10]] },
  'the connection breaks between the request and the response': { gaps: [[50, 60]], taken: 0 },
  'the connection breaks twice within ten seconds': {
    gaps: [
      [500, 510],
      [2500, 13_000],
    ],
    taken: 3000,
  },
  'the connection breaks and the request reaches the server 3 seconds late': { gaps: [[0, 10]], taken: 3000 },
  'the connection breaks and the request reaches the server 8 seconds late': { gaps: [[0, 10]], taken: 8000 },
};

/** Disconnects the page after its first request for this server method, and drops the response. */
async function breakAt(page: Page, method: string, { gaps, taken }: Break): Promise<void> {
  // These variables are shared by all sockets of the page, so a reconnecting socket is refused
  // while the page is down, and a repeated request on a new socket isn't intercepted again.
  let isDown = false;
  let isSent = false;
  const sockets = new Set<WebSocketRoute>();
  const begin = () => {
    isSent = true;
    for (const [from, until] of gaps) {
      setTimeout(() => {
        isDown = true;
        sockets.forEach((socket) => void socket.close({ code: 1011 }));
        sockets.clear();
      }, from);
      setTimeout(() => (isDown = false), until);
    }
  };
  await page.routeWebSocket('**/websocket', (client) => {
    if (isDown) return void client.close({ code: 1011 });
    sockets.add(client);
    const server = client.connectToServer();
    // Keep the connection to the platform open, so that a delayed request can still arrive.
    client.onClose(() => undefined);
    client.onMessage((text) => {
      // Once the first matching request has been caught, everything passes through, including the
      // user's second attempt.
      if (isSent || JSON.parse(String(text)).method !== method) return server.send(text);
      begin();
      // Replaces the forwarding to the page for this socket alone, so the response is lost, while
      // a later socket receives its messages as usual.
      server.onMessage(() => undefined);
      // 0 is a valid delay, hence the comparison with undefined. Without `taken`, the request is
      // dropped.
      if (taken !== undefined) setTimeout(() => server.send(text), taken);
    });
  });
}

const QUESTION = demoId('tensiune');
const TITLE = 'Palpitații după efort';
const passwordOf = (role: string) => demoLogins.find((login) => login.role === role)!.password;

interface Scenario {
  role: 'patient' | 'doctor';
  method: string;
  /** Prepares the page, and returns the function that sends the request. */
  go(page: Page, platform: LocalPlatform): Promise<() => Promise<void>>;
  /**
   * The sign of success: an element that becomes visible, or a pattern for the path that the page
   * moves to.
   */
  done(page: Page): Locator | RegExp;
  /**
   * How many times the request has taken effect according to the platform, which must be 0 before
   * the first attempt.
   */
  count(platform: LocalPlatform): number | Promise<number>;
}
const scenarios: Record<string, Scenario> = {
  'A doctor’s answer': {
    role: 'doctor',
    method: 'answerQuestion',
    async go(page) {
      await page.goto(`/conversations/${QUESTION}`);
      await button(page, /Răspuns final/).click();
      await page.getByRole('textbox').first().fill('Beți apă. '.repeat(60));
      return async () => {
        await button(page, 'Trimite răspuns').click();
        await clickInDialog(page, 'Da, trimite');
      };
    },
    done: (page) => button(page, 'Modifică răspuns'),
    count: ({ data }) => data.questions.get(QUESTION)!.answers?.length ?? 0,
  },
  'A question': {
    role: 'patient',
    method: 'createQuestion',
    async go(page, platform) {
      // Gives the patient credits to apply to the price, so the question can be sent without a
      // payment.
      changePatient(platform, { credits: 500 });
      await page.goto(`/doctors/${doctorId('Cardiologie', 2)}`);
      await button(page, 'Scrie întrebare').click();
      await describePatient(page, TITLE);
      await openDialog(page).getByLabel('Explică problema în detaliu').fill('De două luni.');
      await clickInDialog(page, 'Continuă');
      await clickInDialog(page, 'Aplică creditele');
      return () => clickInDialog(page, 'Trimite gratuit');
    },
    done: () => /\/conversations\/\w+/,
    count: ({ data }) => data.questions.find(({ title }) => title === TITLE).length,
  },
  'A message': {
    role: 'patient',
    method: 'createMessage',
    async go(page) {
      await page.goto('/help/chat');
      // Without `result-lookups.ts`, the client can't find out whether a lost message was stored.
      await page.waitForLoadState('networkidle');
      const field = page.getByPlaceholder('Scrie un mesaj');
      await field.fill(TITLE);
      return () => field.press('Enter');
    },
    // A message that still has the `waiting` class doesn't count as delivered.
    done: (page) => page.getByRole('log').locator('chat-message:not(.waiting)', { hasText: TITLE }),
    count: ({ data }) =>
      data.chats.find().flatMap(({ messages }) => messages!.filter(({ text }) => text === TITLE)).length,
  },
  'A withdrawal of fees': {
    role: 'doctor',
    method: 'cashOutDoctorFee',
    async go(page, platform) {
      const contract = { verified: true, contractType: ContractType.PERSOANA_FIZICA };
      // Starts with an empty list of transfers, so the count after the test is the number of
      // withdrawals made in it.
      changeDoctor(platform, {
        feeTransfers: [],
        documents: { contract },
        activeContractDocument: 'contract',
      });
      await page.goto('/profile/doctor-fees');
      return async () => {
        await button(page, 'Retrage onorariile').click();
        await button(page, 'Confirmați retragerea').click();
      };
    },
    done: (page) => page.getByText('Ați solicitat retragerea onorariilor'),
    count: (platform) => userOf(platform, 'doctor').doctorProfile!.feeTransfers!.length,
  },
  'A password change': {
    role: 'patient',
    method: 'changePassword',
    async go(page) {
      await page.goto('/profile/change-password');
      await page.getByLabel('Parolă veche').fill(passwordOf('patient'));
      await page.getByLabel('Parolă nouă').fill('parola nouă');
      await page.getByLabel('Repetă parola').fill('parola nouă');
      return () => button(page, 'Salvează').click();
    },
    done: () => /\/profile\/overview$/,
    // Turns the check's result into 1 if the new password is valid and 0 if not, to fit the counts
    // of the other scenarios.
    count: (platform) =>
      platform.services.credentials
        .checkPassword(userOf(platform, 'patient')._id, hashPassword('parola nouă'))
        .then(Number),
  },
};

// Five scenarios under five kinds of break make 25 tests.
for (const [what, { role, method, go, done, count }] of Object.entries(scenarios))
  for (const [when, disconnect] of Object.entries(breaks))
    test(`${what} is neither lost nor duplicated if ${when}`, async ({ page, platform, signIn }) => {
      await signIn(role);
      await breakAt(page, method, disconnect);
      const send = await go(page, platform);
      await send();
      const sign = done(page);
      const isDone = () =>
        sign instanceof RegExp ? sign.test(new URL(page.url()).pathname) : sign.isVisible();
      const notSent = page.getByText('nu s-a trimis nimic');
      // Waits for either outcome, because counting earlier could miss a request that's still on
      // its way.
      await expect.poll(async () => (await isDone()) || (await notSent.isVisible())).toBe(true);
      // A request that never arrived must have left no trace, and then the user sends it again.
      // Otherwise the page has to show success by itself, without a second attempt by the user.
      expect(await count(platform)).toBe(disconnect.taken === undefined ? 0 : 1);
      if (disconnect.taken === undefined) await send();
      await expect.poll(isDone).toBe(true);
      expect(await count(platform)).toBe(1);
    });

test('an error appears if deleting a user fails after the dialog was closed', async ({ page, signIn }) => {
  await signIn('admin');
  // Without `taken`, the request never arrives, and the three seconds offline leave time to close
  // the dialog and use the search field first.
  await breakAt(page, 'deleteUser', { gaps: [[0, 3000]] });
  await page.goto('/control-panel/users');
  await button(page, 'Șterge utilizatorul Călin Marin').click();
  await clickInDialog(page, 'Șterge');
  await page.keyboard.press('Escape');
  await page.getByPlaceholder('Caută utilizator ...').fill('Maria');
  await expect(page.getByText('nu s-a trimis nimic')).toBeVisible();
});

/** Drops the first request for this server method, disconnects until `reconnect()`, and collects later requests. */
async function disconnectAt(page: Page, method: string) {
  const calls: unknown[][] = [];
  let isDown = false;
  let isLost = false;
  await page.routeWebSocket('**/websocket', (client) => {
    if (isDown) return void client.close({ code: 1011 });
    const server = client.connectToServer();
    client.onMessage((text) => {
      const { method: called, params } = JSON.parse(String(text));
      if (called !== method) return server.send(text);
      // The lost request itself isn't in `calls`, so an empty list means that the client hasn't
      // repeated it.
      if (isLost) {
        calls.push(params);
        return server.send(text);
      }
      isLost = isDown = true;
      void client.close({ code: 1011 });
    });
  });
  // Hands out `isDown` as a function, because a plain value would stay false after the connection
  // breaks.
  return { calls, isDown: () => isDown, reconnect: () => (isDown = false) };
}

/**
 * `save` sends a change that gets lost, `decide` writes a newer state straight to the platform,
 * and `stored` must still equal `decided` afterwards. For the price, 150 is lost and 200 must
 * stay.
 */
const laterDecisions = {
  'a doctor’s unsent price change doesn’t overwrite a newer price': {
    role: 'doctor',
    method: 'updateDoctorProfile',
    async save(page: Page) {
      await page.goto('/profile/doctor-virtual-practice-settings');
      await page.getByLabel('Prima întrebare').fill('150');
      await button(page, 'Salvează').click();
    },
    decide(platform: LocalPlatform) {
      const { virtualPractice } = userOf(platform, 'doctor').doctorProfile!;
      changeDoctor(platform, { virtualPractice: { ...virtualPractice, basePrice: 200 } });
    },
    stored: (platform: LocalPlatform) => userOf(platform, 'doctor').doctorProfile!.virtualPractice!.basePrice,
    decided: 200,
  },
  'a patient’s unsent edit of a question doesn’t overwrite a newer edit': {
    role: 'patient',
    method: 'editQuestion',
    async save(page: Page) {
      await page.goto(`/conversations/${demoId('palpitații')}`);
      await button(page, 'Editează').click();
      await page.locator('question-edit').getByLabel('Descriere').fill('Iau 5 mg pe zi.');
      await button(page, 'Salvează').click();
    },
    decide: ({ data }: LocalPlatform) =>
      data.questions.update(demoId('palpitații'), { description: 'Iau 50 mg pe zi.' }),
    stored: ({ data }: LocalPlatform) => data.questions.get(demoId('palpitații'))!.description,
    decided: 'Iau 50 mg pe zi.',
  },
  'an administrator’s command to run a scheduled event isn’t sent a second time': {
    role: 'admin',
    method: 'executeEvent',
    async save(page: Page) {
      await page.goto('/control-panel/scheduled-events');
      await button(page, 'Executa eveniment').first().click();
      await clickInDialog(page, 'Execută');
    },
    decide: ({ data }: LocalPlatform) =>
      data.scheduledEvents.find().forEach(({ _id }) => data.scheduledEvents.remove(_id)),
    stored: ({ data }: LocalPlatform) => data.scheduledEvents.find().length,
    decided: 0,
  },
} as const;
for (const [what, { role, method, save, decide, stored, decided }] of Object.entries(laterDecisions))
  test(`after a reconnect, ${what}`, async ({ page, platform, signIn }) => {
    await signIn(role);
    const connection = await disconnectAt(page, method);
    await save(page);
    // The request must be lost before the newer decision is stored, since the test is about an old
    // change meeting a newer one after the reconnect.
    await expect.poll(connection.isDown).toBe(true);
    decide(platform);
    connection.reconnect();
    await expect(page.getByText('Verifică rezultatul înainte să încerci din nou.')).toBeVisible();
    expect(stored(platform)).toBe(decided);
    expect(connection.calls).toEqual([]);
  });

/**
 * `save` makes a change whose request gets lost, and returns the function that takes it back.
 * `isOn` reads from a request's parameters whether it would switch the setting on.
 */
const newerClicks = {
  'a patient’s marketing consent': {
    role: 'patient',
    method: 'updateMarketingCommunicationOptions',
    async save(page: Page) {
      await page.goto('/profile/marketing-communication');
      const news = page.getByRole('group', { name: 'Informații utile' }).getByLabel('E-mail');
      await news.press('Space');
      return () => news.press('Space');
    },
    isOn: ([, consents]: unknown[]) => (consents as string[]).includes('marketing'),
  },
  'a doctor’s prices': {
    role: 'admin',
    method: 'updateDoctorPriceSettings',
    async save(page: Page) {
      await page.goto(`/control-panel/users?role=doctor&activated=true&search=${doctorId('Cardiologie')}`);
      await button(page, 'Doctor profile settings').click();
      await clickInDialog(page, 'Onorarii');
      const overwrite = openDialog(page).getByText('Suprascrie tarife și onorarii');
      await overwrite.click();
      const prices = openDialog(page).locator('price-override input[kvNumber]');
      // `all()` doesn't wait, so the fields have to be complete before the loop fills them.
      await expect(prices).toHaveCount(8);
      for (const price of await prices.all()) await price.fill('70');
      await clickInDialog(page, 'Salvează prețuri suprascrise');
      return () => overwrite.click();
    },
    isOn: ([prices]: unknown[]) => !!prices,
  },
} as const;
for (const [what, { role, method, save, isOn }] of Object.entries(newerClicks))
  test(`a change to ${what} that got lost isn't repeated after a newer change`, async ({
    page,
    platform,
    signIn,
  }) => {
    // Without consent at the start, the first key press switches it on and the second one off.
    platform.data.users.update(userOf(platform, 'patient')._id, { marketingCommunicationOptions: [] });
    await signIn(role);
    const connection = await disconnectAt(page, method);
    const undo = await save(page);
    await expect.poll(connection.isDown).toBe(true);
    await undo();
    connection.reconnect();
    // Only the newer request may arrive. If the lost one were repeated before it, the list would
    // be `[true, false]`.
    await expect.poll(() => connection.calls.map(isOn)).toEqual([false]);
  });
