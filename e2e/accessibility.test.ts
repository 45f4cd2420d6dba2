/*
 * Opens the client in a real browser and collects accessibility and layout faults as lists of
 * strings, where an empty list means a pass. The first group of tests visits the pages of each
 * role at phone and desktop size, and reports the faults by address. The second group opens
 * dialogs on a phone screen by following a table of steps, then checks how focus moves. In both
 * groups the scripts that the checks rely on must be registered before `goto`, because they're
 * injected only when a document loads.
 */
import { setTimeout } from 'node:timers/promises';
import type { ElementHandle, Locator, Page } from '@playwright/test';
import axe from 'axe-core';
import { demoId, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { conversation, pagesOf } from './addresses';
import { expect, moveCaretToEnd, nextFrame, screens, waitUntilLoaded, test, userOf } from './fixtures';

/**
 * These globals exist only in the browser, where the init scripts create them. Functions given to
 * `evaluate` run there too, so they can't reach this module's constants unless these are passed as
 * arguments.
 */
declare const window: Window & { axe: typeof axe; layoutShift: number };

/**
 * The limit applies to the sum of all shifts on a page, so small ones add up: three shifts of
 * 0.008 make 0.024 and fail.
 */
const MAX_LAYOUT_SHIFT = 0.02;

/** Allowed font sizes in pixels. */
const TEXT_SIZES = [14, 16, 18, 24, 48];

/** Returns the accessibility violations of the open dialog, or of the page if no dialog is open. */
async function faultsOn(page: Page): Promise<string[]> {
  const violations = await page.evaluate(async () => {
    // Texts that are still fading in would fail the contrast check.
    document.getAnimations().forEach((animation) => animation.cancel());
    // A modal dialog makes the page behind it inert, so only the dialog is worth checking while
    // it's open.
    const include = document.querySelector('dialog[open]') ?? document;
    // Ignore the faded items at the edges of a scrolling row.
    const context = { include, exclude: '[fadeVisibleItems] [style*="opacity: 0"]' };
    return (await window.axe.run(context, { resultTypes: ['violations'] })).violations;
  });
  // A rule that fails on two elements gives one line, such as `color-contrast: .price, .date`.
  return violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target).join(', ')}`);
}

/** Adds up the layout shifts while the platform's messages arrive one by one, as on a slow connection. */
async function watchLayoutShift(page: Page): Promise<void> {
  // The route must exist before the page opens its socket. Registering `onMessage` on the server's
  // side stops the automatic forwarding in that direction only, so the page's own messages still
  // go straight to the server.
  await page.routeWebSocket('**/websocket', (socket) => {
    let earlier = Promise.resolve();
    socket.connectToServer().onMessage((text) => {
      // Each message waits for the one before it, which keeps their order and puts about 5 ms
      // between them. Ten messages that arrive together are spread over at least 50 ms. This
      // `setTimeout` is the promise version from Node.
      earlier = earlier.then(() => setTimeout(5)).then(() => socket.send(text));
    });
  });
  // The script runs again in each new document, so the sum starts from 0 at every address.
  await page.addInitScript(() => {
    window.layoutShift = 0;
    // `buffered` also delivers the shifts that happened before the observer was registered.
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries())
        window.layoutShift += (entry as unknown as { value: number }).value;
    }).observe({ type: 'layout-shift', buffered: true });
  });
}

const oddTextSizes = (page: Page): Promise<string[]> =>
  page.evaluate((sizes) => {
    const sizeOf = (element: Element) => parseFloat(getComputedStyle(element).fontSize);
    // Only an element's own text nodes count. Otherwise a container would be reported for text
    // that its children show in another size.
    const hasText = ({ childNodes }: Element) =>
      [...childNodes].some((node) => node instanceof Text && node.data.trim());
    const elements = [...document.querySelectorAll('#content *')].filter(hasText);
    // Sizes must match exactly, so 15 px or 14.4 px is reported.
    const odd = elements.filter((element) => !sizes.includes(sizeOf(element)));
    return odd.map((element) => `${sizeOf(element)} px: ${element.textContent}`);
  }, TEXT_SIZES);

/**
 * Doubles the browser's standard font size from 16 to 32 px and returns the texts that then stick
 * out sideways from the surface they're on. It needs Chromium, because it uses a DevTools session.
 */
async function textsCutWhenLarge(page: Page): Promise<string[]> {
  const browser = await page.context().newCDPSession(page);
  const setTextSize = async (standard: number) => {
    await browser.send('Page.setFontSizes', { fontSizes: { standard } });
    await nextFrame(page);
  };
  await setTextSize(32);
  const cut = await page.evaluate(() => {
    const range = document.createRange();
    const texts = document.createTreeWalker(document.querySelector('#content')!, NodeFilter.SHOW_TEXT);
    const cutTexts: string[] = [];
    while (texts.nextNode()) {
      const text = texts.currentNode as Text;
      let element = text.parentElement!;
      if (!element.checkVisibility() || element.closest('.visually-hidden')) continue;
      range.selectNodeContents(text);
      const { left, right, width } = range.getBoundingClientRect();
      // Reads `element` anew at each call, so it follows the climb in the loop below.
      const isCutOnPurpose = () =>
        getComputedStyle(element).textOverflow === 'ellipsis' ||
        /auto|scroll/.test(getComputedStyle(element).overflowX);
      // Climbs from the text to the nearest surface that should hold it, or to an ancestor that
      // shortens or scrolls its content. The climb always ends, because the walker visits only
      // texts inside `#content`.
      while (!element.matches('button, .button, .segment, .message, td, #content') && !isCutOnPurpose())
        element = element.parentElement!;
      const surface = element.getBoundingClientRect();
      // Whitespace that isn't rendered has no width and is skipped. The 1 px tolerance absorbs
      // rounding: if the surface ends at 300, a text that ends at 300.8 passes and one that ends
      // at 302 is reported.
      if (width && !isCutOnPurpose() && (left < surface.left - 1 || right > surface.right + 1))
        cutTexts.push(`cut when large: ${text.data.trim()}`);
    }
    return cutTexts;
  });
  // Restore the size, because later checks measure the same page and `oddTextSizes` would
  // otherwise see enlarged texts.
  await setTextSize(16);
  return cut;
}

