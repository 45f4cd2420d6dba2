import type { DoctorProfile } from '../model/records/doctor-profile';
import { DiscountType } from '../model/tables/codes';
import type { LocalPlatform } from '../platform/platform';
import { expect, test, userOf } from './fixtures';

const profileOf = (platform: LocalPlatform) => userOf(platform, 'doctor').doctorProfile!;

function changeDoctor(platform: LocalPlatform, changes: Partial<DoctorProfile>): void {
  const { _id } = userOf(platform, 'doctor');
  platform.data.users.update(_id, { doctorProfile: { ...profileOf(platform), ...changes } });
}

test.describe('The invitation of patients', () => {
  test('gives a doctor one code for good, to copy alone or in a message', async ({
    context,
    page,
    platform,
    signIn,
  }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write']);
    const copied = () => page.evaluate(() => navigator.clipboard.readText());
    const { _id } = userOf(platform, 'doctor');
    const codes = () =>
      platform.data.codes.find(
        ({ ownerId, discountType }) => ownerId === _id && discountType === DiscountType.DOCTOR,
      );
    codes().forEach((code) => platform.data.codes.remove(code._id));
    await signIn('doctor');
    await page.goto('/profile/doctor-referral');
    await expect(page.getByText('Nicio utilizare a codului momentan')).toBeVisible();
    await page.getByRole('button', { name: 'Copiază cod' }).click();
    await expect(page.getByText('Ai copiat codul cu succes')).toBeVisible();
    const code = await copied();
    expect(codes().map((made) => made.code)).toEqual([code]);
    await page.getByRole('button', { name: 'Copiază mesaj' }).click();
    await expect(page.getByText('Ai copiat mesajul cu succes')).toBeVisible();
    expect((await copied()).split('\n').slice(1)).toEqual([
      'Caută: Ana Pădureanu',
      `Și folosește codul meu pentru o reducere de 20%: ${code}`,
    ]);
    expect(profileOf(platform).referralCodeSeen).toBe(true);

    await page.reload();
    await expect(page.getByLabel('Codul tău')).toHaveValue(code);
    // A browser that refuses: nothing is called copied.
    await page.evaluate(() => {
      navigator.clipboard.writeText = () => Promise.reject(new Error());
      document.execCommand = () => false;
    });
    await page.getByRole('button', { name: 'Copiază cod' }).click();
    await expect(page.getByText('Textul nu a putut fi copiat.')).toBeVisible();
    await expect(page.getByText('Ai copiat')).toHaveCount(0);
  });

  test('says so when there is no code, and is closed to patients and while the programme is off', async ({
    browser,
    page,
    platform,
    signIn,
  }) => {
    changeDoctor(platform, { verified: false });
    await signIn('doctor');
    await page.goto('/profile/doctor-referral');
    await expect(page.getByRole('alert')).toContainText('Eroare la initializare cod recomandare.');

    const patient = await browser.newPage({ baseURL: platform.rootUrl });
    await signIn('patient', patient);
    await patient.goto('/profile/doctor-referral');
    await expect(patient).toHaveURL('/profile/overview');
    await patient.close();

    const flag = platform.data.flags.findOne(({ label }) => label === 'doctor referrals')!;
    platform.data.flags.update(flag._id, { active: false });
    await page.reload();
    await expect(page).toHaveURL('/profile/overview');
  });
});
