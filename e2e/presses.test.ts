/*
 * Double-clicks a login button and then a switch, and expects the second click to leave alone
 * whatever the first one opened. The login dialog stays open, and the doctor's stored status
 * remains green while the confirmation is waiting.
 */
import type { Page } from '@playwright/test';
import { expect, test, userOf } from './fixtures';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

test('the second half of a double click never reaches what the first has brought', async ({
  page,
  platform,
  signIn,
}) => {
  await page.goto('/doctors/overview');
  await button(page, 'Login').dblclick();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('Escape');

  await signIn('doctor');
  await page.goto('/profile/overview');
  const { _id } = userOf(platform, 'doctor');
  await page.getByRole('switch').first().dblclick();
  await expect(button(page, 'Confirmă')).toBeVisible();
  expect(platform.data.users.get(_id)!.doctorProfile!.status).toBe('green');
});
