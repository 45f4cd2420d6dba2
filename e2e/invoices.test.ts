/*
 * Opens the invoices of a refunded question as a patient, downloads both, and then checks the
 * message for a missing invoice, on a narrow and a wide screen.
 */
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { expect, test, userOf } from './fixtures';

for (const width of [390, 1280]) {
  test.describe(`On a ${width} px wide screen`, () => {
    test.use({ viewport: { width, height: 800 } });

    test('a patient can download a refunded question’s invoices', async ({ page, platform, signIn }) => {
      const { _id: owner } = userOf(platform, 'patient');
      const { _id, type } = platform.data.questions.findOne(
        (question) =>
          question.owner === owner &&
          question.transactions?.[0]?.errorCode === MobilpayErrorCode.PAYMENT_REFUNDED,
      )!;
      await signIn('patient');
      await page.goto(`/conversations/${_id}`);
      await page.getByRole('button', { name: 'Returnare' }).click();
      const dialog = page.getByRole('dialog', { name: 'FACTURA' });
      const totals = dialog.locator('.total dd');
      // The refund appears as a second total with the opposite sign, such as `60 RON` and `-60
      // RON` for a price of 60.
      await expect(totals).toHaveText([`${type!.price} RON`, `-${type!.price} RON`]);
      for (const name of ['Descarcă factura', 'Descarcă factura pentru returnare']) {
        // Waiting has to start before the click, or a fast download could be missed.
        const download = page.waitForEvent('download');
        await dialog.getByRole('link', { name, exact: true }).click();
        expect((await download).suggestedFilename()).toBe('kelvora.pdf');
      }
      await page.keyboard.press('Escape');

      // Deleting the stored invoices leaves the question as if none had ever been created.
      platform.data.invoices
        .find(({ question }) => question === _id)
        .forEach((invoice) => platform.data.invoices.remove(invoice._id));
      await page.getByRole('button', { name: 'Factură' }).click();
      await expect(dialog).toContainText('Factura nu a fost generată din cauza unei probleme tehnice');
    });
  });
}
