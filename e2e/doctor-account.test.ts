/*
 * Drives the doctor's pages in a browser: referral codes, fee withdrawals, documents, news and the
 * introduction video. A test typically prepares records in `platform.data` or through
 * `changeDoctor`, signs in, works through the page by its Romanian labels, and compares what the
 * page shows with what is stored. Holding back, refusing or losing calls is arranged before the
 * step that triggers them. Some tests also change records while the page is open and expect it to
 * follow without a reload.
 */
import { randomBytes } from 'node:crypto';
import { DiscountType } from '../model/tables/codes';
import { ContractType } from '../model/tables/contracts';
import { notAllowed } from '../platform/ddp/handlers';
import type { LocalPlatform } from '../platform/platform';
import {
  impersonate,
  callsOf,
  changeDoctor,
  delayCalls,
  expect,
  holdBack,
  loseResponse,
  pdfWith,
  refuseCalls,
  savedFile,
  test,
  userOf,
  waitUntilLoaded,
} from './fixtures';

const profileOf = (platform: LocalPlatform) => userOf(platform, 'doctor').doctorProfile!;

test.describe('The referral page for doctors', () => {
  test('a doctor can copy an invitation and a referral code', async ({ context, page, platform, signIn }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write']);
    const copied = () => page.evaluate(() => navigator.clipboard.readText());
    const { _id } = userOf(platform, 'doctor');
    const codes = () =>
      platform.data.codes.find(
        ({ ownerId, discountType }) => ownerId === _id && discountType === DiscountType.DOCTOR,
      );
    // With no code left for this doctor, the one that appears has to be made during the visit. The
    // later check for exactly one stored code, equal to the copied one, depends on this.
    codes().forEach((code) => platform.data.codes.remove(code._id));
    await signIn('doctor');
    // While the list of referrals is held back, the code must already show, but the message that
    // nobody has used it must not: an unknown list isn't an empty one.
    const { release } = await holdBack(page, 'getDoctorReferrals');
    await page.goto('/profile/doctor-referral');
    await expect(page.getByLabel('Codul tău')).toBeVisible();
    await expect(page.getByText('Nicio utilizare a codului momentan')).toHaveCount(0);
    await release('getDoctorReferrals');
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

    // After the reload the list can't be loaded. The code must be the same as before, not a second
    // one, and the failure must not be presented as an empty list. The call is held back again
    // after the reload, hence the second release.
    platform.methods['getDoctorReferrals'] = () => Promise.reject(notAllowed());
    await page.reload();
    await expect(page.getByLabel('Codul tău')).toHaveValue(code);
    await release('getDoctorReferrals');
    await waitUntilLoaded(page);
    await expect(page.getByText('Nicio utilizare a codului momentan')).toHaveCount(0);
    // Both ways of copying fail here: the clipboard API rejects and the older execCommand returns
    // false. The page has to show the error without any message of success and leave the focus on
    // the button.
    await page.evaluate(() => {
      navigator.clipboard.writeText = () => Promise.reject(new Error());
      document.execCommand = () => false;
    });
    await page.getByRole('button', { name: 'Copiază cod' }).click();
    await expect(page.getByText('Textul nu a putut fi copiat.')).toBeVisible();
    await expect(page.getByText('Ai copiat')).toHaveCount(0);
    await expect(page.getByRole('button', { name: 'Copiază cod' })).toBeFocused();
  });

  test('only verified doctors get a referral code', async ({ browser, page, platform, signIn }) => {
    changeDoctor(platform, { verified: false });
    await signIn('doctor');
    await page.goto('/profile/doctor-referral');
    await expect(page.getByRole('alert')).toContainText('Eroare la initializare cod recomandare.');

    changeDoctor(platform, { referralCodeSeen: false });
    // `browser.newPage` opens a context of its own, with separate cookies and storage. The
    // administrator and the patient can therefore sign in while the doctor stays signed in on
    // `page`, which is needed again at the end.
    const panel = await browser.newPage({ baseURL: platform.rootUrl });
    await signIn('admin', panel);
    await panel.goto('/profile/overview');
    await impersonate(panel, platform, userOf(platform, 'doctor'));
    await panel.goto('/profile/doctor-referral');
    await expect(panel.getByRole('columnheader', { name: 'Pacienți invitați' })).toBeVisible();
    await expect(panel.getByLabel('Codul tău')).toHaveCount(0);
    await panel.close();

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

/**
 * Builds a small PDF in memory around 100 random bytes, so that calls give different contents.
 * Tests that need a file of an exact size use `savedFile` instead.
 */
const documentNamed = (name: string) => ({
  name,
  mimeType: 'application/pdf',
  buffer: pdfWith(randomBytes(100)),
});

test.describe('Withdrawing fees', () => {
  // With this type of contract the tests below press the withdrawal button without attaching an
  // invoice. Combined with an empty list of transfers, no earlier withdrawal stands in the way
  // either.
  const contract = { verified: true, contractType: ContractType.PERSOANA_FIZICA };
  const withoutWithdrawals = {
    feeTransfers: [],
    documents: { contract },
    activeContractDocument: 'contract',
  };

  /** Sets the fees that the doctor has earned since the last withdrawal. */
  function earn({ data }: LocalPlatform, doctorId: string, doctorFee: number): void {
    // Some question must already have an answer, because its id and type are reused. It has to be
    // picked before the answers are cleared. It gets a new answer at the end, so the function can
    // be called repeatedly.
    const { _id, type } = data.questions.findOne((question) => !!question.answers?.length)!;
    // Clearing the answers everywhere makes the fee a total and not an addition: after calls with
    // 255.9 and then 297, the doctor has earned 297, not 552.9.
    data.questions.find().forEach((question) => data.questions.update(question._id, { answers: [] }));
    // Dated now, the answer is later than a withdrawal that a test records with an earlier date,
    // so its fee still counts as available.
    const answers = [{ doctorId, createdAt: new Date() }];
    data.questions.update(_id, { type: { ...type, doctorFee }, answers });
  }

  test('a doctor can withdraw fees by uploading an invoice', async ({ page, platform, signIn }) => {
    const { _id } = userOf(platform, 'doctor');
    // The doctor still owes a commission of 5 lei for the previous withdrawal.
    earn(platform, _id, 255.9);
    await signIn('doctor');
    await page.goto('/profile/doctor-fees');
    // 255.9 less the 5 lei owed is 250.9, shown as 250. In the same way 297 becomes 292 further
    // down.
    await expect(page.getByText('250 lei').first()).toBeVisible();
    const withdraw = page.getByRole('button', { name: 'Retrage onorariile' });
    await expect(withdraw).toBeDisabled();

    const chooser = page.locator('fee-withdrawal input[type=file]');
    // A wrong type and a size one byte over the limit are both turned down, and the button stays
    // disabled. The next file has exactly 5,242,880 bytes and is accepted, so the limit is
    // inclusive.
    await chooser.setInputFiles({ name: 'poza.gif', mimeType: 'image/gif', buffer: randomBytes(10) });
    await expect(page.getByText('Ați atașat un fișier de tipul GIF')).toBeVisible();
    await chooser.setInputFiles(savedFile('mare.pdf', 5 * 1024 * 1024 + 1).path);
    await expect(page.getByText('Mărimea imaginilor nu trebuie să depășească 5MB!')).toBeVisible();
    await expect(withdraw).toBeDisabled();
    const sent = savedFile('factura.pdf', 5 * 1024 * 1024);
    await chooser.setInputFiles(sent.path);
    await expect(page.getByRole('button', { name: 'factura.pdf' })).toBeVisible();
    const notSentYet = page.getByText('Cererea se trimite abia după ce apeși');
    await expect(notSentYet).toBeVisible();

    await withdraw.press('Enter');
    await expect(page.getByText('Retrageți onorariile?')).toBeFocused();
    await page.getByRole('button', { name: 'Anulează' }).click();
    // The fees have to be in place before the profile changes, because the open page is expected
    // to show the new sum after that change, without a reload.
    earn(platform, _id, 297);
    changeDoctor(platform, { about: 'Răspund și de pe telefon.' });
    await expect(page.locator('.fees')).toContainText('292 lei');
    await withdraw.click();
    await page.getByRole('button', { name: 'Confirmați retragerea' }).click();
    // The invoice was attached while the page offered 250 lei, so confirming at 292 lei ends in a
    // message with the new sum and not in a withdrawal. Once the sum is back at 250, the file is
    // chosen again and the request goes through.
    await expect(page.getByText('acum poți retrage 292 lei')).toBeVisible();
    earn(platform, _id, 255.9);
    changeDoctor(platform, { about: 'Răspund zilnic.' });
    await expect(page.locator('.fees')).toContainText('250 lei');
    await chooser.setInputFiles(sent.path);
    await withdraw.click();
    await page.getByRole('button', { name: 'Confirmați retragerea' }).click();
    await expect(page.getByText('Ați solicitat retragerea onorariilor')).toBeVisible();
    await expect(notSentYet).toHaveCount(0);
    const pending = page.getByRole('row').filter({ has: page.getByRole('img', { name: 'În așteptare' }) });
    await expect(pending).toContainText('250.00 lei');
    await expect(page.locator('.fees')).toContainText('0 lei');
    const details = page.locator('invoice-details');
    await expect(details).toContainText('Răspunsuri la 1 întrebări');
    await expect(details).toContainText('Sumă: 250 lei');
    // The newest transfer is last in the list. Both helpers are functions because the replacement
    // below gives the invoice a new file id, from which the address is built.
    const stored = () => profileOf(platform).feeTransfers!.at(-1)!.invoiceData!;
    const address = () => `/doctors/${_id}/invoices/${stored().fileId}-pdf`;
    expect(sent.bytes.equals(await (await page.request.get(address())).body())).toBe(true);

    const { fileId } = stored();
    // A pending row accepts a replacement. Here an image takes the place of a PDF, so besides the
    // new id the download name must end in .png.
    await pending.locator('input').setInputFiles('platform/demo/files/eczema.png');
    await expect(page.getByText('Documentul a fost actualizat cu success.')).toBeVisible();
    expect(stored().fileId).not.toBe(fileId);
    await pending.getByRole('button', { name: 'Vezi' }).click();
    await expect(page.getByRole('dialog').getByRole('link', { name: 'Descarcă' })).toHaveAttribute(
      'download',
      `factura-${stored().fileId}.png`,
    );
  });

  test('a doctor’s fees are withdrawn only once even if the server’s response is lost', async ({
    page,
    platform,
    signIn,
  }) => {
    const { _id } = userOf(platform, 'doctor');
    changeDoctor(platform, withoutWithdrawals);
    earn(platform, _id, 150);
    // Without the response, the page can't know whether the request was carried out. It must still
    // end with the message of success, and as the list of transfers starts empty, a length of 1
    // proves that no second withdrawal was recorded.
    await loseResponse(page, 'cashOutDoctorFee');
    await signIn('doctor');
    await page.goto('/profile/doctor-fees');
    await expect(page.locator('.fees')).toContainText('150 lei');
    await page.getByRole('button', { name: 'Retrage onorariile' }).click();
    await page.getByRole('button', { name: 'Confirmați retragerea' }).click();
    await expect(page.getByText('Ați solicitat retragerea onorariilor')).toBeVisible();
    expect(profileOf(platform).feeTransfers).toHaveLength(1);
  });

  test('a doctor can’t confirm a withdrawal after withdrawing the fees on another device', async ({
    page,
    platform,
    signIn,
  }) => {
    const { _id } = userOf(platform, 'doctor');
    changeDoctor(platform, withoutWithdrawals);
    earn(platform, _id, 450);
    await signIn('doctor');
    // Collecting starts before the fees page opens. The array must still be empty at the end: the
    // page itself turns the withdrawal down, without calling the server.
    const sent = callsOf(page, 'cashOutDoctorFee');
    await page.goto('/profile/doctor-fees');
    await expect(page.locator('.fees')).toContainText('450 lei');
    await page.getByRole('button', { name: 'Retrage onorariile' }).click();
    // The withdrawal made elsewhere is dated a second back, before the answer that `earn` creates
    // next. The 300 lei thus count as earned after it, while the recent date falls within the
    // minimum period between withdrawals.
    const date = new Date(Date.now() - 1000);
    const { contractType } = contract;
    earn(platform, _id, 300);
    changeDoctor(platform, { feeTransfers: [{ date, amount: 450, committed: false, contractType }] });
    // Waiting for the new sum ensures that the page has learned of the other withdrawal before the
    // open dialog is confirmed. Confirming sooner could send the request.
    await expect(page.locator('.fees')).toContainText('300 lei');
    await page.getByRole('button', { name: 'Confirmați retragerea' }).click();
    await expect(page.getByText('Perioada minimă între retrageri')).toBeVisible();
    expect(sent).toEqual([]);
  });

  test('a doctor who becomes a company sees no invoice details until an earlier withdrawal is paid', async ({
    page,
    platform,
    signIn,
  }) => {
    const { contractType } = contract;
    // The earlier withdrawal is still unpaid (`committed` is false), while the active contract is
    // already of the other type. The page has to explain that a new invoice must wait.
    changeDoctor(platform, {
      feeTransfers: [{ date: new Date(), amount: 450, committed: false, contractType }],
      documents: { contract: { verified: true, contractType: ContractType.SRL } },
      activeContractDocument: 'contract',
    });
    await signIn('doctor');
    await page.goto('/profile/doctor-fees');
    await waitUntilLoaded(page);
    await expect(
      page.getByText('Puteți încărca o factură nouă după plata retragerii anterioare'),
    ).toBeVisible();
    await expect(page.getByText('Detalii facturare')).toHaveCount(0);
  });

  test('fees under 100 lei or of unknown amount can’t be withdrawn', async ({ page, platform, signIn }) => {
    const withContract = (contractType: ContractType) =>
      changeDoctor(platform, {
        feeTransfers: [],
        documents: { contract: { verified: true, contractType } },
        activeContractDocument: 'contract',
      });
    withContract(ContractType.SRL);
    earn(platform, userOf(platform, 'doctor')._id, 99);
    await signIn('doctor');
    await page.goto('/profile/doctor-fees');
    const withdraw = page.getByRole('button', { name: 'Retrage onorariile' });
    await expect(withdraw).toBeDisabled();
    await expect(page.locator('#missing-invoice')).toContainText('Trebuie să acumulați minimum 100 de lei');

    withContract(ContractType.PERSOANA_FIZICA);
    // Until the amount arrives, the page can't tell whether there is enough to withdraw, so the
    // button must be disabled. The delay is set before the reload to catch the call made on
    // loading.
    const release = delayCalls(platform, 'getDoctorNotTransferredFees');
    await page.reload();
    await expect(withdraw).toBeDisabled();
    release();
    await expect(withdraw).toBeEnabled();

    // If the amount can't be loaded at all, the button can be pressed and the dialog confirmed,
    // but the attempt must end in an error with no transfer stored.
    await refuseCalls(page, 'getDoctorNotTransferredFees');
    await page.reload();
    await withdraw.click();
    await page.getByRole('button', { name: 'Confirmați retragerea' }).click();
    await expect(page.getByText('Solicitarea nu a putut fi efectuată')).toBeVisible();
    expect(profileOf(platform).feeTransfers).toEqual([]);
  });

  test('a refused withdrawal leaves the fees unchanged', async ({ page, platform, signIn }) => {
    const { _id } = userOf(platform, 'doctor');
    changeDoctor(platform, withoutWithdrawals);
    // 99 and 100 lei lie on either side of the minimum. With 99, pressing the button brings up the
    // reason; with 100 the dialog opens, and the failure comes from the refused call.
    earn(platform, _id, 99);
    await refuseCalls(page, 'cashOutDoctorFee');
    await signIn('doctor');
    await page.goto('/profile/doctor-fees');
    const withdraw = page.getByRole('button', { name: 'Retrage onorariile' });
    await expect(page.locator('.fees')).toContainText('99 lei');
    await withdraw.click();
    await expect(page.getByText('Trebuie să acumulați minimum 100 de lei')).toBeVisible();

    earn(platform, _id, 100);
    await page.reload();
    await expect(page.locator('.fees')).toContainText('100 lei');
    await withdraw.click();
    await page.getByRole('button', { name: 'Confirmați retragerea' }).click();
    await expect(page.getByText('Eroare la solictarea onorarilor!')).toBeVisible();
    await expect(withdraw).toBeEnabled();
    await expect(page.locator('.fees')).toContainText('100 lei');

    // Twenty days back is still within the minimum period, yet earlier than the answer worth 100
    // lei, so the date alone is what blocks this attempt.
    const date = new Date(Date.now() - 20 * 24 * 3_600_000);
    changeDoctor(platform, { feeTransfers: [{ date, amount: 205, contractType: contract.contractType }] });
    await expect(page.getByRole('row').last()).toContainText('205.00 lei184.00 lei');
    await withdraw.click();
    await expect(page.getByText('Perioada minimă între retrageri')).toBeVisible();

    // `verified` has to follow the spread to override the value in `contract`. Without a verified
    // contract the button disappears and a link to the documents is offered.
    changeDoctor(platform, { documents: { contract: { ...contract, verified: false } } });
    await expect(withdraw).toHaveCount(0);
    await page.getByRole('link', { name: 'Trimite documente' }).click();
    await expect(page).toHaveURL('/profile/documents');
  });
});

test.describe('A doctor’s documents', () => {
  // This is 15,728,640 bytes. A file of exactly this size is accepted, and one byte more is
  // refused.
  const LARGEST = 15 * 1024 * 1024;

  test('a replaced document has to be verified again', async ({ page, platform, signIn }) => {
    const { _id } = userOf(platform, 'doctor');
    const stored = () => profileOf(platform).documents!.permit!;
    await signIn('doctor');
    await page.goto('/profile/documents');
    const permit = page.locator('own-document').filter({ hasText: 'Aviz/atestat' });
    await expect(permit).toContainText('Documentul va expira în curând.');
    await expect(permit.getByRole('img', { name: 'Documentul a fost verificat.' })).toBeVisible();

    const chooser = permit.locator('input[type=file]');
    const before = stored();
    await chooser.setInputFiles(savedFile('prea mare.pdf', LARGEST + 1).path);
    await expect(page.getByText('Mărimea fișierelor nu trebuie să depășească 15MB!')).toBeVisible();
    expect(stored()).toEqual(before);

    const sent = savedFile('aviz.pdf', LARGEST);
    await chooser.setInputFiles(sent.path);
    await expect(permit).toContainText('În curs de verificare!');
    // The address is fixed as text while the document exists. After the deletion there may be no
    // file id to read, and the 404 has to concern the same file that was served a moment before.
    const address = `/doctors/${_id}/documents/pdf/document-${stored().fileId}.pdf`;
    expect(sent.bytes.equals(await (await page.request.get(address)).body())).toBe(true);

    await permit.getByRole('button', { name: 'Șterge document' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Șterge' }).click();
    await expect(permit).toContainText('Vă rugăm să încărcați documentul.');
    expect((await page.request.get(address)).status()).toBe(404);
  });

  test('a doctor can view a document while it is still uploading', async ({ page, signIn }) => {
    // A promise runs its executor at once, so `arrive` holds the real resolver before any message
    // is handled.
    let arrive = () => {};
    const release = new Promise<void>((resolve) => (arrive = resolve));
    // The route must exist before the page opens its socket. With a handler set, messages from the
    // page have to be passed on by hand, whereas those from the server still flow by themselves.
    // Messages that name the upload wait; others overtake them, so the page stays connected and
    // usable.
    await page.routeWebSocket('**/websocket', (socket) => {
      const server = socket.connectToServer();
      socket.onMessage(async (text) => {
        if (String(text).includes('uploadDoctorDocument')) await release;
        server.send(text);
      });
    });
    await signIn('doctor');
    await page.goto('/profile/documents');
    const permit = page.locator('own-document').filter({ hasText: 'Aviz/atestat' });
    await permit.locator('input[type=file]').setInputFiles('platform/demo/files/document.pdf');
    await expect(permit).toContainText('Se încarcă');
    await expect(permit.getByRole('img', { name: 'Documentul a fost verificat.' })).toHaveCount(0);
    await permit.getByRole('button', { name: 'Vezi document' }).click();
    const dialog = page.getByRole('dialog');
    // The server doesn't have the file yet, so the preview and the download link must come from
    // the chosen file itself, hence the data: URL.
    await expect(dialog.locator('canvas').first()).toBeVisible();
    await expect(dialog.getByRole('link', { name: 'Descarcă' })).toHaveAttribute(
      'href',
      /^data:application\/pdf/,
    );
    await dialog.getByRole('button', { name: 'Închide' }).last().click();
    arrive();
    await expect(permit).toContainText('În curs de verificare!');
  });

  test('a refused upload leaves the stored document unchanged', async ({ page, platform, signIn }) => {
    const { fileId } = profileOf(platform).documents!.permit!;
    await refuseCalls(page, 'uploadDoctorDocument', 'updateDocumentContractType');
    // The existing documents are spread in so that the verified permit remains beside the new
    // contract entry; the test needs both.
    changeDoctor(platform, {
      forceShowContract: true,
      documents: { ...profileOf(platform).documents, contractV3: { required: true } },
    });
    await signIn('doctor');
    await page.goto('/profile/documents');
    const permit = page.locator('own-document').filter({ hasText: 'Aviz/atestat' });
    await permit.locator('input[type=file]').setInputFiles(documentNamed('aviz.pdf'));
    await expect(page.getByText('Documentul nu a putut fi încărcat.')).toBeVisible();
    await expect(permit.getByRole('img', { name: 'Documentul a fost verificat.' })).toBeVisible();
    expect(profileOf(platform).documents!.permit!.fileId).toBe(fileId);

    const contract = page.locator('own-document').filter({ hasText: 'Contract de colaborare v3' });
    await contract.getByLabel('Forma juridică').selectOption('PFA');
    await expect(page.getByText('Eroare la actualizarea tipului contractului!')).toBeVisible();
    await expect(contract.getByLabel('Forma juridică')).toHaveValue('');
  });

  test('uploading a contract requires choosing a type of business', async ({ page, platform, signIn }) => {
    changeDoctor(platform, {
      forceShowContract: true,
      documents: { ...profileOf(platform).documents, contractV3: { required: true }, contract: {} },
    });
    await signIn('doctor');
    await page.goto('/profile/documents');
    await expect(page.locator('own-document')).toHaveCount(4);
    const contract = page.locator('own-document').filter({ hasText: 'Contract de colaborare v3' });
    const form = await contract.getByRole('link', { name: 'Descarcă document' }).getAttribute('href');
    expect(String((await (await page.request.get(form!)).body()).subarray(0, 4))).toBe('%PDF');

    const chooser = contract.locator('input[type=file]');
    const signed = documentNamed('contract.pdf');
    // The first attempt comes before a type is chosen and is turned down. Choosing a type saves it
    // straight away, and the poll waits until it is stored before the file is sent again.
    await chooser.setInputFiles(signed);
    await expect(page.getByText('Este necesar selectarea formei juridice')).toBeVisible();
    await contract.getByLabel('Forma juridică').selectOption('SRL');
    await expect.poll(() => profileOf(platform).documents!.contractV3!.contractType).toBe('SRL');
    await chooser.setInputFiles(signed);
    await expect(contract).toContainText('În curs de verificare!');
    await expect(contract.getByLabel('Forma juridică')).toBeDisabled();
  });
});

test.describe('The news page for doctors', () => {
  test('opening the news page marks all news as read', async ({ page, platform, signIn }) => {
    changeDoctor(platform, { unreadNewsCount: 3 });
    const [newest] = platform.data.news.find();
    // If either handler survived, it would set the title to 1: the first on a click, the second
    // when the picture fails to load. The class must survive, since the locator looks for
    // `b.ui.label`.
    const content =
      '<b class="ui label" onclick="document.title = 1">Nou</b><img src="x" onerror="document.title = 1">';
    // The year 2100 puts this article ahead of the others. In a zone two hours ahead of UTC it
    // would already be 01:30 on 6 March, but the page has to show the 5th.
    platform.data.news.update(newest!._id, { content, createdAt: new Date('2100-03-05T23:30:00Z') });
    await signIn('doctor');
    await page.goto('/profile/news');
    const articles = page.getByRole('article');
    await expect(articles).toHaveCount(10);
    await expect(articles.first()).toContainText('05/03/2100');
    await articles.first().locator('b.ui.label').click();
    await expect(page).toHaveTitle(/Noutăți/);
    expect(profileOf(platform).unreadNewsCount).toBe(0);

    await page.getByRole('link', { name: 'Înainte' }).click();
    // A page holds 10 articles, so with 14 public ones the second would show 4. The check suits 11
    // to 20 public articles; page 9 then lies beyond the end.
    await expect(articles).toHaveCount(platform.data.news.find(({ isPublic }) => isPublic).length - 10);
    await page.goto('/profile/news?page=9');
    await expect(page.getByText('Momentan nu sunt noutăți')).toBeVisible();
  });

  test('a doctor can save a LinkedIn URL after agreeing to its use', async ({ page, platform, signIn }) => {
    await signIn('doctor');
    await page.goto('/profile/news');
    await page.getByRole('button', { name: 'Da, sunt de acord' }).click();
    const address = page.getByLabel('Profilul de LinkedIn');
    await expect(page.getByText('Acordul dumneavoastră a fost deja furnizat!')).toBeVisible();
    expect(profileOf(platform).linkedInConsent).toBe(true);

    const save = page.getByRole('button', { name: 'Salvează' });
    await address.fill('profilul meu: https://example.org/in/ana');
    await save.click();
    await expect(page.getByText('Linkul către profilul de LinkedIn nu este valid.')).toBeVisible();
    await address.fill('https://example.org/in/ana');
    await save.click();
    await expect(page.getByText('Profil de LinkedIn salvat!')).toBeVisible();
    await expect(page.getByText('Aveți deja setat linkul')).toBeVisible();
    expect(profileOf(platform).social).toEqual({
      linkedInUrl: 'https://example.org/in/ana',
      personalWebsiteUrl: 'https://example.org/cabinet-cardiologie',
    });

    // Taking the consent and the address away brings the question back on the open page, so the
    // other answer can be tried.
    changeDoctor(platform, { social: {}, linkedInConsent: undefined });
    await page.getByRole('button', { name: 'Nu, mulțumesc' }).click();
    await expect(page.getByText('NU va prelua linkul')).toBeVisible();
  });
});

test('the introduction for doctors loads its video only after a click', async ({ page, signIn }) => {
  // This runs before the page's own scripts, so the accessor is there when they assign the
  // configuration. The setter keeps the assigned fields but replaces PUBLIC_SETTINGS as a whole,
  // because it comes last. The player thus gets a local file and needs no video service.
  await page.addInitScript(() => {
    const PUBLIC_SETTINGS = { doctorsIntroVideoUrl: '/assets/logo.svg' };
    let configuration: object;
    Object.defineProperty(window, 'runtimeConfiguration', {
      get: () => configuration,
      set: (own: object) => (configuration = { ...own, PUBLIC_SETTINGS }),
    });
  });
  await signIn('doctor');
  await page.goto('/profile/doctor-intro');
  const player = page.locator('iframe');
  const picture = page.getByRole('button', { name: 'Pornește videoclipul' });
  await expect(picture).toBeVisible();
  await expect(player).toHaveCount(0);
  await picture.click();
  await expect(player).toHaveAttribute('src', '/assets/logo.svg');
});
