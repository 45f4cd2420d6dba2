/*
 * Plays whole conversations between patients and doctors in the browser, from payment through
 * answers and clarifications to consultations and refunds. Many tests keep two pages open, one per
 * user, and expect what one does, or what is written straight to `platform.data`, to reach the
 * other without a reload. Others break the connection or the upload at a chosen moment and check
 * that typed text survives and that nothing is stored twice. Questions are found by their demo
 * names, which `demoId` turns into record ids. Interceptions of calls and sockets are set up
 * before signing in, so that they are in place when the page connects.
 */
import type { Browser, Locator, Page } from '@playwright/test';
import { PlatformError } from '../model/ddp/messages';
import type { Question } from '../model/records/question';
import type { UserRole } from '../model/records/user';
import { FlagTypes } from '../model/tables/feature-flags';
import { demoId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { recordPayment, refundPayment } from '../platform/questions/payment';
import {
  button,
  callsOf,
  changeDoctor,
  prepareOffline,
  expect,
  loseResponse,
  moveCaretToEnd,
  refuseCalls,
  screens,
  test,
  userOf,
} from './fixtures';

const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { name });
/**
 * Takes the first text box of the page, so it fits only where the field in question comes before
 * any other one.
 */
const textBox = (page: Page) => page.getByRole('textbox').first();
/**
 * Accepts a demo name or a whole record. Records are needed for questions that a test has created,
 * because those have no demo name.
 */
const open = (page: Page, question: string | Question) =>
  page.goto(`/conversations/${typeof question === 'string' ? demoId(question) : question._id}`);

const longAnswer =
  'Bună ziua! Bătăile pe care le simțiți sunt extrasistole. La o inimă sănătoasă sunt nevinovate. Reduceți cafeaua, dormiți mai mult și refaceți EKG-ul peste o lună.';

/** Opens a phone-sized page in a new browser context, for a second user. */
const anotherPage = async (browser: Browser, { rootUrl }: LocalPlatform) =>
  (await browser.newContext({ baseURL: rootUrl, viewport: screens.phone })).newPage();

/**
 * Reads the current record on every call. A test that wants to see a later change has to call this
 * again instead of keeping the old result.
 */
const questionOf = ({ data }: LocalPlatform, name: string) => data.questions.get(demoId(name))!;

test('in a low window, the conversation takes at least half of the height', async ({ page, signIn }) => {
  await page.setViewportSize({ width: 844, height: 170 });
  await signIn('doctor');
  await open(page, 'tensiune');
  await button(page, /^Răspuns final/).scrollIntoViewIfNeeded();
  const bars = page.locator('header');
  // Takes the lowest bottom edge of all header bars, since several can be stacked. In a window 170
  // px high, they may reach down to 85 px at most, which leaves the other half to the
  // conversation.
  const coveredHeight = () =>
    bars.evaluateAll((each) => Math.max(...each.map((bar) => bar.getBoundingClientRect().bottom)));
  await expect.poll(coveredHeight).toBeLessThanOrEqual(85);
});

