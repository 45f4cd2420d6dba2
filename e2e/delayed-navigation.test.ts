/*
 * Runs browser tests against a local platform whose data they can also read and change directly,
 * and checks that navigation ends on the right page when the network fails or answers late. One
 * table of scenarios drives a test each: go acts as the user, goOfflineAfter cuts the connection
 * once the call has been answered, and count then reads the platform to prove that the effect
 * happened once. Later tests delay a single call, hold back data while something else happens, or
 * block scripts while a dialog is open. Routes have to be installed before the action they should
 * affect, because Playwright intercepts only sockets and requests that start afterwards.
 */
import type { Page } from '@playwright/test';
import { hashPassword } from '../model/rules/credentials';
import { demoLogins } from '../platform/demo/demo-data';
import { demoId, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { recordPayment } from '../platform/questions/payment';
import {
  button,
  changePatient,
  describePatient,
  holdBack,
  openDialog,
  expect,
  clickInDialog,
  prepareOffline,
  test,
  userOf,
  waitUntilLoaded,
} from './fixtures';

/** Disconnects the page after the response to the request that contains `words`, until `reconnect()` runs. */
async function goOfflineAfter(page: Page, words: string): Promise<{ reconnect(): Promise<void> }> {
  // Shared by all sockets of the page and by the HTTP route below, so one assignment cuts or
  // restores both. callId and awaited, in contrast, start afresh for each socket.
  let isCut = false;
  await page.routeWebSocket('**/websocket', (client) => {
    // While cut, a new socket is closed before it is ever connected to the server, so the page's
    // own attempts to reconnect fail until reconnect() runs.
    if (isCut) return void client.close({ code: 1011 });
    const server = client.connectToServer();
    let callId: string | undefined;
    // The call counts as answered only when both messages have arrived, in either order. Cutting
    // after the first would leave the page with a result but no word that its data is up to date,
    // or the reverse.
    const awaited = new Set(['result', 'updated']);
    client.onMessage((text) => {
      const { msg, id } = JSON.parse(String(text));
      // The quoted words are searched in the whole message, so they may be a method name or a key
      // or value among the parameters. Only the first matching call on a socket is followed, since
      // ??= keeps the earlier id.
      if (msg === 'method' && String(text).includes(`"${words}"`)) callId ??= id;
      server.send(text);
    });
    server.onMessage((text) => {
      if (isCut) return;
      // Forwarding comes before the check, so the page still receives the very message that
      // triggers the cut.
      client.send(text);
      // A result names its call in id, whereas an update lists calls in methods. The default turns
      // the first form into the second: a result with id "7" gives methods ["7"].
      const { msg, id, methods = [id] } = JSON.parse(String(text));
      if (callId && methods.includes(callId)) awaited.delete(msg);
      if (awaited.size) return;
      // Set before the sockets close, so that a socket the page opens in response is already
      // refused.
      isCut = true;
      void client.close({ code: 1011 });
      void server.close();
    });
  });
  // fallback() hands the request to handlers registered earlier, so routes set up by the fixtures
  // keep working while the connection is up.
  await page.route('**/*', (route) => (isCut ? route.abort() : route.fallback()));
  return {
    reconnect: async () => {
      isCut = false;
      await page.unroute('**/*');
    },
  };
}

const TITLE = 'Palpitații după efort';

/**
 * In each entry, method is the text that goOfflineAfter looks for, leadsTo is the address expected
 * at the end, and go finishes with the click that sends the call. count must give 1 afterwards,
 * directly or through a promise. The keys become test names, and one is also used below to look up
 * its scenario.
 */
const scenarios = {
  'after a patient pays for a question with credits, the conversation opens': {
    role: 'patient',
    method: 'createQuestion',
    leadsTo: /\/conversations\/\w+/,
    async go(page: Page, platform: LocalPlatform) {
      changePatient(platform, { credits: 500 });
      await page.goto(`/doctors/${doctorId('Cardiologie', 2)}`);
      await button(page, 'Scrie întrebare').click();
      await describePatient(page, TITLE);
      await openDialog(page).getByLabel('Explică problema în detaliu').fill('De două luni.');
      await clickInDialog(page, 'Continuă');
      await clickInDialog(page, 'Aplică creditele');
      await clickInDialog(page, 'Trimite gratuit');
    },
    count: ({ data }: LocalPlatform) => data.questions.find(({ title }) => title === TITLE).length,
  },
  'after a patient sends details that the doctor requested, the conversation opens': {
    role: 'patient',
    method: 'createQuestion',
    leadsTo: /\/conversations\/\w{17}$/,
    // The address visited here already contains a conversation id followed by "(modal:…)". The $
    // in leadsTo keeps that starting address from matching, so only the conversation without its
    // dialog counts as the destination.
    async go(page: Page, platform: LocalPlatform) {
      const { _id: owner } = userOf(platform, 'patient');
      const { _id } = platform.data.questions.findOne(
        ({ owner: patient, childId, answers }) =>
          patient === owner && !childId && answers?.[0]?.freeClarificationRequired,
      )!;
      await page.goto(`/conversations/${_id}(modal:open-free-clarification-modal)`);
      await openDialog(page).getByLabel('Clarificări').fill('Un puls de 160.');
      await clickInDialog(page, 'Trimite gratuit');
    },
    count: ({ data }: LocalPlatform) =>
      data.questions.find(({ description }) => description === 'Un puls de 160.').length,
  },
  'after a doctor refuses a question, the list of conversations opens': {
    role: 'doctor',
    method: 'rejectQuestion',
    leadsTo: /\/conversations$/,
    async go(page: Page) {
      await page.goto(`/conversations/${demoId('palpitații')}`);
      await button(page, 'Refuză').click();
      await openDialog(page).getByRole('textbox').fill('Nu este specialitatea mea.');
      await clickInDialog(page, /Refuză/);
    },
    // An empty list of assigned doctors means that the refusal took effect, hence 1 for length 0.
    count: ({ data }: LocalPlatform) =>
      data.questions.get(demoId('palpitații'))!.assignedDoctors!.length ? 0 : 1,
  },
  'after a patient pays for a second opinion with credits, the list of conversations opens': {
    role: 'patient',
    method: 'createQuestion',
    leadsTo: /\/conversations$/,
    async go(page: Page, platform: LocalPlatform) {
      changePatient(platform, { credits: 500 });
      await page.goto(`/conversations/${demoId('eczemă')}`);
      await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('pădureanu');
      await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
      await button(page, 'Întreabă încă un doctor').click();
      await clickInDialog(page, 'Aplică creditele');
      await clickInDialog(page, 'Trimite gratuit');
    },
    // Finds copies by their reference to the original question, so a call that was carried out
    // twice would give 2 and fail.
    count: ({ data }: LocalPlatform) =>
      data.questions.find(({ type }) => type?.duplicateQuestionId === demoId('eczemă')).length,
  },
  'after a doctor starts a support chat, the chat opens': {
    role: 'doctor',
    method: 'sendPlatformNotification',
    leadsTo: /\/help\/chat$/,
    async go(page: Page) {
      await page.goto('/help');
      await page.getByRole('button', { name: 'Pornește chat' }).click();
    },
    // Closed chats are ignored, but a chat the doctor already had open would be counted too, so
    // the demo data must not contain one.
    count: (platform: LocalPlatform) =>
      platform.data.chats.find(
        ({ ownerId, ownerClosed }) => !ownerClosed && ownerId === userOf(platform, 'doctor')._id,
      ).length,
  },
  'after a patient saves a new name, the profile page opens': {
    role: 'patient',
    method: 'updatePatientProfile',
    leadsTo: /\/profile\/overview$/,
    async go(page: Page) {
      await page.goto('/profile/edit-patient');
      await page.getByLabel('Nume de familie').fill('Pop');
      await page.getByRole('button', { name: 'Salvează' }).click();
    },
    count: (platform: LocalPlatform) =>
      userOf(platform, 'patient').patientProfile!.lastName === 'Pop' ? 1 : 0,
  },
  'after a patient logs in, the list of conversations opens': {
    role: undefined,
    method: 'password',
    leadsTo: /\/conversations$/,
    async go(page: Page) {
      const { email, password } = demoLogins.find(({ role }) => role === 'patient')!;
      await page.goto('/conversations');
      await page.getByPlaceholder('Adresă de e-mail').fill(email);
      await button(page, 'Continuă').click();
      await page.getByPlaceholder('Parolă').fill(password);
      await button(page, 'Conectează-te').click();
    },
    count: ({ data }: LocalPlatform) => (data.connections.findOne(({ userId }) => userId) ? 1 : 0),
  },
  'after a patient saves a new password, the profile page opens': {
    role: 'patient',
    method: 'changePassword',
    leadsTo: /\/profile\/overview$/,
    async go(page: Page) {
      const { password } = demoLogins.find(({ role }) => role === 'patient')!;
      await page.goto('/profile/change-password');
      await page.getByLabel('Parolă veche').fill(password);
      await page.getByLabel('Parolă nouă').fill('parola nouă');
      await page.getByLabel('Repetă parola').fill('parola nouă');
      await page.getByRole('button', { name: 'Salvează' }).click();
    },
    // checkPassword answers asynchronously, and Number turns true into 1 and false into 0. The
    // hashed text must equal the one typed into both fields above.
    count: (platform: LocalPlatform) =>
      platform.services.credentials
        .checkPassword(userOf(platform, 'patient')._id, hashPassword('parola nouă'))
        .then(Number),
  },
  'after an administrator starts to impersonate a patient, the patient’s profile page opens': {
    role: 'admin',
    method: 'impersonate',
    leadsTo: /\/profile\/overview$/,
    async go(page: Page) {
      await page.goto('/control-panel/users');
      await page.getByRole('button', { name: 'Impersonate user' }).first().click();
      await clickInDialog(page, 'Autentifică-te');
    },
    count: ({ sessions }: LocalPlatform) =>
      [...sessions].filter((session) => session.call().user?.patientProfile).length,
  },
  'after an administrator starts a chat with a doctor, the chat opens': {
    role: 'admin',
    method: 'createChatByAdmin',
    leadsTo: /\/support-chat\/\w{17}/,
    async go(page: Page, platform: LocalPlatform) {
      // Starts from an empty collection, because count includes every chat and expects only the
      // new one.
      platform.data.chats.find().forEach(({ _id }) => platform.data.chats.remove(_id));
      await page.goto('/control-panel/users?role=doctor&activated=true');
      await page.getByRole('button', { name: 'Începe o conversație' }).first().click();
      await clickInDialog(page, 'Începe');
    },
    count: ({ data }: LocalPlatform) => data.chats.find().length,
  },
} as const;

for (const [rule, { role, method, leadsTo, go, count }] of Object.entries(scenarios)) {
  test(`${rule} even if the connection breaks briefly`, async ({ page, platform, signIn }) => {
    if (role) await signIn(role);
    // Must come before go, whose first page load opens the socket that is to be intercepted.
    const connection = await goOfflineAfter(page, method);
    await go(page, platform);
    // Without a connection, prefetched pages open, and other pages show a notice.
    const isDelayed = () => page.getByText('Pagina următoare se deschide').isVisible();
    // Waits until the page has reacted to the outage in one of the two ways. Reconnecting sooner
    // could end the outage before the navigation was even attempted.
    await expect.poll(async () => leadsTo.test(page.url()) || (await isDelayed())).toBe(true);
    await connection.reconnect();
    await expect(page).toHaveURL(leadsTo);
    await expect(openDialog(page)).toHaveCount(0);
    await expect(page.getByText('Eroare', { exact: true })).toHaveCount(0);
    // Polling also awaits the promise that the password scenario returns.
    await expect.poll(() => count(platform)).toBe(1);
  });
}

test('a question that reaches the server late is stored exactly once', async ({ page, platform, signIn }) => {
  let isLate = false;
  await page.routeWebSocket('**/websocket', (client) => {
    const server = client.connectToServer();
    // Keep the connection to the platform open, so that the delayed request can still arrive.
    client.onClose(() => undefined);
    client.onMessage((text) => {
      // After the first createQuestion call, isLate lets everything through, so a repeated call on
      // the next socket is not delayed.
      if (isLate || JSON.parse(String(text)).method !== 'createQuestion') return server.send(text);
      isLate = true;
      setTimeout(() => server.send(text), 4000);
      // A handler on the server side replaces Playwright's automatic forwarding, so answers are no
      // longer passed to the socket that is closed next.
      server.onMessage(() => undefined);
      void client.close({ code: 1011 });
    });
  });
  const { role, leadsTo, go, count } =
    scenarios['after a patient pays for a question with credits, the conversation opens'];
  await signIn(role);
  await go(page, platform);
  await expect(page).toHaveURL(leadsTo);
  // Proves that a call really was delayed, since the other checks would also pass on an
  // undisturbed connection.
  expect(isLate).toBe(true);
  expect(count(platform)).toBe(1);
});

const PENDING = demoId('plată în așteptare');

// Each event could disturb a navigation that has begun but not finished. happen runs between the
// click on the notification and the release of the data for the clicked conversation.
for (const { event, from, happen } of [
  {
    event: 'the user types a search',
    from: '/conversations',
    happen: async (page: Page) => {
      await page.getByPlaceholder('Caută după nume sau subiect').fill('palpitații');
      // Longer than the pause in typing after which a search starts.
      await page.waitForTimeout(1000);
    },
  },
  {
    event: 'the result of a payment arrives',
    from: `/conversations/${PENDING}?orderId=A3`,
    happen: async (page: Page, { backend }: LocalPlatform) => {
      // The question and the order "A3" must match those in the from address, which is the page
      // waiting for this payment.
      recordPayment(backend, PENDING, undefined, 'A3');
      await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();
    },
  },
  {
    event: 'the user clicks “Trimite clarificări” on the previous page',
    from: `/conversations/${demoId('eczemă')}`,
    happen: (page: Page) => button(page, /Trimite clarificări/).click(),
  },
]) {
  test(`a clicked conversation opens without a form although ${event} while it loads`, async ({
    page,
    platform,
    signIn,
  }) => {
    const next = demoId('palpitații');
    const notifications = [{ description: 'Ai primit răspuns', link: `conversations/${next}` }];
    platform.data.users.update(userOf(platform, 'patient')._id, { notifications: { notifications } });
    await signIn('patient');
    const { release } = await holdBack(page, 'latestQuestionId');
    const isConversation = from !== '/conversations';
    // A conversation as starting page needs its own data released, and this runs alongside goto so
    // that neither waits for the other. For the list, the second element is just false, which
    // Promise.all accepts.
    await Promise.all([page.goto(from), isConversation && release('latestQuestionId')]);
    await button(page, /^Notificări/).click();
    await button(page, /Ai primit răspuns/).click();
    await happen(page, platform);
    await release('latestQuestionId', next);
    await expect(page.getByRole('heading', { name: /Palpitații/ })).toBeVisible();
    await waitUntilLoaded(page);
    // A string has to match the entire address, so a remaining "?orderId=A3" or an opened
    // "(modal:…)" part would fail.
    await expect(page).toHaveURL(`/conversations/${next}`);
  });
}

test('a page that was clicked offline opens after all dialogs have closed, unless the user has gone elsewhere', async ({
  page,
  platform,
  signIn,
}) => {
  const questionId = demoId('palpitații');
  const conversation = `/conversations/${questionId}`;
  // Prevents pages from being prefetched.
  await page.addInitScript(() => (window.requestIdleCallback = () => 0));
  await signIn('doctor');
  const whileOffline = await prepareOffline(page);
  // Clicks the help link while its scripts cannot load, then lets goOn act as the user before the
  // connection returns.
  const clickHelpOffline = (title: string, goOn: () => Promise<void>) =>
    whileOffline(async () => {
      await page.route('**/*.js', (route) => route.abort());
      await page.getByRole('link', { name: 'Ajutor' }).first().click();
      await expect(page.getByText('Pagina următoare se deschide').last()).toBeVisible();
      await page.unroute('**/*.js');
      await goOn();
      // The title changes on the platform while the page is offline. Its appearance on the page
      // later shows that the connection is back and data has arrived.
      platform.data.questions.update(questionId, { title });
    });
  await page.goto('/conversations');
  await page.locator(`a[href$="${conversation}"]`).first().click();
  await expect(button(page, 'Refuză')).toBeVisible();

  // First case: the user leaves for another page while help is pending, so returning to the
  // conversation must not lead to help.
  await clickHelpOffline('Tahicardie', () => page.getByRole('link', { name: 'Înapoi' }).click());
  await expect(page.getByText('Tahicardie')).toBeVisible();
  await page.goBack();
  await expect(button(page, 'Refuză')).toBeVisible();
  await waitUntilLoaded(page);
  await expect(page).toHaveURL(conversation);

  const reason = openDialog(page).getByRole('textbox');
  // Second case: the user stays but opens a dialog. The typed reason must survive the
  // reconnection, and help opens only once the dialog is cancelled.
  await clickHelpOffline('Aritmie', async () => {
    await button(page, 'Refuză').click();
    await reason.fill('Nu este specialitatea mea.');
  });
  await expect(page.getByText('Aritmie')).toBeVisible();
  await waitUntilLoaded(page);
  await expect(reason).toHaveValue('Nu este specialitatea mea.');
  await clickInDialog(page, 'Anulează');
  await expect(page).toHaveURL('/help');
});

test('after an update, a clicked page waits until the dialog that opened meanwhile has closed', async ({
  page,
  signIn,
}) => {
  // Prevents pages from being prefetched.
  await page.addInitScript(() => (window.requestIdleCallback = () => 0));
  await signIn('doctor');
  await page.goto(`/conversations/${demoId('palpitații')}`);
  await expect(button(page, 'Refuză')).toBeVisible();
  await waitUntilLoaded(page);
  let removeOldScripts = () => {};
  // The promise runs its callback at once, so removeOldScripts is the real resolver before the
  // route below can use areRemoved.
  const areRemoved = new Promise<void>((resolve) => (removeOldScripts = resolve));
  // Installed only after the conversation has loaded, as it would otherwise hold up that page's
  // own scripts. Requests wait here, which leaves time to open the dialog before they fail with
  // 404.
  await page.route('**/*.js', async (route) => {
    await areRemoved;
    await route.fulfill({ status: 404 });
  });
  await page.getByRole('link', { name: 'Ajutor' }).first().click();
  await button(page, 'Refuză').click();
  const reason = openDialog(page).getByRole('textbox');
  await reason.fill('Nu este specialitatea mea.');
  removeOldScripts();
  await expect(page.getByText('Pagina următoare se deschide')).toBeVisible();
  // A reload would have emptied the field, so the kept text shows that none has happened while the
  // dialog is open.
  await expect(reason).toHaveValue('Nu este specialitatea mea.');
  // After the reload, the page requests the new scripts, which exist.
  page.once('request', () => void page.unroute('**/*.js'));
  await clickInDialog(page, 'Anulează');
  await expect(page).toHaveURL('/help');
  await expect(page.getByRole('heading', { name: 'Ajutor' })).toBeVisible();
});
