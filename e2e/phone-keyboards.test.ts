/*
 * Checks how text fields cope with phone keyboards, which leave a word unfinished until the user
 * picks a suggestion or goes on. The tests run as a patient with a phone's user agent and screen
 * size. They type through compose, which leaves the word unfinished, and then commit it, close the
 * dialog or press Enter.
 */
import { devices, Page } from '@playwright/test';
import { button, expect, openDialog, screens, test } from './fixtures';

// On Android, Angular updates a control after each letter, even before the word is complete.
test.use({ userAgent: devices['Pixel 7'].userAgent, viewport: screens.phone });
test.beforeEach(({ signIn }) => signIn('patient'));

/** Types a word as phone keyboards do: each letter replaces the whole unfinished word. */
async function compose(page: Page, word: string) {
  // Playwright's keyboard can't leave a word unfinished, so this talks to the browser's debugging
  // protocol, which Playwright offers for Chromium only.
  const keyboard = await page.context().newCDPSession(page);
  for (let length = 1; length <= word.length; length++) {
    const text = word.slice(0, length);
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: length, selectionEnd: length });
  }
  // Inserting text ends the composition and puts the suggestion in place of the unfinished word.
  return { choose: (suggestion: string) => keyboard.send('Input.insertText', { text: suggestion }) };
}

test('a question doesn’t get more expensive when a phone keyboard exceeds the character limit', async ({
  page,
}) => {
  await page.goto('/doctors/auto');
  await button(page, 'Scrie întrebare').click();
  const wizard = openDialog(page);
  const description = wizard.getByLabel('Explică problema în detaliu');
  const total = await wizard.getByText('Total - ').textContent();
  // 745 letters plus the 8 characters of the unfinished word make 753. The limit isn't enforced in
  // the middle of a word; the chosen suggestion has 9 characters and is cut to fit 750.
  await description.fill('a'.repeat(745));
  const word = await compose(page, ' amețeli');
  await expect(wizard.getByText('753/750')).toBeVisible();
  await word.choose(' amețeli ');
  await expect(wizard.getByText('750/750')).toBeVisible();
  await expect(wizard.getByLabel('Extindere limită caractere')).not.toBeChecked();
  await expect(wizard.getByText('Total - ')).toHaveText(total!);

  await compose(page, 'și');
  await expect(wizard.getByText('752/750')).toBeVisible();
  // Closes the dialog while two characters exceed the limit. The kept draft must be cut as well,
  // or reopening it would show 752 and perhaps a higher price.
  await page.keyboard.press('Escape');
  await expect(wizard).toBeHidden();
  await button(page, 'Scrie întrebare').click();
  await expect(wizard.getByText('750/750')).toBeVisible();
  await expect(wizard.getByText('Total - ')).toHaveText(total!);
});

test('the "send" key of a phone keyboard sends a chat message although its last word is unfinished', async ({
  page,
}) => {
  await page.goto('/help/chat');
  const field = page.getByPlaceholder('Scrie un mesaj');
  await field.click();
  await compose(page, 'Salut');
  await field.press('Enter');
  await expect(page.locator('chat-message').getByText('Salut')).toBeVisible();
  await expect(field).toHaveValue('');
});
