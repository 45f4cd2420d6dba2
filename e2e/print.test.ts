/*
 * Prints pages of a signed-in patient to PDF and checks the text found on each sheet. The helper
 * print waits for the page, renders it as A4 and returns one string per sheet, so the length of
 * the result is the number of sheets. Pictures and canvases yield no text, which is why a file
 * that fills its sheet shows up as a single empty string. What the text can't tell, such as
 * whether a zoomed file is cut off, is measured in the page under print styles.
 */
import { createCanvas } from '@napi-rs/canvas';
import type { Page } from '@playwright/test';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { demoId } from '../platform/demo/demo-values';
import { printedText } from '../platform/documents/printed-text';
import { sheetsAsPdf } from '../platform/documents/sheet';
import { button, expect, openDialog, test, userOf, waitUntilLoaded } from './fixtures';

/** Returns the text on each sheet. Depending on the font, words with ligatures or accents may be split. */
async function print(page: Page): Promise<string[]> {
  await waitUntilLoaded(page);
  return printedText(await page.pdf({ format: 'A4' }));
}

test.beforeEach(({ signIn }) => signIn('patient'));

test('a printed conversation shows the answer with its date, and no further offers', async ({
  page,
  platform,
}) => {
  const [answer] = platform.data.questions.get(demoId('extrasistole'))!.answers!;
  // The fixed date makes the expected 05.11.2025 predictable. Noon UTC is still 5 November in
  // every European time zone.
  platform.data.questions.update(demoId('extrasistole'), {
    answers: [{ ...answer!, updatedAt: new Date('2025-11-05T12:00Z') }],
  });
  await page.goto(`/conversations/${demoId('extrasistole')}`);
  const sheets = await print(page);
  expect(sheets).toHaveLength(1);
  for (const text of ['Cardiologie', 'cafeaua', '05.11.2025']) expect(sheets[0]).toContain(text);
  for (const offer of ['opinie', 'suplimentar', 'Ajutor']) expect(sheets[0]).not.toContain(offer);

  await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).click();
  await page.getByRole('option').last().click();
  await button(page, 'Întreabă încă un doctor').click();
  // The order form may take more than one sheet, so the texts are joined before the search.
  const order = (await print(page)).join();
  for (const text of ['Sumar', 'Credite disponibile']) expect(order).toContain(text);
  expect(order).not.toContain('cafeaua');
});

test('the invoices of a refunded question are printed on separate sheets', async ({ page, platform }) => {
  const { _id } = platform.data.questions.findOne(
    ({ owner, transactions }) =>
      owner === userOf(platform, 'patient')._id &&
      transactions?.[0]?.errorCode === MobilpayErrorCode.PAYMENT_REFUNDED,
  )!;
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Returnare').click();
  await expect(openDialog(page)).toBeVisible();
  const sheets = await print(page);
  // Comparing with a list of two patterns also fixes the number of sheets at two, each starting
  // with its own invoice heading.
  expect(sheets).toEqual([
    expect.stringMatching(/^FACTURA Serie.* TOTAL/),
    expect.stringMatching(/^FACTURA Serie.* TOTAL/),
  ]);
});

test('an open file is printed whole, or with a hint to download it', async ({ page, platform }) => {
  const { _id } = platform.data.questions.findOne(
    ({ owner, files }) =>
      owner === userOf(platform, 'patient')._id && !!files?.some(({ uuid }) => uuid === 'analize.pdf'),
  )!;
  // At 1080 by 2340 the photo is taller in proportion than an A4 sheet, so fitting its width alone
  // would spill onto a second sheet.
  const photo = createCanvas(1080, 2340).encodeSync('png');
  await page.route('**/ekg.png', (route) => route.fulfill({ contentType: 'image/png', body: photo }));
  await page.goto(`/conversations/${demoId('extrasistole')}`);
  await button(page, /Fișier 1/).click();
  await expect(openDialog(page).getByRole('img')).toBeVisible();
  // One empty string stands for one sheet without text: nothing of the conversation behind the
  // dialog is printed.
  expect(await print(page)).toEqual(['']);

  await page.goto(`/conversations/${_id}`);
  const report = page.locator('attachment-grid button:has(pdf-page)');
  await report.click();
  await expect(openDialog(page).locator('canvas')).toBeVisible();
  await openDialog(page).getByRole('button', { name: 'Mărește' }).click();
  expect(await print(page)).toEqual(['']);
  // The PDF has no text to show whether the enlarged file is cut off, so the frame is measured
  // under print styles instead. It is whole if its content doesn't exceed its visible area in
  // either direction.
  await page.emulateMedia({ media: 'print' });
  const frame = openDialog(page).locator('.zoom-frame');
  const isWhole = ({ scrollWidth, clientWidth, scrollHeight, clientHeight }: Element) =>
    scrollWidth <= clientWidth && scrollHeight <= clientHeight;
  expect(await frame.evaluate(isWhole)).toBe(true);
  await page.emulateMedia({ media: null });

  const lines = Array.from({ length: 200 }, (_, index) => [`${index}.`, 'normal'] as const);
  // The route must be in place before the reload, which makes the page request the file again and
  // get this long report.
  await page.route('**/analize.pdf', (route) =>
    route.fulfill({ contentType: 'application/pdf', body: sheetsAsPdf('', [{ heading: 'Analize', lines }]) }),
  );
  await page.reload();
  await report.click();
  await expect(openDialog(page).locator('canvas').first()).toBeVisible();
  expect(await print(page)).toEqual([expect.stringContaining('Descarc')]);
});
