import type { Locator } from '@playwright/test';
import { expect } from './fixtures';

/** A way to use a page: each test that takes one shows that its road is open to all. */
export interface InputMethod {
  press(target: Locator): Promise<void>;
  type(target: Locator, text: string): Promise<void>;
}

export const inputMethods: Record<'mouse' | 'keyboard', InputMethod> = {
  mouse: { press: (target) => target.click(), type: (target, text) => target.fill(text) },
  keyboard: {
    async press(target) {
      await tabTo(target);
      const isSwitch = (await target.getAttribute('role')) === 'switch';
      await target.page().keyboard.press(isSwitch ? 'Space' : 'Enter');
    },
    async type(target, text) {
      await tabTo(target);
      await target.page().keyboard.press('ControlOrMeta+A');
      await target.page().keyboard.type(text);
    },
  },
};

/** Reaches the element as the keyboard does. */
export async function tabTo(target: Locator): Promise<void> {
  await target.waitFor();
  // To look for a name anew after each press would take most of the time.
  const find = async () => (await target.elementHandle())!;
  let element = await find();
  for (let presses = 0; presses < 100; presses++) {
    const state = await element.evaluate((found) =>
      found === document.activeElement ? 'focused' : found.isConnected ? 'ahead' : 'drawn anew',
    );
    if (state === 'focused') break;
    if (state === 'drawn anew') element = await find();
    else await target.page().keyboard.press('Tab');
  }
  await expect(target).toBeFocused();
}
