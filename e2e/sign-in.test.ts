import type { Page } from '@playwright/test';
import { PlatformError } from '../model/ddp/messages';
import { demoLogins } from '../platform/demo/demo-data';
import { cardiologist } from '../platform/demo/demo-values';
import { expect, test } from './fixtures';
import { Hand, hands } from './hands';

const screens = { phone: { width: 390, height: 844 }, desktop: { width: 1280, height: 720 } };

const START = `/doctors/${cardiologist}`;
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByPlaceholder(name, { exact: true });
const path = (page: Page) => new URL(page.url()).pathname;

/** Goes through the provider's page, which is a popup where there is room for one. */
async function choose(page: Page, provider: string, identity: string): Promise<void> {
  const popup = page.waitForEvent('popup', { timeout: 1000 }).catch(() => page);
  await button(page, `Continuă cu ${provider}`).click();
  await (await popup).getByRole('button', { name: identity }).click();
}

/** Tries a wrong password first. */
async function logIn(page: Page, role: string, { press, type }: Hand): Promise<void> {
  const { email, password } = demoLogins.find((demo) => demo.role === role)!;
  await type(field(page, 'Adresă de e-mail'), email);
  await press(button(page, 'Continuă'));
  await type(field(page, 'Parolă'), 'altă parolă');
  await press(button(page, 'Conectează-te'));
  await expect(page.getByText('Parola nu este corectă!')).toBeVisible();
  await type(field(page, 'Parolă'), password);
  await press(button(page, 'Conectează-te'));
}

for (const [screen, viewport] of Object.entries(screens)) {
  test.describe(`On a ${screen}`, () => {
    test.use({ viewport });

    for (const [name, hand] of Object.entries(hands)) {
      test(`a visitor signs up by ${name} and is welcomed where they were`, async ({ page, platform }) => {
        const email = `ana.${screen}.${name}@example.org`;
        await page.goto(START);
        await hand.press(button(page, 'Scrie întrebare'));
        await hand.type(field(page, 'Adresă de e-mail'), ` ${email} `);
        await hand.press(button(page, 'Continuă'));

        await hand.type(field(page, 'Prenume'), 'Ana');
        await hand.type(field(page, 'Nume de familie'), 'Ionescu');
        await hand.type(field(page, 'Parolă'), '12345');
        await hand.press(button(page, 'Acceptă și continuă'));
        await expect(page.getByText('Lungimea parolei trebuie să fie de minim 6 caractere')).toBeVisible();
        await hand.type(field(page, 'Parolă'), '123456');
        await hand.press(button(page, 'Acceptă și continuă'));

        const welcome = page.getByRole('heading', { name: 'Bine ai venit pe Kelvora' });
        await expect(welcome).toBeVisible();
        await expect(page.getByRole('dialog')).toHaveCount(1);
        expect(path(page)).toBe(START);
        await hand.press(button(page, 'Continuă'));
        await expect(welcome).toBeHidden();
        await expect(button(page, 'Login')).toBeHidden();
        await expect(page).toHaveTitle('Dr. Ana Pădureanu | Kelvora');

        const mails = platform.services.outbox.mails.filter(({ to }) => to === email);
        expect(mails.map(({ link }) => link)).toContainEqual(
          expect.stringContaining(`${platform.rootUrl}verify-mail/`),
        );
      });
    }

    // On a phone the menu leads to the login page, elsewhere it opens the dialog.
    for (const [role, destination] of [
      ['doctor', /^\/conversations/],
      ['admin', /^\/control-panel/],
      ['patient', new RegExp(`${screen === 'phone' ? START : '/doctors/overview'}$`)],
    ] as const) {
      for (const [name, hand] of Object.entries(hands)) {
        test(`the menu's login takes a ${role} to the right place by ${name}`, async ({ page }) => {
          await page.goto(START);
          await hand.press(button(page, 'Login'));
          await logIn(page, role, hand);

          await expect(button(page, 'Login')).toBeHidden();
          await expect.poll(() => path(page)).toMatch(destination);
          await expect(page.getByRole('dialog')).toHaveCount(0);
        });
      }
    }

    test('somebody new signs up with another account and is welcomed where they were', async ({ page }) => {
      await page.goto(START);
      await button(page, 'Login').click();
      await choose(page, 'Google', 'Persoană nouă');
      await expect(field(page, 'Prenume')).toHaveValue('Ioana');
      await expect(field(page, 'Adresă de e-mail')).not.toBeEditable();
      await expect(page.getByText('Aceste informații au fost furnizate de Google')).toBeVisible();
      await button(page, 'Acceptă și continuă').click();
      await expect(page.getByRole('heading', { name: 'Bine ai venit pe Kelvora' })).toBeVisible();
      expect(path(page)).toBe(START);
    });

    test('a known patient goes on where they were after a social login', async ({ page }) => {
      await page.goto(START);
      await button(page, 'Login').click();
      await choose(page, 'Apple', 'Pacient cunoscut');
      await expect(button(page, 'Login')).toBeHidden();
      await expect(page.getByRole('dialog')).toHaveCount(0);
      expect(path(page)).toBe(START);
    });

    for (const [identity, message] of [
      ['Adresa unui doctor', 'Adresa de e-mail este deja folosită'],
      ['Persoană fără nume', 'A apărut o eroare la autentificare.'],
    ] as const) {
      test(`a social login is refused with its reason: ${identity}`, async ({ page }) => {
        await page.goto(START);
        await button(page, 'Login').click();
        await choose(page, 'Facebook', identity);
        await expect(page.getByRole('status').getByText(message)).toBeVisible();
        expect(path(page)).toBe('/login');
        await expect(button(page, 'Continuă cu Facebook')).toBeEnabled();
      });
    }
  });
}

