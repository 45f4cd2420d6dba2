import { randomBytes } from 'node:crypto';
import type { DoctorProfile } from '../model/records/doctor-profile';
import { DiscountType } from '../model/tables/codes';
import { ContractType } from '../model/tables/contracts';
import type { LocalPlatform } from '../platform/platform';
import { expect, refuse, test, userOf } from './fixtures';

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

test.describe('The fees', () => {
  const invoice = (name: string, size: number, mimeType = 'application/pdf') => ({
    name,
    mimeType,
    buffer: randomBytes(size),
  });
  /** Has the doctor earned this much since the last withdrawal. */
  function earn({ data }: LocalPlatform, doctorId: string, doctorFee: number): void {
    const { _id, type } = data.questions.findOne((question) => !!question.answers?.length)!;
    data.questions.find().forEach((question) => data.questions.update(question._id, { answers: [] }));
    const answers = [{ doctorId, createdAt: new Date() }];
    data.questions.update(_id, { type: { ...type, doctorFee }, answers });
  }

  test('are withdrawn against an invoice, which comes back as it was sent', async ({
    page,
    platform,
    signIn,
  }) => {
    const { _id } = userOf(platform, 'doctor');
    earn(platform, _id, 250.9);
    await signIn('doctor');
    await page.goto('/profile/doctor-fees');
    await expect(page.getByText('250 lei').first()).toBeVisible();
    const withdraw = page.getByRole('button', { name: 'Retrage onorariile' });
    await expect(withdraw).toBeDisabled();

    const chooser = page.locator('fee-withdrawal input[type=file]');
    await chooser.setInputFiles(invoice('poza.gif', 10, 'image/gif'));
    await expect(page.getByText('Ați atașat un fișier de tipul GIF')).toBeVisible();
    await chooser.setInputFiles(invoice('mare.pdf', 5 * 1024 * 1024 + 1));
    await expect(page.getByText('Fișierul atașat este prea mare!')).toBeVisible();
    await expect(withdraw).toBeDisabled();
    const sent = invoice('factura.pdf', 5 * 1024 * 1024);
    await chooser.setInputFiles(sent);
    await expect(page.getByRole('button', { name: 'factura.pdf' })).toBeVisible();

    await withdraw.click();
    await page.getByRole('button', { name: 'Anulează' }).click();
    await withdraw.click();
    await page.getByRole('button', { name: 'Confirmați retragerea' }).click();
    await expect(page.getByText('Ați solicitat retragerea onorariilor')).toBeVisible();
    const pending = page.getByRole('row').filter({ has: page.getByRole('img', { name: 'În așteptare' }) });
    await expect(pending).toContainText('250.90 lei');
    await expect(page.locator('.fees')).toContainText('0 lei');
    const stored = () => profileOf(platform).feeTransfers!.at(-1)!.invoiceData!;
    const address = () => `/doctors/${_id}/invoices/${stored().fileId}-pdf`;
    expect(sent.buffer.equals(await (await page.request.get(address())).body())).toBe(true);

    // Replaced while it waits; success is told once the server has it.
    const { fileId } = stored();
    await pending.locator('input').setInputFiles(invoice('noua.png', 300, 'image/png'));
    await expect(page.getByText('Documentul a fost actualizat cu success.')).toBeVisible();
    expect(stored().fileId).not.toBe(fileId);
    await pending.getByRole('button', { name: 'Vezi' }).click();
    await expect(page.getByRole('dialog').getByRole('link', { name: 'Descarcă' })).toHaveAttribute(
      'download',
      `factura-${stored().fileId}.png`,
    );
  });

  test('stay where they are when it is too early, too little, or refused', async ({
    page,
    platform,
    signIn,
  }) => {
    const { _id } = userOf(platform, 'doctor');
    const contract = { verified: true, contractType: ContractType.PERSOANA_FIZICA };
    const start = { feeTransfers: [], documents: { contract }, activeContractDocument: 'contract' };
    changeDoctor(platform, start);
    earn(platform, _id, 99);
    await refuse(page, 'cashOutDoctorFee');
    await signIn('doctor');
    await page.goto('/profile/doctor-fees');
    const withdraw = page.getByRole('button', { name: 'Retrage onorariile' });
    await withdraw.click();
    await expect(page.getByText('Trebuie să acumulați minimum 100 de lei')).toBeVisible();

    earn(platform, _id, 100);
    await page.reload();
    await withdraw.click();
    await page.getByRole('button', { name: 'Confirmați retragerea' }).click();
    await expect(page.getByText('Eroare la solictarea onorarilor!')).toBeVisible();
    await expect(withdraw).toBeEnabled();
    await expect(page.locator('.fees')).toContainText('100 lei');

    const date = new Date(Date.now() - 20 * 24 * 3_600_000);
    changeDoctor(platform, { feeTransfers: [{ date, amount: 205, contractType: contract.contractType }] });
    await expect(page.getByRole('row').last()).toContainText('205.00 lei184.00 lei');
    await withdraw.click();
    await expect(page.getByText('Perioada minimă între retrageri')).toBeVisible();

    // Without a verified contract there is only the way to the documents.
    changeDoctor(platform, { documents: { contract: { ...contract, verified: false } } });
    await expect(withdraw).toHaveCount(0);
    await page.getByRole('link', { name: 'Trimite documente' }).click();
    await expect(page).toHaveURL('/profile/documents');
  });
});
