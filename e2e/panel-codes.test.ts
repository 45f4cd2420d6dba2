/*
 * Takes discount codes through the control panel and through the wizard in which a patient asks a
 * question, and compares what the pages show with the records in `platform.data`. `askUpToPrice`
 * brings a page to the step with the price, and `enterCode` then applies a code there. Where an
 * administrator and a patient act in the same test, the patient gets a page from
 * `browser.newPage`, whose separate context keeps the two sessions apart.
 */
import type { Locator, Page } from '@playwright/test';
import { demoId, doctorId } from '../platform/demo/demo-values';
import {
  button,
  callsOf,
  clickInDialog,
  describePatient,
  expect,
  refuseCalls,
  test,
  userOf,
} from './fixtures';

const doctor = doctorId('Cardiologie', 2);

test('an administrator can create and disable a discount code', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/discount-codes');
  // The address was opened without a query, so the page itself has to add the default filters.
  await expect(page).toHaveURL(/\?type=USER&activated=true&used=all&search=&page=1$/);
  await expect(page.getByRole('row', { name: /^MARIA10 Maria Popa/ })).toContainText('1/Inf');
  await page.getByRole('button', { name: 'Marketing', exact: true }).click();

  await page.getByRole('button', { name: 'Generează' }).click();
  const dialog = page.getByRole('dialog');
  const generate = dialog.getByRole('button', { name: 'Generează' });
  await dialog.getByLabel('Cod (un cod').fill('SANATATE20');
  await generate.click();
  await expect(dialog.getByText('Codul exista deja')).toBeVisible();
  // Typed in lower case on purpose: the code is expected to be generated and stored as IARNA.
  await dialog.getByLabel('Cod (un cod').fill('iarna');
  await dialog.getByLabel('Discount', { exact: true }).fill('');
  await generate.click();
  await expect(dialog.getByText('Câmp invalid')).toBeVisible();
  await dialog.getByLabel('Discount', { exact: true }).fill('20');
  await dialog.getByRole('textbox', { name: /^Limita utilizari/ }).fill('2');
  // A double click must not generate two codes, which the count of records below checks. That
  // count is only meaningful after the success message, when the record exists.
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
  // The use is written straight to the data, so the step from 0/2 to 1/2 shows that the open table
  // follows the record without a reload.
  platform.data.codes.update(codeId, {
    usages: [{ userId: userOf(platform, 'patient')._id, questionId: _id, usedAt: new Date() }],
  });
  await expect(row).toContainText('1/2');
  await row.getByRole('button', { name: 'Vezi utilizari' }).click();
  await expect(dialog.getByRole('row', { name: 'Maria Popa' }).getByRole('link')).toHaveText(title!);
  await dialog.getByRole('button', { name: 'Închide' }).last().click();

  // All the uses refer to the same question, so every row carries its title and can be counted by
  // that name. Of the 1500 only 40 rows are rendered at first, and scrolling to the last one adds
  // 40 more.
  const usages = Array.from({ length: 1500 }, () => ({ userId: 'somebody', questionId: _id }));
  platform.data.codes.update(codeId, { usages });
  await row.getByRole('button', { name: 'Vezi utilizari' }).click();
  const uses = dialog.getByRole('row', { name: title });
  await expect(uses).toHaveCount(40);
  await uses.last().scrollIntoViewIfNeeded();
  await expect(uses).toHaveCount(80);
  await dialog.getByRole('button', { name: 'Închide' }).last().click();

  await row.getByRole('button', { name: 'Editeaza cod' }).click();
  await dialog.getByRole('switch', { name: 'Status' }).press('Space');
  // Disabling the code removes it from the list shown, but its record stays, with `active` set to
  // false.
  await expect(row).toHaveCount(0);
  expect(platform.data.codes.get(codeId)!.active).toBe(false);
});

/**
 * Starts a question to the given doctor, fills in the patient and the problem, and returns the
 * dialog at the step where a code can be entered. The page is loaded anew on each call, so a
 * wizard left open earlier doesn't matter. `days` only varies the question's text, which lets one
 * patient ask several different questions.
 */
