/*
 * Drives the app's modal dialogs in a browser and checks when they may close: on a tap outside,
 * Escape, the browser's "back" or one of their buttons, also with unsaved text or a request under
 * way. An open dialog has its own history entry, so several tests read history.length or
 * history.state.steps to see whether a refused "back" was undone. Where sending must last,
 * holdBack withholds the answers of named server methods until release lets one go. All tests but
 * the phone one sign in as admin first.
 */
import { button, clickInDialog, expect, holdBack, openDialog, screens, test } from './fixtures';

test.describe('On a phone', () => {
  test.use({ viewport: screens.phone, hasTouch: true, isMobile: true });

  test('a tap outside a dialog closes it without clicking the page below', async ({ page }) => {
    await page.goto('/login');
    await page.getByLabel('Adresă de e-mail').fill('maria@example.org');
    await page.getByRole('button', { name: 'Continuă', exact: true }).tap();
    await page.getByRole('button', { name: 'Ai uitat parola?' }).tap();
    const dialog = page.getByRole('dialog');
    await expect(dialog).toBeVisible();

    // Measured while the dialog is open, so the tap is aimed at a menu link underneath it. The 20
    // pixels move the point off the link's corner: a box at 0, 740 is tapped at 20, 760.
    const { x, y } = (await page.locator('main-menu a').first().boundingBox())!;
    await page.touchscreen.tap(x + 20, y + 20);
    await expect(dialog).toBeHidden();
    // The address is already /login, so the next check would pass at once. The pause gives a click
    // that went through to the link time to navigate.
    await page.waitForTimeout(500);
    await expect(page).toHaveURL(/\/login$/);
  });
});

test('in a very low window, a dialog’s buttons don’t cover its text', async ({ page, signIn }) => {
  await page.setViewportSize({ width: 320, height: 200 });
  await signIn('admin');
  await page.goto('/control-panel/users');
  await page.getByRole('button', { name: 'Șterge utilizatorul' }).first().click();
  const [text, actions] = ['modal-content', 'modal-actions'].map((part) =>
    page.locator(`dialog[open] ${part}`),
  );
  // Retries both measurements together until the layout has settled. A text that starts at 10 and
  // is 90 high ends at 100, so the buttons have to start at 100 or lower.
  await expect(async () => {
    const [above, below] = [await text!.boundingBox(), await actions!.boundingBox()];
    expect(below!.y).toBeGreaterThanOrEqual(above!.y + above!.height);
  }).toPass();
});

test('Escape closes an open dropdown list before the dialog around it', async ({ page, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=all&answered=all');
  await page.getByRole('button', { name: 'Asignează doctori' }).first().click();
  const dialog = page.getByRole('dialog');
  const select = dialog.getByRole('combobox', { name: 'Alege un doctor' });
  await select.click();
  await expect(page.getByRole('option').first()).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('option')).toHaveCount(0);
  // The list is closed again here. A double click must leave it open, so the second click of the
  // pair may not undo the first.
  await dialog.locator('.ng-arrow-wrapper').first().dblclick();
  await expect(page.getByRole('option').first()).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('option')).toHaveCount(0);
  // Two Escapes have been pressed by now, each with a list open, and neither may have reached the
  // dialog. The third one, with the list closed and the focus on the combobox, closes it.
  await expect(dialog).toBeVisible();
  await expect(select).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
});

