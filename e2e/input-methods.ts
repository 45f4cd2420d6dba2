/*
 * Lets the same test operate controls by mouse or by keyboard. The keyboard variants first move
 * the focus with `tabTo`, so they also fail if the target can't be reached with the Tab key.
 */
import type { Locator } from '@playwright/test';
import { expect } from './fixtures';

export interface InputMethod {
  press(target: Locator): Promise<void>;
  type(target: Locator, text: string): Promise<void>;
}

export const inputMethods: Record<'mouse' | 'keyboard', InputMethod> = {
  mouse: { press: (target) => target.click(), type: (target, text) => target.fill(text) },
  keyboard: {
    async press(target) {
      await tabTo(target);
      // A checkbox shown as a switch reacts to Space but not to Enter.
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

export async function tabTo(target: Locator): Promise<void> {
  await target.waitFor();
  const find = async () => (await target.elementHandle())!;
  let element = await find();
  for (let presses = 0; presses < 100; presses++) {
    const state = await element.evaluate((found) =>
      found === document.activeElement ? 'focused' : found.isConnected ? 'ahead' : 'replaced',
    );
    if (state === 'focused') break;
    // A re-render can replace the element, and the old handle would never gain the focus, so it's
    // looked up again.
    if (state === 'replaced') element = await find();
    else await target.page().keyboard.press('Tab');
  }
  await expect(target).toBeFocused();
}