async function askUpToPrice(page: Page, doctorAsked = doctor, days = 7): Promise<Locator> {
  await page.goto(`/doctors/${doctorAsked}`);
  await page.getByRole('button', { name: 'Scrie întrebare', exact: true }).click();
  await describePatient(page, 'Amețeli');
  const wizard = page.getByRole('dialog');
  await wizard.getByLabel('Explică problema în detaliu').fill(`De ${days} zile, când mă ridic repede.`);
  await wizard.getByRole('button', { name: 'Continuă', exact: true }).click();
  return wizard;
}

/**
 * Doesn't wait for the outcome, because callers expect different ones: a button for sending the
 * question free of charge, or a message that refuses the code.
 */
async function enterCode(wizard: Locator, code: string): Promise<void> {
  await wizard.getByLabel('Ai un cod promoțional?').fill(code);
  await wizard.getByRole('button', { name: 'Aplică', exact: true }).click();
}

// The two lists give different codes. One from the list of users is valid for any doctor, so its
// `targetDoctorId` is undefined, while one from the list of questions is tied to the doctor who
// accepted the question.
for (const panel of ['users', 'questions'] as const) {
  test(`from the list of ${panel}, an administrator can give a patient a code for a free question`, async ({
    browser,
    page,
    platform,
    signIn,
  }) => {
    const { data } = platform;
    const { _id: owner } = userOf(platform, 'patient');
    const asked = data.questions.get(demoId('extrasistole'))!;
    // The question needs both an owner, who becomes the code's `targetUserId`, and an accepting
    // doctor, who becomes its `targetDoctorId`.
    data.questions.update(asked._id, { owner, acceptedBy: doctor });
    await signIn('admin');
    // Searching by id narrows either list to one row, so the button for the free question is found
    // only once.
    const list =
      panel === 'users' ? `users?search=${owner}` : `questions?assigned=all&answered=all&search=${asked._id}`;
    await page.goto(`/control-panel/${list}`);
    await page.getByRole('button', { name: /free question|întrebare gratuită/ }).click();
    const dialog = page.getByRole('dialog');
    if (panel === 'questions')
      await expect(dialog.getByRole('button', { name: 'Renunță la doctor' })).toBeVisible();
    await dialog.getByRole('button', { name: 'Genereaza Cod' }).dblclick();
    const result = dialog.locator('.success.message');
    await expect(result).toBeVisible();
    const edge = (part: Locator, side: 'top' | 'bottom') =>
      part.evaluate((element, at) => element.getBoundingClientRect()[at], side);
    // The message must end above the dialog's buttons: with its bottom at 480 and their top at
    // 500, the difference is 20. It is polled because the layout may still be moving.
    await expect
      .poll(async () => (await edge(dialog.locator('.actions'), 'top')) - (await edge(result, 'bottom')))
      .toBeGreaterThan(0);
    // `others` must be empty, which shows that the double click generated a single code.
    const [gift, ...others] = data.codes.find(({ targetUserId }) => targetUserId === owner);
    expect([others.length, gift!.targetDoctorId]).toEqual([0, panel === 'questions' ? doctor : undefined]);
    await expect(dialog).toContainText(gift!.code!);
    await expect(page.locator('panel-table tbody tr')).toHaveCount(1);

    const home = await browser.newPage({ baseURL: platform.rootUrl });
    await signIn('patient', home);
    if (panel === 'questions') {
      // Tried with another doctor first, where the code must be refused without being used up, as
      // the same code has to work further down.
      const elsewhere = await askUpToPrice(home, doctorId('Dermatovenerologie'));
      await enterCode(elsewhere, gift!.code!);
      await expect(elsewhere.getByText('Codul introdus nu este valid!')).toBeVisible();
      await home.keyboard.press('Escape');
    }
    const wizard = await askUpToPrice(home);
    // Entered in lower case to check that the patient needn't match the case of the stored code.
    await enterCode(wizard, gift!.code!.toLowerCase());
    await wizard.getByRole('button', { name: 'Trimite gratuit' }).click();
    await home.waitForURL(/\/conversations\/\w+$/);
    expect(data.questions.findOne(({ title }) => title === 'Amețeli')).toMatchObject({ type: { price: 0 } });

    await page.goto('/control-panel/discount-codes?type=ADMIN');
    await expect(page.getByRole('row', { name: gift!.code! })).toContainText('1/1');
    // The code allows one use, now spent, so a second question gets the message that it was used.
    await enterCode(await askUpToPrice(home), gift!.code!);
    await expect(home.getByRole('dialog').getByText(/folosit/)).toBeVisible();
    await home.close();
  });
}