test('an answer appears without reloading the page', async ({ browser, page: patient, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // Choosing the signed-in doctor makes the paid question go to that doctor, who can then accept
  // it below.
  const asked = platform.data.questions.update(demoId('plată în așteptare'), { chosenDoctor: doctorId })!;
  const doctor = await anotherPage(browser, platform);
  await signIn('patient');
  await signIn('doctor', doctor);

  // The card processor may redirect the patient before it reports the payment to the platform.
  await patient.goto(`/conversations/${asked._id}?orderId=A1`);
  await expect(patient.getByText('Așteptăm rezultatul plății')).toBeVisible();
  await expect(button(patient, 'Plătește cu cardul')).toHaveCount(0);
  // Reports the payment on the platform's side. The open page must replace the waiting message by
  // itself and drop the order id from its URL.
  recordPayment(platform.backend, asked._id);
  await expect(patient.getByText('Plata efectuată cu succes!')).toBeVisible();
  await expect(patient.getByText('Așteptăm rezultatul plății')).toHaveCount(0);
  await expect(patient).toHaveURL(`/conversations/${asked._id}`);

  await open(doctor, asked);
  await button(doctor, 'Acceptă').click();
  await expect(button(doctor, /Răspuns final/)).toBeInViewport({ ratio: 1 });
  await button(doctor, /Răspuns final/).click();
  await textBox(doctor).fill('Bună ziua!');
  // The text was never sent, so only the draft kept by the browser can bring it back after this
  // reload.
  await doctor.reload();
  await button(doctor, /Răspuns final/).click();
  await expect(textBox(doctor)).toHaveValue('Bună ziua!');
  await button(doctor, 'Trimite răspuns').click();
  await button(doctor, 'Da, trimite').click();
  await expect(heading(doctor, 'Ai încărcat toate documentele necesare?')).toBeVisible();
  await button(doctor, 'Da, trimite').click();

  await expect(patient.locator('answer-card')).toContainText('Bună ziua!');
  await expect(patient.locator('answer-card')).toContainText('Dr. Ana Pădureanu');
  await expect(button(patient, 'Scrie întrebare suplimentară')).toBeVisible();
  await expect(button(doctor, 'Modifică răspuns')).toBeVisible();
  await expect(textBox(doctor)).toHaveCount(0);
  // The draft is stored under the question's id. It has to be gone after sending, or the old text
  // would appear in a later form.
  expect(await doctor.evaluate((id) => localStorage.getItem(id), asked._id)).toBeNull();

  // The answer counts as read only when the patient uses the page.
  const isRead = () => platform.data.questions.get(asked._id)!.answers![0]!.seen;
  // Must come before the wheel event: the answer is already visible here, and that alone may not
  // mark it as read.
  expect(isRead()).toBeFalsy();
  await patient.mouse.wheel(0, 100);
  await expect.poll(isRead).toBe(true);
  await patient.goto('/conversations');
  await expect(patient.locator('[conversation-preview]').first()).toContainText('Ai primit răspuns');
});

test('patients don’t pay for sending details that the doctor has requested', async ({
  browser,
  page: patient,
  platform,
  signIn,
}) => {
  const doctor = await anotherPage(browser, platform);
  await signIn('patient');
  await signIn('doctor', doctor);
  await open(patient, 'palpitații');
  await open(doctor, 'palpitații');
  await button(doctor, 'Acceptă').click();
  await doctor.locator('#askForClarificationsButton').click();
  await textBox(doctor).fill('Ce arată ceasul?');
  // This first click lacks the required choice between "Da" and "Nu", so it may only produce the
  // message. The same button sends the request once the choice is made.
  await doctor.locator('#acceptQuestionButton').click();
  await expect(doctor.getByText('Vă rugăm să selectați o opțiune.')).toBeVisible();
  await button(doctor, 'Da').click();
  await doctor.locator('#acceptQuestionButton').click();

  await expect(heading(patient, 'Dr. Ana Pădureanu a solicitat clarificări')).toBeVisible();
  // The doctor goes offline before the patient replies. The free reply must still be offered,
  // since the doctor has asked for it.
  changeDoctor(platform, { status: 'red' });
  await patient.setViewportSize(screens.phone);
  // Back at the top, the next check shows that the patient finds the button without scrolling.
  await patient.evaluate(() => scrollTo(0, 0));
  const clarify = button(patient, 'Trimite clarificări (gratuit)');
  await expect(clarify).toBeInViewport({ ratio: 1 });
  await clarify.click();
  const wizard = patient.getByRole('dialog');
  await wizard.getByRole('textbox', { name: 'Clarificări' }).fill('Un puls de 160.');
  await wizard.locator('input[type=file]').setInputFiles('platform/demo/files/ekg.png');
  // Waits for the attached image before sending. Otherwise the clarification could leave without
  // the file that the doctor looks for later.
  await expect(wizard.getByRole('img', { name: /1$/ })).toBeVisible();
  await wizard.getByRole('button', { name: 'Trimite gratuit' }).click();
  await expect(patient.getByText('Clarificarea a fost transmisă!')).toBeVisible();
  await expect(patient.locator('question-answer-pair')).toContainText('Ce arată ceasul?');
  await expect(patient.locator('question-card')).toContainText('Un puls de 160.');

  await open(doctor, 'palpitații');
  await expect(doctor.locator('question-card')).toContainText('Un puls de 160.');
  await expect(doctor.locator('question-card').getByRole('img', { name: 'Fișier 1' })).toBeVisible();
  await textBox(doctor).fill(longAnswer);
  await button(doctor, 'Trimite răspuns').click();
  await button(doctor, 'Da, trimite').click();
  await expect(patient.locator('answer-card')).toContainText(longAnswer);
});

test('if a file wasn’t uploaded, the doctor sees a message above the disabled button', async ({
  page,
  signIn,
}) => {
  await page.setViewportSize(screens.phone);
  let isBroken = true;
  // The handler reads `isBroken` for every request, so changing the variable later is enough to
  // let the retry through without another route.
  await page.route('**/upload/**', (route) => (isBroken ? route.abort() : route.continue()));
  await signIn('doctor');
  await open(page, 'tensiune');
  await button(page, /^Răspuns final/).click();
  await page.locator('input[type=file]').setInputFiles('platform/demo/files/ekg.png');
  const message = page.getByText('Un fișier nu a fost încărcat.');
  // Thirty lines make the text taller than a phone screen, so the message could easily end up out
  // of sight.
  await textBox(page).fill('Luați pastila seara.\n'.repeat(30));
  await expect(message).toBeInViewport();
  await expect(button(page, 'Trimite răspuns')).toBeDisabled();
  isBroken = false;
  await page.getByRole('button', { name: 'Reîncearcă Fișier 1' }).click();
  await expect(message).toHaveCount(0);
  await expect(button(page, 'Trimite răspuns')).toBeEnabled();
});

test('a doctor who asks a question in a final answer sees a warning above the button', async ({
  page,
  signIn,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await signIn('doctor');
  await open(page, 'tensiune');
  await button(page, /^Răspuns final/).click();
  await textBox(page).fill('Luați pastila seara.\n'.repeat(30));
  // Each line has 21 characters with its line break, so position 300 is 6 characters into the
  // fifteenth line (14 × 21 = 294). The question is thus typed in the middle of the text, and must
  // be noticed there too.
  await textBox(page).evaluate((field: HTMLTextAreaElement) => field.setSelectionRange(300, 300));
  await page.keyboard.type('Ce pastile luați?');
  const warning = page.getByText('Se pare că răspunsul tău conține întrebări');
  const top = async (element: Locator) => (await element.boundingBox())!.y;
  // The difference is positive when the button lies below the warning. It is polled because the
  // layout may still be moving after the last key.
  await expect
    .poll(async () => (await top(button(page, 'Trimite răspuns'))) - (await top(warning)))
    .toBeGreaterThan(0);

  // Without the question, the button stays on screen again, and mustn't cover the line that is being typed.
  await page.reload();
  await button(page, /^Răspuns final/).click();
  await expect(warning).toBeVisible();
  await textBox(page).fill('Luați pastila seara.\n'.repeat(30));
  await expect(button(page, 'Trimite răspuns')).toBeInViewport({ ratio: 1 });
  // The scroll padding at the bottom is what keeps the browser from scrolling the caret's line
  // underneath the fixed button. More than 50 px shows that room is really reserved.
  const padding = () =>
    page.evaluate(() => parseFloat(getComputedStyle(document.documentElement).scrollPaddingBottom));
  await expect.poll(padding).toBeGreaterThan(50);
});

test.describe('Sending an answer', () => {
  // Fills in all three parts of a request for clarifications: text, file and choice. It stops
  // before sending, so each test decides how the sending goes wrong. Waiting for the file in the
  // list keeps the upload out of that.
  async function write(page: Page) {
    await open(page, 'tensiune');
    await button(page, /Cere clarificări/).click();
    await textBox(page).fill('Ce pastile ia?');
    await page.locator('input[type=file]').setInputFiles('platform/demo/files/ekg.png');
    await expect(page.getByRole('listitem').filter({ hasText: 'Fișier 1' })).toBeVisible();
    await button(page, 'Nu').click();
  }
  // Checks the same three parts that `write` filled in. Keep the two in step, or a lost part would
  // go unnoticed.
  async function expectAllKept(page: Page) {
    await expect(textBox(page)).toHaveValue('Ce pastile ia?');
    await expect(page.getByRole('listitem').filter({ hasText: 'Fișier 1' })).toBeVisible();
    await expect(button(page, 'Nu')).toHaveAttribute('aria-pressed', 'true');
  }
  const answers = (platform: LocalPlatform) => questionOf(platform, 'tensiune').answers!;

  test('an answer that the platform refuses can be sent again', async ({ page, platform, signIn }) => {
    // Counts down in the condition below. The first answer finds 1 and is refused, the second
    // finds 0 and is passed on. Other calls never reach the decrement, because the method name is
    // compared first.
    let refusals = 1;
    await page.routeWebSocket('**/websocket', (socket) => {
      const server = socket.connectToServer();
      socket.onMessage((text) => {
        const { id, method } = JSON.parse(String(text));
        if (method !== 'answerQuestion' || !refusals--) return server.send(text);
        // Gives the page the reply that a failed call would get. A DDP client takes a call as
        // finished after both `result` and `updated`, so both are sent. The server never hears of
        // the call, which is why no answer is stored.
        socket.send(JSON.stringify({ msg: 'result', id, error: { error: 500 } }));
        socket.send(JSON.stringify({ msg: 'updated', methods: [id] }));
      });
    });
    await signIn('doctor');
    await write(page);
    await page.locator('#acceptQuestionButton').click();
    await expect(page.getByText('Te rugăm să încerci din nou.')).toBeVisible();
    await expectAllKept(page);
    expect(answers(platform)).toEqual([]);

    await page.locator('#acceptQuestionButton').click();
    await expect(page.getByText('Ai solicitat clarificări')).toBeVisible();
    // The array must match in length as well, so this also proves that the second attempt stored a
    // single answer.
    expect(answers(platform)).toMatchObject([
      { answer: 'Ce pastile ia?', freeClarificationRequired: true, files: [{ type: 'image/png' }] },
    ]);
  });

  // `isExecuted` tells whether the server receives the call before the connection breaks, and
  // `isLeft` whether the doctor leaves the page meanwhile. The outcome is the same for all three
  // rows: exactly one stored answer.
  for (const [rule, isExecuted, isLeft] of [
    ['an answer isn’t stored twice if the server’s response is lost', true, false],
    ['an answer isn’t stored twice if the doctor leaves the page while the connection is broken', true, true],
    ['an answer that never reached the server can be sent again', false, false],
  ] as const) {
    test(rule, async ({ page, platform, signIn }) => {
      let isBroken = false;
      let goOn = () => {};
      // The promise runs its callback at once, so `goOn` is already the real resolver when the
      // test calls it. The empty function above only gives the variable a value until then.
      const hasGoneOn = new Promise<void>((resolve) => (goOn = resolve));
      // Runs again for every new connection, while `isBroken` is shared by them. The first answer
      // breaks the first connection; connections opened afterwards see the variable set and take
      // the other branches.
      await page.routeWebSocket('**/websocket', (socket) => {
        const server = socket.connectToServer();
        // On a reconnection, holds back everything the server says until the doctor has left the
        // page. The page therefore can't learn there that its answer was stored. The messages keep
        // their order, because callbacks of one promise run in the order in which they were added.
        if (isBroken && isLeft) server.onMessage((text) => void hasGoneOn.then(() => socket.send(text)));
        socket.onMessage((text) => {
          // Once the connection has been broken, everything passes, including an answer that is
          // sent again. Without the first condition, the repeated answer would break the new
          // connection too.
          if (isBroken || JSON.parse(String(text)).method !== 'answerQuestion') return server.send(text);
          isBroken = true;
          if (isExecuted) server.send(text);
          // Replaces the forwarding of server messages with a function that drops them, so the
          // page gets no result even if the server has executed the call.
          server.onMessage(() => undefined);
          // The short delay leaves time for a forwarded call to be executed before the connection
          // closes.
          setTimeout(() => socket.close(), 200);
        });
      });
      await signIn('doctor');
      await write(page);
      await page.locator('#acceptQuestionButton').click();
      if (isLeft) {
        await page.getByRole('link', { name: 'Înapoi' }).click();
        await expect(page).toHaveURL(/conversations$/);
        // Lets the held messages go only when the list is open. The conversation is opened after
        // that, because its new connection would otherwise wait for them too.
        goOn();
        await open(page, 'tensiune');
        await expect(page.getByText('Ai solicitat clarificări')).toBeVisible();
      } else if (isExecuted) {
        await expect(page.getByText('Ai solicitat clarificări')).toBeVisible();
      } else {
        // The call was lost on the way, so the page has to offer the button again with everything
        // still filled in. The second click goes through, as `isBroken` is already true.
        await expect(page.locator('#acceptQuestionButton')).toBeEnabled();
        await expectAllKept(page);
        await page.locator('#acceptQuestionButton').click();
        await expect(page.getByText('Ai solicitat clarificări')).toBeVisible();
      }
      expect(answers(platform)).toHaveLength(1);
    });
  }
});

test('unsaved text isn’t lost when the server updates the question', async ({
  browser,
  page,
  platform,
  signIn,
}) => {
  const { questions } = platform.data;
  const { _id: doctorId } = userOf(platform, 'doctor');
  // Imitates an update from the server. The new `updatedAt` makes the record differ even when no
  // other field is passed.
  const change = (name: string, more: Partial<Question> = {}) =>
    questions.update(demoId(name), { updatedAt: new Date(), ...more });

  await signIn('patient');
  await open(page, 'palpitații');
  await button(page, 'Editează').click();
  await page.locator('question-edit').getByLabel('Descriere').fill('Am uitat să spun că fumez.');
  // Changes one field that the patient has edited and one that they haven't. The title must follow
  // the server, while the typed description must stay.
  change('palpitații', { title: 'Palpitații', description: 'Altceva' });
  await expect(heading(page, 'Palpitații')).toHaveText('Palpitații');
  await expect(page.getByLabel('Titlu')).toHaveValue('Palpitații');
  await expect(page.locator('question-edit').getByLabel('Descriere')).toHaveValue(
    'Am uitat să spun că fumez.',
  );
  // The second half of the rule: the typed description also outlives the page, and saving it must
  // work afterwards.
  await page.reload();
  await button(page, 'Editează').click();
  await expect(page.locator('question-edit').getByLabel('Descriere')).toHaveValue(
    'Am uitat să spun că fumez.',
  );
  await button(page, 'Salvează').click();
  await expect(page.locator('question-card')).toContainText('Am uitat să spun că fumez.');

  const doctor = await anotherPage(browser, platform);
  await signIn('doctor', doctor);
  await open(doctor, 'extrasistole');
  await button(doctor, 'Modifică răspuns').click();
  await moveCaretToEnd(textBox(doctor));
  await textBox(doctor).pressSequentially(' Încă ceva.');
  const answered = questionOf(platform, 'extrasistole').answers![0]!;
  // The answer's text stays the same, but the record is a new one. The form may not start over
  // from it and lose the added words.
  change('extrasistole', { answers: [{ ...answered, seen: false }] });
  await expect(textBox(doctor)).toHaveValue(`${answered.answer} Încă ceva.`);

  // Puts the request back to accepted but unanswered, so that the doctor sees the form for
  // proposing times.
  change('consultație la distanță', {
    answers: [],
    acceptedBy: doctorId,
    assignedDoctors: [{ doctorId, assignedAt: new Date() }],
  });
  await open(doctor, 'consultație la distanță');
  const hour = doctor.getByRole('listitem', { name: 'Intervalul 1' }).getByLabel('oră');
  await hour.selectOption('10');
  await button(doctor, 'Adaugă interval de timp').click();
  change('consultație la distanță', { title: 'Schimbat' });
  await expect(heading(doctor, 'Schimbat')).toBeVisible();
  // Two times come with the request and one was just added, which makes three. Losing the addition
  // would show 2, both here and after the reload.
  await expect(doctor.getByRole('listitem', { name: /Intervalul/ })).toHaveCount(3);
  await expect(hour).toHaveValue(/10/);
  await doctor.reload();
  await expect(hour).toHaveValue(/10/);
  await expect(doctor.getByRole('listitem', { name: /Intervalul/ })).toHaveCount(3);
});

test('if a doctor answers while the patient is editing the question, the typed text isn’t lost', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('patient');
  await open(page, 'palpitații');
  await button(page, 'Editează').click();
  await page.locator('question-edit').getByLabel('Descriere').fill('Am uitat să spun că fumez.');
  await page.reload();
  // Waits for the loaded page, so that the answer really arrives while the patient is there. The
  // form is closed at this point, and the typed text exists only as a draft.
  await expect(button(page, 'Editează')).toBeVisible();
  const answers = [{ doctorId: userOf(platform, 'doctor')._id, answer: longAnswer, createdAt: new Date() }];
  platform.data.questions.update(demoId('palpitații'), { answers });
  const text = page.locator('unsent-text');
  await expect(text).toContainText('Am uitat să spun că fumez.');
  // In wide windows, the last button is where "Salvează" was, and must not delete the text.
  await expect(text.getByRole('button').last()).toHaveText('Copiază textul');
  await page.reload();
  // After this click, the draft must be deleted for good. The reload that follows would bring back
  // a text that was only hidden.
  await button(page, 'Șterge textul').click();
  await expect(text).toHaveCount(0);
  await page.reload();
  await expect(page.locator('answer-card')).toContainText(longAnswer);
  await expect(text).toHaveCount(0);
});

test('a patient can add a file to a question, unless the file is too large', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('patient');
  const { files } = questionOf(platform, 'palpitații');
  // Gives the question some files to start with, so that the test also covers numbering and
  // keeping them.
  platform.data.questions.update(demoId('consultație video'), { files });
  await open(page, 'consultație video');
  await button(page, 'Editează').click();
  const form = page.locator('question-edit');
  const chooser = form.locator('input[type=file]');
  // The buffer has exactly 20 × 1024² = 20,971,520 bytes. The limit is thus tested at its edge: a
  // file of this very size is already refused.
  await chooser.setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.alloc(20 * 1024 ** 2) });
  const limit = form.getByText('Mărimea imaginilor nu trebuie să depășească 20MB!');
  await expect(limit).toBeVisible();
  // A valid file has to clear the earlier message. Its number continues after the existing ones:
  // with 2 files, it becomes "Fișier 3".
  await chooser.setInputFiles('platform/demo/files/ekg.png');
  await expect(form.getByRole('img', { name: `Fișier ${files!.length + 1}` })).toBeVisible();
  await expect(limit).toHaveCount(0);
  await expect(page.getByText('Fișierul nu poate fi citit!')).toHaveCount(0);
  await button(page, 'Salvează').click();
  await expect(form).toHaveCount(0);
  // The old files must come first and in the same order. Exactly one entry may follow, so the
  // refused file must not have left a trace.
  expect(questionOf(platform, 'consultație video').files).toEqual([...files!, expect.anything()]);
});