async function fillInvalidFields(screen: Page | Locator): Promise<void> {
  // Handles are taken up front, because a field that becomes valid no longer matches the selector,
  // and a locator would then point to a different field.
  for (const field of await screen.locator('[aria-invalid=true]').elementHandles()) {
    // Choose the third option: in lists of dates, the second is today, whose hours may have passed.
    if (await field.evaluate((element) => element instanceof HTMLSelectElement))
      await field.selectOption({ index: 2 });
    else await field.fill((await field.getAttribute('type')) === 'email' ? 'maria@example.org' : '44');
  }
}

async function faultsInDialogs(page: Page): Promise<string[]> {
  const faults: string[] = [];
  // As above, handles are needed: an opened dialog stops matching `:not([open])`.
  const dialogs = page.locator('dialog:not([open])');
  for (const dialog of await dialogs.elementHandles()) {
    const isFilled = await dialog.evaluate((element: HTMLDialogElement) => {
      // Dialogs whose content hasn't been rendered are skipped here. The table of dialogs below
      // reaches such content by clicking.
      if (!element.querySelector('.content')?.textContent?.trim()) return false;
      element.showModal();
      return true;
    });
    if (!isFilled) continue;
    faults.push(...(await faultsOn(page)));
    // Close it before the next one opens, because `faultsOn` checks the first open dialog in the
    // document.
    await dialog.evaluate((element: HTMLDialogElement) => element.close());
  }
  return faults;
}

