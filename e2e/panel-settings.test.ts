/*
 * Drives the control panel in a real browser as a signed-in administrator and compares what the
 * page shows with the records in `platform.data`. Data flows both ways: clicks must end up in the
 * records, and some records are changed directly to imitate news arriving from elsewhere while the
 * page is open. Small closures such as `groups` and `stored` read the records anew at each call,
 * so they can be used before and after a change. A page message or state is usually awaited before
 * the records are read, because a click returns before the server has answered.
 */
import type { DynamicDoctorsGroups, DynamicQuestionsCategories } from '../model/records/settings-record';
import { expect, holdBack, test, userOf } from './fixtures';

test('only administrators can list and export invoices', async ({ page, platform, browser, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/invoices');
  const rows = page.locator('tbody tr');
  await expect(rows.first()).toContainText('factură emisă în data de');
  const [invoice] = platform.data.invoices.find();
  // 21:30 UTC on 31 March is 00:30 on 1 April in Romania, which is three hours ahead in summer.
  // Filtering for 1 April alone finds the invoice only if both the filter and the printed date use
  // Romanian days. The markup in the name must appear as plain text.
  platform.data.invoices.update(invoice!._id, {
    createdAt: new Date('2023-03-31T21:30:00Z'),
    fullName: '<b>Ana</b> & Ion',
  });
  await page.getByLabel('De la').fill('2023-04-01');
  await page.getByLabel('Până la').fill('2023-04-01');
  await page.getByRole('button', { name: 'Filtrează' }).click();
  await expect(rows).toHaveText([/<b>Ana<\/b> & Ion - factură emisă în data de 01\/04\/2023/]);
  // Needs exactly one row, since a Playwright click fails when several buttons match. The list
  // assertion just before guarantees that by expecting an array of one text.
  await rows.getByRole('button', { name: 'Vizualizează factura' }).click();
  await expect(page.getByRole('dialog')).toContainText('FACTURA');
  await page.keyboard.press('Escape');

  // `Date` carries excess days into later months, so day 32 is 1 February and day 101 is 10 April
  // 2020. These 100 invoices and the one from 2023 make the 101 expected below. Starting at day 2
  // keeps the earliest away from the lower limit, whatever the time zone.
  for (let day = 2; day <= 101; day++)
    platform.data.invoices.insert({ number: day, createdAt: new Date(2020, 0, day) });
  // Only the start date changes. The end date is still 1 April 2023, so the first invoice stays in
  // the range.
  await page.getByLabel('De la').fill('2020-01-01');
  await page.getByRole('button', { name: 'Filtrează' }).click();
  await expect(rows.filter({ visible: true })).toHaveCount(101);

  const address = (await page.getByRole('link', { name: 'XML' }).getAttribute('href'))!;
  // `page.request` shares the cookies of the page, so this download counts as the administrator's.
  // In XML the characters `<`, `>` and `&` of the name have to be escaped.
  const xml = await page.request.get(address);
  expect(await xml.text()).toContain('<client>&lt;b&gt;Ana&lt;/b&gt; &amp; Ion</client>');
  // A new context starts without cookies. The very same address must then answer 404 instead of
  // the export.
  const stranger = await browser.newContext();
  expect((await stranger.request.get(address)).status()).toBe(404);
  await stranger.close();
});

test('an administrator can write, edit and announce a news item', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/news');
  await page.getByRole('button', { name: 'Adaugă noutate' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Titlu').fill('Program de vară');
  // The image can't be loaded, so its `onerror` handler would change the page title if the markup
  // were inserted unfiltered. The title is checked near the end of the test, while the harmless
  // `<b>` must still be rendered.
  await dialog.getByLabel('Conținut').fill('<b>Nou</b><img src=x onerror="document.title=\'hacked\'">');
  // Closes the dialog, visits another section and comes back. Used before and after adding the
  // item: an unfinished draft has to survive the trip, a submitted one must be gone.
  const leaveAndReopen = async () => {
    await page.keyboard.press('Escape');
    await page.getByRole('link', { name: 'Evenimente' }).click();
    await page.getByRole('link', { name: 'Noutăți' }).click();
    await page.getByRole('button', { name: 'Adaugă noutate' }).click();
  };
  await leaveAndReopen();
  await expect(dialog.getByLabel('Titlu')).toHaveValue('Program de vară');
  await dialog.getByRole('button', { name: 'Preview' }).click();
  await expect(dialog.locator('b', { hasText: 'Nou' })).toBeVisible();
  // The second click comes before the first can be answered, yet only one item may be created.
  await dialog.getByRole('button', { name: 'Adaugă' }).dblclick();
  const item = page.getByRole('article').filter({ hasText: 'Program de vară' });
  await expect(item).toHaveCount(1);
  await leaveAndReopen();
  await expect(dialog.getByLabel('Titlu')).toHaveValue('');
  await page.keyboard.press('Escape');
  // Matches the title before and after the edit, so a copy left behind under the old title would
  // make the list longer and fail the comparison with a single item.
  const stored = () => platform.data.news.find(({ title }) => /vară|iarnă/.test(title ?? ''));

  await item.getByRole('button', { name: 'Publică' }).click();
  await expect(item.getByRole('button', { name: 'Ascunde' })).toBeVisible();
  await item.getByRole('button', { name: 'Editează' }).click();
  // An item with a far later date arrives while the edit form is open. The change must still be
  // saved to the item being edited, even if its place in the list moves.
  platform.data.news.insert({ title: 'Alta', createdAt: new Date('2100-01-01') });
  // The form is found through its field and not through `item`, because that locator filters by
  // text content, which doesn't include what stands in a text field.
  await page.getByRole('article').getByLabel('Titlu').fill('Program de iarnă');
  await page.getByRole('button', { name: 'Modifică' }).click();
  await expect(page.getByRole('heading', { name: 'Program de iarnă' })).toBeVisible();
  // `isPublic` isn't part of the edit, so this also proves that changing the title doesn't
  // withdraw the publication.
  expect(stored()).toMatchObject([{ title: 'Program de iarnă', isPublic: true }]);
  await expect(page).not.toHaveTitle('hacked');

  await page
    .getByRole('article')
    .filter({ hasText: 'iarnă' })
    .getByRole('button', { name: 'Notifică doctori' })
    .click();
  const hidden = dialog.getByText('Noutatea este ascunsă: doctorii nu o pot citi încă.');
  await expect(hidden).toBeHidden();
  // The item is hidden while the dialog is already open, so the warning has to react to new data
  // and not just to the state at opening.
  platform.data.news.update(stored()[0]!._id, { isPublic: false });
  await expect(hidden).toBeVisible();
  await dialog.getByRole('button', { name: 'Selectează tot' }).click();
  await dialog.getByRole('switch', { name: 'App' }).press('Space');
  await dialog.getByRole('button', { name: 'Trimite' }).click();
  await expect(dialog).toHaveCount(0);
  await expect(page.getByText(/Notificarea a fost trimisă la \d+ de doctori/)).toBeVisible();
  // Takes the first notification as the latest. Reading it is sound only after the success
  // message, which shows that sending has finished.
  const [latest] = userOf(platform, 'doctor').notifications!.notifications!;
  expect(latest!.description).toBe('De actualitate: Program de iarnă');
});

test('an administrator can edit a specialty’s groups of doctors', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/dynamic-questions');
  const specialty = page
    .locator('tbody')
    .filter({ has: page.getByRole('rowheader', { name: 'Cardiologie', exact: true }) });
  const groups = () =>
    platform.data.settings.findOne(({ name }) => name === 'dynamic_doctors_groups') as DynamicDoctorsGroups;
  // Holds the number of groups, which is also the index of the next one: with groups 0 and 1,
  // `before` is 2 and the new group is "Grupul 2", stored at `groups[2]`.
  const before = groups().categories!['Cardiologie']!.groups.length;
  await specialty.getByText(/^Grupuri/).click();
  await specialty.getByRole('button', { name: 'Adauga un grup nou' }).click();
  await expect(specialty.getByText('Exista un grup gol pentru Cardiologie!')).toBeVisible();

  await specialty.getByText(/^Doctori/).click();
  const doctor = userOf(platform, 'doctor');
  await specialty.getByLabel(/Grupul: .*Pădureanu/).selectOption(`Grupul ${before}`);
  // The warning disappears once the doctor has moved into the empty group. Waiting for that lets
  // the next line read the records without polling.
  await expect(specialty.getByText('Exista un grup gol')).toBeHidden();
  expect(groups().categories!['Cardiologie']!.groups[before]).toEqual([doctor._id]);

  const time = specialty.getByLabel(/^Timp răspuns/);
  const saveTime = specialty.getByRole('button', { name: /^Salvează timpul/ });
  await time.selectOption('2-4 ore');
  // The button is highlighted only while the chosen time differs from the saved one. After saving,
  // the highlight goes, and another click reports that nothing was updated.
  await expect(saveTime).toContainClass('primary');
  await saveTime.click();
  await expect(page.getByText('Timpul mediu de raspuns pentru Cardiologie a fost actualizat')).toBeVisible();
  const times = platform.data.settings.findOne(({ name }) => name === 'dynamic_questions_categories');
  expect(times).toMatchObject({ categories_response_time: { Cardiologie: '2-4 ore' } });
  await expect(saveTime).not.toContainClass('primary');
  await saveTime.click();
  await expect(page.getByText('pentru Cardiologie nu a fost actualizat')).toBeVisible();

  const { _id, categories } = groups();
  // Replaces the groups behind the page's back, so number 0 now stands for another group than
  // before. The first click must therefore give a message and delete nothing. The second one
  // removes `['other']`, leaving `[['first']]`.
  const cardiology = { groups: [['other'], ['first']], currentGroupPointer: 0 };
  const changed: Partial<DynamicDoctorsGroups> = { categories: { ...categories, Cardiologie: cardiology } };
  platform.data.settings.update(_id, changed);
  const deletion = specialty.getByRole('button', { name: 'Șterge grupul 0' });
  await deletion.click();
  await expect(page.getByText('Grupurile s-au schimbat între timp.')).toBeVisible();
  await deletion.click();
  await expect.poll(() => groups().categories!['Cardiologie']!.groups).toEqual([['first']]);
});

test('a doctor in two groups of a specialty is shown in the last group', async ({
  page,
  platform,
  signIn,
}) => {
  const doctor = userOf(platform, 'doctor');
  const stored = platform.data.settings.findOne(({ name }) => name === 'dynamic_doctors_groups')!;
  // The doctor is in groups 0 and 2 with an empty one between them. The select can show one value,
  // and the last group, 2, has to win.
  const cardiology = { groups: [[doctor._id], [], [doctor._id]], currentGroupPointer: 0 };
  const changed: Partial<DynamicDoctorsGroups> = { categories: { Cardiologie: cardiology } };
  platform.data.settings.update(stored._id, changed);
  await signIn('admin');
  await page.goto('/control-panel/dynamic-questions');
  await page.getByText(/^Doctori \(2 /).click();
  const group = page.getByLabel(/Grupul: .*Pădureanu/);
  await expect(group.getByRole('option', { selected: true })).toHaveText('Grupul 2');
});

test('an administrator can save several changes without waiting for each response', async ({
  page,
  platform,
  signIn,
}) => {
  // Responses to these methods are kept from the page until `release` is called with the method's
  // name.
  const responses = await holdBack(page, 'updateDynamicQuestionSettings', 'updateNews');
  await signIn('admin');
  await page.goto('/control-panel/dynamic-questions');
  const specialty = page
    .locator('tbody')
    .filter({ has: page.getByRole('rowheader', { name: 'Cardiologie', exact: true }) });
  // The second time is chosen and saved while the first save is unanswered. If that click were
  // ignored, "2-4 ore" would remain, so the test expects the later value, "5-10 ore".
  for (const time of ['2-4 ore', '5-10 ore']) {
    await specialty.getByLabel(/^Timp răspuns/).selectOption(time);
    await specialty.getByRole('button', { name: /^Salvează timpul/ }).click();
  }
  await responses.release('updateDynamicQuestionSettings');
  const times = () =>
    platform.data.settings.findOne(({ name }) => name === 'dynamic_questions_categories') as
      DynamicQuestionsCategories | undefined;
  await expect.poll(() => times()?.categories_response_time?.['Cardiologie']).toBe('5-10 ore');

  await page.goto('/control-panel/news');
  const titles = ['Program de vară', 'Program de iarnă'];
  // Responses to `updateNews` are never released here, so both edits must be saved without an
  // answer. Each pass takes the first edit button, yet finding both titles at the end requires
  // that two different items were changed.
  for (const title of titles) {
    await page.getByRole('button', { name: 'Editează' }).first().click();
    await page.getByRole('article').getByLabel('Titlu').fill(title);
    await page.getByRole('button', { name: 'Modifică' }).click();
  }
  const stored = () => platform.data.news.find(({ title }) => titles.includes(title ?? ''));
  await expect.poll(() => stored().length).toBe(2);
});
