/*
 * Browser tests that send doubled, held or rapid input to the app and check that each intended
 * action takes effect exactly as often as it should. They drive the page through Playwright and
 * then compare it with the records in the platform's data, or with the calls that the page has
 * sent. Locators look up their elements anew at each use, so the same constant serves before and
 * after a change. Expectations on locators retry, while plain counts and evaluations read the page
 * once, which is why a wait often comes first.
 */
import type { Locator, Page } from '@playwright/test';
import { demoId, doctorId } from '../platform/demo/demo-values';
import { callsOf, expect, slowDown, test, userOf } from './fixtures';

/**
 * A string matches any part of the accessible name, ignoring case; callers pass an anchored
 * pattern where the start of the name matters.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

test('a double click on a button or switch counts as a single click', async ({ page, platform, signIn }) => {
  // On iPhones, `detail` is 1 for the second click, too.
  await page.addInitScript(() => {
    // The original getter is taken out before the property is redefined, as the replacement still
    // needs it. A reported 2 becomes 1, while 0 stays 0. Init scripts run before the page's own
    // scripts, so this has to be registered ahead of the first navigation.
    const { get } = Object.getOwnPropertyDescriptor(UIEvent.prototype, 'detail')!;
    Object.defineProperty(UIEvent.prototype, 'detail', {
      get(this: UIEvent) {
        return Math.min(get!.call(this), 1);
      },
    });
  });
  await page.goto('/doctors/overview');
  await button(page, 'Login').dblclick();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('Escape');

  await signIn('doctor');
  await page.goto('/profile/overview');
  const { _id } = userOf(platform, 'doctor');
  // Looks the user up at every call, so that an expectation sees the current record instead of one
  // read before the click.
  const profile = () => platform.data.users.get(_id)!.doctorProfile!;
  await page.getByRole('switch').first().dblclick();
  await expect(button(page, 'Confirmă')).toBeVisible();
  // While the confirmation is waiting, the stored status must still be unchanged: the second click
  // may not confirm anything.
  expect(profile().status).toBe('green');

  await page.goto('/profile/marketing-communication');
  const consent = page.getByRole('switch', { disabled: false }).nth(1);
  const wasOn = await consent.isChecked();
  await consent.dblclick();
  // Two counted clicks would bring the switch back to where it was, so the opposite state shows
  // that one of them was ignored.
  await expect(consent).toBeChecked({ checked: !wasOn });

  // In a text, a double click still selects a word.
  await page.locator('#all-options').dblclick({ position: { x: 20, y: 10 } });
  expect(await page.evaluate(() => String(getSelection()))).toMatch(/\w/);

  await page.goto('/profile/edit-doctor');
  await button(page, 'Editare Profil').click();
  const removals = button(page, /^Șterge/);
  // Reading the count does not wait for the page, so at least one removal button has to be there
  // first.
  await expect(removals).not.toHaveCount(0);
  const before = await removals.count();
  for (let entries = 0; entries < 3; entries++)
    await button(page, /^Adaugă/)
      .last()
      .click();
  await expect(removals).toHaveCount(before + 3);
  // With 2 entries at the start, there are 5 after the additions and 4 after this double click. If
  // both clicks counted, a second entry would be lost and 3 would remain.
  await removals.first().dblclick();
  await expect(removals).toHaveCount(before + 2);
});

test('a held key clicks a button once, but repeats in text fields', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/news');
  const hold = async (key: string) => {
    // Pressing a key that is already down sends a repeated keydown event, so this makes one
    // initial press and eight repeats before the release.
    for (let downs = 0; downs < 9; downs++) await page.keyboard.down(key);
    await page.keyboard.up(key);
  };
  const item = page.getByRole('article').first();
  // The newest entry in the data has to be the one in the first article on the page, or the checks
  // below would look at the wrong record.
  const news = platform.data.news
    .find()
    .toSorted((a, b) => b.createdAt!.getTime() - a.createdAt!.getTime())[0]!;
  await item.getByRole('button', { name: /^(Ascunde|Publică)$/ }).focus();
  await hold('Enter');
  await expect.poll(() => platform.data.news.get(news._id)!.isPublic).toBe(!news.isPublic);
  await item.getByRole('button', { name: 'Editează' }).focus();
  await hold('Enter');
  const text = item.getByLabel('Conținut');
  // The field is emptied so that its value afterwards consists of nothing but the nine line breaks
  // from the held key.
  await text.fill('');
  await hold('Enter');
  await expect(text).toHaveValue('\n'.repeat(9));
  expect(platform.data.news.get(news._id)!.isPublic).toBe(!news.isPublic);
});

/** Adds files to a patient's question, and returns the buttons that remove them. */
async function addFiles(page: Page, count: number): Promise<Locator> {
  // Expects a question without removable files: after the first upload, exactly one removal button
  // must exist. Waiting for each button keeps the uploads in sequence.
  await page.goto(`/conversations/${demoId('consultație video')}`);
  await button(page, 'Editează').click();
  const removals = page.locator('file-picker').getByRole('button', { name: /^Șterge/ });
  for (let files = 1; files <= count; files++) {
    await page.locator('file-picker input[type=file]').setInputFiles('platform/demo/files/ekg.png');
    await expect(removals).toHaveCount(files);
  }
  return removals;
}

