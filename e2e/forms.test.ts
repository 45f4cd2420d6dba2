/*
 * Checks that validation messages, toasts and locked fields don't disturb a user who is filling in
 * a form. The table of forms drives one generated test per entry: sign in if a role is given, open
 * the address, reveal the form, then press its buttons while the field above them holds different
 * texts. Clicks are intercepted there, so nothing is submitted and one page serves all the
 * presses. Three separate tests cover the places of toasts and the return of the focus after a
 * refused save.
 */
import type { Page } from '@playwright/test';
import { PlatformError } from '../model/ddp/messages';
import type { UserRole } from '../model/records/user';
import { doctorId } from '../platform/demo/demo-values';
import { maria } from '../platform/demo/people';
import type { LocalPlatform } from '../platform/platform';
import { expect, nextFrame, test } from './fixtures';

interface Form {
  address: string;
  role?: UserRole;
  /**
   * Runs after `address` has loaded and any sign-in is done. It is needed where the form appears
   * only after further steps.
   */
  open?(page: Page, platform: LocalPlatform): Promise<void>;
}

/**
 * The same first step leads to the password form or the sign-up form, depending on the address.
 * Waiting for the password field ensures that the e-mail form has been replaced before the test
 * looks for buttons.
 */
const continueWith = (email: string) => async (page: Page) => {
  await page.getByLabel('Adresă de e-mail').fill(email);
  await page.getByRole('button', { name: 'Continuă', exact: true }).click();
  await page.getByLabel('Parolă', { exact: true }).waitFor();
};

/**
 * Each key becomes part of a test title, so it must read well after “in the”.
 */
const forms: Record<string, Form> = {
  'login page’s e-mail form': { address: '/login' },
  'login page’s password form': { address: '/login', open: continueWith('maria@example.org') },
  'login page’s sign-up form': { address: '/login', open: continueWith('ana.nou@example.org') },
  'sign-up page’s form': { address: '/signup' },
  'login dialog': {
    address: '/doctors/overview',
    async open(page) {
      await page.getByRole('button', { name: 'Login' }).click();
      await page.getByRole('dialog').getByLabel('Adresă de e-mail').waitFor();
    },
  },
  'password recovery form': {
    address: '/login',
    async open(page) {
      await continueWith('maria@example.org')(page);
      await page.getByRole('button', { name: 'Ai uitat parola?' }).click();
    },
  },
  'doctors’ sign-up form': { address: '/doctor-signup' },
  'password reset form': {
    address: '/login',
    // The link needs a token issued by this test's own platform, so it can't stand in `address`.
    // The login page is just a starting point.
    async open(page, { services }) {
      const token = services.credentials.issue(maria, 'reset-password');
      await page.goto(`/reset-password/${token}`);
    },
  },
  'password change form': { address: '/profile/change-password', role: 'patient' },
  'question form': {
    address: `/doctors/${doctorId('Cardiologie', 2)}`,
    role: 'patient',
    async open(page) {
      await page.getByRole('button', { name: 'Scrie întrebare', exact: true }).click();
      await page.getByLabel('Localitate').waitFor();
    },
  },
  'consultation request form': {
    address: '/dr/ana.padureanu',
    role: 'patient',
    open: (page) => page.locator('#videoConsultationButton').click(),
  },
  'patient profile': { address: '/profile/edit-patient', role: 'patient' },
  'practice settings': { address: '/profile/doctor-virtual-practice-settings', role: 'doctor' },
  'notification preferences': { address: '/profile/marketing-communication', role: 'patient' },
};