test('a doctor sees changes to a question while writing the answer', async ({ page, platform, signIn }) => {
  const { questions } = platform.data;
  const { _id: doctorId } = userOf(platform, 'doctor');
  const assignedDoctors = [{ doctorId, assignedAt: new Date() }];
  const [first, last] = ['reflux', 'reflux, întrebare suplimentară'].map(demoId);
  const description = 'Am arsuri după fiecare masă. '.repeat(30);
  // The last question of the thread is made ready for this doctor to answer. The long description
  // makes the page tall enough for the scrolling check further down.
  questions.update(last!, { acceptedBy: doctorId, assignedDoctors, answers: [], description });
  await signIn('doctor');
  await open(page, 'reflux, întrebare suplimentară');
  await expect(page.locator('answer-composer')).toBeVisible();
  // Must wait until the composer is visible, because a change counts from what the doctor has had
  // on screen.
  questions.update(last!, { description: `${description} Iau omeprazol.` });
  const changed = page.locator('question-changes mark');
  await expect(changed).toContainText('Iau omeprazol.');
  const added = page.locator('question-answer-pair').getByRole('button', { name: 'Fișier 1' });
  await expect(added).toHaveCount(0);
  // Changes the earlier question of the thread instead of the open one. The page has to follow
  // both.
  questions.update(first!, { files: [{ uuid: 'a', type: 'image/png', admin: true }] });
  await expect(added).toBeVisible();

  await textBox(page).fill(longAnswer);
  await button(page, 'Trimite răspuns').scrollIntoViewIfNeeded();
  // Even at the send button, far below the question, the doctor must still see that something has
  // changed.
  await expect(changed).toBeInViewport();
  const attached = page.getByRole('listitem').filter({ hasText: 'Fișier 1: analize.pdf' });
  await page.locator('input[type=file]').setInputFiles('platform/demo/files/analize.pdf');
  await expect(page.getByText('S-a încărcat Fișier 1: analize.pdf')).toBeAttached();
  // Leaving the site first means that the next change happens while no page is there to notice it.
  // On return, the page can only find it by comparing with a version that it has kept.
  await page.goto('about:blank');
  questions.update(last!, { description: `${description} Am astm.` });
  await open(page, 'reflux, întrebare suplimentară');
  await expect(textBox(page)).toHaveValue(longAnswer);
  await expect(attached).toBeVisible();
  await expect(changed).toContainText('Am astm.');

  // Joins the whole storage into one text, so the checks don't depend on the key under which the
  // question is kept.
  const stored = () => page.evaluate(() => JSON.stringify(localStorage));
  expect(await stored()).toContain('Am arsuri');
  // A single space counts as empty. With the file removed as well, no draft is left, and the
  // stored copy of the patient's description has to go with it.
  await textBox(page).fill(' ');
  await button(attached, /^Șterge/).click();
  await expect.poll(stored).not.toContain('Am arsuri');
});

