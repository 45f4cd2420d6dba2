/*
 * Exercises the lists of the control panel: how filters, search and page number are kept in the
 * address and the browser's history, and how open tables follow records inserted straight into
 * `platform.data`. Two kinds of test step in between page and server, one by rewriting messages on
 * the websocket, the other by holding back a publication until it is released. Such interception
 * is set up before the list is opened, so that it covers the list's first load.
 */
import { MINUTE } from '../model/tables/durations';
import { expect, holdBack, screens, test } from './fixtures';

test('the URL stores the page, search and filter of the user list', async ({ page, platform, signIn }) => {
  for (let number = 0; number < 10_000; number++) {
    platform.data.users.insert({
      roles: ['patient'],
      emails: [{ address: `pacient+${number}@example.org` }],
      patientProfile: { firstName: 'Pacient', lastName: `Numărul${number}` },
    });
  }
  await signIn('admin');
  const rows = page.locator('tbody tr');
  const search = page.getByPlaceholder('Caută utilizator ...');

  await page.goto('/control-panel/users');
  await expect(page).toHaveURL('/control-panel/users?role=patient&search=&page=1');
  await expect(rows).toHaveCount(10);
  await page.getByRole('button', { name: 'înainte' }).click();
  await expect(page).toHaveURL(/page=2$/);
  await expect(search).toBeInViewport();
  // Pages 1 and 2 both have ten rows, so their count alone wouldn't show that the rows were
  // replaced.
  await expect(rows.filter({ hasText: 'Maria Popa' })).toHaveCount(0);
  await expect(rows).toHaveCount(10);

  // The numbers run from 0 to 9999, so this matches only the user inserted last. Searching from
  // page 2 must also return to page 1, where the single result is.
  await search.fill('pacient+9999@');
  await expect(rows).toHaveText([/Pacient Numărul9999/]);
  await expect(page.getByRole('status').filter({ hasText: /^\s*Rezultate: 1\s*$/ })).toBeAttached();
  await expect(page).toHaveURL(/page=1$/);
  // After a reload, the search can only be restored from the address.
  await page.reload();
  await expect(search).toHaveValue('pacient+9999@');
  await expect(rows).toHaveText([/Pacient Numărul9999/]);

  await page.getByRole('button', { name: 'Doctori', exact: true }).click();
  await expect(page).toHaveURL(/role=doctor&activated=false/);
  // The search stays in force when the role changes, so no doctor matches.
  await expect(rows).toHaveText(['Niciun rezultat Caută și cu alte filtre.']);
  await page.goBack();
  await expect(rows).toHaveText([/Pacient Numărul9999/]);
  // The search and its return to page 1 form a single history entry, so one more step back leads
  // to page 2 with an empty search.
  await page.goBack();
  await expect(search).toHaveValue('');
  await expect(rows).toHaveCount(10);
  await page.goForward();
  await expect(search).toHaveValue('pacient+9999@');
  await page.goBack();
  await expect(page).toHaveURL(/page=2$/);
  // Changing the role on page 2 must go back to page 1, just as a new search does.
  await page.getByRole('button', { name: 'Doctori', exact: true }).click();
  await expect(page).toHaveURL(/role=doctor.*page=1$/);
});

test('going back to the list of questions restores its scroll position', async ({ page, signIn }) => {
  await page.setViewportSize(screens.phone);
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=all&answered=all&type=all&page=1');
  const doctor = page.locator('.doctors a').last();
  await doctor.scrollIntoViewIfNeeded();
  // The box is measured from the top of the viewport, so finding the link at the same height later
  // means that the scroll position is the same.
  const place = await doctor.boundingBox();
  await doctor.click();
  await expect(page).toHaveURL(/\/users/);
  await expect(page.locator('tbody strong')).toHaveCount(1);
  await page.goBack();
  // Polled because the list has to be shown again before it can scroll, and the box is null while
  // the link isn't visible. A precision of 0 allows a difference of less than half a pixel.
  await expect.poll(async () => (await doctor.boundingBox())?.y).toBeCloseTo(place!.y, 0);
});

