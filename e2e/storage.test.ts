/*
 * Checks that patients and doctors can do their main tasks when the browser refuses to store
 * anything, and that a draft survives a logout. Each entry of `browsers` is a script that breaks
 * storage before the app starts, and the loop runs a patient's and a doctor's test with it. The
 * last test uses two tabs of one browser context, which share their storage. `signIn` here goes
 * through the login form, unlike a fixture that might skip it.
 */
import type { Page } from '@playwright/test';
import type { UserRole } from '../model/records/user';
import { demoLogins } from '../platform/demo/demo-data';
import { demoId, doctorId } from '../platform/demo/demo-values';
import { button, describePatient, expect, moveCaretToEnd, test } from './fixtures';

const doctor = doctorId('Cardiologie', 2);

/**
 * These functions are serialized and run inside the page, so they can't use variables of this
 * module. The keys complete the test titles.
 */
const browsers = {
  'blocks the browser’s storage': () => {
    const refuse = () => {
      throw new DOMException('The operation is insecure.', 'SecurityError');
    };
    for (const name of ['localStorage', 'sessionStorage']) {
      // Merely reading `window.localStorage` throws now, before any method of it is called.
      Object.defineProperty(window, name, { get: refuse });
    }
  },
  'has no free browser storage': () => {
    // Both storages share this prototype, so one assignment covers them. Reading still works; only
    // writing fails.
    Storage.prototype.setItem = () => {
      throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
    };
  },
};

async function signIn(page: Page, role: UserRole): Promise<void> {
  const { email, password } = demoLogins.find((login) => login.role === role)!;
  await page.getByPlaceholder('Adresă de e-mail').fill(email);
  await button(page, 'Continuă').click();
  await page.getByPlaceholder('Parolă').fill(password);
  await button(page, 'Conectează-te').click();
}

for (const [who, keepNothing] of Object.entries(browsers)) {
  test(`a patient who ${who} can ask and pay for a question`, async ({ page, platform }) => {
    // Has to come before the first navigation. The script runs again on each page load, ahead of
    // the page's own scripts.
    await page.addInitScript(keepNothing);
    const title = 'Palpitații după efort';

    await page.goto(`/doctors/${doctor}`);
    await button(page, 'Scrie întrebare').click();
    await signIn(page, 'patient');
    await describePatient(page, title);
    await page.getByLabel('Explică problema în detaliu').fill('De două luni am palpitații.');
    await button(page, 'Continuă').click();
    await button(page, 'Plătește').click();
    await button(page, 'Aprobă plata').click();

    // A second login is expected after the payment, this time with the password alone.
    await page.getByPlaceholder('Parolă').fill(demoLogins.find(({ role }) => role === 'patient')!.password);
    await button(page, 'Conectează-te').click();
    await page.waitForURL(/\/conversations\/\w+/);
    await expect(page.getByText(title).first()).toBeVisible();
    expect(platform.data.questions.find((question) => question.title === title)).toHaveLength(1);
    await page.getByRole('link', { name: 'Maria Popa' }).click();
    await button(page, 'Logout').click();
    await expect(button(page, 'Login')).toBeVisible();
  });

  test(`a doctor who ${who} can accept and answer a question`, async ({ page, platform }) => {
    await page.addInitScript(keepNothing);
    const asked = demoId('palpitații');
    await page.goto(`/login?redirect=conversations/${asked}`);
    await signIn(page, 'doctor');
    await button(page, 'Acceptă').click();
    await button(page, /Răspuns final/).click();
    await page.getByRole('textbox').first().fill('Bună ziua! Sunt nevinovate.');
    await button(page, 'Trimite răspuns').click();
    await button(page, 'Da, trimite').click();
    // Two dialogs in a row have a button named "Da, trimite". Waiting for the second heading keeps
    // the next click from hitting the first dialog again.
    await page.getByRole('heading', { name: 'Ai încărcat toate documentele necesare?' }).waitFor();
    await button(page, 'Da, trimite').click();
    await expect(page.locator('answer-card')).toContainText('Sunt nevinovate.');
    expect(platform.data.questions.get(asked)!.answers).toHaveLength(1);
  });
}

test('an unsent question isn’t lost by a logout in another tab', async ({ context, page }) => {
  const { password } = demoLogins.find(({ role }) => role === 'patient')!;
  // Locators are resolved on each use, so this one also finds the field of the dialog opened after
  // the reload.
  const text = page.locator('dialog[open]').getByLabel('Explică problema în detaliu');
  await page.goto(`/doctors/${doctor}`);
  await button(page, 'Scrie întrebare').click();
  await signIn(page, 'patient');
  await text.fill('De două luni am palpitații.');

  const other = await context.newPage();
  await other.goto('/profile/change-password');
  await other.getByLabel('Parolă veche').fill(password);
  // The new password equals the old one, so the login further down works with the same value.
  await other.getByLabel('Parolă nouă', { exact: true }).fill(password);
  await other.getByLabel('Repetă parola').fill(password);
  await button(other, 'Salvează').click();
  await expect(other).toHaveURL('/profile/overview');
  // Typing continues after the password change, which proves that the change left the open dialog
  // and its text intact. Without moving the caret, the addition could land inside the existing
  // text.
  await moveCaretToEnd(text);
  await text.pressSequentially(' Mai ales seara.');

  await button(other, 'Logout').click();
  await expect(text).toBeHidden();
  await page.goto(`/doctors/${doctor}`);
  await button(page, 'Scrie întrebare').click();
  // After the logout, the dialog asks for the password before it gives the draft back, including
  // the part typed last.
  await page.getByPlaceholder('Parolă').fill(password);
  await button(page, 'Conectează-te').click();
  await expect(text).toHaveValue('De două luni am palpitații. Mai ales seara.');
  await other.close();
});