test('a link to a practice in an answer is refused and logged', async ({ page, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  const assignedDoctors = [{ doctorId, assignedAt: new Date() }];
  const question = 'reflux, întrebare suplimentară';
  platform.data.questions.update(demoId(question), { acceptedBy: doctorId, assignedDoctors, answers: [] });
  // Starts collecting before the page connects. The array fills as calls are made, so the poll at
  // the end reads the same one again.
  const logged = callsOf(page, 'logEvent');
  await signIn('doctor');
  await open(page, question);
  const link = `${platform.rootUrl}dr/ana.padureanu`;
  await textBox(page).fill(link);
  // Leaves the field, as a doctor would after pasting the link, before the refusal is expected.
  await textBox(page).blur();
  await expect(page.getByText('Nu se poate include link către un cabinet virtual.')).toBeVisible();
  const event = `Doctorul a incercat sa includa link la cabinet virtual in raspuns: ${link}`;
  // Compares only the first argument of each call, and accepts other events before or after this
  // one.
  await expect.poll(() => logged.map(([text]) => text)).toContain(event);
});

test('a doctor’s unsent answer stays visible when the question can no longer be answered', async ({
  page,
  platform,
  signIn,
}) => {
  // Keeps the full record, because the loop removes the question and inserts it again under the
  // same id.
  const before = questionOf(platform, 'tensiune');
  const text = page.locator('unsent-text');
  const takeAway = (change: Partial<Question>) => platform.data.questions.update(before._id, change);
  const giveBack = () => platform.data.questions.insert(before);
  await signIn('doctor');
  await open(page, 'tensiune');
  await button(page, /Răspuns final/).click();
  await textBox(page).fill(longAnswer);

  const assignedDoctors = [...before.assignedDoctors!, { doctorId: 'colleague' }];
  // Three ways in which a question can slip away from the doctor, each with the heading that
  // explains it. The record is restored in full between them, so they don't add up.
  const ways: [Partial<Question>, string][] = [
    [{ acceptedBy: 'colleague', assignedDoctors }, 'Un alt doctor a preluat această întrebare'],
    [{ noAnswerNeeded: true }, 'Întrebarea nu mai așteaptă un răspuns'],
    [{ assignedDoctors: [] }, 'Conversația nu mai este valabilă'],
  ];
  for (const [change, reason] of ways) {
    // The form is open with the draft in it whenever this runs. The end of the loop opens it again
    // for the next round.
    takeAway(change);
    await expect(heading(page, reason)).toBeInViewport();
    await expect(text).toContainText(longAnswer);
    await expect(button(page, 'Copiază textul')).toBeInViewport();
    await page.reload();
    await expect(text).toContainText(longAnswer);
    // Goes one step further and deletes the record. The text now has nothing on the platform to
    // hang on to, and must still be shown.
    platform.data.questions.remove(before._id);
    await expect(heading(page, 'Conversația nu mai este valabilă')).toBeVisible();
    await expect(text).toContainText(longAnswer);
    giveBack();
    await button(page, /Răspuns final/).click();
    // With the question back, the draft has to return to the form instead of remaining a loose
    // text.
    await expect(textBox(page)).toHaveValue(longAnswer);
  }
  takeAway({ assignedDoctors: [] });
  await expect(text).toBeVisible();
  await page.getByRole('link', { name: 'Înapoi' }).click();
  await expect(page).toHaveURL('/conversations');
});

test('a patient’s follow-up question doesn’t discard the doctor’s unsent text', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id, acceptedBy, baseId, owner, transactions } = questionOf(platform, 'extrasistole');
  // The follow-up belongs to the same thread, patient and payment, and goes to the doctor who
  // accepted the first question.
  const thread = { baseId, owner, transactions, assignedDoctors: [{ doctorId: acceptedBy! }] };
  await signIn('doctor');
  await open(page, 'extrasistole');
  await button(page, 'Modifică răspuns').click();
  await moveCaretToEnd(textBox(page));
  await page.keyboard.type(' Și încă ceva.');
  // The new question is inserted before the old one points to it, so `childId` never names a
  // record that doesn't exist.
  platform.data.questions.insert({ ...thread, _id: 'next', index: 1, parentId: _id });
  platform.data.questions.update(_id, { childId: 'next' });
  await expect(page.locator('unsent-text')).toContainText('Și încă ceva.');
  // An answer that has a follow-up is no longer edited here, so the form disappears and its text
  // moves to the block for unsent texts.
  await expect(page.locator('answer-edit')).toHaveCount(0);
  await button(page, 'Șterge textul').click();
  await expect(page.locator('unsent-text')).toHaveCount(0);
});

test('a question counts as taken until the colleague who accepted it is deactivated', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // Picks two other verified doctors. One has accepted the question and a different one has
  // answered before, so the page can't confuse the two roles without failing.
  const [colleague, firstDoctor] = platform.data.users
    .find(({ _id, doctorProfile }) => _id !== doctorId && doctorProfile?.verified)
    .map(({ _id }) => _id);
  platform.data.questions.update(demoId('tensiune'), {
    acceptedBy: colleague,
    assignedDoctors: [{ doctorId }, { doctorId: colleague! }],
    answers: [{ doctorId: firstDoctor!, answer: longAnswer, createdAt: new Date() }],
  });
  await signIn('doctor');
  await open(page, 'tensiune');
  await expect(heading(page, /^Dr\. .* a preluat această întrebare/)).toBeVisible();
  // The third argument selects the colleague; the calls without it in this file are about the
  // signed-in doctor. Deactivation must free the question in the open page.
  changeDoctor(platform, { verified: false }, colleague);
  await expect(heading(page, /a preluat această întrebare/)).toHaveCount(0);
  await expect(button(page, 'Acceptă')).toBeVisible();
});