test('the list of users shows every user that the server’s search finds', async ({ page, signIn }) => {
  await signIn('admin');
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    // The page asks for 0712, but the server receives "popa" and so finds Maria Popa. Her row must
    // be shown even though the page knows only the term 0712, so the page may not filter the
    // server's results again.
    socket.onMessage((text) => server.send(String(text).replaceAll('0712', 'popa')));
  });
  await page.goto('/control-panel/users?role=patient&search=0712&page=1');
  await expect(page.locator('tbody tr')).toHaveText([/Maria Popa/]);
  await page.getByRole('button', { name: 'Admini', exact: true }).click();
  await expect(page.locator('tbody tr')).toHaveText(['Niciun rezultat Caută și cu alte filtre.']);
});

test('an empty search result only suggests other filters if the list is filtered', async ({
  page,
  signIn,
}) => {
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=all&answered=all&type=all&search=zzzz&page=1');
  const rows = page.locator('tbody tr');
  // A string has to match the row's whole text, so this fails if the advice about other filters is
  // shown. The value `all` doesn't count as a filter.
  await expect(rows).toHaveText(['Niciun rezultat']);
  await page.getByRole('button', { name: 'Neasignate' }).click();
  await expect(rows).toHaveText(['Niciun rezultat Caută și cu alte filtre.']);
});

test('the list of administrators omits the signed-in administrator', async ({ page, platform, signIn }) => {
  for (let number = 1; number < 22; number++) {
    platform.data.users.insert({
      roles: ['admin'],
      adminProfile: { firstName: 'Ion', lastName: `${number}` },
    });
  }
  await signIn('admin');
  await page.goto('/control-panel/users?role=admin&page=2');
  const names = page.locator('tbody strong');
  // The indexes 0 to 9 give Ion 10 to Ion 19, which leaves Ion 20 and Ion 21 for page 3.
  await expect(names).toHaveText(Array.from({ length: 10 }, (_, at) => `Ion ${at + 10}`));
  await page.getByRole('button', { name: 'înainte' }).click();
  await expect(names).toHaveText(['Ion 20', 'Ion 21']);
  // Inserted while page 3 is open, so the third row must appear without a reload.
  platform.data.users.insert({ roles: ['admin'], adminProfile: { firstName: 'Ion', lastName: '22' } });
  await expect(names).toHaveText(['Ion 20', 'Ion 21', 'Ion 22']);
});

test('an administrator can run a scheduled event by hand and delete it afterwards', async ({
  page,
  platform,
  signIn,
}) => {
  const { scheduledEvents } = platform.data;
  await signIn('admin');
  await page.goto('/control-panel/scheduled-events');
  await page.getByRole('button', { name: 'Documente' }).click();
  // The locator is evaluated anew at each use, so it also finds the row later, among the executed
  // events.
  const row = page.getByRole('row', { name: /^Document Expiry/ });
  const { _id } = scheduledEvents.findOne(({ properties }) => properties?.type === 'Document Expiry')!;
  await expect(row).toContainText('Irina Lazăr');

  await row.getByRole('button', { name: 'Executa eveniment' }).click();
  // The double click must run the event once, hence the single message expected below.
  await page.getByRole('button', { name: 'Execută', exact: true }).dblclick();
  await expect(page.getByText('Eveniment executat')).toHaveCount(1);
  // The list opens with events still to be run, so the executed one leaves it although its record
  // remains.
  await expect(page.locator('tbody tr')).toHaveText(['Niciun rezultat']);
  expect(scheduledEvents.get(_id)!.executed).toBe(true);

  await page.getByRole('button', { name: 'Executat', exact: true }).click();
  await expect(row.getByRole('button', { name: 'Executa eveniment' })).toHaveCount(0);
  await row.getByRole('button', { name: 'Sterge eveniment' }).click();
  await page.getByRole('button', { name: 'Șterge', exact: true }).click();
  await expect(row).toHaveCount(0);
  expect(scheduledEvents.get(_id)).toBeUndefined();
});