for (const role of ['visitor', 'patient', 'doctor', 'admin'] as const) {
  test(`every page of the ${role} passes the accessibility and layout checks`, async ({ page, signIn }) => {
    // One test visits all addresses of a role, so it gets three times the usual timeout.
    test.slow();
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.addInitScript(axe.source);
    await watchLayoutShift(page);
    if (role !== 'visitor') await signIn(role);
    // Faults are gathered for all addresses and compared once at the end, so one run reports every
    // page that fails.
    const faults: Record<string, string[]> = {};
    for (const address of pagesOf[role]) {
      await page.setViewportSize(screens.phone);
      await page.goto(`/${address}`);
      await waitUntilLoaded(page);
      if (!(await page.locator('#content').innerText()).trim()) continue;
      // Read the sum before the font size and the viewport change, because both move the layout
      // themselves.
      const layoutShift = await page.evaluate(() => window.layoutShift);
      const found = layoutShift > MAX_LAYOUT_SHIFT ? [`layout shift: ${layoutShift}`] : [];
      found.push(...(await faultsOn(page)), ...(await textsCutWhenLarge(page)));
      await page.setViewportSize(screens.desktop);
      await nextFrame(page);
      found.push(...(await faultsOn(page)), ...(await oddTextSizes(page)), ...(await faultsInDialogs(page)));
      // A fault found at both screen sizes is listed once.
      if (found.length) faults[address] = [...new Set(found)];
    }
    expect(faults).toEqual({});
  });
}

/** The name of a button or link to click, or a function to run. */
type Step = string | RegExp | ((page: Page, platform: LocalPlatform) => unknown);

/**
 * Steps that are functions aren't expected to open a dialog: the test neither waits for one nor
 * runs the checks after them, and doesn't remember what they clicked. Use this instead of a plain
 * name for a button that only prepares the page.
 */
const press = (name: string) => (page: Page) =>
  page.getByRole('button', { name, exact: true }).first().click();
const write = async (page: Page) => {
  const field = page.getByRole('textbox').first();
  await moveCaretToEnd(field);
  await field.pressSequentially('Mulțumesc!');
};
const chooseDoctor = async (page: Page) => {
  await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('pădureanu');
  await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
};
/**
 * Changes the patient directly in the platform's data while the page is open, so that the next
 * click meets a user without an address.
 */
const loseEmail = (_: Page, platform: LocalPlatform) =>
  platform.data.users.update(userOf(platform, 'patient')._id, { emails: [] });
/** Makes the patient's video consultation unpaid, and books its time for somebody else. */
const loseHour = (_: Page, { data }: LocalPlatform) => {
  // The transactions are read before they're cleared, so the second question can take them over
  // together with the doctor and the time.
  const { _id, chosenDoctor, videoMeetingDetails, transactions } = data.questions.get(
    demoId('consultație video'),
  )!;
  data.questions.update(_id, { transactions: [] });
  data.questions.insert({
    chosenDoctor,
    assignedDoctors: [{ doctorId: chosenDoctor! }],
    videoMeetingDetails,
    transactions,
  });
};

const profile = (specialty: string) => `doctors/${doctorId(specialty)}`;
/**
 * The first name is a button on the doctor's page, and the other two are pressed in the dialog
 * that it opens.
 */
const ask = ['Scrie întrebare', 'Continuă', 'Continuă'] as const;

