import type { BrowserContext, Page } from '@playwright/test';
import type { LocalPlatform } from '../platform/platform';
import { doctorId } from '../platform/demo/demo-values';
import { expect, test } from './fixtures';

/** Has the platform's usual tariff, and is nobody's own doctor. */
const doctor = doctorId('Cardiologie', 2);
const TITLE = 'Febră de două zile';

const dialog = (page: Page) => page.locator('dialog[open]');
const press = (page: Page, name: string | RegExp) =>
  dialog(page).getByRole('button', { name, exact: true }).click();
const onCardPage = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const asked = ({ data }: LocalPlatform) => data.questions.find(({ title }) => title === TITLE);

async function openWizard(page: Page): Promise<void> {
  await page.goto(`/doctors/${doctor}`);
  await page.getByRole('button', { name: 'Scrie întrebare', exact: true }).click();
  await expect(dialog(page).getByLabel('Localitate')).toBeVisible();
}

async function write(page: Page, age: number): Promise<void> {
  await dialog(page).getByLabel('Localitate').fill('Iași');
  await dialog(page).getByLabel('Vârstă').fill(`${age}`);
  await dialog(page).getByLabel('Sex').selectOption({ label: 'Femeie' });
  await dialog(page).getByLabel('Explică problema pe scurt').fill(TITLE);
  await dialog(page).getByLabel('Explică problema în detaliu').fill('Are 39 de grade.');
}

test.beforeEach(({ signIn }) => signIn('patient'));

test.describe('The same words', () => {
  const agesAsked = (platform: LocalPlatform) =>
    asked(platform).map(({ patientDetails }) => patientDetails?.age);

  test('for another child are another question', async ({ page, platform }) => {
    for (const age of [3, 9]) {
      await openWizard(page);
      await expect(dialog(page).getByLabel('Explică problema pe scurt')).toHaveValue('');
      await write(page, age);
      await press(page, 'Continuă');
      await press(page, 'Plătește');
      await expect(onCardPage(page, 'Refuză plata')).toBeVisible();
    }
    expect(agesAsked(platform)).toEqual([3, 9]);
  });

  /** Two tabs of one browser, with one draft. */
  async function twoTabs(context: BrowserContext, first: Page, signIn: (page: Page) => Promise<void>) {
    await openWizard(first);
    await write(first, 3);
    const second = await context.newPage();
    await signIn(second);
    // Who turns to another tab leaves this one covered.
    await first.evaluate(() => dispatchEvent(new Event('pagehide')));
    await openWizard(second);
    await expect(dialog(second).getByLabel('Vârstă')).toHaveValue('3');
    return second;
  }

  test('of one draft in two tabs are one question, pressed at the same moment too', async ({
    context,
    page,
    platform,
    signIn,
  }) => {
    const second = await twoTabs(context, page, (tab) => signIn('patient', tab));
    for (const tab of [page, second]) await press(tab, 'Continuă');
    await Promise.all([page, second].map((tab) => press(tab, 'Plătește')));
    await expect.poll(() => asked(platform).length).toBe(1);
    const { _id } = asked(platform)[0]!;
    const places = [page, second].map((tab) =>
      tab.waitForURL((url) => url.pathname === '/card-payment' || url.pathname === `/conversations/${_id}`),
    );
    await Promise.all(places);
    expect(asked(platform)).toHaveLength(1);
  });

  test('with another age in the second tab are another question', async ({
    context,
    page,
    platform,
    signIn,
  }) => {
    const second = await twoTabs(context, page, (tab) => signIn('patient', tab));
    await dialog(second).getByLabel('Vârstă').fill('9');
    for (const tab of [second, page]) {
      await press(tab, 'Continuă');
      await press(tab, 'Plătește');
      await expect(onCardPage(tab, 'Aprobă plata')).toBeVisible();
    }
    expect(agesAsked(platform)).toEqual([9, 3]);
  });
});