test('lists in the control panel are updated without reloading the page', async ({
  page,
  platform,
  signIn,
}) => {
  const { questions } = platform.data;
  // The clock has to be replaced before the page starts its timers, or `fastForward` couldn't
  // trigger them later.
  await page.clock.install();
  await signIn('admin');
  await page.goto('/control-panel/tasks?type=documents');
  await expect(page.getByRole('button', { name: /^Documente de verificat/, pressed: true })).toBeVisible();
  // Clearing `_id` keeps the copies from sharing the id of the question they are made from.
  const question = { ...questions.findOne(({ answers }) => !answers?.length)!, _id: undefined };
  questions.insert({ ...question, title: 'Cine îmi răspunde?', assignedDoctors: [], answers: [] });
  await page.getByRole('link', { name: 'Todo' }).click();
  await expect(page.getByText('Cine îmi răspunde?')).toBeVisible();
  questions.insert({ ...question, title: 'Mai e cineva?', assignedDoctors: [], answers: [] });
  // The three questions test different occasions for an update: following a link, this event,
  // which browsers send when a tab is shown or hidden, and the passing of five minutes.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(page.getByText('Mai e cineva?')).toBeVisible();
  questions.insert({ ...question, title: 'Alo?', assignedDoctors: [], answers: [] });
  await page.clock.fastForward(5 * MINUTE);
  await expect(page.getByText('Alo?')).toBeVisible();

  await page.goto('/control-panel/questions?assigned=all&answered=all&type=all&search=&page=1');
  // The last button but one carries the highest page number. Its text is awaited below because
  // `innerText` reads it just once, without waiting for a number.
  const latest = page.locator('admin-pagination').getByRole('button').nth(-2);
  await expect(latest).toHaveText(/\d/);
  const last = await latest.innerText();
  // With ten rows a page, ten more questions add exactly one page, however full the last one was:
  // 23 questions on 3 pages become 33 on 4.
  for (let number = 1; number <= 10; number++) questions.insert({ ...question, createdAt: new Date() });
  await expect(latest).toHaveText(String(Number(last) + 1));
});

for (const { list, publication, next, opens } of [
  {
    list: 'questions?assigned=all&answered=all',
    publication: 'control-panel-questions',
    next: 'Plătite',
    opens: 'Adaugă notă',
  },
  { list: 'news', publication: 'doctors-news', next: 'Înainte', opens: 'Editează' },
]) {
  test(`the old rows of /control-panel/${list} ignore clicks while new rows are loading`, async ({
    page,
    platform,
    signIn,
  }) => {
    // Twenty items give the list of news a second page to move to.
    for (let day = 1; day <= 20; day++)
      platform.data.news.insert({ title: `Ziua ${day}`, createdAt: new Date(2020, 0, day) });
    const { release } = await holdBack(page, publication);
    await signIn('admin');
    await page.goto(`/control-panel/${list}`);
    // Lets the first rows through. The next rows are held back again until the second release,
    // which leaves time to click on the old ones.
    await release(publication);
    const edit = page.getByRole('button', { name: opens }).first();
    await expect(edit).toBeVisible();
    await page.getByText(next, { exact: true }).click();
    await expect(page.locator('[inert]').first()).toBeVisible();
    // Without `force`, Playwright would wait until the button can receive clicks, and so never
    // click it while it is inert.
    await edit.click({ force: true });
    await release(publication);
    await expect(page.locator('[inert]')).toHaveCount(0);
    // Checked only after the new rows have arrived, so that an editor opened late by the click
    // would be noticed too. The pattern fits the text fields of both lists.
    await expect(page.getByRole('textbox', { name: /^(Notă|Titlu)$/ })).toHaveCount(0);
  });
}
