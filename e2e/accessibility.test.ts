import { setTimeout } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import axe from 'axe-core';
import { cardiologist } from '../platform/demo/demo-values';
import { addresses } from './addresses';
import { expect, settle, test } from './fixtures';

declare const window: Window & { axe: typeof axe; layoutShift: number };

const PHONE = { width: 390, height: 844 };
const COMPUTER = { width: 1280, height: 720 };

/** How much of a phone's screen may move, by how far, while a page arrives. */
const MOST_LAYOUT_SHIFT = 0.02;

/** The sizes that texts have, in pixels: small, normal, large, a screen's title, and a figure that stands alone. */
const TEXT_SIZES = [14, 16, 18, 24, 48];

/** What keeps people from reading or using the page, or the dialog that is open in it. */
async function faultsOn(page: Page): Promise<string[]> {
  const violations = await page.evaluate(async () => {
    // What is on its way in is pale.
    document.getAnimations().forEach((animation) => animation.cancel());
    const screen = document.querySelector('dialog[open]') ?? document;
    return (await window.axe.run(screen, { resultTypes: ['violations'] })).violations;
  });
  return violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target).join(', ')}`);
}

/** Adds up what moves on the page, while the platform's messages come in one by one, as they do on a slow line. */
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

/** Opens each dialog that the page holds ready, as far as it is filled already. */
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

const all = Object.values(addresses);
const open = all.flatMap((some) => (Array.isArray(some) ? some : []));
const isPrivate = (address: string) => /^(conversations|profile|notifications|questions)/.test(address);
const pages = {
  visitor: open.filter((address) => !isPrivate(address)),
  patient: open.filter(isPrivate),
  doctor: ['conversations', 'profile', ...all.flatMap((some) => ('doctor' in some ? some.doctor : []))],
  admin: ['profile', ...all.flatMap((some) => ('admin' in some ? some.admin : []))],
};

for (const role of ['visitor', 'patient', 'doctor', 'admin'] as const) {
  test(`a ${role} can read and use every page and dialog`, async ({ page, signIn }) => {
    test.slow();
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.addInitScript(axe.source);
    await watchLayoutShift(page);
    if (role !== 'visitor') await signIn(role);
    const faults: Record<string, string[]> = {};
    for (const address of pages[role]) {
      await page.setViewportSize(PHONE);
      await page.goto(`/${address}`);
      await settle(page);
      // Some addresses only hold a place free.
      if (!(await page.locator('#content').innerText()).trim()) continue;
      const layoutShift = await page.evaluate(() => window.layoutShift);
      const found = layoutShift > MOST_LAYOUT_SHIFT ? [`layout shift: ${layoutShift}`] : [];
      found.push(...(await faultsOn(page)));
      await page.setViewportSize(COMPUTER);
      found.push(...(await faultsOn(page)), ...(await oddTextSizes(page)), ...(await faultsInDialogs(page)));
      if (found.length) faults[address] = [...new Set(found)];
    }
    expect(faults).toEqual({});
  });
}

/** Dialogs that fill when they are opened: where they are, and the buttons that lead through them. */
const dialogs: ['patient' | 'doctor', address: string, ...buttons: string[]][] = [
  ['patient', `doctors/${cardiologist}`, 'Scrie întrebare', 'Continuă', 'Continuă'],
  ['patient', 'dr/ana.padureanu', 'Consultație telefonică/video', 'Continuă'],
  ['patient', 'dr/ana.padureanu', 'Cum funcționează?'],
  ['patient', 'doctors/auto', 'Cum funcționează?'],
  ['doctor', 'profile/video-meetings-schedule', 'Importă programul'],
];

test.describe('On a phone', () => {
  test.use({ viewport: PHONE });

  for (const role of ['patient', 'doctor'] as const) {
    test(`a ${role} can read and use the dialogs that fill when they are opened`, async ({
      page,
      signIn,
    }) => {
      test.slow();
      await page.emulateMedia({ reducedMotion: 'reduce' });
      await page.addInitScript(axe.source);
      await signIn(role);
      const faults: Record<string, string[]> = {};
      for (const [, address, ...buttons] of dialogs.filter(([reader]) => reader === role)) {
        await page.goto(`/${address}`);
        for (const [index, name] of buttons.entries()) {
          const screen = index ? page.getByRole('dialog') : page;
          await screen.getByRole('button', { name, exact: true }).first().click();
          await expect(page.getByRole('dialog')).toBeVisible();
          await settle(page);
          const found = await faultsOn(page);
          if (found.length) faults[`${address}, ${buttons.slice(0, index + 1).join(', ')}`] = found;
        }
      }
      expect(faults).toEqual({});
    });
  }
});
