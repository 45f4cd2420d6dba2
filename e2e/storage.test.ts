import { demoLogins } from '../platform/demo/demo-data';
import { doctorId } from '../platform/demo/demo-values';
import { expect, test } from './fixtures';

/** Has the platform's usual tariff, and is nobody's own doctor. */
const doctor = doctorId('Cardiologie', 2);

test('whoever keeps no data in the browser signs in, asks, pays once and logs out', async ({
  page,
  platform,
}) => {
  await page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('The operation is insecure.', 'SecurityError');
    };
    for (const name of ['localStorage', 'sessionStorage']) {
      Object.defineProperty(window, name, { get: refuse });
    }
  });
  const { email, password } = demoLogins.find(({ role }) => role === 'patient')!;
  const signIn = async () => {
    await page.getByPlaceholder('Adresă de e-mail').fill(email);
    await page.getByRole('button', { name: 'Continuă', exact: true }).click();
    await page.getByPlaceholder('Parolă').fill(password);
    await page.getByRole('button', { name: 'Conectează-te', exact: true }).click();
  };
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const title = 'Palpitații după efort';
  const asked = () => platform.data.questions.find((question) => question.title === title);

  await page.goto(`/doctors/${doctor}`);
  await press('Scrie întrebare');
  await signIn();
  await expect(page.getByRole('link', { name: 'Maria Popa' })).toBeVisible();
  await press('Scrie întrebare');
  const wizard = page.locator('dialog[open]');
  await wizard.getByLabel('Localitate').fill('Cluj-Napoca');
  await wizard.getByLabel('Vârstă').fill('44');
  await wizard.getByLabel('Sex').selectOption({ label: 'Femeie' });
  await wizard.getByLabel('Explică problema pe scurt').fill(title);
  await wizard.getByLabel('Explică problema în detaliu').fill('De două luni am palpitații.');
  await press('Continuă');
  await press('Plătește');
  await press('Aprobă plata');

  // The way back from the card page is a new page, which knows nobody but by name.
  await page.getByPlaceholder('Parolă').fill(password);
  await press('Conectează-te');
  await page.waitForURL(/\/conversations\/\w+/);
  await expect(page.getByText(title).first()).toBeVisible();
  expect(asked()).toHaveLength(1);
  await page.getByRole('link', { name: 'Maria Popa' }).click();
  await press('Logout');
  await expect(page.getByRole('button', { name: 'Login' })).toBeVisible();
});