test('a discount code isn’t created unless the server confirms that it is new', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('admin');
  // Both arrays fill up as the page makes these calls, so they are created before the page opens
  // and are read later.
  const created = callsOf(page, 'generateMarketingCode');
  const checked = callsOf(page, 'codeExists');
  await page.goto('/control-panel/discount-codes?type=MARKETING');
  const dialog = page.getByRole('dialog');
  const generate = dialog.getByRole('button', { name: 'Generează' });
  await page.getByRole('button', { name: 'Generează' }).click();
  await dialog.getByLabel('Cod (un cod').fill('PRIMAVARA');
  // The form checks the code while it is being filled in, when PRIMAVARA is still free. Only after
  // that check is another code renamed to PRIMAVARA, so the click has to check again instead of
  // relying on the earlier answer.
  await expect.poll(() => checked).toHaveLength(1);
  const code = platform.data.codes.findOne(({ code }) => code === 'SANATATE20')!;
  platform.data.codes.update(code._id, { code: 'PRIMAVARA' });
  await generate.click();
  await expect(dialog.getByText('Codul exista deja')).toBeVisible();

  // Now the check fails instead of answering. The form must treat that as unconfirmed and show a
  // different message from the one for an existing code.
  await refuseCalls(page, 'codeExists');
  await page.reload();
  await page.getByRole('button', { name: 'Generează' }).click();
  await dialog.getByLabel('Cod (un cod').fill('PRIMAVARA');
  await generate.click();
  await expect(dialog.getByText('Codul nu a fost generat')).toBeVisible();
  // Covers both attempts: neither the taken code nor the unconfirmed one may lead to a call that
  // creates it.
  expect(created).toEqual([]);
});

test('a new discount code is shown, although the server refuses to return its record', async ({
  page,
  signIn,
}) => {
  // The message with the new code must appear without this call succeeding.
  await refuseCalls(page, 'getCodeById');
  await signIn('admin');
  await page.goto('/control-panel/discount-codes?type=MARKETING');
  await button(page, 'Generează').click();
  await page.getByLabel('Cod (un cod').fill('VARA');
  await clickInDialog(page, 'Generează');
  await expect(page.getByText('Codul generat: VARA')).toBeVisible();
});

test('a discount code can’t be used beyond its limit', async ({ browser, page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/discount-codes?type=MARKETING');
  await page.getByRole('button', { name: 'Generează' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Cod (un cod').fill('ultimul');
  await dialog.getByRole('textbox', { name: /^Limita utilizari/ }).fill('2');
  await dialog.getByRole('button', { name: 'Generează' }).click();
  await expect(dialog.getByText('Codul generat: ULTIMUL')).toBeVisible();
  await dialog.getByRole('button', { name: 'Ascunde' }).click();

  const home = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn('patient', home);
  const row = page.getByRole('row', { name: /^ULTIMUL/ });
  // The index doubles as the number of days, so the first question says 0 and expects 1/2, and the
  // second says 1 and expects 2/2.
  for (const [days, uses] of ['1/2', '2/2'].entries()) {
    const wizard = await askUpToPrice(home, doctor, days);
    await enterCode(wizard, 'ultimul');
    await wizard.getByRole('button', { name: 'Trimite gratuit' }).click();
    await home.waitForURL(/\/conversations\/\w+$/);
    // Waiting for the administrator's table ensures that this use is counted before the next
    // question is started.
    await expect(row).toContainText(uses);
  }
  // The third question keeps the default of 7 days, so its text differs from the first two and
  // only the limit stands in its way.
  const wizard = await askUpToPrice(home);
  await enterCode(wizard, 'ultimul');
  await expect(wizard.getByText(/folosit/)).toBeVisible();
  await expect(wizard.getByRole('button', { name: 'Trimite gratuit' })).toBeHidden();
  await home.close();
});