/** Blocks all clicks, and stores the text of the clicked button or link in `data-pressed`. */
const catchPresses = () =>
  addEventListener(
    'click',
    (event) => {
      // A click may hit an icon or a label inside a button, so the nearest enclosing button or
      // link counts. If the layout moved and the click landed elsewhere, the result is `nothing`
      // or another control's text.
      const pressed = (event.target as Element).closest('button, a');
      document.body.dataset['pressed'] = pressed?.textContent ?? 'nothing';
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    { capture: true },
  );

/**
 * `preceding` counts backwards from the button, so `[1]` is the nearest matching field before it
 * in the document, not the first on the page.
 */
const FIELD_ABOVE =
  'xpath=preceding::*[self::textarea or self::input[not(@hidden or @readonly or @disabled or @type="checkbox" or @type="file")]][1]';

for (const [name, { address, role, open }] of Object.entries(forms)) {
  test(`in the ${name}, error messages don’t move a button away during a click`, async ({
    page,
    platform,
    signIn,
  }) => {
    if (role) await signIn(role);
    await page.goto(address);
    await open?.(page, platform);
    const screen = page.locator('dialog[open], main:not(:has(dialog[open]))').first();
    await screen.locator('input:not([hidden])').first().waitFor();
    await page.evaluate(catchPresses);

    let presses = 0;
    for (const button of await screen.locator(':is(button:not(.close-dialog), a.button):visible').all()) {
      const field = button.locator(FIELD_ABOVE);
      // Buttons without a visible text field before them have no message that could push them, so
      // they are left out.
      if (!(await field.isVisible())) continue;
      const isNumber = (await field.getAttribute('type')) === 'number';
      // Tries an empty, a malformed and a longer numeric text. Number fields get -1, because
      // Playwright refuses to fill them with letters.
      for (const text of ['', isNumber ? '-1' : 'x', '0712345678']) {
        await field.fill(text);
        await nextFrame(page);
        if (await button.isDisabled()) continue;
        // The pause of 80 ms separates pressing from releasing. Pressing takes the focus from the
        // field, which can bring up its error message; if that moves the button, the release lands
        // elsewhere and `data-pressed` has the wrong text.
        await button.click({ delay: 80 });
        await expect(page.locator('body')).toHaveAttribute('data-pressed', (await button.textContent())!);
        await field.fill('');
        presses++;
      }
    }
    // Without this, a form whose buttons were all skipped would pass untested.
    expect(presses).toBeGreaterThan(0);
  });
}

test('a toast never covers the focused field at 400 % zoom', async ({ page, signIn }) => {
  // A window of 1280 × 800 pixels at 400 % zoom has 320 × 200 CSS pixels left.
  await page.setViewportSize({ width: 320, height: 200 });
  await signIn('patient');
  await page.goto(`/doctors/${doctorId('Cardiologie', 2)}`);
  await page.getByRole('button', { name: 'Scrie întrebare' }).first().click();
  await page.getByRole('button', { name: 'Continuă', exact: true }).click();
  const toast = page.locator('.toasts .message');
  await expect(toast).toContainText('Eroare in formular!');
  for (const label of ['Localitate', 'Vârstă', 'Sex']) {
    const field = page.getByLabel(label);
    await expect(field).toBeFocused();
    // Retried, because the toast may move only after the focus has. The two boxes must not overlap
    // vertically: for a field from y = 60 to 100, the toast must start at 100 or lower, or end at
    // 60 or higher.
    await expect(async () => {
      const [seen, covering] = [await field.boundingBox(), await toast.boundingBox()];
      expect(covering!.y >= seen!.y + seen!.height || covering!.y + covering!.height <= seen!.y).toBe(true);
    }).toPass({ timeout: 5000 });
    await page.keyboard.press('Tab');
  }
});

test('a field that was locked while its form was being sent gets the focus back', async ({
  page,
  platform,
  signIn,
}) => {
  // Refuses the save after a second. That leaves time to see the focus drop to the body while the
  // field is locked, before it comes back.
  platform.methods['updatePatientProfile'] = () =>
    new Promise((_, refuse) => setTimeout(() => refuse(new PlatformError(500)), 1000));
  await signIn('patient');
  await page.goto('/profile/edit-patient');
  const field = page.getByLabel('Prenume');
  await field.fill('Ioana');
  await field.press('Enter');
  await expect(page.locator('body')).toBeFocused();
  await expect(field).toBeFocused();
});

test('a toast at the top of a dialog doesn’t cover the close button', async ({ page, signIn }) => {
  await page.setViewportSize({ width: 640, height: 360 });
  await signIn('patient');
  await page.goto(`/doctors/${doctorId('Cardiologie', 2)}`);
  await page.getByRole('button', { name: 'Scrie întrebare' }).first().click();
  await page.getByRole('button', { name: 'Continuă', exact: true }).click();
  const toast = page.locator('.toasts .message');
  // Simulate a pointer over the toast, which keeps it visible.
  await toast.dispatchEvent('pointerenter');
  const places: number[] = [];
  for (let fields = 0; fields < 10; fields++) {
    await page.keyboard.press('Tab');
    await nextFrame(page);
    places.push((await toast.boundingBox())!.y);
  }
  // The last five of ten presses of Tab must all find the toast 4 pixels from the top. This
  // settles its place before the click on the close button, which fails if the toast covers it.
  expect([...new Set(places.slice(5))]).toEqual([4]);
  await page.getByRole('dialog').getByRole('button', { name: 'Închide' }).first().click();
  await expect(page.getByRole('dialog')).toBeHidden();
});