test('removing a file by keyboard focuses the next file or the file picker', async ({ page, signIn }) => {
  await signIn('patient');
  const removals = await addFiles(page, 3);
  // Removes the middle of three files, so the former third file moves to index 1 and should get
  // the focus. Removing that one leaves no next file, and the focus goes to the file input
  // although one file remains.
  await removals.nth(1).press('Enter');
  await expect(removals).toHaveCount(2);
  await expect(removals.nth(1)).toBeFocused();
  await removals.nth(1).press('Enter');
  await expect(page.locator('file-picker input[type=file]')).toBeFocused();
  await expect(page.locator('file-picker label')).toBeInViewport();
});

test('each click removes one file if the clicks are half a second apart', async ({ page, signIn }) => {
  await signIn('patient');
  const removals = await addFiles(page, 4);
  // The position is measured once, so every click hits the same spot and relies on the next file
  // moving up into it.
  const { x, y } = (await removals.first().boundingBox())!;
  for (const left of [3, 2, 1]) {
    await page.mouse.click(x + 20, y + 10);
    // The pause is both the gap between clicks and the time limit for a removal, because the count
    // below is read without retrying.
    await page.waitForTimeout(500);
    expect(await removals.count()).toBe(left);
  }
});

test('quick clicks on "Adaugă un interval" add one time interval each', async ({ page, signIn }) => {
  await signIn('doctor');
  await page.goto('/profile/video-meetings-schedule');
  const removals = button(page, 'Șterge intervalul');
  const add = button(page, /^Adaugă un interval/).first();
  await expect(add).toBeVisible();
  // The schedule may already have time intervals for this week.
  const stored = await removals.count();
  await add.click();
  await expect(removals).toHaveCount(stored + 1);
  // Here both clicks must count, unlike on the buttons above: with 2 stored intervals, the single
  // click makes 3 and this double click makes 5.
  await add.dblclick({ delay: 100 });
  await expect(removals).toHaveCount(stored + 3);
});

