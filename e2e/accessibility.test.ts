import { setTimeout } from 'node:timers/promises';
import type { ElementHandle, Locator, Page } from '@playwright/test';
import axe from 'axe-core';
import { cardiologist, demoId, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { conversation, pagesOf } from './addresses';
import { expect, nextFrame, screens, waitUntilLoaded, test, userOf } from './fixtures';

declare const window: Window & { axe: typeof axe; layoutShift: number };

const MAX_LAYOUT_SHIFT = 0.02;

/** Allowed font sizes in pixels. */
const TEXT_SIZES = [14, 16, 18, 24, 48];

/** Returns the accessibility violations of the open dialog, or of the page if no dialog is open. */
async function faultsOn(page: Page): Promise<string[]> {
  const violations = await page.evaluate(async () => {
    // Texts that are still fading in would fail the contrast check.
    document.getAnimations().forEach((animation) => animation.cancel());
    const include = document.querySelector('dialog[open]') ?? document;
    // Ignore the faded items at the edges of a scrolling row.
    const context = { include, exclude: '[fadeVisibleItems] [style*="opacity: 0"]' };
    return (await window.axe.run(context, { resultTypes: ['violations'] })).violations;
  });
  return violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target).join(', ')}`);
}

/** Adds up the layout shifts while the platform's messages arrive one by one, as on a slow connection. */
async function watchLayoutShift(page: Page): Promise<void> {
  await page.routeWebSocket('**/websocket', (socket) => {
    let earlier = Promise.resolve();
    socket.connectToServer().onMessage((text) => {
      earlier = earlier.then(() => setTimeout(5)).then(() => socket.send(text));
    });
  });
  await page.addInitScript(() => {
    window.layoutShift = 0;
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries())
        window.layoutShift += (entry as unknown as { value: number }).value;
    }).observe({ type: 'layout-shift', buffered: true });
  });
}

const oddTextSizes = (page: Page): Promise<string[]> =>
  page.evaluate((sizes) => {
    const sizeOf = (element: Element) => parseFloat(getComputedStyle(element).fontSize);
    const hasText = ({ childNodes }: Element) =>
      [...childNodes].some((node) => node instanceof Text && node.data.trim());
    const elements = [...document.querySelectorAll('#content *')].filter(hasText);
    const odd = elements.filter((element) => !sizes.includes(sizeOf(element)));
    return odd.map((element) => `${sizeOf(element)} px: ${element.textContent}`);
  }, TEXT_SIZES);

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
      const isCutOnPurpose = () =>
        getComputedStyle(element).textOverflow === 'ellipsis' ||
        /auto|scroll/.test(getComputedStyle(element).overflowX);
      while (!element.matches('button, .button, .segment, .message, td, #content') && !isCutOnPurpose())
        element = element.parentElement!;
      const surface = element.getBoundingClientRect();
      if (width && !isCutOnPurpose() && (left < surface.left - 1 || right > surface.right + 1))
        cutTexts.push(`cut when large: ${text.data.trim()}`);
    }
    return cutTexts;
  });
  await setTextSize(16);
  return cut;
}

async function fillInvalidFields(screen: Page | Locator): Promise<void> {
  for (const field of await screen.locator('[aria-invalid=true]').elementHandles()) {
    // Choose the third option: in lists of dates, the second is today, whose hours may have passed.
    if (await field.evaluate((element) => element instanceof HTMLSelectElement))
      await field.selectOption({ index: 2 });
    else await field.fill((await field.getAttribute('type')) === 'email' ? 'maria@example.org' : '44');
  }
}

async function faultsInDialogs(page: Page): Promise<string[]> {
  const faults: string[] = [];
  const dialogs = page.locator('dialog:not([open])');
  for (const dialog of await dialogs.elementHandles()) {
    const isFilled = await dialog.evaluate((element: HTMLDialogElement) => {
      if (!element.querySelector('.content')?.textContent?.trim()) return false;
      element.showModal();
      return true;
    });
    if (!isFilled) continue;
    faults.push(...(await faultsOn(page)));
    await dialog.evaluate((element: HTMLDialogElement) => element.close());
  }
  return faults;
}

for (const role of ['visitor', 'patient', 'doctor', 'admin'] as const) {
  test(`every page of the ${role} passes the accessibility and layout checks`, async ({ page, signIn }) => {
    test.slow();
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.addInitScript(axe.source);
    await watchLayoutShift(page);
    if (role !== 'visitor') await signIn(role);
    const faults: Record<string, string[]> = {};
    for (const address of pagesOf[role]) {
      await page.setViewportSize(screens.phone);
      await page.goto(`/${address}`);
      await waitUntilLoaded(page);
      if (!(await page.locator('#content').innerText()).trim()) continue;
      const layoutShift = await page.evaluate(() => window.layoutShift);
      const found = layoutShift > MAX_LAYOUT_SHIFT ? [`layout shift: ${layoutShift}`] : [];
      found.push(...(await faultsOn(page)), ...(await textsCutWhenLarge(page)));
      await page.setViewportSize(screens.desktop);
      await nextFrame(page);
      found.push(...(await faultsOn(page)), ...(await oddTextSizes(page)), ...(await faultsInDialogs(page)));
      if (found.length) faults[address] = [...new Set(found)];
    }
    expect(faults).toEqual({});
  });
}

/** The name of a button or link to click, or a function to run. */
type Step = string | RegExp | ((page: Page, platform: LocalPlatform) => unknown);

const press = (name: string) => (page: Page) =>
  page.getByRole('button', { name, exact: true }).first().click();
const write = (page: Page) => page.getByRole('textbox').first().fill('Mulțumesc!');
const chooseDoctor = async (page: Page) => {
  await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('pădureanu');
  await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
};
const loseEmail = (_: Page, platform: LocalPlatform) =>
  platform.data.users.update(userOf(platform, 'patient')._id, { emails: [] });
/** Makes the patient's video consultation unpaid, and books its time for somebody else. */
const loseHour = (_: Page, { data }: LocalPlatform) => {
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

/** Each row has the user, the URL and the steps that open a dialog. */
const dialogs: ['visitor' | 'patient' | 'doctor' | 'admin', address: string, ...Step[]][] = [
  ['visitor', 'doctors/auto', 'Cum funcționează?'],
  ['visitor', 'doctors/dynamic?specialty=Cardiologie', 'Cum funcționează?'],
  ['visitor', 'doctors/interpret-medical-test', 'Cum funcționează?'],
  ['visitor', `doctors/${cardiologist}`, 'Cum funcționează?'],
  ['visitor', `doctors/${cardiologist}`, 'Scrie întrebare', 'Continuă', 'Continuă', 'Ai uitat parola?'],
  ['patient', `doctors/${cardiologist}`, 'Scrie întrebare', 'Continuă', 'Continuă', 'Aplică'],
  ['patient', 'doctors/interpret-medical-test', 'Interpretează analize', 'Adaugă analiză', 'Continuă'],
  ['patient', `doctors/${doctorId('Psihologie')}`, 'Consultație video', /^\d\d:\d\d$/, 'Continuă'],
  ['patient', `doctors/${doctorId('Pediatrie')}`, loseEmail, 'Scrie întrebare'],
  ['patient', 'dr/ana.padureanu', 'Cum funcționează?'],
  [
    'patient',
    'dr/ana.padureanu',
    'Consultație telefonică/video',
    'Adaugă interval de timp',
    'Continuă',
    'Continuă',
    'Aplică',
  ],
  ['patient', conversation('cabinet'), press('Da'), write, 'Trimite'],
  ['patient', conversation('consultație video'), loseHour, press('Editează'), /^Data și ora programării/],
  ['patient', conversation('eczemă'), 'Trimite clarificări (gratuit)'],
  ['patient', conversation('eczemă'), chooseDoctor, 'Întreabă încă un doctor'],
  ['patient', conversation('palpitații'), 'Fișier 1'],
  ['patient', conversation('palpitații'), 'Fișier 2'],
  ['patient', conversation('plată returnată'), 'Returnare'],
  ['doctor', conversation('extrasistole'), press('Modifică răspuns'), 'Salvează'],
  ['doctor', 'profile/documents', 'Vezi document'],
  ['doctor', 'profile/video-meetings-schedule', 'Importă programul'],
  ['doctor', 'video-meeting/room', 'Doctori'],
  ...[
    'Vezi detalii',
    'Asignează doctori',
    'Trimite notificare',
    'Șterge întrebare',
    /^Marchează întrebarea ca fiind rambursată/,
    /notă/,
    /^Feedback/,
    /^Thumbs/,
  ].map((name): (typeof dialogs)[number] => [
    'admin',
    `control-panel/questions?assigned=all&answered=all&search=${demoId('extrasistole')}`,
    name,
  ]),
];

test.describe('On a phone', () => {
  test.use({ viewport: screens.phone });

  for (const [reader, address, ...steps] of dialogs) {
    const clicked = String(steps.at(-1)).replace(/^\/\^?|\/$/g, '');
    test(`after the ${reader} clicks "${clicked}" at /${address.split('?')[0]}, the open dialog passes the accessibility checks`, async ({
      page,
      platform,
      signIn,
    }) => {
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
        const screen = (await dialog.isVisible()) ? dialog : page;
        await fillInvalidFields(screen);
        const link = screen.getByRole('link', { name: step, exact: true });
        const pressed = screen.getByRole('button', { name: step, exact: true }).or(link).first();
        opener ??= await pressed.elementHandle();
        await pressed.click();
        await expect(dialog).toBeVisible();
        await waitUntilLoaded(page);
        expect(await faultsOn(page)).toEqual([]);
      }
      expect(await dialog.evaluate((element) => element.contains(document.activeElement))).toBe(true);
      await page.keyboard.press('Escape');
      await expect(dialog).toBeHidden();
      expect(await opener!.evaluate((element) => element === document.activeElement)).toBe(true);
    });
  }
});
