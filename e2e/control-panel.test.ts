/*
 * Drives the administrator's pages in a browser and compares what they show with the platform's
 * own data. The first group runs twice, once for each pairing of screen size and input method,
 * while the remaining tests use the default page. A test signs in, acts on the page, and then
 * reads the outcome from the page, from `platform.data`, or from both. Direct writes to
 * `platform.data` play the part of changes made elsewhere, so their place between the clicks
 * matters.
 */
import type { Page } from '@playwright/test';
import { demoLogins } from '../platform/demo/demo-data';
import { expect, refuseCalls, screens, test } from './fixtures';
import { InputMethod, inputMethods } from './input-methods';

/**
 * Uses the real login form instead of the `signIn` fixture, so that the form itself is exercised
 * with the given input method. The password is typed only after "Continuă" has been pressed,
 * because the form asks in two steps.
 */
async function logIn(page: Page, { press, type }: InputMethod): Promise<void> {
  const { email, password } = demoLogins.find(({ role }) => role === 'admin')!;
  await page.goto('/login');
  await type(page.getByPlaceholder('Adresă de e-mail', { exact: true }), email);
  await press(page.getByRole('button', { name: 'Continuă', exact: true }));
  await type(page.getByPlaceholder('Parolă', { exact: true }), password);
  await press(page.getByRole('button', { name: 'Conectează-te', exact: true }));
}

for (const [screen, hand] of [
  ['phone', inputMethods.mouse],
  ['desktop', inputMethods.keyboard],
] as const) {
  test.describe(`On a ${screen}`, () => {
    test.use({ viewport: screens[screen] });

    test('patients can’t use the site during maintenance, but administrators can', async ({
      browser,
      page,
      platform,
      signIn,
    }) => {
      // The patient has a separate browser context, so both sessions exist side by side. The page
      // is open before maintenance starts, which proves that the dialog arrives without a reload.
      const home = await browser.newPage();
      await signIn('patient', home);
      await home.goto(`${platform.rootUrl}notifications`);
      await expect(home.getByRole('heading', { name: 'Notificările tale' })).toBeVisible();
      const dimmer = home.getByRole('dialog').filter({ hasText: 'mentenanță' });

      await logIn(page, hand);
      await expect(page).toHaveURL('/control-panel/tasks?type=unassignedQuestions');
      await hand.press(page.getByRole('link', { name: 'Features', exact: true }));
      const maintenance = page.getByRole('switch', { name: 'Maintenance', exact: true });
      await hand.press(maintenance);
      await expect(dimmer).toBeVisible();
      // Escape and a click outside are the usual ways to close a dialog. Neither may lift the
      // block.
      await home.keyboard.press('Escape');
      await home.mouse.click(5, 5);
      await expect(dimmer).toBeVisible();

      await expect(page.getByRole('dialog')).toHaveCount(0);
      await hand.press(page.getByRole('link', { name: 'Metrici', exact: true }));
      await expect(page).toHaveURL('/control-panel/dashboard');
      await hand.press(page.getByRole('link', { name: 'Features', exact: true }));
      await expect(maintenance).toBeChecked();
      await hand.press(maintenance);
      await expect(dimmer).toBeHidden();
      await expect(maintenance).not.toBeChecked();
    });

    test('the feature switches fit the width of the screen', async ({ page, signIn }) => {
      await signIn('admin');
      await page.goto('/control-panel/features');
      await hand.press(page.locator('summary'));
      await expect(page.getByRole('switch', { name: 'Neurologie', exact: true })).toBeVisible();
      // The difference is the width that sticks out of the window: a 400 px wide document in a 390
      // px window gives 10 and fails, while one that fits gives 0 or less.
      expect(
        await page.evaluate(() => document.documentElement.scrollWidth - innerWidth),
      ).toBeLessThanOrEqual(0);
    });
  });
}

test('a feature switch keeps its state if the server refuses the change', async ({ page, signIn }) => {
  await signIn('admin');
  await refuseCalls(page, 'toggleFlagState');
  await page.goto('/control-panel/features');
  const payments = page.getByRole('switch', { name: 'Payments', exact: true });
  await expect(payments).toBeChecked();
  await page.locator('stored-switch').filter({ has: payments }).click();
  await expect(page.getByText('Nu s-a putut schimba „Payments”.')).toBeVisible();
  await expect(payments).toBeChecked();
});

test('an administrator can allow video files for a single specialty', async ({ page, platform, signIn }) => {
  // Looks the flag up again on each call, which lets the poll below see the stored change instead
  // of an old copy.
  const taken = () => platform.data.flags.findOne(({ label }) => label === 'video files')!.categories;
  await signIn('admin');
  await page.goto('/control-panel/features');
  await page.getByText('Categorii Medicale care suporta clipuri video').click();
  const neurology = page.getByRole('switch', { name: 'Neurologie', exact: true });
  const wasTaken = await neurology.isChecked();
  await neurology.click();
  await expect.poll(() => taken()?.includes('Neurologie')).toBe(!wasTaken);
  await expect(neurology).toBeChecked({ checked: !wasTaken });
});

test('a dashboard figure is reloaded when an administrator clicks its button', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('admin');
  await page.goto('/control-panel/dashboard');
  const patients = page.locator('metric-tile').filter({ hasText: 'Pacienți' });
  const count = platform.data.users.find(({ roles }) => roles?.includes('patient')).length;
  await expect(patients.locator('p')).toHaveText(String(count));
  // The figure is loaded once, so this new patient is counted only after the click: with 3
  // patients before, the tile must go from 3 to 4.
  platform.data.users.insert({ roles: ['patient'] });
  await patients.getByRole('button').click();
  await expect(patients.locator('p')).toHaveText(String(count + 1));
});

test('a doctor who opens the control panel is sent to the login page', async ({ page, signIn }) => {
  await signIn('doctor');
  await page.goto('/control-panel/features');
  await expect(page).toHaveURL('/login');
  await expect(page.getByRole('button', { name: 'Login', exact: true })).toBeVisible();
});