test('a dialog with typed text closes only after a confirmation', async ({ page, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=all&answered=all');
  await page.getByRole('button', { name: 'Trimite notificare' }).first().click();
  const dialog = page.getByRole('dialog', { name: 'Notifică intrebarea' });
  const message = dialog.getByLabel('Mesaj', { exact: true });
  const question = page.getByRole('dialog', { name: 'Renunți la ce ai scris?' });
  await message.fill('Vă sună doctorul la ora 18.');
  const entries = () => page.evaluate(() => history.length);
  // Taken with the dialog open, so the number includes the dialog's own history entry.
  const before = await entries();
  // Functions rather than promises, so that each attempt starts only after the question of the
  // previous one has been answered with "back to the text".
  for (const leave of [
    () => page.keyboard.press('Escape'),
    () => page.mouse.click(5, 5),
    () => dialog.getByRole('button', { name: 'Închide' }).first().click(),
    () => page.goBack(),
  ]) {
    await leave();
    await expect(question).toBeVisible();
    await question.getByRole('button', { name: 'Înapoi la text' }).click();
    await expect(question).toBeHidden();
    await expect(message).toHaveValue('Vă sună doctorul la ora 18.');
  }
  await page.goBack();
  await expect(question).toBeVisible();
  // "Back" works again once the page has restored the dialog's history entry.
  await expect.poll(() => page.evaluate(() => history.state.steps[0])).toBe(1);
  // With the question open, "back" dismisses only the question. The dialog and its text stay.
  await page.goBack();
  await expect(question).toBeHidden();
  // Going back keeps history.length, and pushing one entry from there replaces those ahead. One
  // restored entry per refused "back" thus leaves the number as it was, while a surplus one would
  // raise it.
  expect(await entries()).toBe(before);
  // After several Escapes without a click, browsers may close a dialog without asking the page.
  for (let times = 0; times < 4; times++) {
    // The first Escape of each round raises the question and the second dismisses it, which makes
    // eight presses without a click in between.
    await page.keyboard.press('Escape');
    await expect(question).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(question).toBeHidden();
  }
  await expect(message).toHaveValue('Vă sună doctorul la ora 18.');
  await page.keyboard.press('Escape');
  await question.getByRole('button', { name: 'Renunță' }).click();
  await expect(dialog).toBeHidden();
});

test('an administrator can read and close the toast of a long notification', async ({ page, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=all&answered=all');
  await page.getByRole('button', { name: 'Trimite notificare' }).first().click();
  // 18 characters times 250 make a message of 4500, long enough that the toast has to scroll.
  await page.getByRole('dialog').getByLabel('Mesaj', { exact: true }).fill('Vă sună doctorul. '.repeat(250));
  await clickInDialog(page, 'Trimite');
  const toast = page.locator('.toasts .message');
  // The wheel scrolls whatever lies under the pointer, so the pointer has to be over the toast
  // first.
  await toast.hover();
  await page.mouse.wheel(0, 10_000);
  await expect.poll(() => toast.evaluate((scrolled) => scrolled.scrollTop)).toBeGreaterThan(1000);
  await expect(toast.locator('.close.icon')).toBeInViewport();
  await toast.getByRole('button', { name: 'Închide' }).click();
  await expect(toast).toBeHidden();
});

test('clicking "Ok" instead of "Save fee" asks whether to discard the new fee', async ({ page, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=all&answered=all');
  await page.getByRole('button', { name: 'Asignează doctori' }).first().click();
  const dialog = page.getByRole('dialog', { name: 'Asignează doctori' });
  await dialog.getByLabel('Onorariu doctor').fill('31');
  await dialog.getByRole('button', { name: 'Ok' }).click();
  await page.getByRole('button', { name: 'Înapoi la text' }).click();
  // Once 31 is saved it no longer counts as unsaved input, so the second "Ok" closes the dialog
  // without a question.
  await dialog.getByRole('button', { name: 'Salvează onorariul' }).click();
  await expect(page.getByText('S-a actualizat onorariul')).toBeVisible();
  await dialog.getByRole('button', { name: 'Ok' }).click();
  await expect(dialog).toBeHidden();
});

test('an administrator’s dialog can’t be closed while its text is being sent', async ({ page, signIn }) => {
  test.slow();
  const questions = '/control-panel/questions?assigned=all&answered=all';
  const cases = [
    { url: questions, opens: 'Trimite notificare', sends: 'Trimite', method: 'sendPlatformNotification' },
    { url: questions, opens: 'Adaugă notă', sends: 'Salvează', method: 'updateQuestionNote' },
    {
      url: questions,
      opens: 'Oferă întrebare gratuită',
      sends: 'Genereaza Cod',
      method: 'generateFreeQuestionCode',
    },
    { url: '/control-panel/users', opens: 'Adaugă notă', sends: 'Salvează', method: 'updateUserNotes' },
    { url: '/control-panel/news', opens: 'Adaugă noutate', sends: 'Adaugă', method: 'addNews' },
    { url: '/control-panel/news', opens: 'Notifică doctori', sends: 'Trimite', method: 'notifyDoctors' },
    {
      url: '/control-panel/discount-codes?type=MARKETING',
      opens: 'Generează',
      sends: 'Generează',
      method: 'generateMarketingCode',
    },
  ];
  const { release } = await holdBack(page, ...cases.map(({ method }) => method));
  await signIn('admin');
  const dialog = openDialog(page);
  for (const { url, opens, sends, method } of cases) {
    await test.step(`${opens}: ${method}`, async () => {
      await page.goto(url);
      await button(page, opens).first().click();
      if (method === 'notifyDoctors') {
        await button(dialog, 'Selectează tot').click();
        await dialog.getByRole('switch', { name: 'App' }).press('Space');
      } else if (method !== 'generateFreeQuestionCode') {
        // In a dialog with a single text box, first and last are the same element, and the second
        // fill replaces the 7.
        await dialog.getByRole('textbox').last().fill('7');
        await dialog.getByRole('textbox').first().fill('Sună luni');
      }
      await clickInDialog(page, sends);
      await expect(dialog.locator('[closesModal]')).toBeDisabled();
      await page.keyboard.press('Escape');
      // The request is still held back, so each "back" has to be undone before the next one.
      // Without the poll, a quick second "back" could leave the page.
      for (let times = 0; times < 3; times++) {
        await page.goBack();
        // "Back" works again once the page has restored the dialog's history entry.
        await expect.poll(() => page.evaluate(() => history.state.steps[0])).toBe(1);
      }
      await expect(dialog).toBeVisible();
      await release(method);
      // Holds whether the dialog has closed after the answer or stays open with its button enabled
      // again, as the cases may differ in this.
      await expect(dialog.locator('[closesModal]:disabled')).toHaveCount(0);
    });
  }
});

test('an administrator’s dialog that is being sent stays open when "forward" changes the list behind it', async ({
  page,
  signIn,
}) => {
  const { release } = await holdBack(page, 'generateFreeQuestionCode');
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=all&answered=all');
  const dialog = openDialog(page);
  const openGift = () => button(page, 'Oferă întrebare gratuită').first().click();
  await openGift();
  await clickInDialog(page, 'Anulează');
  // Changing the filter and going back leaves an answered=false entry ahead in the history.
  // Opening the dialog again must not drop it, or goForward would have nowhere to go.
  await button(page, 'Fără răspuns').click();
  await expect(page).toHaveURL(/answered=false/);
  await page.goBack();
  await expect(page).toHaveURL(/answered=all/);
  await openGift();
  await clickInDialog(page, 'Genereaza Cod');
  await page.goForward();
  await expect(page).toHaveURL(/answered=false/);
  await release('generateFreeQuestionCode');
  // The answer arrives after the list behind the dialog has changed, and the dialog still has to
  // show it. With nothing left to send, "back" closes it.
  await expect(dialog).toContainText('Generated code');
  await page.goBack();
  await expect(dialog).toBeHidden();
});