test('a doctor who receives a question late sees when it was written', async ({ page, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // Sets when the doctor received the question, while the time of writing stays at 14:05 on 4 May.
  // The first call leaves almost two days between them and the second 45 minutes, and only the
  // long gap is worth a note.
  const assign = (assignedAt: string) =>
    platform.data.questions.update(demoId('tensiune'), {
      createdAt: new Date('2024-05-04T14:05+03:00'),
      assignedDoctors: [{ doctorId, assignedAt: new Date(assignedAt) }],
    });
  const written = page.getByText('Întrebare scrisă: 04.05.2024, 14:05');
  assign('2024-05-06T09:00+03:00');
  await signIn('doctor');
  await open(page, 'tensiune');
  await expect(written).toBeVisible();
  assign('2024-05-04T14:50+03:00');
  await expect(written).toHaveCount(0);
});

test('an answer isn’t sent if the patient has edited the question since the doctor’s click', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = questionOf(platform, 'tensiune');
  const edit = (description: string) => platform.data.questions.update(_id, { description });
  const note = page.locator('question-changes > *');
  const whileOffline = await prepareOffline(page);
  await signIn('doctor');
  await open(page, 'tensiune');
  await button(page, /Răspuns final/).click();
  await textBox(page).fill(longAnswer);
  await button(page, 'Trimite răspuns').click();
  // The edit arrives between the click on the send button and the confirmation. The confirmation
  // must then lead the doctor to the change instead of sending an answer to the older text.
  edit('Sunt însărcinată.');
  await expect(note).toContainText('Sunt însărcinată.');
  await button(page, 'Da, trimite').click();
  await expect(note).toBeFocused();
  await expect(note).toBeInViewport();

  await button(page, 'Trimite răspuns').click();
  // This time the page is offline and can't know about the edit when the doctor confirms. The
  // answer is refused only after the connection returns, so the check can't rest on what the page
  // has seen.
  await whileOffline(async () => {
    edit('Sunt alergică la ibuprofen.');
    await button(page, 'Da, trimite').click();
  });
  await expect(page.getByText('Datele s-au schimbat între timp.').first()).toBeVisible();
  await expect(note).toContainText('Sunt alergică la ibuprofen.');
  // The field may be missing as long as nobody has answered, hence the empty array as a fallback.
  expect(questionOf(platform, 'tensiune').answers ?? []).toHaveLength(0);

  // The doctor has now been shown both edits, so the same two clicks send the answer, and exactly
  // one is stored.
  await button(page, 'Trimite răspuns').click();
  await button(page, 'Da, trimite').click();
  await expect(button(page, 'Modifică răspuns')).toBeVisible();
  await expect(note).toContainText('Sunt alergică la ibuprofen.');
  expect(questionOf(platform, 'tensiune').answers).toHaveLength(1);
});

test('a doctor can extend a sent answer, but not change its text', async ({ page, platform, signIn }) => {
  const [answered] = questionOf(platform, 'extrasistole').answers!;
  const sent = answered!.answer!;
  const refusal = page.getByText('Nu se poate modifica răspunsul inițial');
  // The reply to the edit will get lost on the way. The exact text at the end therefore also shows
  // that the extension isn't added twice.
  await loseResponse(page, 'editAnswer');
  await signIn('doctor');
  await open(page, 'extrasistole');
  await button(page, 'Modifică răspuns').click();

  // Nothing has been added yet, so saving is refused at once, without the dialog that asks about
  // notifying the patient.
  await button(page, 'Salvează').click();
  await expect(refusal).toBeInViewport();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Delete at the very end would remove nothing and Backspace would remove a sent character, yet
  // both must explain the rule. Moving the caret then hides the message, which makes the next
  // round a fresh check.
  for (const key of ['Delete', 'Backspace']) {
    await moveCaretToEnd(textBox(page));
    await page.keyboard.press(key);
    await expect(refusal).toBeVisible();
    await textBox(page).press('ArrowLeft');
    await expect(refusal).toBeHidden();
  }
  // The caret still stands one character before the end after the last arrow key, so this letter
  // would land inside the sent text.
  await textBox(page).press('x');
  await expect(refusal).toBeVisible();
  // Selecting everything and cutting is the quickest way to lose the sent text. The field must
  // still hold it in full.
  await textBox(page).press('ControlOrMeta+A');
  await textBox(page).press('ControlOrMeta+X');
  await expect(textBox(page)).toHaveValue(sent);
  await moveCaretToEnd(textBox(page));
  await textBox(page).pressSequentially('\nReveniți peste o lună.');
  await expect(refusal).toBeHidden();
  // Spelling extensions change the text without a `beforeinput` event.
  await textBox(page).evaluate((field: HTMLTextAreaElement) => {
    // Overwrites the first four characters from a script and then reports it only through `input`.
    // The form has to restore the sent beginning and keep the new last line.
    field.setRangeText('Buna', 0, 4);
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  });
  await expect(refusal).toBeVisible();
  await expect(textBox(page)).toHaveValue(`${sent}\nReveniți peste o lună.`);
  await page.locator('input[type=file]').setInputFiles('platform/demo/files/analize.pdf');
  await expect(page.getByRole('listitem').filter({ hasText: 'Fișier 1: analize.pdf' })).toBeVisible();
  await expect(refusal).toBeHidden();

  await button(page, 'Salvează').click();
  // The expected order is the sent text, then the line saved from elsewhere, then the doctor's new
  // line. Both additions survive, and neither is repeated.
  const both = `${sent}\nBeți apă.\nReveniți peste o lună.`;
  // Arrives while the confirmation dialog is open, so the form has to merge the two additions
  // before the doctor confirms.
  platform.data.questions.update(demoId('extrasistole'), {
    answers: [{ ...answered!, answer: `${sent}\nBeți apă.` }],
  });
  await expect(page.locator('answer-edit textarea')).toHaveValue(both);
  await button(page, 'Da, notifică').click();
  await expect(button(page, 'Modifică răspuns')).toBeVisible();
  await expect(page.locator('answer-card')).toContainText('Reveniți peste o lună.');
  const [saved] = questionOf(platform, 'extrasistole').answers!;
  expect(saved).toMatchObject({
    answer: both,
    files: [{ type: 'application/pdf' }],
  });
  const [notification] = userOf(platform, 'patient').notifications!.notifications!;
  expect(notification!.link).toBe(`conversations/${demoId('extrasistole')}`);
});

test('extending an answer offline keeps text that the doctor has added from another device', async ({
  page,
  platform,
  signIn,
}) => {
  const [answered] = questionOf(platform, 'extrasistole').answers!;
  const whileOffline = await prepareOffline(page);
  await signIn('doctor');
  await open(page, 'extrasistole');
  await button(page, 'Modifică răspuns').click();
  await moveCaretToEnd(textBox(page));
  await textBox(page).pressSequentially('\nReveniți peste o lună.');
  await button(page, 'Salvează').click();
  // Unlike in the test above, the page can't see the other addition before the doctor confirms.
  // The two texts can meet only when the connection is back.
  await whileOffline(async () => {
    await button(page, 'Da, notifică').click();
    platform.data.questions.update(demoId('extrasistole'), {
      answers: [{ ...answered!, answer: `${answered!.answer}\nBeți apă.` }],
    });
  });
  await expect(button(page, 'Modifică răspuns')).toBeVisible();
  const [saved] = questionOf(platform, 'extrasistole').answers!;
  expect(saved!.answer).toBe(`${answered!.answer}\nBeți apă.\nReveniți peste o lună.`);
});

test('a doctor can refuse a question with a reason', async ({ browser, page, platform, signIn }) => {
  const { _id } = platform.data.questions.findOne(({ title }) => title === 'Palpitații de o săptămână')!;
  const refused = await browser.newPage();
  await signIn('doctor', refused);
  await refuseCalls(refused, 'rejectQuestion');
  // First the page whose call is refused, then the working one. The order matters, because a
  // successful refusal takes the question away from the doctor.
  for (const screen of [refused, page]) {
    if (screen === page) await signIn('doctor');
    await screen.goto(`${platform.rootUrl}conversations/${_id}`);
    await screen.getByRole('button', { name: 'Refuză' }).click();
    const dialog = screen.getByRole('dialog', { name: 'Ești sigur că vrei să refuzi întrebarea?' });
    const confirm = dialog.getByRole('button', { name: 'Refuză' });
    await expect(confirm).toBeDisabled();
    await dialog.getByLabel('Motivul refuzului').fill('E pentru un neurolog.');
    await confirm.click();
    // Only the failed attempt stays in the dialog, and it must keep the typed reason for another
    // try.
    if (screen === page) continue;
    await expect(screen.getByText('Întrebarea nu a putut fi refuzată').first()).toBeVisible();
    await expect(dialog.getByLabel('Motivul refuzului')).toHaveValue('E pentru un neurolog.');
  }
  await expect(page).toHaveURL('/conversations');
  await expect(page.getByText('Conversația nu mai este valabilă')).toHaveCount(0);
  const cards = page.locator('[conversation-preview]');
  // Waits until the list has cards. An empty list that is still loading would otherwise pass the
  // next check without proving anything.
  await expect(cards).not.toHaveCount(0);
  await expect(cards.filter({ hasText: 'Palpitații de o săptămână' })).toHaveCount(0);
  expect(platform.services.outbox.messages[0]!.text).toContain('E pentru un neurolog.');
  expect(platform.data.questions.get(_id)!.assignedDoctors).toEqual([]);
});

