import { userOf, expect, test } from './fixtures';

test('a marketing code is made, seen in use and switched off', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/discount-codes');
  await expect(page).toHaveURL(/\?type=USER&activated=true&used=all&search=&page=1$/);
  await expect(page.getByRole('row', { name: /^MARIA10 Maria Popa/ })).toContainText('1/Inf');
  await page.getByRole('button', { name: 'Marketing', exact: true }).click();

  await page.getByRole('button', { name: 'Generează' }).click();
  const dialog = page.getByRole('dialog');
  const generate = dialog.getByRole('button', { name: 'Generează' });
  await dialog.getByLabel('Cod (un cod').fill('SANATATE20');
  await generate.click();
  await expect(dialog.getByText('Codul exista deja')).toBeVisible();
  await dialog.getByLabel('Cod (un cod').fill('iarna');
  await dialog.getByLabel('Limita utilizari').fill('2');
  await generate.dblclick();
  await expect(dialog.getByText('Codul generat: IARNA')).toBeVisible();
  expect(platform.data.codes.find(({ code }) => code === 'IARNA')).toHaveLength(1);
  await dialog.getByRole('button', { name: 'Ascunde' }).click();

  const row = page.getByRole('row', { name: /^IARNA/ });
  await expect(row).toContainText('0/2');
  const { _id, title } = platform.data.questions.findOne(
    ({ owner }) => owner === userOf(platform, 'patient')._id,
  )!;
  const { _id: codeId } = platform.data.codes.findOne(({ code }) => code === 'IARNA')!;
  platform.data.codes.update(codeId, {
    usages: [{ userId: userOf(platform, 'patient')._id, questionId: _id, usedAt: new Date() }],
  });
  await expect(row).toContainText('1/2');
  await row.getByRole('button', { name: 'Vezi utilizari' }).click();
  await expect(dialog.getByRole('row', { name: 'Maria Popa' }).getByRole('link')).toHaveText(title!);
  await dialog.getByRole('button', { name: 'Închide' }).last().click();

  await row.getByRole('button', { name: 'Editeaza cod' }).click();
  await dialog.getByRole('switch', { name: 'Status' }).press('Space');
  await expect(row).toHaveCount(0);
  expect(platform.data.codes.get(codeId)!.active).toBe(false);
});
