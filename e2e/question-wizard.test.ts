/*
 * Drives the question form of the site in a real browser, from a doctor's page through the summary
 * and payment steps to the conversation page, and compares what the patient sees with what the
 * platform has stored. The tests share a process with the platform, so they change its records,
 * replace its methods and read its questions directly. Most follow one path: `openWizard` loads
 * the form, `write` fills it in, clicks lead on to the payment, and `asked` finds the stored
 * question by its title. Faults are staged by routes or by wrapped platform methods, which must be
 * in place before the request or connection that they are meant to catch. Drafts kept by the
 * browser link the steps of many tests, so the order of closing, reloading and opening forms
 * matters.
 */
import { readFileSync } from 'node:fs';
import type { Page, WebSocketRoute } from '@playwright/test';
import { PlatformError } from '../model/ddp/messages';
import type { QuestionForm } from '../model/records/question-form';
import { DiscountType, ValueType } from '../model/tables/codes';
import { FlagTypes } from '../model/tables/feature-flags';
import { HOUR } from '../model/tables/durations';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { demoId, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { recordPayment } from '../platform/questions/payment';
import { freeSlots } from '../platform/questions/slots';
import {
  button,
  callsOf,
  changeDoctor,
  changePatient,
  describePatient,
  openDialog as wizard,
  expect,
  clickInDialog,
  delayCalls,
  holdBack,
  loseResponse,
  nextFrame,
  prepareOffline,
  savedFile,
  screens,
  test,
  userOf,
} from './fixtures';

/** A doctor with the default prices. */
const doctor = doctorId('Cardiologie', 2);
/**
 * `write` gives the question this title and `asked` finds it again by the title alone. No other
 * question may use it, or the tests that expect exactly one stored question would count too many.
 */
const TITLE = 'Palpitații după efort';
/**
 * Stays below the 250 characters that the form for interpretations recommends, so that its advice
 * still shows after `write`, and far below the limit of 750, so that nothing is cut off.
 */
const TEXT = 'De două luni am palpitații după ce urc scările. Trec în câteva minute.';
const ecg = 'platform/demo/files/ekg.png';
const skin = 'platform/demo/files/eczema.png';
const radiologist = doctorId('Radiologie și imagistică medicală');
/** A question for which the doctor has requested a clarification with pictures. */
const toClarify = demoId('eczemă');
/**
 * A PDF without pages whose trailer has an `Encrypt` entry, which is what marks a document as
 * encrypted. The `O` and `U` entries must have 32 bytes each, hence two hex digits repeated 32
 * times. There is no cross-reference table, so a reader has to search for the objects itself.
 */
const lockedPdf = Buffer.from(
  `%PDF-1.4
1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj
2 0 obj<</Type/Pages/Kids[]/Count 0>>endobj
3 0 obj<</Filter/Standard/V 1/R 2/P -4/O<${'01'.repeat(32)}>/U<${'02'.repeat(32)}>>>endobj
trailer<</Root 1 0 R/Encrypt 3 0 R/ID[<00><00>]>>
startxref
0
%%EOF`,
);

/**
 * Returns a list and not just the first match, so that a test can also prove that no question, or
 * no second one, was stored. It reads the platform at once without waiting, so the caller must
 * first wait for a sign that the question has arrived, or poll.
 */
const asked = ({ data }: LocalPlatform) => data.questions.find(({ title }) => title === TITLE);

/**
 * Loads the page anew, even if the browser is already there, so whatever the form then contains
 * was restored from storage or sent by the platform. Instead of a doctor's id, `id` can be
 * `interpret-medical-test`, whose page needs another button, passed as `way`.
 */
async function openWizard(page: Page, id = doctor, way = 'Scrie întrebare'): Promise<void> {
  await page.goto(`/doctors/${id}`);
  await button(page, way).click();
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toBeVisible();
}

/**
 * Fills in the patient's details with the title, then the text. The form must be open already. The
 * video consultation labels the text as optional, so that test passes its own label.
 */
async function write(page: Page, description = 'Explică problema în detaliu'): Promise<void> {
  await describePatient(page, TITLE);
  await wizard(page).getByLabel(description).fill(TEXT);
}

const images = (page: Page) => page.locator('image-extra');
/**
 * Returns as soon as the file is chosen, while its upload may still be running. A test that needs
 * the finished upload must wait for the picture or the total. Another call adds a file and doesn't
 * replace the earlier one.
 */
const chooseImage = (page: Page, file: string) =>
  images(page).locator('input[type=file]').setInputFiles(file);

/**
 * The expectation is repeated until it holds, so it also waits for a changed option to reach the
 * price. `exact` demands that an element's whole text matches, not just a part of it.
 */
const total = (page: Page, lei: number) =>
  expect(wizard(page).getByText(`Total - ${lei} lei`, { exact: true })).toBeVisible();

/**
 * Takes effect on forms that are already open, too: the test of the payment outage switches the
 * flag while the patient is writing. If there is no flag with this label, the line throws.
 */
const switchPayments = ({ data }: LocalPlatform, active: boolean) =>
  data.flags.update(data.flags.findOne(({ label }) => label === FlagTypes.PAYMENT.label)!._id, { active });

// Signs in the patient in the test's own page. Another tab of the same context shares the login,
// but a page from `browser.newPage` has a context of its own, so those tests call `signIn` again.
test.beforeEach(({ signIn }) => signIn('patient'));

test.describe('On a phone', () => {
  test.use({ viewport: screens.phone, hasTouch: true });

  /** Clicks the button, which must be visible without scrolling. */
  async function goOn(page: Page, name: string): Promise<void> {
    // Playwright scrolls to an element before it clicks, so the click alone would also succeed
    // with a button outside the screen. The check therefore has to come first, and the ratio of 1
    // demands that the whole button is in view, not just an edge.
    await expect(button(wizard(page), name)).toBeInViewport({ ratio: 1 });
    await clickInDialog(page, name);
  }

  test('a question with two images can be paid by card', async ({ page, platform }) => {
    changePatient(platform, { mobilpay: undefined });
    await openWizard(page);
    await goOn(page, 'Continuă');
    await expect(wizard(page).getByLabel('Localitate')).toBeFocused();
    const name = wizard(page).getByText('Localitate', { exact: true });
    // Focusing a field can leave its label hidden under another element, which a visibility check
    // wouldn't notice. This asks the browser which element is on top at the label's corner. The
    // point lies one pixel inside, because the edge itself may belong to a neighbour.
    const isInSight = () =>
      name.evaluate((label) => {
        const { x, y } = label.getBoundingClientRect();
        return document.elementFromPoint(x + 1, y + 1) === label;
      });
    // Polls, because the form may still be scrolling to the focused field.
    await expect.poll(isInSight).toBe(true);
    await write(page);
    await wizard(page).getByLabel('Prioritizează întrebarea').check();
    await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
    await chooseImage(page, ecg);
    // Some phones use this incorrect type for photographs.
    const photograph = { name: 'poza.jpg', mimeType: 'image/jpg', buffer: readFileSync(skin) };
    await images(page).locator('input[type=file]').setInputFiles(photograph);
    // A question costs 60 lei without options, as the tests of deleted archives show. A picture
    // adds 10 and so does the priority: 60 + 2 × 10 + 10 = 90. With one picture and no priority,
    // the total is 70.
    await total(page, 90);

    await goOn(page, 'Continuă');
    await expect(wizard(page).getByText('Sumar întrebare')).toBeInViewport();
    const { firstName, lastName } = platform.data.users.get(doctor)!.doctorProfile!;
    await expect(wizard(page).locator('dl').first()).toContainText(`${firstName} ${lastName}`);
    await expect(wizard(page).locator('price-breakdown')).toContainText('Preț total 90 lei');
    await goOn(page, 'Plătește cu cardul');
    await button(page, 'Aprobă plata').click();
    await page.waitForURL(/\/conversations\/\w+\?orderId=/);

    expect(asked(platform)).toHaveLength(1);
    const { _id, files, type, chosenDoctor } = asked(platform)[0]!;
    expect([type?.price, chosenDoctor, files?.length]).toEqual([90, doctor, 2]);
    // Runs inside the page, so that the request carries the patient's cookies. Playwright sends
    // the function to the browser as text, so it can't use variables of the test and gets the
    // address as its argument.
    const isReadable = (address: string) => fetch(address).then(({ ok }) => ok);
    for (const { uuid } of files!) {
      await expect.poll(() => page.evaluate(isReadable, `/media/questions/${_id}/${uuid}`)).toBe(true);
    }
    // Once a question is sent, its draft must be gone. Otherwise the patient would find the old
    // text here and might send it again.
    await openWizard(page);
    await expect(wizard(page).getByLabel('Explică problema pe scurt')).toHaveValue('');
  });

  test('quick clicks on "Continuă" don’t also click "Plătește"', async ({ page }) => {
    await openWizard(page);
    await write(page);
    // The position is taken now, because "Continuă" disappears with the first click. The later
    // clicks go to the same point of the screen, where the payment button then appears, as happens
    // to a patient who clicks several times.
    const { x, y } = (await button(wizard(page), 'Continuă').boundingBox())!;
    // `time` is in milliseconds, like the time stamps of real events. The value is set on the
    // prototype and holds for all events until the next call. Without `configurable`, the second
    // call would throw, as the property couldn't be defined again.
    const clickAt = async (time: number) => {
      // Set the time of the events, so that clicks are quick on slow machines, too.
      await page.evaluate(
        (value) => Object.defineProperty(Event.prototype, 'timeStamp', { value, configurable: true }),
        time,
      );
      await page.mouse.click(x + 20, y + 20);
    };
    await clickAt(0);
    const pay = button(wizard(page), 'Plătește');
    // Records a click that reaches the button even if the form then ignores it. Looking only for
    // the payment page would miss such a click.
    await pay.evaluate((element) =>
      element.addEventListener('click', () => element.setAttribute('title', 'clicked')),
    );
    // The button accepts no clicks at first. `hover` waits until it does.
    await pay.hover();
    // The gaps between the clicks are 300, 500 and 100 ms, counted from the click on "Continuă" at
    // 0. The last click comes 900 ms after the first, but only 100 ms after the one before it, and
    // must still not count.
    for (const time of [300, 800, 900]) await clickAt(time);
    await expect(pay).not.toHaveAttribute('title');
    await nextFrame(page);
    // After a gap of almost an hour, the same point must accept a click. This shows that the
    // earlier clicks were refused for their timing and not because they missed the button.
    await clickAt(HOUR);
    await expect(button(page, 'Aprobă plata')).toBeVisible();
  });

  test('the question form never scrolls sideways', async ({ page }) => {
    await openWizard(page);
    await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
    await wizard(page).getByLabel('Adaugă analize').check();
    await clickInDialog(page, 'Adaugă analiză');
    await wizard(page).getByLabel('Adaugă imagistică medicală').check();
    await clickInDialog(page, 'Adaugă o imagistică');
    await expect(wizard(page).getByText('Adaugă arhivă')).toBeVisible();
    // The width of the content minus the visible width: 0 if everything fits, or 20 if some
    // element sticks out by 20 pixels. The options are opened first, because their fields are the
    // ones most likely to be too wide.
    const beyond = await wizard(page).evaluate((dialog) => dialog.scrollWidth - dialog.clientWidth);
    expect(beyond).toBe(0);
  });
});

test('in a low window, the payment step doesn’t cover the dialog’s heading', async ({ page }) => {
  await openWizard(page);
  await write(page);
  await clickInDialog(page, 'Continuă');
  await page.setViewportSize({ width: 844, height: 170 });
  // Scrolls to the end, where the content has moved up as far as it can, and asks what lies on top
  // at half the heading's height. A heading that has left the window counts as covered, too,
  // because `elementFromPoint` then returns null and `contains(null)` is false.
  const isHeadingCovered = (dialog: Element) => {
    dialog.scrollTop = dialog.scrollHeight;
    const heading = dialog.querySelector('.header')!;
    const { x, y, height } = heading.getBoundingClientRect();
    return !heading.contains(document.elementFromPoint(x + 30, y + height / 2));
  };
  expect(await wizard(page).evaluate(isHeadingCovered)).toBe(false);
});

test('removing an image by keyboard focuses the next image or the file picker', async ({ page }) => {
  await openWizard(page);
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  for (const file of [ecg, skin]) await chooseImage(page, file);
  const removals = images(page).getByRole('button', { name: /^Șterge/ });
  await expect(removals).toHaveCount(2);
  await removals.first().press('Enter');
  // The count must drop to one before the focus is checked. With two buttons left, the locator
  // would match both and the focus check would fail.
  await expect(removals).toHaveCount(1);
  await expect(removals).toBeFocused();
  // Sent to the page and not to a button, so it removes the second image only if the focus has
  // really moved there. The expectation below then covers the case in which no image is left to
  // focus.
  await page.keyboard.press('Enter');
  await expect(images(page).locator('input[type=file]')).toBeFocused();
  await expect(images(page).getByText('S-a încărcat')).toHaveCount(0);
});

test('the button to add images stays visible while images are added', async ({ page }) => {
  await page.setViewportSize(screens.phone);
  await openWizard(page);
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  await images(page).locator('input[type=file]').focus();
  // Counts from 0, so `at + 1` images must be there after each choice. The third file is the same
  // as the first and still counts as an image of its own.
  for (const [at, file] of [ecg, skin, ecg].entries()) {
    await chooseImage(page, file);
    await expect(images(page).getByRole('img')).toHaveCount(at + 1);
    // Tests a point 5 pixels above the lower edge, so the button also fails if only its lower part
    // is covered or outside the screen. In the latter case `elementFromPoint` returns null, which
    // is not the element.
    const isOnTop = (element: Element) => {
      const { left, bottom } = element.getBoundingClientRect();
      return document.elementFromPoint(left + 20, bottom - 5) === element;
    };
    const more = images(page).getByText('Adaugă încă o imagine');
    await expect.poll(() => more.evaluate(isOnTop)).toBe(true);
  }
});

test('the URL of the payment step shows the doctor’s page if no question was written', async ({ page }) => {
  // Provides a page to return to. The two steps back at the end prove that the address of the
  // payment step left no entry of its own in the history: the first closes the form, the second
  // arrives here.
  await page.goto('/notifications');
  await page.goto(`/doctors/${doctor}(modal:confirm-payment)`);
  // An open dialog is part of the path, as in the address above, so comparing the whole path also
  // proves that no dialog is left in it. A query string would not matter.
  await expect(page).toHaveURL(({ pathname }) => pathname === `/doctors/${doctor}`);
  await button(page, 'Scrie întrebare').click();
  await expect(wizard(page)).toHaveAccessibleName('Scrie întrebare');
  await page.goBack();
  await expect(wizard(page)).toBeHidden();
  await expect(page).toHaveURL(({ pathname }) => pathname === `/doctors/${doctor}`);
  await page.goBack();
  await expect(page).toHaveURL('/notifications');
});

test('a video consultation can be booked only in a free time slot', async ({ page, platform }) => {
  const psychologist = doctorId('Psihologie');
  // Joins the lists of free slots into one and takes the first three in the order in which the
  // calendar offers them. The test uses them up one by one: `atHand` is taken before the form
  // opens, `first` just before the payment, and `second` is finally booked.
  const [atHand, first, second] = Object.values(freeSlots(platform.backend, psychologist)).flat();
  // Stores a question with an approved payment directly on the platform, as if another patient had
  // taken the slot. It has no title, so `asked` doesn't find it.
  const book = (interval = first) =>
    platform.data.questions.insert({
      chosenDoctor: psychologist,
      assignedDoctors: [{ doctorId: psychologist }],
      transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
      videoMeetingDetails: { date: interval!.startingTime, interval },
    });
  await page.goto(`/doctors/${psychologist}`);
  const meet = button(page, 'Consultație video');
  await expect(meet).toBeEnabled();
  // The page has already loaded its slots, so it still offers this one. The patient can choose it
  // until the next answer from the platform arrives.
  book(atHand);
  let answer: (() => void) | undefined;
  // Waits until the page has asked for the slots, then lets the answer go. Resetting `answer`
  // makes the next call wait for a new request instead of resolving the old one again.
  const sendFreeSlots = async () => {
    await expect.poll(() => answer).toBeDefined();
    answer!();
    answer = undefined;
  };
  const ask = platform.methods['getDoctorAvailableIntervals']!;
  // Holds the request before it is answered and not after, so the list is made when
  // `sendFreeSlots` is called and includes the bookings up to then.
  platform.methods['getDoctorAvailableIntervals'] = async (...args) => {
    await new Promise<void>((resolve) => (answer = resolve));
    return ask(...args);
  };
  await meet.click();
  const slots = page.locator('video-meeting-calendar .times').getByRole('button');
  await slots.first().click();
  await expect(slots.first()).toHaveAttribute('aria-pressed', 'true');
  await sendFreeSlots();
  await expect(wizard(page).getByText('Intervalul orar ales nu este disponibil')).toBeVisible();
  // The slot that was taken has also been deselected, so the form can't go on until another one is
  // chosen. The first button now stands for `first`.
  await clickInDialog(page, 'Continuă');
  await expect(page.getByText('Niciun interval ales!')).toBeVisible();
  await slots.first().click();
  await clickInDialog(page, 'Continuă');
  await write(page, 'Explică problema în detaliu (opțional)');
  await clickInDialog(page, 'Continuă');

  // Takes the slot that the patient has just chosen, after the form has accepted it. Only the
  // platform can notice this, when the question is sent.
  book();
  const ordered: unknown[] = [];
  const create = platform.methods['createQuestion']!;
  platform.methods['createQuestion'] = (...args) => {
    // On the platform's side, the form is the second argument of the method.
    ordered.push((args[1] as QuestionForm).videoMeetingDetails?.interval);
    return create(...args);
  };
  // The second attempt must reach the platform, too, and be refused in the same way. Counting the
  // calls shows that, since the message from the first attempt may still be visible.
  for (const attempts of [1, 2]) {
    await clickInDialog(page, 'Plătește');
    await expect.poll(() => ordered).toHaveLength(attempts);
    await expect(wizard(page).getByText('Intervalul orar ales nu este disponibil')).toBeVisible();
  }
  expect(ordered).toEqual([first, first]);
  await clickInDialog(page, 'Înapoi');
  // Going back asks for the slots again. Until the answer comes, the calendar must show that it is
  // loading and not the old list, which still has the slot just refused.
  await expect(page.locator('video-meeting-calendar .slots .loader')).toBeVisible();
  await sendFreeSlots();
  await slots.first().click();
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  await page.waitForURL(/\/conversations\//);
  // Both refused attempts left nothing behind: one question is stored, with the third slot.
  expect(asked(platform).map(({ videoMeetingDetails }) => videoMeetingDetails?.interval)).toEqual([second]);
});

test('an unsent question reappears after a reload, even if the server is slow', async ({ page }) => {
  await openWizard(page);
  await write(page);
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  await chooseImage(page, ecg);
  await total(page, 70);

  await page.reload();
  await expect(page).toHaveURL(({ pathname }) => pathname === `/doctors/${doctor}`);
  let isSlow = true;
  // Applies only to connections opened from now on, which is why the page is reloaded once more
  // below. Messages from the page to the platform still pass by themselves, because only the other
  // direction has a handler.
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    server.onMessage((text) => {
      // Drop the messages that complete subscriptions, as if the platform were slow.
      if (!isSlow || !/"ready"/.test(String(text))) socket.send(text);
    });
  });
  await page.reload();
  // While subscriptions are incomplete, the button may be missing or may open a form without the
  // draft. Both are accepted here. What matters is that neither this click nor the Escape after it
  // overwrites the stored draft.
  await page
    .getByRole('button', { name: 'Scrie întrebare', exact: true })
    .click({ timeout: 2000 })
    .catch(() => undefined);
  await page.keyboard.press('Escape');
  isSlow = false;

  await openWizard(page);
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(TEXT);
  await expect(wizard(page).getByLabel('Localitate')).toHaveValue('Cluj-Napoca');
  await expect(images(page).getByRole('img', { name: 'Fișier 1' })).toBeVisible();
  await expect(page.getByText('cu fișierele ei, pentru Maria')).toBeVisible();
  await total(page, 70);
});