test('the page that wanted a login gets its visitor back, and the login page is behind them', async ({
  page,
}) => {
  await page.goto('/help');
  await page.goto('/profile/change-password?lang=ro');
  await logIn(page, 'doctor', hands.mouse);
  await expect.poll(() => path(page)).toBe('/profile/change-password');
  await page.goBack();
  await expect.poll(() => path(page)).toBe('/help');

  await page.goto('/login');
  await expect.poll(() => path(page)).toBe('/profile/overview');
});

test('a returning user is greeted by name, and may be somebody else', async ({ page, signIn }) => {
  await signIn('patient');
  await page.goto(START);
  await expect(button(page, 'Login')).toBeHidden();
  await page.evaluate(() => localStorage.clear());
  await page.goto('/login?redirect=profile/change-password?a=1');

  await expect(page.getByRole('heading', { name: 'Bine ai revenit, Maria' })).toBeVisible();
  await expect(page.getByText('Sesiunea a expirat!')).toBeVisible();
  await expect(page).toHaveTitle('Login | Kelvora');
  await button(page, 'Folosește un alt cont').click();
  await expect(field(page, 'Adresă de e-mail')).toBeFocused();
  await expect(field(page, 'Adresă de e-mail')).toHaveValue('');
});

test('the login dialog gives way to the recovery of the password, and nothing stays behind', async ({
  page,
}) => {
  await page.goto(START);
  await button(page, 'Login').click();
  await field(page, 'Adresă de e-mail').fill(demoLogins[0]!.email);
  await button(page, 'Continuă').click();
  await button(page, 'Ai uitat parola?').click();
  await expect(page.getByRole('dialog')).toHaveAccessibleName('Recuperează parola');
  await expect.poll(() => path(page)).toBe(`${START}(needToLogin:passwordRecovery)`);

  await page.reload();
  await expect.poll(() => path(page)).toBe(START);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await button(page, 'Login').click();
  await expect(field(page, 'Adresă de e-mail')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect.poll(() => path(page)).toBe(START);
});

test('whoever opens the client on the sign-up page is welcomed on its first screen', async ({ page }) => {
  await page.goto('/signup');
  await field(page, 'Prenume').fill('Dan');
  await field(page, 'Nume de familie').fill('Ene');
  await field(page, 'Adresă de e-mail').fill('maria@example.org');
  await field(page, 'Parolă').fill('parola-dan');
  await button(page, 'Acceptă și continuă').click();
  await expect(page.getByText('Adresa de e-mail este deja folosită!')).toBeVisible();
  await expect(button(page, 'Ai uitat parola?')).toBeVisible();
  await field(page, 'Adresă de e-mail').fill('dan@example.org');
  await button(page, 'Acceptă și continuă').click();
  await expect(page.getByRole('heading', { name: 'Bine ai venit pe Kelvora' })).toBeVisible();
  expect(path(page)).toBe('/doctors/overview');
});

test('a closed popup leaves the form ready for another try', async ({ page }) => {
  await page.goto(START);
  await button(page, 'Login').click();
  await choose(page, 'Google', 'Închide fereastra');
  await expect(page.getByRole('alert').getByText('Eroare autentificare')).toBeVisible();
  await choose(page, 'Google', 'Pacient cunoscut');
  await expect(button(page, 'Login')).toBeHidden();
});

test('an address that could not be checked can be tried again', async ({ page, platform }) => {
  const check = platform.methods['getUserByEmail']!;
  platform.methods['getUserByEmail'] = () => {
    throw new PlatformError(503);
  };
  await page.goto('/login');
  await field(page, 'Adresă de e-mail').fill(demoLogins[0]!.email);
  await button(page, 'Continuă').click();
  await expect(page.getByText('Nu am putut verifica adresa de e-mail.')).toBeVisible();

  platform.methods['getUserByEmail'] = check;
  await button(page, 'Continuă').click();
  await expect(field(page, 'Parolă')).toBeFocused();
});
