import type { LocalPlatform } from '../platform/platform';
import { expect, refuse, test, userOf } from './fixtures';
import { hands } from './hands';

const testNamed = ({ data }: LocalPlatform, name: string) =>
  data.medicalTests.findOne((found) => found.name?.ro === name)!;

/** What the doctor interprets of the test, as the platform has it. */
const offerOf = (platform: LocalPlatform, name: string) =>
  userOf(platform, 'doctor').doctorProfile!.medicalTests!.find(
    ({ medicalTestTypeId }) => medicalTestTypeId === testNamed(platform, name)._id,
  );

for (const [hand, { press }] of Object.entries(hands)) {
  test(`a doctor adds a test to interpret, changes and removes it, by ${hand}`, async ({
    page,
    platform,
    signIn,
  }) => {
    const { _id, subtypes, interpretation } = testNamed(platform, 'RMN');
    const [brain, neck] = subtypes!;
    await signIn('doctor');
    await page.goto('/profile/edit-medical-tests');
    await press(page.getByRole('button', { name: 'Adaugă analiză' }));
    const kind = page.getByLabel('Tipul investigației medicale');
    await expect(kind).toBeFocused();
    const save = page.getByRole('button', { name: 'Salvează' });
    await expect(save).toBeDisabled();
    await kind.selectOption('RMN');
    await press(page.getByRole('button', { name: 'Selectează tot' }).first());
    const parts = page.getByRole('combobox', { name: 'Specificul investigației' });
    await parts.fill('cer');
    await parts.press('Enter');
    await parts.press('Escape');
    await press(save);

    const card = page.locator('offered-test-card', { hasText: 'RMN' });
    await expect(card).toContainText('Raport medical - 30 lei');
    await expect(page.getByRole('button', { name: 'Adaugă analiză' })).toBeFocused();
    expect(offerOf(platform, 'RMN')).toEqual({
      medicalTestTypeId: _id,
      variant: '',
      interpretationTypeIds: interpretation!.map((type) => type._id),
      medicalTestSubtypeIds: [brain!._id],
    });

    await press(card.getByRole('button', { name: 'Editează' }));
    await expect(kind).toBeDisabled();
    await parts.fill('cervicală');
    await parts.press('Enter');
    await parts.press('Escape');
    await press(save);
    await expect(card).toContainText('Coloană cervicală');
    expect(offerOf(platform, 'RMN')!.medicalTestSubtypeIds).toEqual([brain!._id, neck!._id]);

    await press(card.getByRole('button', { name: 'Șterge' }));
    await press(page.getByRole('dialog').getByRole('button', { name: 'Da' }));
    await expect(card).toBeHidden();
    expect(offerOf(platform, 'RMN')).toBeUndefined();
  });
}

test('a doctor whose change was refused is told, and keeps the form', async ({ page, platform, signIn }) => {
  await refuse(page, 'editMedicalTest');
  await signIn('doctor');
  const before = offerOf(platform, 'Ecografie');
  await page.goto('/profile/edit-medical-tests');
  await page.getByRole('button', { name: 'Editează Ecografie' }).click();
  // The ways and fees are those of the variant that names this doctor.
  await expect(page.locator('offered-test-form')).toContainText('Imagistică - 65 lei');
  await page.getByRole('button', { name: 'Șterge tot' }).last().click();
  const parts = page.getByRole('combobox', { name: 'Specificul investigației' });
  await parts.fill('cardiacă');
  await parts.press('Enter');
  await parts.press('Escape');
  await page.getByRole('button', { name: 'Salvează' }).click();
  await expect(page.getByText('Modificarea nu a putut fi salvată')).toBeVisible();
  await expect(page.locator('offered-test-form')).toContainText('Cardiacă');
  expect(offerOf(platform, 'Ecografie')).toEqual(before);
});