test('removing one of two images during its upload leaves the other one attached', async ({
  page,
  platform,
}) => {
  // A gate for the first upload: it waits for `held`, which resolves when the test calls `letGo`.
  // Later uploads pass at once, so the second image overtakes the first.
  let letGo: () => void = () => undefined;
  const held = new Promise<void>((resolve) => (letGo = resolve));
  let uploads = 0;
  await page.route('**/upload/**', async (route) => {
    if (++uploads === 1) await held;
    // Removing the image may cancel its request while it is held. Continuing it would then fail,
    // and the unhandled rejection would break the test.
    await route.continue().catch(() => undefined);
  });
  await openWizard(page);
  await write(page);
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  await chooseImage(page, ecg);
  await expect(images(page).getByRole('progressbar', { name: 'Se încarcă Fișier 1' })).toBeVisible();
  await clickInDialog(page, 'Continuă');
  await expect(page.getByText('Unele fișiere încă se încarcă')).toBeVisible();

  await chooseImage(page, skin);
  await expect(images(page).getByRole('img', { name: 'Fișier 2' })).toBeVisible();
  await images(page).getByRole('button', { name: 'Șterge Fișier 1' }).click();
  // Lets the first upload go on only after its image was removed, so a late result can neither
  // bring the image back nor displace the second one.
  letGo();
  await expect(images(page).locator('file-picker li')).toHaveCount(1);
  await total(page, 70);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  await page.waitForURL(/\/conversations\//);
  const { _id, files } = asked(platform)[0]!;
  expect(files).toHaveLength(1);
  const stored = platform.services.files.get(`questions/${_id}/${files![0]!.uuid}`)!;
  // 0 means that the bytes are equal. The count alone wouldn't show which of the two images was
  // kept.
  expect(Buffer.compare(stored.bytes, readFileSync(skin))).toBe(0);
});

test('a question can’t be sent until its failed image upload is retried', async ({ page, platform }) => {
  let isBroken = true;
  // `isBroken` is read for each request, so the test can repair the uploads later without another
  // route.
  await page.route('**/upload/**', (route) => (isBroken ? route.abort() : route.continue()));
  await openWizard(page);
  await write(page);
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  await chooseImage(page, skin);
  await expect(images(page).getByRole('img', { name: 'Încărcarea a eșuat' })).toBeVisible();
  await clickInDialog(page, 'Continuă');
  await expect(page.getByText('Unele fișiere încă se încarcă sau nu au putut fi încărcate.')).toBeVisible();
  // Reopening loads the page anew. A file whose upload failed can't be restored from the draft, so
  // the form says so and the patient has to tick the option and choose the file again.
  await openWizard(page);
  await expect(page.getByText('Unele fișiere atașate nu au ajuns la noi')).toBeVisible();
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  await chooseImage(page, skin);
  await expect(images(page).getByRole('img', { name: 'Încărcarea a eșuat' })).toBeVisible();
  isBroken = false;
  await images(page).getByRole('button', { name: 'Reîncearcă Fișier 1' }).click();
  await expect(images(page).getByRole('img', { name: 'Fișier 1' })).toBeVisible();
  await total(page, 70);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await expect(button(page, 'Aprobă plata')).toBeVisible();
  // The question is already stored when the payment page appears, before the payment is approved,
  // so it can be examined here.
  expect(asked(platform)[0]!.files).toHaveLength(1);
});

test('pressing Enter twice on "Reîncearcă" doesn’t delete the file', async ({ page }) => {
  let isBroken = true;
  await page.route('**/upload/**', (route) => (isBroken ? route.abort() : route.continue()));
  await openWizard(page);
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  await chooseImage(page, skin);
  const retry = images(page).getByRole('button', { name: 'Reîncearcă' });
  await expect(retry).toBeVisible();
  isBroken = false;
  await retry.press('Enter');
  const picture = images(page).getByRole('img', { name: 'Fișier 1' });
  await expect(picture).toBeVisible();
  // The button "Reîncearcă" is gone after the first Enter. The focus has to move to something that
  // doesn't react to the key, here the paragraph with the file's name, and not to the button that
  // deletes the file.
  await expect(images(page).locator('p:focus')).toHaveText('Fișier 1');
  await page.keyboard.press('Enter');
  // The picture is still visible right after the key press, so the check below would pass at once.
  // The extra frame gives the page time to remove the picture if it wrongly reacted.
  await nextFrame(page);
  await expect(picture).toBeVisible();
});

test('closing the form during an upload asks for confirmation', async ({ page }) => {
  // A handler that neither continues nor aborts leaves the request open for good, so the upload
  // stays in progress throughout the test.
  await page.route('**/upload/**', () => undefined);
  await page.goto('/doctors/overview');
  await page.getByText('Nu cunoști specialitatea?').click();
  await button(page, 'Scrie întrebare').click();
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  await chooseImage(page, skin);
  const progress = images(page).locator('progress');
  await expect(progress).toBeVisible();
  const question = page.getByRole('dialog', { name: 'Fișierele nu au ajuns încă la noi' });
  // Both the Escape key and the browser's back button must ask first. Going through both also
  // shows that the question is asked again after the patient has chosen to wait.
  for (const leave of [() => page.keyboard.press('Escape'), () => page.goBack()]) {
    await leave();
    await question.getByRole('button', { name: 'Așteaptă fișierele' }).click();
    await expect(progress).toBeVisible();
    await expect(question).toBeHidden();
  }
  await page.keyboard.press('Escape');
  await question.getByRole('button', { name: 'Închide' }).last().click();
  await expect(wizard(page)).toHaveCount(0);
  await expect(page).not.toHaveURL(/modal/);
});

test('a question about an animal needs a valid age and weight', async ({ page, platform }) => {
  await openWizard(page, doctorId('Medicină veterinară'));
  // Another unit is refused and not converted: "300 g" is neither stored as 300 nor as 0.3. The
  // same holds for an age in months. Three spaces count as no title.
  await wizard(page).getByLabel('Greutate animal').fill('300 g');
  await wizard(page).getByLabel('Vârstă animal').fill('6 luni');
  await wizard(page).getByLabel('Explică problema pe scurt').fill('   ');
  await clickInDialog(page, 'Continuă');
  await expect(wizard(page).getByText('Trebuie să fie un număr')).toBeVisible();
  await expect(wizard(page).getByText('Scrie doar anii')).toBeVisible();
  await expect(wizard(page).getByLabel('Explică problema pe scurt')).toHaveAttribute('aria-invalid', 'true');
  // A decimal comma and the unit are accepted, and the platform ends up with the number 2.5. In
  // the same way, "3 ani" becomes 3. The hint about years stays visible for that age, but it
  // doesn't keep the question from being sent.
  await wizard(page).getByLabel('Greutate animal').fill('2,5 kg');
  await wizard(page).getByLabel('Localitate').fill('Cluj-Napoca');
  await wizard(page).getByLabel('Vârstă animal').fill('3 ani');
  await wizard(page).getByLabel('Sex animal').selectOption('Femelă');
  // A small number may be an age in months.
  await expect(wizard(page).getByText('Scrie doar anii')).toBeVisible();
  await wizard(page).getByLabel('Tip animal').fill('Pisică');
  await wizard(page).getByLabel('Rasă').fill('Nu știu');
  await wizard(page).getByLabel('Animal sterilizat').selectOption('Da');
  await wizard(page).getByLabel('Explică problema pe scurt').fill(TITLE);
  await wizard(page).getByLabel('Explică problema în detaliu').fill(TEXT);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await expect(button(page, 'Aprobă plata')).toBeVisible();
  expect(asked(platform)[0]!.patientDetails).toMatchObject({ age: 3, veterinary: { weight: 2.5 } });
});

test('on the English version of the site, a patient can send additional information that a doctor requested', async ({
  page,
  platform,
}) => {
  const { questions } = platform.data;
  const { _id, answers } = questions.findOne(({ title }) => title === 'Pată roșie pe antebraț')!;
  const [answer] = answers!;
  // Keeps the doctor's answer and only marks it as one that needs a clarification, which is what
  // brings up the button for sending it.
  questions.update(_id, { answers: [{ ...answer!, freeClarificationRequired: true }] });
  changeDoctor(platform, { freeAnswer: true }, answer!.doctorId);
  // Runs before the site's own scripts whenever the page loads, so the language is already chosen
  // when the site starts.
  await page.addInitScript(() => localStorage.setItem('i18n', 'en'));
  await page.goto(`/conversations/${_id}`);
  await page.getByRole('button', { name: 'Send clarifications (free)' }).click();
  await wizard(page).getByLabel('Explain the problem in detail').fill(TEXT);
  await expect(wizard(page).getByText('+10 lei')).toHaveCount(0);
  await clickInDialog(page, 'Continue');
  await clickInDialog(page, 'Send for free');
  // Polls, because the platform may store the question some time after the click. `parentId` links
  // the clarification to the question that it belongs to.
  await expect.poll(() => questions.findOne(({ parentId }) => parentId === _id)?.description).toBe(TEXT);
});

test.describe('Uploading medical images', () => {
  // Opens and fills the form, then chooses an archive of `size` bytes and returns its content for
  // comparison with the stored file. The upload may still be running. `place` goes on to
  // `openWizard`; if it is empty, the defaults apply.
  async function chooseArchive(page: Page, size: number, ...place: [id?: string, way?: string]) {
    await openWizard(page, ...place);
    await write(page);
    await wizard(page).getByLabel('Adaugă imagistică medicală').check();
    await clickInDialog(page, 'Adaugă o imagistică');
    const { path, bytes } = savedFile('RMN.RAR', size);
    await page.locator('#archive-0').setInputFiles(path);
    return bytes;
  }

  /** Makes the upload of the second part fail this many times. */
  async function failSecondPart(page: Page, times: number): Promise<void> {
    let failures = 0;
    // The number of the part is the last piece of the path before the query. The counter grows
    // with each request for this part: with `times` at 2, the first two get an error and the third
    // goes through. The route must be set before the archive is chosen.
    await page.route(/\/upload\/.*\/2\?/, (route) =>
      ++failures <= times ? route.fulfill({ status: 500 }) : route.continue(),
    );
  }

  test('an archive arrives complete although part of the upload fails twice', async ({ page, platform }) => {
    await failSecondPart(page, 2);
    // An archive of this size is sent in three parts, so the second one fails between two that
    // succeed.
    const sent = await chooseArchive(page, 16_000_000);
    const type = wizard(page).getByLabel('Tipul investigației imagisticii medicale');
    await type.selectOption({ index: 1 });
    await page.locator('medical-imaging fieldset').getByRole('checkbox').first().check();
    // The patient doesn't have to do anything about two failures: the upload repeats the part by
    // itself. The page has to wait for it, because a question with an unfinished upload can't be
    // sent.
    await expect(page.getByRole('progressbar')).toHaveCount(0);
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await button(page, 'Aprobă plata').click();
    await page.waitForURL(/\/conversations\//);
    const { _id, medicalImagistics } = asked(platform)[0]!;
    const [file] = medicalImagistics![0]!.archive!;
    const stored = platform.services.files.get(`questions/${_id}/${file!.uuid}`)!;
    expect(Buffer.compare(stored.bytes, sent)).toBe(0);
  });

  // The two forms treat the restored option differently: the form for a doctor unticks it once the
  // images are gone, while the form for interpretations keeps it ticked.
  for (const [form, place, checked] of [
    ['a doctor', [], false],
    ['interpretations', ['interpret-medical-test', 'Interpretează analize'], true],
  ] as const) {
    test(`a restored draft in the form for ${form} leaves out medical images whose archive was deleted`, async ({
      page,
      platform,
    }) => {
      await chooseArchive(page, 1000, ...place);
      await wizard(page).getByLabel('Tipul investigației imagisticii medicale').selectOption({ index: 1 });
      await page.locator('medical-imaging fieldset').getByRole('checkbox').first().check();
      // The upload must finish first, so that the draft refers to a stored archive. Otherwise the
      // test would only show what happens to an unfinished upload.
      await expect(page.getByRole('progressbar')).toHaveCount(0);
      await page.keyboard.press('Escape');
      await expect(wizard(page)).toHaveCount(0);
      // From now on the platform finds no stored file at all, while the draft in the browser still
      // names the archive.
      platform.services.files.get = () => undefined;
      await openWizard(page, ...place);
      await expect(page.getByText('Unele fișiere atașate nu au ajuns la noi')).toBeVisible();
      await expect(page.locator('medical-imaging')).toHaveCount(0);
      await expect(wizard(page).getByLabel('Adaugă imagistică medicală')).toBeChecked({ checked });
      // The price of the question alone, so the dropped images are no longer charged.
      await total(page, 60);
    });
  }

  test('a question with a failed archive upload can’t be sent', async ({ page }) => {
    // Two failures are overcome without help, as the first test of this group shows. After four,
    // the form gives up and reports an error. The archive needs only enough bytes for a second
    // part.
    await failSecondPart(page, 4);
    await chooseArchive(page, 8_000_000);
    await expect(page.getByText('Eroare la încărcarea fișierului!')).toBeVisible();
    const type = wizard(page).getByLabel('Tipul investigației imagisticii medicale');
    await type.selectOption({ index: 1 });
    await page.locator('medical-imaging fieldset').getByRole('checkbox').first().check();
    await clickInDialog(page, 'Continuă');
    await expect(page.getByText('Unele fișiere încă se încarcă')).toBeVisible();
    // The field is still there, so the form has stayed on its first step.
    await expect(type).toBeVisible();
  });

  test('retrying an archive upload sends only the parts that the server still needs', async ({
    page,
    platform,
  }) => {
    const { methods, services } = platform;
    const join = methods['completeMultipartUpload']!;
    // Fails once: the replacement puts the original method back before it throws, so the next
    // attempt at joining the parts succeeds.
    methods['completeMultipartUpload'] = () => {
      methods['completeMultipartUpload'] = join;
      throw new PlatformError(500);
    };
    const joined = callsOf(page, 'completeMultipartUpload');
    await failSecondPart(page, 4);
    // Keeps the third part on its way until the second has failed for good, so that a retry meets
    // the three possible states: part 1 has arrived, part 2 has failed and part 3 is still being
    // sent.
    let finishThirdPart: () => void = () => undefined;
    const held = new Promise<void>((resolve) => (finishThirdPart = resolve));
    await page.route(/\/upload\/.*\/3\?/, async (route) => {
      await held;
      await route.continue();
    });
    let parts: string[] = [];
    page.on('request', (request) => {
      const part = /\/upload\/.*\/(\d)\?/.exec(request.url());
      if (part) parts.push(part[1]!);
    });
    const sent = await chooseArchive(page, 16_000_000);
    const retry = wizard(page).getByRole('button', { name: 'Reîncearcă' });
    await expect(retry).toBeVisible();
    // With a part still lacking, the page must not ask the platform to join them.
    expect(joined).toEqual([]);
    // The first retry sends only part 2. Once part 3 has also arrived, joining them fails, so the
    // second retry starts over with parts 1, 2 and 3. The numbers are sorted, because parts sent
    // side by side can start in any order. In the second round, `finishThirdPart` has no effect,
    // as the gate is already open.
    for (const missing of ['2', '123']) {
      parts = [];
      await retry.click();
      await expect.poll(() => parts.toSorted().join('')).toBe(missing);
      finishThirdPart();
      await expect(page.getByRole('progressbar')).toHaveCount(0);
    }
    await expect(retry).toHaveCount(0);
    // The first call is the one that failed, the second the one that worked. Their upload ids
    // differ, so the second retry began a new upload and didn't reuse the failed one. The archive
    // is looked up under the key of the first call, so both uploads must have the same
    // destination.
    const [[, key, failedId], [, , uploadId]] = joined as [string[], string[]];
    expect(uploadId).not.toBe(failedId);
    expect(Buffer.compare(services.files.get(key!)!.bytes, sent)).toBe(0);
  });

  for (const [failure, isReceived, isFindable] of [
    ['the request for joining them gets lost', false, true],
    ['the response to joining them gets lost', true, true],
    ['the client can’t find out whether they were joined', false, false],
  ] as const) {
    test(`an archive’s parts are sent only once if ${failure}`, async ({ page, platform }) => {
      await loseResponse(page, 'completeMultipartUpload', { isReceived });
      // Collects the addresses of uploaded parts, including those of a retry. A part that was sent
      // twice would raise the count above three.
      const parts: string[] = [];
      page.on('request', (request) => {
        if (request.method() === 'PUT') parts.push(request.url());
      });
      await chooseArchive(page, 16_000_000);
      // Until the next login, the client can't look for the archive.
      const logIn = isFindable ? undefined : delayCalls(platform, 'login');
      // If the platform did join the parts and only the response got lost, the page finds the
      // archive by itself and offers no retry. Otherwise the patient has to click, and in the last
      // case the held login must be let go before that, so that the page can ask again.
      if (!isReceived) {
        const retry = wizard(page).getByRole('button', { name: 'Reîncearcă' });
        await expect(retry).toBeVisible();
        logIn?.();
        await retry.click();
      }
      await expect(page.locator('file-picker .frame > :is(.folder.icon, img)')).toBeVisible();
      expect(parts).toHaveLength(3);
    });
  }
});

test('a question can’t be paid twice by going back', async ({ browser, page, platform, signIn }) => {
  const back = page.getByText('Eroare la plată: Plată neefectuată');
  await openWizard(page);
  await write(page);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await expect(button(page, 'Aprobă plata')).toBeVisible();
  // Leads from the payment page to the conversation with the unpaid question and not back to the
  // form, where the question could be sent a second time.
  await page.goBack();
  const [{ _id }] = asked(platform) as [{ _id: string }];
  await expect(page).toHaveURL(`/conversations/${_id}`);
  await expect(back).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL(({ pathname }) => pathname === `/doctors/${doctor}`);

  // The form for the same doctor offers the unpaid question by its title. Choosing it continues
  // the payment of that question instead of creating another.
  await openWizard(page);
  await wizard(page).getByRole('button', { name: TITLE }).click();
  await expect(back).toBeVisible();
  await page.getByRole('button', { name: 'Plătește cu cardul' }).click();
  await button(page, 'Lasă plata în așteptare').click();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  // Only the address contains the order's id at this point, so it is read before the page moves
  // on. `recordPayment` needs it later to settle this very order.
  const orderId = new URL(page.url()).searchParams.get('orderId')!;
  await page.goto(`/conversations/${_id}`);
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Plătește cu cardul' })).toHaveCount(0);
  // A separate context shares no storage with the first page, like another device. It doesn't know
  // about the pending payment and still offers the button, so the click must lead to the waiting
  // order and not to a second payment.
  const elsewhere = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn('patient', elsewhere);
  await elsewhere.goto(`/conversations/${_id}`);
  await elsewhere.getByRole('button', { name: 'Plătește cu cardul' }).click();
  await expect(elsewhere.getByText('Așteptăm rezultatul plății')).toBeVisible();
  expect(asked(platform)).toHaveLength(1);

  // Leaves the conversation before the payment is recorded, so the page can't see the change
  // happen. The success message must appear at the next visit, and only once: the reload below no
  // longer shows it.
  await page.goto('/conversations');
  recordPayment(platform.backend, _id, undefined, orderId);
  await page.goto(`/conversations/${_id}`);
  await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();
  await page.reload();
  // Waits for the content first. While the page is still loading, the absence of the message would
  // prove nothing.
  await expect(page.locator('question-card')).toBeVisible();
  await expect(page.getByText('Plata efectuată cu succes!')).toHaveCount(0);
});

test('no other page opens if the patient closes the dialog while a free question is being sent', async ({
  page,
  platform,
}) => {
  changePatient(platform, { credits: 500 });
  // Holds back the platform's response, not the call itself: the question is already stored while
  // the page still waits for an answer. The hold must be set up before the page connects.
  const connection = await holdBack(page, 'createQuestion');
  await openWizard(page);
  await write(page);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Aplică creditele');
  await clickInDialog(page, 'Trimite gratuit');
  await expect.poll(() => asked(platform)).toHaveLength(1);
  await page.keyboard.press('Escape');
  await expect(wizard(page)).toBeHidden();
  // The response arrives after the dialog was closed. The patient must still learn that the
  // question was sent, but the page must not move on to the conversation by itself.
  await connection.release('createQuestion');
  await expect(page.getByText('Întrebarea ta a fost deja trimisă.')).toBeVisible();
  await expect(page).toHaveURL(({ pathname }) => pathname === `/doctors/${doctor}`);
});

test('text cut off at the character limit reappears when the patient chooses to pay for a longer question, unless the text was deleted', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await openWizard(page);
  const description = wizard(page).getByLabel('Explică problema în detaliu');
  await description.fill('Început. Sfârșit.');
  // 10 lines of 9 characters, 90 of 10 and 99 line breaks make 1089 characters, so pasting them
  // into a field that holds at most 750 cuts some of them off.
  const pasted = Array.from({ length: 100 }, (_, at) => `Rândul ${at}.`).join('\n');
  await page.evaluate((text) => navigator.clipboard.writeText(text), pasted);
  // Puts the cursor right after "Început.", so the pasted text lands between the two sentences.
  await description.evaluate((field: HTMLTextAreaElement) => field.setSelectionRange(8, 8));
  await description.press('ControlOrMeta+V');
  await expect(wizard(page).getByText('750/750')).toBeVisible();
  // Selects the "t" of "Început." The deletion changes the part that is still in the field, so the
  // full text can't simply be replaced with a copy from before the cut: the edit and the part cut
  // off must be combined.
  await description.evaluate((field: HTMLTextAreaElement) => field.setSelectionRange(6, 7));
  await page.keyboard.press('Delete');
  const moreCharacters = wizard(page).getByLabel('Extindere limită caractere');
  await moreCharacters.check();
  await expect(description).toHaveValue(`Începu.${pasted} Sfârșit.`);

  await moreCharacters.uncheck();
  // 15 characters repeated 50 times make exactly 750. The text fills the limit without exceeding
  // it, so nothing of it is cut off, although the counter reads 750/750.
  const question = 'De ce obosesc? '.repeat(50);
  await description.press('ControlOrMeta+Home');
  // Pastes the long text again, so that there is once more a part cut off when the whole field is
  // replaced. That part belonged to the deleted text and must not be added to the new one.
  await description.press('ControlOrMeta+V');
  await description.fill(question);
  await expect(wizard(page).getByText('750/750')).toBeVisible();
  await moreCharacters.check();
  await expect(description).toHaveValue(question);
});

test('text over the character limit can be restored after the payment step, a short paste and reopening the form', async ({
  context,
  page,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await openWizard(page);
  await write(page);
  const description = wizard(page).getByLabel('Explică problema în detaliu');
  const moreCharacters = wizard(page).getByLabel('Extindere limită caractere');
  // Counting from 100 gives every piece 9 characters. 120 of them with 119 spaces make 1199, well
  // above the limit of 750.
  const text = Array.from({ length: 120 }, (_, at) => `Ziua ${100 + at}.`).join(' ');
  await moreCharacters.check();
  await description.fill(text);
  await moreCharacters.uncheck();
  await expect(description).toHaveValue(text.slice(0, 750));
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Înapoi');
  await page.evaluate(() => navigator.clipboard.writeText('Luni'));
  // Replaces the first "Ziua" with "Luni", which is just as long. The field stays at 750
  // characters and this paste cuts nothing off, so it must not discard the part cut off earlier.
  await description.evaluate((field: HTMLTextAreaElement) => field.setSelectionRange(0, 4));
  await description.press('ControlOrMeta+V');
  await page.keyboard.press('Escape');
  await openWizard(page);
  await moreCharacters.check();
  // `replace` with a string changes only the first occurrence, just as the paste did. The rest
  // must have survived the payment step, the paste and the loading of a new page.
  await expect(description).toHaveValue(text.replace('Ziua', 'Luni'));
});

test('a question costs extra if the doctor has to interpret a medical test', async ({ page, platform }) => {
  await openWizard(page, 'interpret-medical-test', 'Interpretează analize');
  await write(page);
  await expect(wizard(page).getByText('Recomandăm să incluzi un minim de 250 caractere!')).toBeVisible();
  await clickInDialog(page, 'Continuă');
  await expect(wizard(page).getByText('Trebuie să atașezi o analiză medicală SAU')).toBeVisible();
  await clickInDialog(page, 'Adaugă analiză');
  const type = wizard(page).getByLabel('Tipul investigației medicale');
  const freeWithImages = wizard(page).getByText('Trimiți și imaginile?');
  await type.selectOption('CT - 70 lei');
  await expect(freeWithImages).toBeVisible();
  await type.selectOption('Analize de sânge - 50 lei');
  await expect(freeWithImages).toHaveCount(0);
  await wizard(page).getByLabel('Specificul investigației medicale').selectOption('Biochimie');
  await clickInDialog(page, 'Continuă');
  await expect(wizard(page).getByText('Trebuie să încarci cel puțin un fișier!')).toBeFocused();
  const reports = page.locator('report-picker input');
  // The same bytes are offered twice. As a BMP they are refused for their type; as a PDF they get
  // past that check and are refused because of the password.
  await reports.setInputFiles({ name: 'analize.bmp', mimeType: 'image/bmp', buffer: lockedPdf });
  await expect(page.getByText('Ați atașat un fișier de tipul BMP')).toBeVisible();
  await reports.setInputFiles({ name: 'analize.pdf', mimeType: 'application/pdf', buffer: lockedPdf });
  await expect(page.getByText('Documentul este protejat cu parolă!')).toBeVisible();
  await page.locator('report-picker').getByRole('button', { name: 'Șterge Fișier 1' }).click();
  await reports.setInputFiles('platform/demo/files/analize.pdf');
  await expect(page.locator('report-picker canvas')).toBeVisible();
  // The question costs 60 lei and the interpretation of a blood test 50. Reopening the form must
  // give the same total, as the restored report still counts.
  await total(page, 110);

  await page.keyboard.press('Escape');
  await openWizard(page, 'interpret-medical-test', 'Interpretează analize');
  await expect(page.locator('report-picker').getByText('Fișier 1: analize.pdf')).toBeVisible();
  await total(page, 110);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  await page.waitForURL(/\/conversations\//);
  const [test] = asked(platform)[0]!.medicalTests!;
  expect([test!.medicalTestSubtype?.ro, test!.price, test!.files?.length]).toEqual(['Biochimie', 50, 1]);
});

test('an unsent question stored by an older version of the site is restored', async ({ page }) => {
  const text = wizard(page).getByLabel('Explică problema în detaliu');
  // The browser keeps separate storage for each site, so a page of this site must be open before
  // the draft can be written.
  await page.goto(`/doctors/${doctor}`);
  // Written out by hand instead of being typed with the current form, as its shape must stay that
  // of the old drafts. The picture has `loading` in place of an id, so its upload never finished.
  // The form must drop it and untick the option.
  const draft = {
    ...{ nickname: 'Mara', anonymous: false, age: 5, gender: 'female', city: 'Iași', veterinary: null },
    ...{ title: TITLE, description: TEXT, emotionalState: null, promoCode: '', preference: null },
    ...{ attachImage: true, files: [{ uuid: 'loading', type: 'image/png' }], video: null },
    ...{ medicalTestsInterpretation: false, medicalTests: [], isVirtualPractice: false },
  };
  await page.evaluate(
    ([key, record]) => localStorage.setItem(key!, record!),
    [`${doctor}-q`, JSON.stringify(draft)],
  );
  // Loads the page again, so the form reads the draft that was just put into the storage.
  await openWizard(page);
  await expect(text).toHaveValue(TEXT);
  await expect(wizard(page).getByLabel('Vârstă')).toHaveValue('5');
  await expect(wizard(page).getByLabel('Adaugă imagini cu afecțiunea')).not.toBeChecked();
});

test('an unsent question to a doctor reappears on the doctor’s practice page', async ({ page, platform }) => {
  changePatient(platform, { myDoctors: [] });
  await openWizard(page, userOf(platform, 'doctor')._id);
  await wizard(page).getByLabel('Explică problema în detaliu').fill(TEXT);
  // Leaves the option switched off in the draft after it was used once. The practice page must
  // nevertheless allow 1750 characters, so this choice must not be carried over as a lower limit.
  await wizard(page).getByLabel('Extindere limită caractere').check();
  await wizard(page).getByLabel('Extindere limită caractere').uncheck();
  await page.keyboard.press('Escape');
  await page.goto('/dr/ana.padureanu');
  await button(page, 'Scrie întrebare').click();
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(TEXT);
  await expect(wizard(page).getByText(`${TEXT.length}/1750`)).toBeVisible();
});

/**
 * Adds medical images by a link, which needs no upload to wait for. The section must already be
 * open: the form for a doctor needs its option ticked first, while the form for interpretations
 * shows the section at once.
 */
async function addImaging(page: Page): Promise<void> {
  await clickInDialog(page, 'Adaugă o imagistică');
  await clickInDialog(page, 'Link');
  await wizard(page).getByLabel('Inserează link-ul').fill('https://imagini.example/1');
  await wizard(page).getByLabel('Tipul investigației imagisticii').selectOption({ index: 1 });
  await wizard(page).getByRole('group', { name: 'Segmente' }).getByRole('checkbox').first().check();
}
const instructions = (page: Page) => wizard(page).getByLabel('Instrucțiuni de conectare');

test('a question can be sent to another doctor if the first goes offline', async ({ page, platform }) => {
  // Leaves a draft with this doctor that has details about the patient but no text. The question
  // that arrives here later must fill in the text without undoing the choice of anonymity.
  await openWizard(page, doctorId('Dermatovenerologie'));
  await wizard(page).getByLabel('Localitate').fill('Bacău');
  await wizard(page).getByLabel('Doresc anonimitate').check();
  await expect(wizard(page).getByText('Răspunsul ajunge în contul maria@example.org')).toBeVisible();
  await page.keyboard.press('Escape');
  await openWizard(page);
  await write(page);
  await wizard(page).getByLabel('Adaugă imagistică medicală').check();
  await addImaging(page);
  await instructions(page).fill('Parola: 1234');
  await clickInDialog(page, 'Continuă');
  // The patient is already at the payment step when the doctor goes offline, so the form learns of
  // it only there and has to keep the question.
  changeDoctor(platform, { status: 'red' }, doctor);
  await clickInDialog(page, 'Plătește');
  await expect(wizard(page).getByText('textul te așteaptă la următorul doctor')).toBeVisible();
  await page.keyboard.press('Escape');
  // A form about an animal doesn't fit a question about a person, so it stays empty. Opening it
  // must not use up the waiting text either, which the next doctor's form still has to receive.
  await openWizard(page, doctorId('Medicină veterinară'));
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue('');
  await page.keyboard.press('Escape');
  await openWizard(page, doctorId('Dermatovenerologie'));
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(TEXT);
  await expect(instructions(page)).toHaveValue('Parola: 1234');
  await expect(wizard(page).getByLabel('Doresc anonimitate')).toBeChecked();
  await page.keyboard.press('Escape');
  // The text was moved and not copied: once the previous form has taken it over, a third doctor's
  // form stays empty.
  await openWizard(page, doctorId('Neurologie'));
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue('');
});

test('questions to two doctors who go offline before the payment are both kept', async ({
  page,
  platform,
}) => {
  const description = wizard(page).getByLabel('Explică problema în detaliu');
  const other = doctorId('Dermatovenerologie');
  const texts = { [other]: 'Mă mănâncă pielea.', [doctor]: TEXT };
  for (const [id, text] of Object.entries(texts)) {
    await openWizard(page, id);
    await write(page);
    await description.fill(text);
    await page.keyboard.press('Escape');
    await expect(wizard(page)).toHaveCount(0);
  }
  // Only one text at a time can wait for the next doctor. The first question takes that place, so
  // the second one stays with its own doctor until that doctor is back, and the form tells the
  // patient so in other words.
  for (const [id, place] of [
    [doctor, 'la următorul doctor pe care îl alegi'],
    [other, 'aici până când doctorul revine'],
  ]) {
    await openWizard(page, id);
    await expect(description).toHaveValue(texts[id!]!);
    changeDoctor(platform, { status: 'red' }, id);
    // Asks only that the notice is in the document, not that it can be seen, because the open form
    // may hide it. It shows that the page knows about the doctor before the patient goes on
    // writing.
    await expect(page.getByText('Doctorul este indisponibil momentan')).toBeAttached();
    await description.fill(`${texts[id!]} Ce să fac?`);
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await expect(wizard(page).getByText(`textul te așteaptă ${place}`)).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(wizard(page)).toHaveCount(0);
  }
  changeDoctor(platform, { status: 'green' }, other);
  // The first text arrives at a doctor who had no draft yet. The second is found again with its
  // own doctor, who is back online. Both include the sentence added while the doctors were
  // offline.
  for (const [id, text] of [
    [doctorId('Neurologie'), TEXT],
    [other, texts[other]!],
  ]) {
    await openWizard(page, id);
    await expect(description).toHaveValue(`${text} Ce să fac?`);
  }
});

test('questions in two tabs are both kept if both doctors go offline before the payment', async ({
  context,
  page,
  platform,
}) => {
  const other = doctorId('Dermatovenerologie');
  // A tab of the same context shares the local storage with the first page but keeps its own state
  // in memory, so it can't know from memory that the other tab has put a text aside.
  const tab = await context.newPage();
  const questions = [
    { at: page, id: doctor, text: TEXT },
    { at: tab, id: other, text: 'Mă mănâncă pielea.' },
  ];
  for (const { at, id, text } of questions) {
    await openWizard(at, id);
    await write(at);
    await wizard(at).getByLabel('Explică problema în detaliu').fill(text);
    await clickInDialog(at, 'Continuă');
  }
  // Both forms were opened and filled in before the first doctor goes offline. The second tab must
  // notice the text that the first has stored meanwhile and keep its own elsewhere instead of
  // overwriting it.
  for (const { at, id } of questions) {
    changeDoctor(platform, { status: 'red' }, id);
    await at.bringToFront();
    await clickInDialog(at, 'Plătește');
    await expect(wizard(at).getByText('textul te așteaptă')).toBeVisible();
  }
  await tab.close();
  changeDoctor(platform, { status: 'green' }, other);
  for (const { id, text } of [{ id: doctorId('Neurologie'), text: TEXT }, questions[1]!]) {
    await openWizard(page, id);
    await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(text);
  }
});

test('text written to a doctor who went offline reappears in the form for asking another doctor', async ({
  page,
  platform,
}) => {
  const description = wizard(page).getByLabel('Explică problema în detaliu');
  const notice = page.getByText('Doctorul este indisponibil momentan');
  const other = doctorId('Dermatovenerologie');
  await openWizard(page);
  await description.fill(TEXT);
  await page.keyboard.press('Escape');
  await expect(wizard(page)).toHaveCount(0);
  changeDoctor(platform, { status: 'red' }, doctor);
  // Here the patient never gets as far as paying. A visit to the page of the offline doctor is
  // enough to free the text for the next one.
  await page.goto(`/doctors/${doctor}`);
  await expect(notice).toBeVisible();
  await openWizard(page, other);
  await expect(description).toHaveValue(TEXT);

  // This doctor goes offline while the patient is writing.
  changeDoctor(platform, { status: 'red' }, other);
  await expect(notice).toBeAttached();
  await description.fill(`${TEXT} Ce să fac?`);
  await page.keyboard.press('Escape');
  await expect(wizard(page)).toHaveCount(0);
  // The longer text must arrive, so the form has to save what was typed after the doctor went
  // offline, and not just the version that it had taken over.
  await openWizard(page, doctorId('Neurologie'));
  await expect(description).toHaveValue(`${TEXT} Ce să fac?`);
});

test('details about the patient aren’t replaced with those written to a doctor who went offline', async ({
  page,
  platform,
}) => {
  const city = wizard(page).getByLabel('Localitate');
  const other = doctorId('Dermatovenerologie');
  // Gives each doctor a draft with a different city and no text. Inside the loop, `doctorId` is an
  // id and hides the imported function of that name.
  for (const [doctorId, name] of [
    [doctor, 'Cluj-Napoca'],
    [other, 'Iași'],
  ]) {
    await openWizard(page, doctorId);
    await city.fill(name!);
    await page.keyboard.press('Escape');
    await expect(wizard(page)).toHaveCount(0);
  }
  changeDoctor(platform, { status: 'red' }, doctor);
  // This visit frees the draft of the offline doctor, as in the test above. The details already
  // entered in the other doctor's form must win over the ones it brings along.
  await page.goto(`/doctors/${doctor}`);
  await expect(page.getByText('Doctorul este indisponibil momentan')).toBeVisible();
  await openWizard(page, other);
  await expect(city).toHaveValue('Iași');
});

test('attached files that the newly chosen doctor doesn’t accept are removed, and the others stay visible', async ({
  page,
  platform,
}) => {
  const { _id: practice } = userOf(platform, 'doctor');
  const files = images(page).getByRole('button', { name: /Șterge/ });
  await page.goto('/dr/ana.padureanu');
  await button(page, 'Scrie întrebare').click();
  await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
  await chooseImage(page, 'platform/demo/files/analize.pdf');
  await chooseImage(page, skin);
  await expect(files).toHaveCount(2);
  // Both uploads must be complete. Otherwise the PDF could be dropped later for being unfinished
  // and not because the next doctor doesn't accept it.
  await expect(images(page).locator('progress')).toHaveCount(0);
  await page.keyboard.press('Escape');
  await expect(wizard(page)).toHaveCount(0);
  // Takes away the practice together with the status, so the doctor's page treats this doctor like
  // any other who is offline and frees the draft.
  changeDoctor(platform, { status: 'red', virtualPractice: undefined }, practice);
  await page.goto(`/doctors/${practice}`);
  await expect(page.getByText('Doctorul este indisponibil momentan')).toBeVisible();

  await openWizard(page);
  await expect(page.getByText('Unele fișiere atașate nu au ajuns la noi')).toBeVisible();
  await expect(files).toHaveCount(1);
  // One picture is left: 60 + 10 = 70. The removed PDF is no longer charged.
  await total(page, 70);

  await page.keyboard.press('Escape');
  changeDoctor(platform, { status: 'red' }, doctor);
  await page.goto(`/doctors/${doctor}`);
  await expect(page.getByText('Doctorul este indisponibil momentan')).toBeVisible();
  await openWizard(page, 'interpret-medical-test', 'Interpretează analize');
  await expect(wizard(page).getByLabel('Adaugă analize')).toBeChecked();
  await expect(wizard(page).getByLabel('Adaugă imagistică medicală')).toBeChecked();
  // From now on uploads fail, so the form holds one picture that came with the draft and one that
  // couldn't be uploaded. Both must stay visible and removable.
  await page.route('**/upload/**', (route) => route.abort());
  await chooseImage(page, ecg);
  await expect(images(page).getByRole('img', { name: 'Încărcarea a eșuat' })).toBeVisible();
  await files.first().click();
  await expect(files).toHaveCount(1);
  await files.click();
  await expect(files).toHaveCount(0);
});

test('the question form shows no prices for extra options if the doctor answers for free', async ({
  page,
  platform,
}) => {
  // If the answer is free, so are the options. The total is 0, and neither a price nor the word
  // for "free" may stand beside an option, even after a type of test was chosen.
  changeDoctor(platform, { freeAnswer: true }, doctor);
  await openWizard(page);
  await total(page, 0);
  await wizard(page).getByLabel('Adaugă analize').check();
  await clickInDialog(page, 'Adaugă analiză');
  await wizard(page).getByLabel('Tipul investigației medicale').selectOption('Ecografie');
  await expect(wizard(page).getByText('Încarcă fișierele raportului')).toBeVisible();
  const options = wizard(page).locator('extra-option');
  await expect(options.getByText(/lei|gratuit/)).toHaveCount(0);
});

test('login details for medical images stay in the tab’s storage until the question is sent', async ({
  page,
  platform,
}) => {
  const start = () => openWizard(page, 'interpret-medical-test', 'Interpretează analize');
  await start();
  await write(page);
  await addImaging(page);
  // 28 characters repeated 10 times plus the 12 of the password make 292, which is 42 more than
  // allowed. The form shows the excess instead of cutting it off, then refuses to go on and
  // focuses the field.
  await instructions(page).fill(`${'Deschideți pagina clinicii. '.repeat(10)}Parola: 1234`);
  await expect(wizard(page).getByText('Ați depășit limita de caractere! 292/250')).toBeVisible();
  await clickInDialog(page, 'Continuă');
  await expect(instructions(page)).toBeFocused();
  await instructions(page).fill('Parola: 1234');

  await page.keyboard.press('Escape');
  await start();
  await expect(instructions(page)).toHaveValue('Parola: 1234');
  // Local storage outlives the tab, so the password must not be in it. The form was restored after
  // a page load all the same, so the text came from the storage of this tab.
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('1234');
  await clickInDialog(page, 'Continuă');
  // Holds up a call that sending the question waits for, so the reload happens after the click on
  // the payment button but before the question leaves the browser. The hold must be set before
  // that click.
  const release = delayCalls(platform, 'fetchFlagState');
  await clickInDialog(page, 'Plătește');
  await page.reload();
  release();
  // The reload came before the order was sent, so the instructions must still be there.
  await start();
  await expect(instructions(page)).toHaveValue('Parola: 1234');
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await expect(button(page, 'Aprobă plata')).toBeVisible();
  expect(asked(platform)[0]!.medicalImagistics![0]!.uploadLinkInfo).toBe('Parola: 1234');
  // Once the question has been sent, the login details are no longer needed and must be gone from
  // the tab's storage, too.
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('1234');
});

test('if a patient asks without choosing a doctor, the medical specialty viewed last is displayed as preferred', async ({
  page,
}) => {
  await page.goto('/doctors/overview');
  await page.getByRole('link', { name: 'Psihologi' }).click();
  // The filter must be in the address before the step back. Otherwise the browser would leave the
  // overview instead of returning to it.
  await expect(page).toHaveURL(/specialty=/);
  await page.goBack();
  await page.getByText('Nu cunoști specialitatea?').click();
  await button(page, 'Scrie întrebare').click();
  await write(page);
  await clickInDialog(page, 'Continuă');
  await expect(wizard(page).getByText('Specialitate preferată')).toBeVisible();
});

test('sending a clarification that a doctor requested is free', async ({ page, platform }) => {
  const parent = platform.data.questions.get(toClarify)!;
  const medicalImagistics = [{ medicalImagisticType: { ro: 'RMN', en: 'MRI' } }];
  // Adds a second doctor after the one already assigned, so the test also covers a question that
  // has been passed on.
  const assignedDoctors = [...parent.assignedDoctors!, { doctorId: doctor, assignedAt: new Date() }];
  platform.data.questions.update(parent._id, { medicalImagistics, assignedDoctors });
  const created = callsOf(page, 'createQuestion');
  // Holds back the doctors' profiles as well. The page is opened directly at the address of the
  // form, so the form has to cope with a doctor whose record arrives later.
  const connection = await holdBack(page, 'createQuestion', 'doctorProfiles');
  await page.goto(`/conversations/${parent._id}(modal:open-free-clarification-modal)`);
  await connection.release('doctorProfiles');
  await expect(wizard(page).getByText('Gratuit', { exact: true })).toBeVisible();
  const about = `${parent.patientDetails!.nickname} · ${parent.title}`;
  await expect(wizard(page).getByText(about, { exact: true })).toBeVisible();
  // An attempt with no text must send nothing and lead the patient to the empty field.
  await clickInDialog(page, 'Trimite gratuit');
  await expect(wizard(page).getByLabel('Clarificări')).toBeFocused();
  await wizard(page).getByLabel('Clarificări').fill(TEXT);
  // The warning matters only while no picture is attached. It must be in view before the choice of
  // a file and disappear after it.
  const lastChance = wizard(page).getByText('După trimitere nu mai poți adăuga imagini.');
  await expect(lastChance).toBeInViewport();
  await page.locator('file-picker input').setInputFiles(skin);
  await expect(page.locator('file-picker img')).toBeVisible();
  await expect(lastChance).toHaveCount(0);
  await clickInDialog(page, 'Trimite gratuit');
  await connection.release('createQuestion');
  // Sending the clarification changes the doctor to ask next, whose record the form then loads.
  await connection.release('doctorProfiles');
  await expect(wizard(page)).toBeHidden();
  const child = platform.data.questions.findOne(({ parentId }) => parentId === parent._id)!;
  expect([child.description, child.title, child.files?.length]).toEqual([TEXT, parent.title, 1]);
  // The list holds the arguments as the page sent them, with the form first. The images of the
  // original question must not be sent along, and the empty fields have to be present with these
  // values. One entry also means that the form was sent only once.
  expect(created.map(([form]) => form)).toMatchObject([
    { medicalImagistics: [], videoName: '', veterinary: null, preference: null },
  ]);
  await expect(page).toHaveURL(({ pathname }) => pathname === `/conversations/${child._id}`);
});

test('a clarification that a patient sends after the doctor’s answer can become a follow-up question', async ({
  page,
  platform,
}) => {
  const { questions } = platform.data;
  const { _id, answers } = questions.get(toClarify)!;
  await page.goto(`/conversations/${_id}`);
  await page.getByRole('button', { name: /Trimite clarificări/ }).click();
  await wizard(page).getByLabel('Clarificări').fill(TEXT);
  // The doctor answers while the patient is still writing, so the request for a clarification is
  // already settled when the text is sent. The platform must refuse it, and the text moves on to
  // the form for a follow-up question.
  questions.update(_id, {
    answers: [...answers!, { doctorId: doctor, answer: 'Ceai.', createdAt: new Date() }],
  });
  await clickInDialog(page, 'Trimite gratuit');
  await expect(wizard(page).getByText('Ai primit între timp răspunsul.')).toBeVisible();
  await page.keyboard.press('Escape');
  await button(page, 'Scrie întrebare suplimentară').click();
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(TEXT);
  expect(questions.findOne(({ parentId }) => parentId === _id)).toBeUndefined();
});

test('an unsent clarification moves to the follow-up form if the patient has sent another one from a second device', async ({
  page,
  platform,
}) => {
  const { questions } = platform.data;
  const parent = questions.get(toClarify)!;
  await page.goto(`/conversations/${parent._id}`);
  await page.getByRole('button', { name: /Trimite clarificări/ }).click();
  await wizard(page).getByLabel('Clarificări').fill(TEXT);
  let last = parent;
  // Builds a chain behind the open page: the question gets `second` as its child, which in turn
  // gets `third`. Both links must be set, `childId` on the earlier record and `parentId` on the
  // later one. The index grows by one each time.
  for (const _id of ['second', 'third']) {
    questions.update(last._id, { childId: _id });
    last = questions.insert({
      ...parent,
      _id,
      parentId: last._id,
      index: last.index! + 1,
      isFreeClarification: true,
      answers: [{ doctorId: doctor, answer: 'Ceai.', createdAt: new Date() }],
    });
  }
  await clickInDialog(page, 'Trimite gratuit');
  await expect(page.getByText('După răspuns, textul te așteaptă')).toBeVisible();
  // The text has to wait at the end of the chain, because only its last question can get a
  // follow-up.
  await page.goto('/conversations/third');
  await button(page, 'Scrie întrebare suplimentară').click();
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(TEXT);
});

test('an unsent clarification becomes a follow-up question with its picture, but without unselected medical images', async ({
  page,
  platform,
}) => {
  const { questions } = platform.data;
  const parent = questions.get(toClarify)!;
  const { _id, answers = [] } = parent;
  // The original question has medical images, but the patient doesn't tick the option to send them
  // again. They must not slip into the follow-up question through the draft.
  questions.update(_id, { medicalImagistics: [{ medicalImagisticType: { ro: 'RMN', en: 'MRI' } }] });
  await page.goto(`/conversations/${_id}`);
  await page.getByRole('button', { name: /Trimite clarificări/ }).click();
  // An earlier question has the same text, which must not make the draft count as sent.
  await wizard(page).getByLabel('Clarificări').fill(parent.description!);
  await page.locator('file-picker input').setInputFiles(skin);
  await expect(page.locator('file-picker img')).toBeVisible();
  // With this answer, the page offers a follow-up question instead of a clarification, so the
  // draft has to change forms during the reload.
  questions.update(_id, {
    answers: [...answers, { doctorId: doctor, answer: 'Ceai.', createdAt: new Date() }],
  });
  await page.reload();
  await button(page, 'Scrie întrebare suplimentară').click();
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(parent.description!);
  await expect(images(page).getByRole('img')).toBeVisible();
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();
  const child = questions.findOne(({ parentId }) => parentId === _id)!;
  // The list of images may be absent or empty, and both count as none.
  expect([child.files?.length, child.medicalImagistics?.length ?? 0]).toEqual([1, 0]);
});

test('a clarification that was sent before the page closed doesn’t reappear in the follow-up form', async ({
  page,
  platform,
}) => {
  const { questions } = platform.data;
  const { _id } = questions.get(toClarify)!;
  // The response never reaches this page, so the page can't delete the draft when the
  // clarification is sent. At the next visit, it has to work out from the stored question that the
  // text was sent.
  await holdBack(page, 'createQuestion');
  await page.goto(`/conversations/${_id}`);
  await page.getByRole('button', { name: /Trimite clarificări/ }).click();
  await wizard(page).getByLabel('Clarificări').fill(TEXT);
  await clickInDialog(page, 'Trimite gratuit');
  // Waits until the platform has linked the new question to the old one. Only then is there an id
  // to answer and to open.
  await expect.poll(() => questions.get(_id)!.childId).toBeTruthy();
  const { childId } = questions.get(_id)!;
  questions.update(childId!, { answers: [{ doctorId: doctor, answer: 'Ceai.', createdAt: new Date() }] });
  await page.goto(`/conversations/${childId}`);
  await button(page, 'Scrie întrebare suplimentară').click();
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue('');
});

test('the follow-up form stays open while a failed request is repeated after a reconnect', async ({
  page,
  platform,
}) => {
  const { data, methods } = platform;
  const { _id: owner } = userOf(platform, 'patient');
  // Looks for an answered question of the patient that is itself a follow-up, since an index of 0
  // is ruled out, and that has no child yet. Such a question has earlier ones to load and still
  // allows a new one.
  const { _id } = data.questions.findOne(
    (question) =>
      question.owner === owner && !!question.index && !question.childId && !!question.answers?.length,
  )!;
  const load = methods['getPreviousQuestions']!;
  // Fails on every call until the method is replaced again below, so the form opens with this
  // request unanswered.
  methods['getPreviousQuestions'] = () => Promise.reject(new PlatformError(500));
  const goOffline = await prepareOffline(page);
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Scrie întrebare suplimentară').click();
  await wizard(page).getByLabel('Explică problema în detaliu').fill(TEXT);
  let isRepeated = false;
  // Must be in place before the connection is cut, as the page repeats the request once it is
  // connected again. The flag proves that this happened, so that the focus isn't checked too
  // early.
  methods['getPreviousQuestions'] = (...args) => {
    isRepeated = true;
    return load(...args);
  };
  await goOffline(async () => undefined);
  await expect.poll(() => isRepeated).toBe(true);
  // If the form had been closed or built anew while the request was repeated, the field would have
  // lost the focus.
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toBeFocused();
});

/** Opens the form to clarify a question with two medical images that the doctor can't open. Returns the question's id. */
async function clarifyImaging(page: Page, { data }: LocalPlatform, owner: string): Promise<string> {
  const { _id } = data.questions.findOne(({ medicalImagistics }) => medicalImagistics?.length === 2)!;
  const answer = { doctorId: radiologist, createdAt: new Date(), freeClarificationRequired: true };
  // The question must belong to the signed-in patient, or the page wouldn't offer the form. The
  // answers are replaced by a single one that asks for a clarification. This has to happen before
  // the page is loaded.
  data.questions.update(_id, { owner, answers: [{ ...answer, answer: 'Arhiva nu se deschide.' }] });
  await page.goto(`/conversations/${_id}`);
  await page.getByRole('button', { name: /Trimite clarificări/ }).click();
  return _id;
}

test('a clarification isn’t sent without the medical images that the patient wants to send again', async ({
  page,
  platform,
}) => {
  const _id = await clarifyImaging(page, platform, userOf(platform, 'patient')._id);
  await wizard(page).getByLabel('Clarificări').fill(TEXT);
  await wizard(page).getByLabel('Trimite imagistica din nou').check();
  const missing = wizard(page).getByText('Trebuie să încarci o arhivă!');
  await expect(missing).toHaveCount(0);
  await clickInDialog(page, 'Trimite gratuit');
  await expect(missing.first()).toBeFocused();

  // The upload starts but never ends, so the reload interrupts it. The choice of the archive is
  // then lost, and the form must ask for it again instead of sending the clarification without it.
  await page.route('**/upload/**', () => undefined);
  await page.locator('#archive-0').setInputFiles('platform/demo/files/rmn.zip');
  await expect(missing).toHaveCount(0);
  await page.reload();
  await page.getByRole('button', { name: /Trimite clarificări/ }).click();
  await expect(page.getByText('Unele fișiere atașate nu au ajuns la noi')).toBeVisible();
  await clickInDialog(page, 'Trimite gratuit');
  // One message for each of the two images, since neither has an archive or a link now.
  await expect(missing).toHaveCount(2);

  // A single link is enough.
  const xRay = wizard(page).locator('clarified-imaging section').last();
  await xRay.getByRole('button', { name: 'Link' }).click();
  await clickInDialog(page, 'Trimite gratuit');
  await expect(xRay.getByText('Trebuie să completați cu link-ul primit!')).toBeVisible();
  expect(platform.data.questions.findOne(({ parentId }) => parentId === _id)).toBeUndefined();
  await xRay.getByLabel('Inserează link-ul').fill('https://imagini.example/2');
  await clickInDialog(page, 'Trimite gratuit');
  await expect(wizard(page)).toBeHidden();
  const child = platform.data.questions.findOne(({ parentId }) => parentId === _id)!;
  // Only the image with the link is sent. The other one, which the patient left empty, is dropped
  // and not stored without a source.
  expect(child.medicalImagistics).toMatchObject([{ uploadLink: 'https://imagini.example/2' }]);
});

test('unreadable medical images can be sent again for free', async ({ page, platform, signIn, browser }) => {
  const { data } = platform;
  const _id = await clarifyImaging(page, platform, userOf(platform, 'patient')._id);
  // A link in the text is refused, and the form points to the option made for it.
  await wizard(page).getByLabel('Clarificări').fill('Am pus-o și pe http://clinica.ro/rmn');
  await clickInDialog(page, 'Trimite gratuit');
  await expect(wizard(page).getByText('bifați "Trimite imagistica din nou"')).toBeVisible();
  await wizard(page).getByLabel('Clarificări').fill(TEXT);
  await wizard(page).locator('image-picker input').setInputFiles('platform/demo/files/analize.pdf');
  await wizard(page).getByLabel('Trimite imagistica din nou').check();
  // These describe where to look and are evaluated on each use, so they still work after the
  // reload below.
  const [scan, xRay] = [0, 1].map((at) => wizard(page).locator('clarified-imaging section').nth(at));
  await scan!.locator('input[type=file]').setInputFiles('platform/demo/files/rmn.zip');
  await xRay!.getByRole('button', { name: 'Link' }).click();
  await xRay!.getByLabel('Inserează link-ul').fill('https://imagini.example/2');
  // An unfinished upload wouldn't survive the reload, so the archive must have arrived first.
  await expect(wizard(page).locator('imaging-source progress')).toHaveCount(0);
  await page.setViewportSize(screens.phone);
  await wizard(page).locator('image-picker').scrollIntoViewIfNeeded();
  await expect(wizard(page).locator('image-picker canvas')).toBeVisible();
  await page.reload();
  await page.getByRole('button', { name: /Trimite clarificări/ }).click();
  await expect(scan!.getByText('rmn.zip')).toBeVisible();
  await clickInDialog(page, 'Trimite gratuit');
  await expect(wizard(page)).toBeHidden();

  const child = data.questions.findOne(({ parentId }) => parentId === _id)!;
  expect(child.type?.price).toBe(0);
  expect(child.files).toHaveLength(1);
  expect(child.medicalImagistics).toMatchObject([
    { medicalImagisticType: { ro: 'RMN' }, archive: [{ name: 'rmn.zip' }], price: 0 },
    { medicalImagisticType: { ro: 'Radiografie' }, archive: [], uploadLink: 'https://imagini.example/2' },
  ]);
  const doctorPage = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn(data.users.get(radiologist)!, doctorPage);
  await doctorPage.goto(`/conversations/${child._id}`);
  // Starts waiting before the click, as the download could otherwise begin before anyone listens
  // for it. Comparing the bytes shows that the doctor gets the archive exactly as the patient sent
  // it.
  const download = doctorPage.waitForEvent('download');
  await doctorPage.getByRole('link', { name: 'rmn.zip' }).click();
  expect(readFileSync(await (await download).path())).toEqual(readFileSync('platform/demo/files/rmn.zip'));
  await doctorPage.close();
});

test('discount codes and credits lower the price of a question', async ({ page, platform }) => {
  changePatient(platform, { credits: 100 });
  platform.data.codes.insert({
    code: 'TOAMNA20',
    active: true,
    discountType: DiscountType.MARKETING,
    valueType: ValueType.PERCENTAGE,
    value: 20,
  });
  await openWizard(page);
  await write(page);
  await wizard(page).getByLabel('Prioritizează întrebarea').check();
  await clickInDialog(page, 'Continuă');

  const price = wizard(page).locator('price-breakdown');
  const code = wizard(page).getByLabel('Ai un cod promoțional?');
  const apply = button(wizard(page), 'Aplică');
  await code.fill('maria20');
  await apply.click();
  await expect(
    wizard(page).getByText('Nu poți să-ți folosești propriul cod. Dă-l unui prieten!'),
  ).toBeVisible();
  await code.fill('nimic');
  await apply.click();
  await expect(wizard(page).getByText('Codul introdus nu este valid!')).toBeVisible();
  await expect(price).toContainText('Preț total 70 lei');
  // The code is stored in capitals, so case must not matter. It takes 20% off 70 lei, which leaves
  // 56.
  await code.fill('toamna20');
  await apply.click();
  await expect(price).toContainText('Preț total 56 lei');
  await expect(price).toContainText('a fost aplicată o reducere de 20%');
  await expect(code).toBeHidden();
  // With the code applied, the patient can no longer go back to change the question for which the
  // price was worked out.
  await expect(wizard(page).getByRole('button', { name: 'Înapoi' })).toBeDisabled();

  // Closing the form drops the discount. The credits then pay for the full 70 lei and not for 56,
  // as the stored question shows: 70 credits used and 100 - 70 = 30 left.
  await page.keyboard.press('Escape');
  await openWizard(page);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Aplică creditele');
  await expect(price).toContainText('Preț total 0 lei');
  // The focus must not move to a button that sends the question.
  const focused = wizard(page).locator(':focus');
  await expect(focused).toHaveCount(1);
  await expect(focused).not.toHaveText('Trimite gratuit');
  await expect(wizard(page).getByRole('button', { name: 'Plătește' })).toHaveCount(0);
  await clickInDialog(page, 'Trimite gratuit');
  // The end of the pattern allows no query, so the address has no order id: nothing had to be
  // paid.
  await page.waitForURL(/\/conversations\/\w+$/);
  expect(asked(platform).map(({ type, credits }) => [type?.price, credits])).toEqual([[0, 70]]);
  expect(userOf(platform, 'patient').patientProfile?.credits).toBe(30);
});

test('an unsent question reappears in the form after a payment outage', async ({ page, platform }) => {
  await openWizard(page);
  await write(page);
  // Switches the payments off while the form is open. The patient must be told at once and not
  // only after trying to pay.
  switchPayments(platform, false);
  await expect(wizard(page).getByText('Problemă tehnică neprevăzută')).toBeVisible();
  await expect(wizard(page).getByText('textul te așteaptă aici')).toBeVisible();
  await clickInDialog(page, 'Anulează');
  switchPayments(platform, true);
  await openWizard(page);
  await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(TEXT);
});

test.describe('Sending a question', () => {
  // Set the browser's clock ten minutes fast, and hide the server's time from the page.
  test.beforeEach(async ({ page, platform }) => {
    await page.addInitScript(() => {
      const { now } = Date;
      Date.now = () => now() + 600_000;
    });
    // Answers the page's `HEAD` requests itself with an empty response, which has no headers from
    // the platform and so no time. Other requests for the same address go through as usual.
    await page.route(platform.rootUrl, (route) =>
      route.request().method() === 'HEAD' ? route.fulfill() : route.fallback(),
    );
  });

  /** Disconnects the page once, before or after the platform has received the question. */
  async function disconnect(page: Page, moment: 'before' | 'after'): Promise<void> {
    // Shared by all connections of the page, so only the first one is cut. The page reconnects
    // through the same route, and everything then passes.
    let isBroken = false;
    const cut = (socket: WebSocketRoute, server: WebSocketRoute) => {
      isBroken = true;
      void socket.close();
      void server.close();
    };
    await page.routeWebSocket('**/websocket', (socket) => {
      const server = socket.connectToServer();
      let callId = '';
      socket.onMessage((text) => {
        const { id, method } = JSON.parse(String(text));
        if (method === 'createQuestion') callId = id;
        // The call is dropped together with the connection, so the platform never sees the
        // question.
        if (method === 'createQuestion' && moment === 'before' && !isBroken) return cut(socket, server);
        server.send(text);
      });
      server.onMessage((text) => {
        const { msg, id } = JSON.parse(String(text));
        // The platform has handled the call, but its result is thrown away. The id ties the result
        // to the call, because other results arrive on the same connection.
        if (msg === 'result' && id === callId && !isBroken) return cut(socket, server);
        socket.send(text);
      });
    });
  }

  for (const way of ['card', 'credits'] as const) {
    for (const moment of ['before', 'after'] as const) {
      test(`a question paid by ${way} isn’t lost if the connection breaks ${moment} the server receives it`, async ({
        page,
        platform,
      }) => {
        if (way === 'credits') changePatient(platform, { credits: 100 });
        await disconnect(page, moment);
        await openWizard(page);
        await write(page);
        // The platform removes the double space.
        await wizard(page).getByLabel('Nume').fill('Maria  Popa');
        await clickInDialog(page, 'Continuă');
        if (way === 'credits') await clickInDialog(page, 'Aplică creditele');
        const send = way === 'credits' ? 'Trimite gratuit' : 'Plătește';
        await clickInDialog(page, send);
        // If the question never arrived, the form must say so, and the draft has to survive a
        // reload. In the other case the page must find the stored question after reconnecting and
        // continue with it, without creating a second one.
        if (moment === 'before') {
          await expect(page.getByText('nu s-a trimis nimic')).toBeVisible();
          expect(asked(platform)).toHaveLength(0);
          await page.reload();
          await openWizard(page);
          await expect(wizard(page).getByLabel('Explică problema în detaliu')).toHaveValue(TEXT);
          return;
        }
        if (way === 'card') {
          await button(page, 'Aprobă plata').click();
        }
        await page.waitForURL(/\/conversations\/\w+/);
        expect(asked(platform)).toHaveLength(1);
      });
    }
  }

  test('asking again after a lost response opens the question already sent', async ({ page, platform }) => {
    // Unlike `disconnect`, this keeps the connection open and swallows only the result of the
    // call, so the page has no sign that anything went wrong.
    await page.routeWebSocket('**/websocket', (socket) => {
      const server = socket.connectToServer();
      let callId = '';
      socket.onMessage((text) => {
        const { id, method } = JSON.parse(String(text));
        if (method === 'createQuestion') callId = id;
        server.send(text);
      });
      server.onMessage((text) => {
        if (JSON.parse(String(text)).id !== callId) socket.send(text);
      });
    });
    await openWizard(page);
    await write(page);
    await wizard(page).getByLabel('Adaugă imagini cu afecțiunea').check();
    await chooseImage(page, ecg);
    await expect(images(page).getByText('S-a încărcat Fișier 1')).toBeAttached();
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await expect.poll(() => asked(platform).length).toBe(1);
    // Leaves the form while it is still waiting. The draft, with its picture, is therefore still
    // in the browser although the question has been stored.
    await page.goto(`/doctors/${doctor}`);
    let isImageMissed = false;
    // Watches for the notice in the background, with no time limit, so that even a brief
    // appearance is recorded. A check at the end would miss one that has vanished. The wait fails
    // when the page closes after the test, hence the `catch`.
    const notice = page.getByText('nu mai există').waitFor({ timeout: 0 });
    notice.then(() => (isImageMissed = true)).catch(() => undefined);
    await button(page, 'Scrie întrebare').click();
    await page.waitForURL(`/conversations/${asked(platform)[0]!._id}`);
    await expect(page.getByText('Eroare la plată: Plată neefectuată')).toBeVisible();
    expect(isImageMissed).toBe(false);
  });
});