/** Each row has the dialog's purpose, the user, the URL and the steps that open the dialog. */
const dialogs: [string, 'visitor' | 'patient' | 'doctor' | 'admin', address: string, ...Step[]][] = [
  [
    'that explains how to ask a question without choosing a specialty',
    'visitor',
    'doctors/auto',
    'Cum funcționează?',
  ],
  [
    'that explains how to ask the first available specialist',
    'visitor',
    'doctors/dynamic?specialty=Cardiologie',
    'Cum funcționează?',
  ],
  [
    'that explains how to send test results',
    'visitor',
    'doctors/interpret-medical-test',
    'Cum funcționează?',
  ],
  ['that explains how to ask a chosen doctor', 'visitor', profile('Cardiologie'), 'Cum funcționează?'],
  ['for a forgotten password', 'visitor', profile('Cardiologie'), ...ask, 'Ai uitat parola?'],
  ['to pay for a question', 'patient', profile('Cardiologie'), ...ask, 'Aplică'],
  [
    'to ask about test results',
    'patient',
    'doctors/interpret-medical-test',
    'Interpretează analize',
    'Adaugă analiză',
    'Continuă',
  ],
  ['to book a video call', 'patient', profile('Psihologie'), 'Consultație video', /^\d\d:\d\d$/, 'Continuă'],
  ['to add a missing e-mail address', 'patient', profile('Pediatrie'), loseEmail, 'Scrie întrebare'],
  ['with a doctor’s own prices', 'patient', 'dr/ana.padureanu', 'Cum funcționează?'],
  [
    'to pay for a video call',
    'patient',
    'dr/ana.padureanu',
    'Consultație telefonică/video',
    'Adaugă interval de timp',
    'Continuă',
    'Continuă',
    'Aplică',
  ],
  ['to thank a doctor', 'patient', conversation('cabinet'), press('Da'), write, 'Trimite'],
  [
    'to reschedule a video call',
    'patient',
    conversation('consultație video'),
    loseHour,
    press('Editează'),
    /^Data și ora programării/,
  ],
  ['to reply to a doctor', 'patient', conversation('eczemă'), 'Trimite clarificări (gratuit)'],
  ['to ask a second doctor', 'patient', conversation('eczemă'), chooseDoctor, 'Întreabă încă un doctor'],
  ['with an attached image', 'patient', conversation('palpitații'), 'Fișier 1'],
  ['with an attached PDF file', 'patient', conversation('palpitații'), 'Fișier 2'],
  ['with the invoice of a refund', 'patient', conversation('plată returnată'), 'Returnare'],
  [
    'about a changed answer',
    'doctor',
    conversation('extrasistole'),
    press('Modifică răspuns'),
    write,
    'Salvează',
  ],
  ['with a doctor’s identity card', 'doctor', 'profile/documents', 'Vezi document'],
  ['to copy the schedule of a week', 'doctor', 'profile/video-meetings-schedule', 'Importă programul'],
  ['to leave a video call', 'doctor', 'video-meeting/room', 'Doctori'],
  ...Object.entries({
    'with the details of a question': 'Vezi detalii',
    'to assign doctors to a question': 'Asignează doctori',
    'to send a notification': 'Trimite notificare',
    'to delete a question': 'Șterge întrebare',
    'to refund a question': /^Marchează întrebarea ca fiind rambursată/,
    'to add a note to a question': /notă/,
    'with a patient’s feedback': /^Feedback/,
    'with a patient’s thumbs up': /^Thumbs/,
  }).map(([purpose, name]): (typeof dialogs)[number] => [
    purpose,
    'admin',
    `control-panel/questions?assigned=all&answered=all&search=${demoId('extrasistole')}`,
    name,
  ]),
];

test.describe('On a phone', () => {
  test.use({ viewport: screens.phone });

  for (const [purpose, reader, address, ...steps] of dialogs) {
    test(`the accessibility checks pass in the dialog ${purpose}`, async ({ page, platform, signIn }) => {
      await page.emulateMedia({ reducedMotion: 'reduce' });
      await page.addInitScript(axe.source);
      if (reader !== 'visitor') await signIn(reader);
      await page.goto(`/${address}`);
      const dialog = page.getByRole('dialog');
      let opener: ElementHandle | null = null;
      for (const step of steps) {
        if (typeof step === 'function') {
          await step(page, platform);
          continue;
        }
        // Once a dialog is open, names are looked up inside it. With the steps in `ask`, 'Scrie
        // întrebare' is found on the page and both 'Continuă' in the dialog.
        const screen = (await dialog.isVisible()) ? dialog : page;
        await fillInvalidFields(screen);
        const link = screen.getByRole('link', { name: step, exact: true });
        const pressed = screen.getByRole('button', { name: step, exact: true }).or(link).first();
        // Keeps the control of the first named step only, since later ones are inside the dialog.
        // In the row for thanking a doctor it's 'Trimite', because `press('Da')` is a function.
        opener ??= await pressed.elementHandle();
        await pressed.click();
        await expect(dialog).toBeVisible();
        await waitUntilLoaded(page);
        // Runs after every named step, so each stage of a longer dialog is checked and not just
        // the last.
        expect(await faultsOn(page)).toEqual([]);
      }
      // Keyboard and screen reader users must start inside the dialog, not on the page behind it.
      expect(await dialog.evaluate((element) => element.contains(document.activeElement))).toBe(true);
      await page.keyboard.press('Escape');
      await expect(dialog).toBeHidden();
      // Focus must return to the very element that opened the dialog: an identical button rendered
      // in its place would fail. `opener` is set by now, because each row has at least one named
      // step.
      expect(await opener!.evaluate((element) => element === document.activeElement)).toBe(true);
    });
  }
});
