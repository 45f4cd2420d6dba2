import { expect, test } from './fixtures';

test('the address tells which users are listed: after a reload, and all the way back', async ({
  page,
  platform,
  signIn,
}) => {
  for (let number = 0; number < 10_000; number++) {
    platform.data.users.insert({
      roles: ['patient'],
      emails: [{ address: `pacient+${number}@example.org` }],
      patientProfile: { firstName: 'Pacient', lastName: `Numărul${number}` },
    });
  }
  await signIn('admin');
  const rows = page.locator('tbody tr');
  const search = page.getByPlaceholder('Caută utilizator ...');

  await page.goto('/control-panel/users');
  await expect(page).toHaveURL('/control-panel/users?role=patient&search=&page=1');
  await expect(rows).toHaveCount(10);
  await page.getByRole('button', { name: 'înainte' }).click();
  await expect(page).toHaveURL(/page=2$/);
  await expect(rows.filter({ hasText: 'Maria Popa' })).toHaveCount(0);
  await expect(rows).toHaveCount(10);

  await search.fill('pacient+9999@');
  await expect(rows).toHaveText([/Pacient Numărul9999/]);
  await expect(page).toHaveURL(/page=1$/);
  await page.reload();
  await expect(search).toHaveValue('pacient+9999@');
  await expect(rows).toHaveText([/Pacient Numărul9999/]);

  await page.getByRole('button', { name: 'Doctori', exact: true }).click();
  await expect(page).toHaveURL(/role=doctor&activated=false/);
  await expect(rows).toHaveText(['Niciun rezultat']);
  await page.goBack();
  await expect(rows).toHaveText([/Pacient Numărul9999/]);
  await page.goBack();
  await expect(search).toHaveValue('');
  await expect(rows).toHaveCount(10);
  await page.goForward();
  await expect(search).toHaveValue('pacient+9999@');
});