test('a patient can confirm a proposed consultation time', async ({ browser, page, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // Undoes any earlier acceptance and answer, so the doctor goes through the steps from the start.
  platform.data.questions.update(demoId('consultație la distanță'), {
    answers: [],
    acceptedBy: undefined,
    assignedDoctors: [{ doctorId, assignedAt: new Date() }],
  });
  const doctor = await anotherPage(browser, platform);
  await signIn('doctor', doctor);
  await open(doctor, 'consultație la distanță');
  await button(doctor, 'Acceptă').click();
  await button(doctor, 'Adaugă interval de timp').click();
  // The third time was added but left empty. Proposing must stop there and put the focus on the
  // first missing field.
  await button(doctor, /Propune intervalele/).click();
  const incomplete = doctor.getByRole('listitem', { name: 'Intervalul 3' });
  await expect(incomplete.getByLabel('dată')).toBeFocused();
  await expect(incomplete).toContainText('Alege data, ora și minutul.');
  // The last delete button belongs to the empty third time, so the two that came with the request
  // remain.
  await button(doctor, 'Șterge').last().click();
  await button(doctor, /Propune intervalele/).click();
  await button(doctor, 'Propune intervale').click();
  await expect(doctor.getByText('Date de programare propuse de tine')).toBeVisible();
  const [proposal] = questionOf(platform, 'consultație la distanță').answers!;
  // Both stored times still carry the mark that the patient suggested them, because the doctor
  // passed them on unchanged.
  expect(proposal!.remoteConsultation!.consultationDates).toMatchObject([
    { isFromPatient: true },
    { isFromPatient: true },
  ]);

  await signIn('patient');
  await open(page, 'consultație la distanță');
  await page
    .getByRole('group', { name: 'Alege unul dintre intervalele' })
    .getByRole('button')
    .first()
    .click();
  await button(page, 'Confirmă consultația').click();
  await button(page, 'Confirmă').click();
  // The message must also receive the focus, so keyboard and screen reader users land on it after
  // the dialog has closed.
  await expect(page.locator('p:focus')).toHaveText('Consultația ta a fost confirmată!');
  await expect(doctor.getByText('Consultația a fost confirmată de către pacient!')).toBeVisible();
  await page.context().grantPermissions(['camera', 'microphone']);
  // Starts to wait before the click, since the new window could open before a later call begins to
  // listen. The promise is awaited only afterwards.
  const call = page.waitForEvent('popup');
  await page.getByRole('link', { name: 'click aici' }).click();
  await expect((await call).locator('iframe')).toBeVisible();

  await doctor.reload();
  await expect(doctor.getByRole('link', { name: 'click aici' })).toBeInViewport({ ratio: 1 });
  // Measures the lower edge within the window. The first detail has to end below the conversation
  // header, or the header would cover it after the reload.
  const bottomOf = (selector: string) =>
    doctor.locator(selector).evaluate((element) => element.getBoundingClientRect().bottom);
  expect(await bottomOf('consultation-details dd >> nth=0')).toBeGreaterThan(
    await bottomOf('conversation-header'),
  );

  await button(doctor, 'Propune alte ore').click();
  await expect(doctor.getByRole('listitem', { name: 'Intervalul 1' }).getByLabel('dată')).toBeFocused();
  await expect(doctor.getByRole('listitem', { name: /Intervalul/ })).toHaveCount(1);
  // The form can be sent as it stands, so its single time is already filled in when the doctor
  // asks for other hours.
  await button(doctor, /Propune intervalele/).click();
  await button(doctor, 'Propune intervale').click();
  await expect(button(doctor, 'Propune alte ore')).toBeVisible();
  // A locator is looked up anew at each use, so this one follows every later proposal.
  const times = page.getByRole('group', { name: 'Alege unul dintre intervalele' }).getByRole('button');
  await expect(times).toHaveCount(1);
  const reminder = page.getByText('Ora nu este rezervată până nu o confirmi.');
  // Before a time is picked, there is nothing to remind the patient of. The reminder may appear
  // only between choosing and confirming.
  await expect(reminder).toHaveCount(0);
  await times.click();
  await expect(button(page, 'Confirmă consultația')).toBeEnabled();
  await expect(reminder).toBeVisible();

  await button(doctor, 'Propune alte ore').click();
  await doctor.getByRole('listitem', { name: 'Intervalul 1' }).getByLabel('minut').selectOption('55');
  await button(doctor, /Propune intervalele/).click();
  await button(doctor, 'Propune intervale').click();
  await expect(times).toContainText(':55');
  // The patient had chosen a time that is no longer proposed. The choice must be dropped, or they
  // would confirm an hour that the doctor has withdrawn.
  await expect(button(page, 'Confirmă consultația')).toBeDisabled();

  const request = questionOf(platform, 'consultație la distanță');
  const [proposed] = request.answers!;
  const [finalConsultationDate] = proposed!.remoteConsultation!.consultationDates!;
  // Gives the doctor a confirmed consultation with somebody else at exactly the proposed time. It
  // belongs to another owner, so the clash comes to light only when the patient confirms.
  platform.data.questions.insert({
    ...request,
    _id: 'another',
    baseId: 'another',
    owner: 'somebody',
    answers: [{ doctorId, remoteConsultation: { finalConsultationDate } }],
  });
  await times.click();
  await button(page, 'Confirmă consultația').click();
  await button(page, 'Confirmă').click();
  const refusal = page.getByText('Doctorul are deja o consultație la această oră.');
  await expect(refusal).toBeVisible();
  // A doctor who is no longer verified can't hold the consultation, so the times vanish. Verifying
  // the doctor again brings the page back for the next check.
  changeDoctor(platform, { verified: false });
  await expect(page.getByText('Doctorul nu poate ține consultația.')).toBeVisible();
  await expect(times).toHaveCount(0);
  changeDoctor(platform, { verified: true });
  // Moves the only proposed time into the past. The earlier refusal no longer fits and must go,
  // and the doctor learns that no time can be chosen.
  const consultationDates = [{ ...finalConsultationDate!, date: '01.01.2024' }];
  platform.data.questions.update(request._id, {
    answers: [{ ...proposed!, remoteConsultation: { consultationDates } }],
  });
  await expect(refusal).toHaveCount(0);
  await expect(doctor.getByText('Niciuna dintre ore nu mai poate fi aleasă.')).toBeVisible();

  // Reads the question again, because the record fetched above is older than the latest proposal.
  refundPayment(platform.backend, questionOf(platform, 'consultație la distanță'));
  for (const reader of [page, doctor]) {
    await expect(reader.getByText('Consultația nu mai are loc.')).toBeVisible();
  }
  await expect(button(page, 'Returnare')).toBeVisible();
  await expect(doctor.getByText('Plată returnată')).toBeVisible();
  await expect(doctor.locator('question-card')).toContainText('Onorariu 0 lei');
});

test('patients and doctors can’t open others’ conversations', async ({ browser, page, platform, signIn }) => {
  await signIn('patient');
  await open(page, 'tensiune');
  // The conversation belongs to somebody else. The patient is sent away and told which account is
  // in use, as the link may be meant for another one.
  await expect(page).toHaveURL('/doctors/overview');
  const account = (role: UserRole) => userOf(platform, role).emails![0]!.address;
  await expect(page.getByRole('status').filter({ hasText: 'Linkul este pentru alt cont' })).toContainText(
    account('patient'),
  );
  // The link names the first question of a thread. For its owner, it has to lead to the
  // conversation at its latest question, with the two earlier ones above it.
  await page.goto(`/questions-and-answers/${demoId('reflux')}/arsuri`);
  await expect(page).toHaveURL(`/conversations/${demoId('reflux, întrebare suplimentară')}`);
  await expect(page.locator('question-answer-pair')).toHaveCount(2);
  await expect
    .poll(() => questionOf(platform, 'reflux, întrebare suplimentară').answers![0]!.seen)
    .toBe(true);

  const doctor = await anotherPage(browser, platform);
  await signIn('doctor', doctor);
  await open(doctor, 'eczemă');
  await expect(doctor).toHaveURL('/conversations');
  await expect(doctor.getByText('Conversația nu mai este valabilă')).toBeVisible();
  await expect(doctor.getByText(`acum ești în contul ${account('doctor')}`)).toBeVisible();

  await open(doctor, 'palpitații');
  // Opening the question is enough to record that one doctor has seen it. This must happen before
  // the refusal below.
  await expect.poll(() => questionOf(platform, 'palpitații').seenByDoctorsArray).toHaveLength(1);
  await button(doctor, 'Refuză').click();
  await doctor.getByRole('dialog').getByRole('textbox').fill('Nu este specialitatea mea.');
  await doctor.getByRole('dialog').getByRole('button', { name: 'Refuză' }).click();
  await expect(doctor).toHaveURL(/\/conversations(\?|$)/);
  // The doctor gave the question up on purpose, so the message about a lost conversation would be
  // wrong here.
  await expect(doctor.getByText('Conversația nu mai este valabilă')).toHaveCount(0);

  await open(doctor, 'tensiune');
  await expect(heading(doctor, 'Alege o opțiune pentru răspuns')).toBeVisible();
  // Here the assignment is withdrawn from outside while the page is open, and now the same message
  // has to appear.
  platform.data.questions.update(demoId('tensiune'), { assignedDoctors: [] });
  await expect(doctor.getByText('Conversația nu mai este valabilă')).toBeVisible();
});

test('a conversation shows the reader’s own texts on the right', async ({ browser, platform, signIn }) => {
  const { owner, answers } = questionOf(platform, 'reflux, întrebare suplimentară');
  // Each row gives a reader and the expected class of the question's and the answer's bubble. The
  // sides swap between patient and doctor. An administrator has written neither text, so both
  // classes are empty.
  for (const [reader, question, answer] of [
    [platform.data.users.get(owner)!, 'right-bubble', 'left-bubble'],
    [platform.data.users.get(answers![0]!.doctorId)!, 'left-bubble', 'right-bubble'],
    ['admin', '', ''],
  ] as const) {
    const page = await anotherPage(browser, platform);
    await signIn(reader, page);
    await open(page, 'reflux, întrebare suplimentară');
    await expect(page.locator('question-card chat-bubble')).toHaveClass(question);
    await expect(page.locator('answer-card chat-bubble')).toHaveClass(answer);
  }
});

test('a colleague’s answers aren’t shown as the doctor’s own', async ({ page, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  const { _id, answers } = questionOf(platform, 'reflux, clarificare');
  const feedback = { approved: true, thumbsUpOrDown: 'up', userFeedbackText: 'Mulțumesc mult!' } as const;
  platform.data.questions.update(_id, { answers: [{ ...answers![0]!, feedback }] });
  // The last question goes to the signed-in doctor, while the one before it keeps a colleague's
  // answer and its approved feedback.
  platform.data.questions.update(demoId('reflux, întrebare suplimentară'), {
    answers: [],
    assignedDoctors: [{ doctorId, assignedAt: new Date() }],
  });
  await signIn('doctor');
  await open(page, 'reflux, întrebare suplimentară');
  // The name in front of the answer marks it as someone else's. The wording for the doctor's own
  // request, checked below, must not appear.
  await expect(page.locator('question-answer-pair answer-bubble').last()).toContainText('Dr. ');
  await expect(page.getByText('Mulțumesc mult!')).toBeVisible();
  await expect(page.getByText('Ai solicitat clarificări')).toHaveCount(0);
  await expect(page.getByRole('checkbox')).toHaveCount(0);
});

test('HTML in questions and answers is shown as plain text', async ({ browser, page, platform, signIn }) => {
  // Treated as markup, this would insert an image whose failed loading changes the title. Treated
  // as a template, it would show 2, and a decoded entity would lose its "amp;". The two kinds of
  // quotes test attributes.
  const hostile = '<img src=x onerror="document.title=\'gotcha\'"><b>{{1+1}}</b> &amp; "\'';
  const question = questionOf(platform, 'extrasistole');
  platform.data.questions.update(question._id, {
    title: hostile,
    description: hostile,
    patientDetails: { nickname: hostile, city: hostile },
    answers: [
      {
        ...question.answers![0]!,
        answer: hostile,
        feedback: { approved: true, thumbsUpOrDown: 'up', userFeedbackText: hostile, nickname: hostile },
      },
    ],
  });
  const doctor = await anotherPage(browser, platform);
  await signIn('patient');
  await signIn('doctor', doctor);
  for (const [reader, count] of [
    [page, 5],
    [doctor, 7],
  ] as const) {
    await open(reader, 'extrasistole');
    await expect(reader.locator('answer-card')).toContainText(hostile);
    await expect(heading(reader, hostile)).toBeVisible();
    // The patient's page must show the text at least 4 times and the doctor's at least 6. A lower
    // count would mean that some place has dropped or altered it.
    expect(await reader.getByText(hostile).count()).toBeGreaterThanOrEqual(count - 1);
    await expect(reader.locator('img[src=x]')).toHaveCount(0);
    // The title is checked last and in full, which would also reveal a script that has replaced
    // it.
    await expect(reader).toHaveTitle(`${hostile} | Kelvora`);
  }
});

test('a question shows why its payment failed until a payment succeeds', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  const asked = platform.data.questions.update(demoId('plată eșuată'), { chosenDoctor: doctorId })!;
  await signIn('patient');
  // The order id makes the page look up this payment and show the reason for its failure.
  await page.goto(`/conversations/${asked._id}?orderId=A2`);
  await expect(page.getByText('Eroare la plată: Fonduri insuficiente.')).toBeVisible();
  await expect(page.getByText('Plata nu a fost efectuată')).toBeVisible();

  const { fetchFlagState } = platform.methods;
  // Makes the question whether payments are switched on fail. The page must then ask for another
  // try, and not go on to pay. The original method is put back right after.
  platform.methods['fetchFlagState'] = () => {
    throw new PlatformError(500);
  };
  await button(page, 'Plătește cu cardul').click();
  await expect(page.getByText('Te rugăm să încerci din nou')).toBeVisible();
  platform.methods['fetchFlagState'] = fetchFlagState!;

  const payments = platform.data.flags.findOne(({ label }) => label === FlagTypes.PAYMENT.label)!;
  // Now the question is answered, but with no. This leads to a different message from the failure
  // above.
  platform.data.flags.update(payments._id, { active: false });
  await button(page, 'Plătește cu cardul').click();
  await expect(heading(page, 'Momentan nu putem să procesăm plati!')).toBeVisible();
  platform.data.flags.update(payments._id, { active: true });

  await button(page, 'Plătește cu cardul').click();
  await button(page, 'Refuză plata').click();
  await expect(page.getByText('Eroare la plată: Tranzacția a fost respinsă')).toBeVisible();
  // A second tab of the same context shares the patient's session and the browser's storage. It is
  // opened while no payment is pending, so its button is still enabled.
  const tab = await page.context().newPage();
  await tab.goto(`/conversations/${asked._id}`);
  await expect(button(tab, 'Plătește cu cardul')).toBeEnabled();
  await button(page, 'Plătește cu cardul').click();
  // Makes sure that the payment page has loaded. Going back too early would leave from the wrong
  // page.
  await expect(button(page, 'Aprobă plata')).toBeVisible();
  // Going back decides nothing about the new payment, so the page shows the last known refusal
  // again and lets the patient retry.
  await page.goBack();
  await expect(page.getByText('Eroare la plată: Tranzacția a fost respinsă')).toBeVisible();
  await button(page, 'Plătește cu cardul').click();
  await button(page, 'Lasă plata în așteptare').click();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  // The tab has been open since before the pending payment began. Its click has to find that out
  // instead of starting a second payment.
  await button(tab, 'Plătește cu cardul').click();
  await expect(heading(tab, 'Așteptăm rezultatul plății')).toBeVisible();
  await expect(button(tab, 'Plătește cu cardul')).toHaveCount(0);
  await tab.goto('/conversations');
  await expect(tab.getByText('Așteptăm rezultatul plății')).toBeVisible();
  await tab.close();
  // Takes the order id from the page's URL, where it still stands while the result is awaited, so
  // the report concerns the pending payment and not the refused one.
  recordPayment(platform.backend, asked._id, undefined, new URL(page.url()).searchParams.get('orderId')!);
  await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();
  await expect(page.getByText('Eroare la plată')).toHaveCount(0);
  expect(questionOf(platform, 'plată eșuată').assignedDoctors).toMatchObject([{ doctorId }]);
});

test('a repeated payment is awaited even if it has the order id of the refused one', async ({
  page,
  platform,
  signIn,
}) => {
  const { cardProcessor } = platform.backend;
  // Bound to its object, because the wrapper below calls it as a plain function and `this` would
  // be lost.
  const begin = cardProcessor.begin.bind(cardProcessor);
  cardProcessor.begin = (...order) => {
    const form = begin(...order);
    // Gives every order the same id, so the second payment can't be told from the refused one by
    // its id alone.
    cardProcessor.order(form.data)!._id = 'SAME';
    return form;
  };
  const pay = button(page, 'Plătește cu cardul');
  const asked = demoId('plată eșuată');
  platform.data.questions.update(asked, { chosenDoctor: userOf(platform, 'doctor')._id });
  await signIn('patient');
  await page.goto(`/conversations/${asked}`);
  await pay.click();
  await button(page, 'Refuză plata').click();
  await expect(page.getByText('Plata nu a fost efectuată')).toBeVisible();
  await page.reload();
  await pay.click();
  await expect(button(page, 'Aprobă plata')).toBeVisible();
  await page.goBack();
  const refusal = page.getByText('Eroare la plată: Tranzacția a fost respinsă');
  await expect(refusal).toBeVisible();
  // The second step back opens the first payment, which redirects to the conversation with its order id. Check the
  // response, because the client soon removes the order id from the URL.
  expect((await page.goBack())!.url()).toContain('orderId=SAME');
  await expect(refusal).toBeVisible();
  // From here on, a payment with the id of a refused one is pending. The old refusal may not be
  // taken for its result.
  await pay.click();
  await button(page, 'Lasă plata în așteptare').click();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  recordPayment(platform.backend, asked, undefined, 'SAME');
  await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();
});

test('a patient can’t pay again on another device while a payment is pending', async ({
  browser,
  page,
  platform,
  signIn,
}) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  const { _id } = platform.data.questions.update(demoId('plată eșuată'), { chosenDoctor: doctorId })!;
  const phone = await anotherPage(browser, platform);
  for (const device of [page, phone]) {
    await signIn('patient', device);
    await device.goto(`/conversations/${_id}`);
    await button(device, 'Plătește cu cardul').click();
    // Only the first device reaches the payment page. The second one presses the same button and
    // must get the waiting message at once.
    if (device === page) await button(page, 'Lasă plata în așteptare').click();
    await expect(device.getByText('Așteptăm rezultatul plății')).toBeVisible();
  }
  await expect(button(phone, 'Plătește cu cardul')).toBeVisible();
  recordPayment(platform.backend, _id);
  await expect(button(phone, 'Plătește cu cardul')).toHaveCount(0);
});