test.describe('On a slow connection', () => {
  test('after an administrator’s quick changes, the server stores the final values', async ({
    page,
    platform,
    signIn,
  }) => {
    const doctor = doctorId('Medicină internă');
    const documents = () => platform.data.users.get(doctor)!.doctorProfile!.documents!;
    await signIn('admin');
    await slowDown(page, 600);
    // Recording starts before the dialog is opened, and the list grows as calls are sent.
    const sentDates = callsOf(page, 'updateDocumentExpiryDate');
    await page.goto(`/control-panel/users?role=doctor&activated=true&search=${doctor}`);
    await button(page, 'Doctor profile settings').click();
    const dialog = page.getByRole('dialog', { name: 'Setări profil doctor' });
    await dialog.getByRole('button', { name: 'Documente', exact: true }).click();
    const card = dialog
      .locator('doctor-document')
      .filter({ has: page.getByRole('heading', { name: 'Carte de identitate' }) });
    await card.locator('input[type=file]').setInputFiles('platform/demo/files/document.pdf');
    await card.getByLabel('Anul').fill('2040');
    await card.getByLabel('Luna').fill('3');
    await card.getByLabel('Ziua').fill('15');
    await page.keyboard.press('Tab');
    // The focus moves on from the day to the month and then the year. Tabbing into a field selects
    // its content, so the typed part replaces the old one: 15 March 2040 becomes 15 June 2041.
    for (const part of ['6', '2041']) {
      await page.keyboard.type(part);
      await page.keyboard.press('Tab');
    }
    // The stored value is midnight at an offset of three hours, which is 21:00 UTC on 14 June.
    await expect.poll(() => documents().identityCard?.expiryDate).toEqual(new Date('2041-06-15T00:00+03:00'));
    await expect(card.getByLabel('Anul')).toHaveValue('2041');
    // Although a complete earlier date was entered on the way, only one call may be sent.
    expect(sentDates).toHaveLength(1);

    await page.goto('/control-panel/news');
    const hide = button(page, 'Ascunde');
    // Waits for a second button, so that the clicks below really concern more than one entry.
    await expect(hide.nth(1)).toBeVisible();
    // Click all buttons at once, before the first response changes them.
    await page.evaluate(() =>
      document
        .querySelectorAll<HTMLElement>('news-item button:has(.eye.icon:not(.slash))')
        .forEach((each) => each.click()),
    );
    await expect(hide).toHaveCount(0);
  });

  test('after a doctor’s quick changes, the server stores the final values', async ({
    page,
    platform,
    signIn,
  }) => {
    const { _id, doctorProfile } = userOf(platform, 'doctor');
    const profile = () => platform.data.users.get(_id)!.doctorProfile!;
    // Set before the doctor signs in. The new contract has no type yet, so the check below can
    // succeed only once a choice has been stored.
    platform.data.users.update(_id, {
      doctorProfile: {
        ...doctorProfile!,
        forceShowContract: true,
        documents: { ...doctorProfile!.documents, contractV3: { required: true }, contract: {} },
      },
    });
    await signIn('doctor');
    await slowDown(page, 600);
    await page.goto('/profile/documents');
    const legalForm = page.getByLabel('Forma juridică').first();
    await legalForm.focus();
    // Disabled options are left out because the arrow keys skip them; the last remaining text is
    // where the presses should end.
    const options = await legalForm.locator('option:not(:disabled)').allTextContents();
    // Six presses have to be enough to reach the last option; any further ones leave the selection
    // there.
    for (let presses = 0; presses < 6; presses++) await legalForm.press('ArrowDown');
    const last = options.at(-1)!.trim();
    await expect.poll(() => profile().documents!.contractV3!.contractType).toBe(last);
    await expect(legalForm).toHaveValue(last);

    const saves = callsOf(page, 'updateMarketingCommunicationOptions');
    await page.goto('/profile/marketing-communication');
    const consents = page.getByRole('switch', { disabled: false });
    const first = consents.nth(1);
    const wasOn = await first.isChecked();
    // Separate presses all count, unlike the repeats of a held key. Five is odd, so the switch
    // ends up in the opposite state.
    for (let presses = 0; presses < 5; presses++) await first.press('Space');
    await expect(first).toBeChecked({ checked: !wasOn });
    // All five calls must have been sent before the reload, which could otherwise cut some off.
    // After it, the switch shows what the server has stored.
    await expect.poll(() => saves.length).toBe(5);
    await page.reload();
    await expect(first).toBeChecked({ checked: !wasOn });
  });
});