test('a doctor can see the images sent for a second opinion', async ({ browser, page, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // A doctor who was chosen but didn't answer can still give a second opinion.
  const before = platform.data.questions.update(demoId('eczemă'), { chosenDoctor: doctorId })!;
  await signIn('patient');
  await open(page, 'eczemă');
  await expect(button(page, 'Întreabă încă un doctor')).toBeDisabled();
  const doctors = page.getByRole('combobox', { name: 'Caută doctor / specialitate' });
  await doctors.click();
  await expect(page.getByRole('option').first()).toBeInViewport({ ratio: 1 });
  await doctors.fill('pădureanu');
  const found = page.getByRole('option', { name: /Ana Pădureanu/ });
  await expect(found).toBeInViewport({ ratio: 1 });
  await found.click();
  await button(page, 'Întreabă încă un doctor').click();
  const dialog = page.getByRole('dialog');
  await expect(dialog.getByText('Preț total')).toBeVisible();
  const title = dialog.getByLabel('Explică problema pe scurt');
  await title.fill('Pată roșie, a doua opinie');
  const description = dialog.getByLabel('Explică problema în detaliu');
  // Empties the description and types the same text again. This must count as unedited, which the
  // changed description below puts to the test.
  for (const text of ['', before.description!]) await description.fill(text);
  // "Anulează" keeps the edited title for the next time the dialog opens.
  await button(page, 'Anulează').click();
  platform.data.questions.update(before._id, { description: 'Corectat între timp.' });
  await expect(page.getByText('Corectat între timp.')).toBeVisible();
  await button(page, 'Întreabă încă un doctor').click();
  // The edited title is kept, while the description, equal to the original when the dialog closed,
  // follows the question's new text.
  await expect(title).toHaveValue('Pată roșie, a doua opinie');
  await expect(description).toHaveValue('Corectat între timp.');
  await page.keyboard.press('Escape');
  // Restores the original description before the order, both for the copy and for the comparison
  // of the first question.
  platform.data.questions.update(before._id, { description: before.description });
  await button(page, 'Întreabă încă un doctor').click();
  await button(page, 'Plătește').click();
  await button(page, 'Aprobă plata').click();
  await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();
  await expect(heading(page, 'Pată roșie, a doua opinie')).toBeVisible();

  // The second opinion is a question of its own, which names the original in
  // `duplicateQuestionId`. The original must come out unchanged.
  const copy = platform.data.questions.findOne(({ type }) => type?.duplicateQuestionId === before._id)!;
  expect(copy).toMatchObject({ chosenDoctor: doctorId, description: before.description });
  expect(questionOf(platform, 'eczemă')).toEqual(before);
  const doctor = await anotherPage(browser, platform);
  await signIn('doctor', doctor);
  await open(doctor, copy);
  const image = doctor.getByRole('img', { name: 'Fișier 1' });
  // The natural width stays 0 until the image has loaded, so this also fails when the doctor sees
  // an empty frame.
  await expect.poll(() => image.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBeGreaterThan(0);
});

test('a second opinion with a pending payment can’t be ordered again', async ({ page, platform, signIn }) => {
  await signIn('patient');
  // Goes as far as the click that asks for another doctor. The first time, this opens the dialog;
  // the second time, it must lead to the pending payment.
  const ask = async () => {
    await open(page, 'eczemă');
    await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('pădureanu');
    await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
    await button(page, 'Întreabă încă un doctor').click();
  };
  await ask();
  await button(page, 'Plătește').click();
  await button(page, 'Lasă plata în așteptare').click();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  await ask();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  const copies = platform.data.questions.find(({ type }) => type?.duplicateQuestionId === demoId('eczemă'));
  expect(copies).toHaveLength(1);
});

test('a conversation of thirty questions opens at the latest answer, and its notifications lead there again', async ({
  page,
  platform,
  signIn,
}) => {
  const latest = questionOf(platform, 'palpitații');
  const images = ['ekg.png', 'eczema.png', 'radiografie.png'].map((uuid) => ({ uuid, type: 'image/png' }));
  // Builds one thread: indexes 0 to 28 become "Earlier0" to "Earlier28", and 29 becomes "Latest".
  // They share a `baseId`, and only the last one has no `childId`. The images in each question add
  // height that the page has to allow for when it scrolls.
  for (let index = 0; index < 30; index++) {
    platform.data.questions.insert({
      ...latest,
      _id: index === 29 ? 'Latest' : `Earlier${index}`,
      baseId: 'Earlier0',
      index,
      childId: index === 29 ? undefined : 'next',
      files: images,
      answers: [{ doctorId: latest.chosenDoctor!, answer: longAnswer, updatedAt: new Date(), seen: true }],
    });
  }
  await signIn('patient');
  await page.goto('/conversations/Latest');
  // The latest question has its own card, so 30 questions leave 29 pairs above it.
  await expect(page.locator('question-answer-pair')).toHaveCount(29);
  await expect(page.locator('answer-card')).toBeInViewport();

  const notifications = [{ description: 'Ai primit răspuns', link: 'conversations/Latest' }];
  platform.data.users.update(userOf(platform, 'patient')._id, { notifications: { notifications } });
  // Scrolls far up, so that the answer is out of sight before the notification is used.
  await page.mouse.wheel(0, -5000);
  await expect(page.locator('answer-card')).not.toBeInViewport();
  await button(page, /^Notificări/).click();
  // The link leads to the page that is already open. The click must still scroll down to the
  // answer, although the address stays the same.
  await button(page, /Ai primit răspuns/).click();
  await expect(page.locator('answer-card')).toBeInViewport();
});
