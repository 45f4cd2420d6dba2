/*
 * Tests what surrounds the individual screens: live updates after a restart, login links, keyboard
 * focus, the maintenance notice, stacked dialogs, offline use, translations, traffic sources,
 * failed script loads and download size. Each test gets a platform of its own and changes its
 * records directly, or stops and starts it, while pages are open; the pages must then follow
 * without help. Faults in the network are set up before the request they concern. Where a reload
 * matters, a mark on the body tells whether the document is still the same.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { ENGLISH } from '../client/app/i18n/english/english';
import { getAnonymousId } from '../model/rules/anonymous-id';

import type { LocalPlatform } from '../platform/platform';
import { romanianDetector } from '../scripts/client-texts';
import { addresses, pagesOf } from './addresses';
import { button, expect, impersonate, refuseCalls, waitUntilLoaded, test, userOf } from './fixtures';
import { tabTo } from './input-methods';

/** A reload of the page removes this attribute of the body. */
const VISIT = 'data-visit';
/**
 * The name is passed as an argument because the function runs in the browser, where `VISIT`
 * doesn't exist.
 */
const markVisit = (page: Page) => page.evaluate((name) => document.body.setAttribute(name, ''), VISIT);

test('an open page shows new notifications after a server restart', async ({ page, platform, signIn }) => {
  const { _id } = userOf(platform, 'patient');
  // Puts the new notification in front of the existing ones, so the later check can rely on newest
  // first. It works on the records directly, and therefore also while the server is stopped.
  const notify = (description: string) =>
    platform.data.users.update(_id, ({ notifications: kept }) => ({
      notifications: {
        unAcknowledgedNotifications: 1,
        notifications: [{ description, createdAt: new Date() }, ...kept!.notifications!],
      },
    }));
  const rows = page.locator('notifications li');
  const number = userOf(platform, 'patient').notifications!.notifications!.length;
  expect(number).toBeGreaterThan(1);

  await signIn('patient');
  await page.goto('/notifications');
  await expect(rows).toHaveCount(number);
  await markVisit(page);
  // The handle keeps the array in the page, where the observer goes on filling it until
  // `jsonValue` reads it. Only changes of the count are stored, so a list that is briefly emptied
  // leaves a trace that a check of the final state would miss.
  const seen = await page.evaluateHandle(() => {
    const numbers: number[] = [];
    new MutationObserver(() => {
      const now = document.querySelectorAll('notifications li').length;
      if (now !== numbers.at(-1)) numbers.push(now);
    }).observe(document.body, { subtree: true, childList: true, characterData: true });
    return numbers;
  });

  // The first notification is stored while the page has no connection, so it can arrive only
  // through the page's own catching up after the restart.
  await platform.stop();
  notify('Știre din pauză');
  await platform.start();
  await expect(rows).toHaveCount(number + 1);
  notify('Știre de după pauză');
  await expect(rows).toHaveCount(number + 2);
  await expect(rows.filter({ hasText: 'pauză' })).toContainText(['de după pauză', 'din pauză']);
  // With 3 rows at first, the counts without the 3s must be 4 and 5. A list that is cleared on
  // reconnecting would add a 0 and fail.
  expect((await seen.jsonValue()).filter((count) => count !== number)).toEqual([number + 1, number + 2]);
  await expect(page.locator('body')).toHaveAttribute(VISIT);
});

test.describe('A URL that requires a login', () => {
  test('a visitor is sent to the login page with a return URL', async ({ page }) => {
    await page.goto('/notifications?filter=x');
    await expect(page).toHaveURL(({ pathname }) => pathname === '/login');
    // The return URL has no leading slash and keeps its query.
    expect(new URL(page.url()).searchParams.get('redirect')).toBe('notifications?filter=x');
  });

  test('a login link from an e-mail signs out the previous user', async ({ page, platform, signIn }) => {
    const { _id: uid } = userOf(platform, 'patient');
    const { credentials } = platform.services;
    await signIn('doctor');
    await page.goto('/profile/overview');
    // Read now, because the login link replaces the stored login. The test needs the doctor's
    // token afterwards to check that it was revoked.
    const former = await page.evaluate(() => JSON.parse(localStorage.getItem('login')!).token);
    const token = credentials.issue(uid, 'one-time-login');
    await page.goto(`/profile/overview?token=${token}&uid=${uid}`);
    await expect(page.getByRole('heading', { name: 'Maria Popa' })).toBeVisible();
    await expect(page).toHaveURL('/profile/overview');
    // Polled, because the page can show the new user before the platform has dropped the old
    // token. An empty list means that the token no longer belongs to anyone.
    await expect.poll(() => credentials.ownersOf(former, 'login')).toEqual([]);
  });

  test('a login link leaves no token in the URL or the history', async ({ page, platform, signIn }) => {
    await signIn('patient');
    // Gives the history an earlier entry. Going back must reach it directly; if the URL with the
    // token had stayed as an entry of its own, that one would come up first.
    await page.goto('/nowhere');
    await page.goto(`/conversations?search=a&token=other&uid=${userOf(platform, 'patient')._id}`);
    await expect(page).toHaveURL('/conversations?search=a');
    await page.goBack();
    await expect(page).toHaveURL('/nowhere');
  });

  test('an invalid login link from an e-mail shows a message, and opens the login page if the URL requires a login', async ({
    page,
    platform,
  }) => {
    const { _id: uid } = userOf(platform, 'patient');
    await page.goto(`/notifications?token=wrong&uid=${uid}`);
    await expect(page).toHaveURL(({ pathname }) => pathname === '/login');
    await expect(page.getByText('Linkul nu mai este valabil')).toBeVisible();
    // The return URL keeps the whole original query, including the rejected token.
    expect(new URL(page.url()).searchParams.get('redirect')).toBe(`notifications?token=wrong&uid=${uid}`);

    // Set before the next visit, so that page starts in English. The list of doctors is open to
    // visitors, so the message appears there without a detour to the login page.
    await page.evaluate(() => localStorage.setItem('i18n', 'en'));
    await page.goto(`/doctors/overview?token=wrong&uid=${uid}`);
    await expect(page.getByText('The link is no longer valid')).toBeVisible();
  });
});

test('opening a screen moves the keyboard focus to its heading', async ({ page, signIn }) => {
  const heading = (name: string) => page.getByRole('heading', { name, exact: true });
  await signIn('patient');
  await page.goto('/profile/overview');
  await expect(heading('Maria Popa')).toBeVisible();
  // The first press of Tab must reach the link that skips the menu, and Enter must then move the
  // focus to the heading.
  await page.keyboard.press('Tab');
  await expect(button(page, 'Sari la conținut')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(heading('Maria Popa')).toBeFocused();

  // Each entry starts from the screen that the previous one opened, so the order matters. Heading
  // and title are listed separately because they can differ, as for the list of doctors.
  for (const [link, name, title] of [
    ['Schimbare parolă', 'Schimbare parolă', 'Schimbare parolă | Kelvora'],
    ['Înapoi', 'Maria Popa', 'Maria Popa | Kelvora'],
    ['Doctori', 'Doctori', 'Întreabă un doctor | Kelvora'],
  ] as const) {
    await tabTo(page.getByRole('link', { name: link, exact: true }));
    await page.keyboard.press('Enter');
    await expect(heading(name)).toBeFocused();
    await expect(page).toHaveTitle(title);
  }
});

/**
 * Switches the flag in the platform's records. Open pages are expected to react without a reload.
 * The demo data must contain a flag with this label.
 */
const maintain = ({ data }: LocalPlatform, active: boolean) =>
  data.flags.update(data.flags.findOne(({ label }) => label === 'maintenance')!._id, { active });

test('during maintenance, new patients see the maintenance notice on top of the welcome dialog', async ({
  page,
  platform,
}) => {
  maintain(platform, true);
  await page.goto('/signup');
  await page.getByPlaceholder('Prenume').fill('Dan');
  await page.getByPlaceholder('Nume de familie').fill('Ene');
  await page.getByPlaceholder('Adresă de e-mail').fill('dan@example.org');
  await page.getByPlaceholder('Parolă').fill('parola-dan');
  await button(page, 'Acceptă și continuă').click();
  // The welcome dialog and the notice are open together, so the next click can show which one is
  // on top.
  await expect(page.locator('dialog[open]')).toHaveCount(2);
  const notice = page.getByRole('heading', { name: 'mentenanță' });
  // The click succeeds only if nothing covers the notice.
  await notice.click();

  // Ending the maintenance must close just the notice. The welcome dialog below it stays and has
  // to be usable again.
  maintain(platform, false);
  await expect(notice).toBeHidden();
  await button(page, 'Continuă').click();
  await expect(page.locator('dialog[open]')).toHaveCount(0);
});

test('during maintenance, only administrators can use the site, even while they impersonate a patient', async ({
  browser,
  page,
  platform,
  signIn,
}) => {
  // `browser.newPage` creates a separate context each time, so the two administrators and the
  // patient don't share a stored login.
  const [office, impersonation] = [await browser.newPage(), await browser.newPage()];
  for (const admin of [office, impersonation]) {
    await signIn('admin', admin);
    await admin.goto('/profile/overview');
  }
  // Needs a loaded page with the administrator's login, since `impersonate` reads that token from
  // the page's storage and then reloads.
  await impersonate(impersonation, platform, userOf(platform, 'patient'));
  await signIn('patient');
  await page.goto('/profile/overview');
  const dimmer = page.getByRole('dialog').filter({ hasText: 'mentenanță' });
  // All three pages must be ready before maintenance starts. Otherwise a missing notice could just
  // mean that a page was still loading.
  await expect(page.getByRole('heading', { name: 'Maria Popa' })).toBeVisible();
  await expect(office.getByRole('heading', { name: 'Irina Lazăr' })).toBeVisible();
  await expect(impersonation.getByRole('heading', { name: 'Maria Popa' })).toBeVisible();

  maintain(platform, true);
  await expect(dimmer).toBeVisible();
  // Tries to get rid of the notice with clicks at the edge and near the middle, and with Escape.
  // Escape is repeated because Chromium can close a modal dialog on a later press even if the page
  // prevented the first.
  await page.mouse.click(5, 5);
  for (let presses = 0; presses < 4; presses++) await page.keyboard.press('Escape');
  await page.mouse.click(640, 400);
  await expect(dimmer).toBeVisible();
  await expect(page).toHaveURL('/profile/overview');

  // Following a link shows that the administrators' pages still respond, and not just that no
  // dialog is visible.
  for (const admin of [office, impersonation]) {
    await admin.getByRole('link', { name: 'Schimbare parolă' }).click();
    await expect(admin).toHaveURL('/profile/change-password');
    await expect(admin.getByRole('dialog')).toHaveCount(0);
  }

  maintain(platform, false);
  await expect(dimmer).toBeHidden();
  await page.getByRole('link', { name: 'Schimbare parolă' }).click();
  await expect(page).toHaveURL('/profile/change-password');
});

test('the maintenance notice doesn’t cover a running video call', async ({
  context,
  page,
  platform,
  signIn,
}) => {
  // Granted in advance, so no permission prompt holds up the call.
  await context.grantPermissions(['camera', 'microphone']);
  await signIn('patient');
  await page.goto('/video-meeting/camera?question=1');
  const join = page.frameLocator('iframe').getByRole('button', { name: 'Intră în apel' });
  await expect(join).toBeVisible();
  // A tab of the same context shares the local storage, and with it the patient's login.
  const anotherTab = await context.newPage();
  await anotherTab.goto('/conversations');
  const notice = { name: 'mentenanță' };
  maintain(platform, true);
  // The notice in the other tab proves that the change has reached the client. Without this wait,
  // the click on the call's button could succeed merely because it came before the news.
  await expect(anotherTab.getByRole('heading', notice)).toBeVisible();
  await join.click();
  // Leaving the call ends the exception: the notice that was held off must now appear.
  await page.getByRole('link', { name: 'Doctori' }).click();
  await button(page.locator('dialog[open]'), 'Părăsește consultația').click();
  await expect(page.getByRole('heading', notice)).toBeVisible();
});

test.describe('An open dialog', () => {
  const openDialogs = (page: Page) => page.locator('dialog[open]');

  test('the keyboard focus stays in a dialog until it closes', async ({ page, platform, signIn }) => {
    await signIn('doctor');
    await page.goto('/profile/overview');
    const opener = button(page, 'Clinică virtuală');
    // The dialog is opened from the keyboard, so the opener has the focus beforehand and can get
    // it back at the end.
    await tabTo(opener);
    await page.keyboard.press('Enter');
    const dialog = page.getByRole('dialog', { name: 'Clinică virtuală' });
    await expect(dialog).toBeVisible();
    // Eight presses are meant to go past the last control of the dialog, where the focus could
    // slip to the page behind it.
    const expectFocusInside = async () => {
      for (let presses = 0; presses < 8; presses++) {
        await page.keyboard.press('Tab');
        // While the browser's own controls have the focus, the active element is the body.
        const isBehind = () =>
          document.activeElement !== document.body && !document.activeElement!.closest('dialog[open]');
        expect(await page.evaluate(isBehind)).toBe(false);
      }
    };
    await expectFocusInside();

    // A second dialog opens above the first and closes again. The first must still hold the focus
    // afterwards, so the check is repeated.
    maintain(platform, true);
    await expect(openDialogs(page)).toHaveCount(2);
    maintain(platform, false);
    await expect(openDialogs(page)).toHaveCount(1);
    await expectFocusInside();
    await dialog.getByRole('button', { name: 'Ok' }).click();
    await expect(openDialogs(page)).toHaveCount(0);
    await expect(opener).toBeFocused();
  });

  test('a toast above a dialog can be closed with the keyboard', async ({ page }) => {
    // Must come before the page opens, because the route applies to connections made after it. The
    // refused call is what brings up the error toast.
    await refuseCalls(page, 'getUserByEmail');
    // An unknown URL leaves a first entry in the history, to which the test returns at the end.
    await page.goto('/nicăieri');
    const wayOn = page.getByRole('link', { name: 'Înapoi la Pagina Principală' });
    await wayOn.click();
    await expect(page).toHaveURL('/doctors/overview');
    await button(page, 'Login').click();
    const address = page.getByPlaceholder('Adresă de e-mail');
    await address.fill('maria@example.org');
    await address.press('Enter');
    const toast = page.locator('.toasts .message');
    await expect(toast).toHaveText('Nu am putut verifica adresa de e-mail. Încearcă din nou.');
    await tabTo(toast.getByRole('button', { name: 'Închide' }));
    await page.keyboard.press('Enter');
    await expect(toast).toHaveCount(0);
    // Closing the toast removes the focused button. The focus must go into the dialog and not to
    // the body.
    await expect(page.locator('dialog[open] :focus')).toHaveCount(1);
    await expect(openDialogs(page)).toHaveCount(1);

    // Goes back past the dialog and the list of doctors to the unknown URL. The link there can be
    // clicked only if the dialog no longer blocks the page.
    await page.evaluate(() => history.go(-2));
    await expect(openDialogs(page)).toHaveCount(0);
    await wayOn.click();
    await expect(page).toHaveURL('/doctors/overview');
  });
});

test.describe('The service worker', () => {
  test('the site opens offline after the first visit', async ({ page, platform }) => {
    await page.goto('/doctors/overview');
    await expect(page.getByRole('link', { name: 'Cardiologie', exact: true })).toBeVisible();
    // Listens before registering, so the event can't be missed. It fires when the worker takes
    // control of the page; until then, a reload might not go through the worker.
    await page.evaluate(async () => {
      const isInPlace = new Promise((resolve) =>
        navigator.serviceWorker.addEventListener('controllerchange', resolve),
      );
      await navigator.serviceWorker.register('/OneSignalSDKWorker.js');
      await isInPlace;
    });
    // The worker may still be filling its cache after it has taken control, so the test polls for
    // one known file before it stops the platform. The result is turned into a boolean because a
    // `Response` can't be passed out of the page.
    const isKept = () => page.evaluate(async () => !!(await caches.match('/assets/logo.svg')));
    await expect.poll(isKept).toBe(true);
    await platform.stop();
    await page.reload();
    await expect(page.getByPlaceholder('Caută doctori')).toBeVisible();
    const logo = page.locator('main-menu').getByAltText('Kelvora');
    // An image that failed to load can still show its alternative text, so visibility proves
    // little. Its natural width is 0 until the picture itself has been decoded.
    await expect
      .poll(() => logo.evaluate((image: HTMLImageElement) => image.naturalWidth))
      .toBeGreaterThan(0);

    // Returns the status, or the error as text if the request fails. Offline uploads must fail as
    // they would without a worker, and not get an answer from the cache; the expected text is
    // Chromium's.
    const upload = (method: string) =>
      page.evaluate(
        (way) => fetch('/upload/temp/a.png', { method: way, body: 'a' }).then(({ status }) => status, String),
        method,
      );
    expect([await upload('PUT'), await upload('POST')]).toEqual(Array(2).fill('TypeError: Failed to fetch'));

    await page.goto('/doctor');
    await expect(page.getByText('Pagina nu a putut fi încărcată.')).toBeVisible();
    // Nothing is clicked after the restart: the page has to notice the connection and load the
    // screen by itself.
    await platform.start();
    await expect(page.getByText('doctor view ...')).toBeVisible();
  });
});

test.describe('Translations', () => {
  const isRomanian = romanianDetector(ENGLISH);

  // Fields with these names hold free text. They are left out of the permitted texts, so on
  // English pages they must stand in an element marked as Romanian.
  const spoken = /^(title|description|answer|text|userFeedbackText|about)$/;

  /** Returns texts, such as names, that stay Romanian on English pages. */
  function ownTexts({ data }: LocalPlatform): string[] {
    // Walks through nested objects and arrays and collects their strings. A record with the fields
    // `name` and `about` yields just the name; numbers, dates and null have no entries and yield
    // nothing.
    const textsIn = (value: unknown): string[] =>
      typeof value === 'string'
        ? [value]
        : Object.entries(value ?? {}).flatMap(([key, part]) => (spoken.test(key) ? [] : textsIn(part)));
    const texts = [data.users, data.questions, data.chats].flatMap((table) => textsIn(table.find()));
    // The page title lies outside the body, where no `lang` attribute exempts it. Titles of
    // questions are therefore permitted in this full form.
    texts.push(...data.questions.find().map(({ title }) => `${title} | Kelvora`));
    // Notifications are stored in one language, and aren't translated.
    const notified = data.users.find().flatMap(({ notifications }) => notifications?.notifications ?? []);
    texts.push(...notified.flatMap(({ description }) => description ?? []));
    // Ignore anonymous ids, which may contain a Romanian word by chance.
    const codes = data.questions.find().flatMap(({ baseId }) => getAnonymousId(baseId) ?? []);
    // Longer texts come first because `romanianOn` removes them one after another. If “Iași” were
    // removed before “Spitalul Iași”, the longer text would no longer match and “Spitalul” would
    // be left over.
    return [...new Set([...texts, ...codes])]
      .filter((text) => !ENGLISH.has(text) && isRomanian(text))
      .sort((a, b) => b.length - a.length);
  }

  /** Returns the texts of the page and its dialogs, except in elements with `lang="ro"`. */
  const textsOf = (page: Page): Promise<string[]> =>
    page.evaluate(() => {
      // Takes the text nodes that belong directly to each element, so a text isn't repeated for
      // every ancestor.
      const elements = [...document.querySelectorAll('title, body, body :not(script, style)')];
      const attributes = ['title', 'aria-label', 'placeholder', 'alt', 'data-tooltip'];
      // The selector starts with `body` so that a `lang` attribute on the root element can't
      // exempt the whole page.
      return elements
        .filter((element) => !element.closest('body [lang=ro]'))
        .flatMap((element) => [
          ...[...element.childNodes].filter((node) => node instanceof Text).map(({ data }) => data),
          ...attributes.map((name) => element.getAttribute(name) ?? ''),
        ]);
    });

  async function romanianOn(page: Page, own: string[]): Promise<string[]> {
    await page.waitForLoadState('networkidle');
    const texts = (await textsOf(page)).map((text) => text.trim()).filter(isRomanian);
    // A text counts if it still looks Romanian once the permitted parts are gone. An English
    // sentence with a Romanian name in it therefore passes.
    return texts.filter((text) => isRomanian(own.reduce((rest, part) => rest.replaceAll(part, ''), text)));
  }

  /** Returns controls without a name, a missing page title, and a wrong number of main headings. */
  async function unnamedOn(page: Page): Promise<string[]> {
    const dialog = page.locator('dialog[open]');
    // An open dialog is checked by itself, since the page behind it can't be used meanwhile. It
    // needs a main heading of its own.
    const screen = (await dialog.count()) ? dialog : page.locator('body');
    const controls = ['button', 'link', 'textbox', 'combobox', 'checkbox', 'switch'] as const;
    // Gives the role if at least one such control has an empty name, otherwise 0, which is
    // filtered out below. Two nameless links are reported as a single `link`.
    const unnamed = await Promise.all(
      controls.map(async (role) => (await screen.getByRole(role, { name: /^$/ }).count()) && role),
    );
    const headings = await screen.getByRole('heading', { level: 1 }).count();
    // Routes without content need no heading.
    const isBlank = !(await page.locator('#content').innerText()).trim();
    return [
      ...unnamed.filter((role) => role !== 0),
      ...(headings === 1 || isBlank ? [] : [`${headings} main headings`]),
      ...((await page.title()) === 'Platform | Kelvora' ? ['title'] : []),
    ];
  }

  test('the list of tested URLs contains every route', () => {
    const table = readFileSync('client/app/frame/routes.ts', 'utf8');
    // Reads the routes from the source text: quoted strings after `path: `, an opening bracket or
    // a comma. Strings that start with a slash are skipped. A new route without an address fails
    // the test, and so does an address without a route.
    const paths = [...table.matchAll(/(?:\bpath: |\[|, )'((?!\/)[^']*)'/g)].map(([, path]) => path);
    expect(Object.keys(addresses).sort()).toEqual([...new Set(paths)].sort());
  });

  for (const role of ['visitor', 'patient'] as const) {
    test(`the ${role}’s pages are completely translated into English`, async ({ page, platform, signIn }) => {
      test.slow();
      // Collected from this test's own records, before the pages are visited.
      const own = ownTexts(platform);
      if (role === 'patient') await signIn('patient');
      await page.goto(role === 'patient' ? '/profile/overview' : '/doctors/overview');
      // Checks the detector first. If it found next to nothing on a Romanian page, the empty
      // results below would prove nothing.
      expect((await romanianOn(page, own)).length).toBeGreaterThan(5);
      await page.getByLabel('Schimbă limba').selectOption('en');
      await expect(page.getByLabel('Change language')).toBeVisible();
      expect(await romanianOn(page, own)).toEqual([]);

      // Every address is a full page load, so the chosen language has to survive it.
      for (const address of pagesOf[role]) {
        await page.goto(`/${address}`);
        // Angular places a routed component right after its outlet, so a sibling there means that
        // the screen has been created.
        await expect(page.locator('#content > router-outlet:not([name]) + *'), address).toBeAttached();
        // Retried, because texts and titles can still change while data arrives.
        await expect(async () => {
          expect([...(await romanianOn(page, own)), ...(await unnamedOn(page))], address).toEqual([]);
        }).toPass();
      }
    });
  }
});

test('a file that is dropped on the page doesn’t replace it', async ({ page }) => {
  await page.goto('/');
  // `dispatchEvent` returns false if a handler prevented the default action, so the negated result
  // is true for a refused drop.
  const isRefused = (type: string, holdsFile: boolean) =>
    page.evaluate(
      ([event, withFile]) => {
        const dataTransfer = new DataTransfer();
        if (withFile) dataTransfer.items.add(new File([''], 'ecg.png'));
        else dataTransfer.setData('text/plain', 'Amețeli');
        const options = { bubbles: true, cancelable: true, dataTransfer };
        return !document.querySelector('h1')!.dispatchEvent(new DragEvent(event, options));
      },
      [type, holdsFile] as const,
    );
  // Both events matter, because the browser's own handling of a dropped file would open it in
  // place of the page. Dragged text is left to the browser, so it can still be dropped into
  // fields.
  for (const type of ['dragover', 'drop']) {
    expect(await isRefused(type, true)).toBe(true);
    expect(await isRefused(type, false)).toBe(false);
  }
});

test('a doctor sees Romanian texts even after choosing English', async ({ page, signIn }) => {
  await signIn('doctor');
  await page.goto('/doctors/overview?lang=en');
  const specialty = page.getByRole('link', { name: 'Pediatrie', exact: true });
  await specialty.click();
  await expect(page).toHaveURL(/specialty=Pediatrie/);
  await expect(page.getByRole('heading', { name: 'Pediatrie' })).toBeVisible();
  // Waits for the screen to settle, so a late change of the language would be noticed.
  await waitUntilLoaded(page);
  await expect(page.locator('html')).toHaveAttribute('lang', 'ro');
});

test('a visitor’s traffic sources are stored without duplicates', async ({ page }) => {
  const source = () => page.evaluate(() => localStorage.getItem('source'));
  // The visits build on each other, because the storage is kept between them. A visit without a
  // source turns `n/a` into an empty text, `mail` is appended to `google`, and a second `google`
  // changes nothing.
  for (const [query, expected] of [
    ['?source=n/a', 'n/a'],
    ['', ''],
    ['?source=google', 'google'],
    ['?source=mail', 'google,mail'],
    ['?source=google', 'google,mail'],
  ] as const) {
    await page.goto(`/doctor${query}`);
    await expect.poll(source).toBe(expected);
  }
});

test('the page reloads when its script files were removed from the server', async ({ page }) => {
  await page.goto('/nicăieri');
  await markVisit(page);
  // Fails just the first script request after the click. The scripts requested by the reload
  // arrive normally, so the page can recover.
  await page.route('**/*.js', (route) => route.fulfill({ status: 404 }), { times: 1 });
  await page.getByRole('link', { name: 'Înapoi la Pagina Principală' }).click();
  await expect(page.getByPlaceholder('Caută doctori')).toBeVisible();
  // The missing mark shows that the document was loaded anew, and that the screen didn't simply
  // appear in the old one.
  await expect(page.locator('body')).not.toHaveAttribute(VISIT);
});

test('a page that fails to load can be retried at the same URL', async ({ clientFolder, page }) => {
  // Some builds escape the letter `ă`.
  const isOfScreen = (file: string) =>
    file.endsWith('.js') && /Caut(ă|\\u0103) doctori/i.test(readFileSync(join(clientFolder, file), 'utf8'));
  // The names of built files aren't known in advance, so the files of the screen are found by a
  // text that it shows. They are looked up at the top level of the folder, which is why the path
  // is compared without its leading slash.
  const files = readdirSync(clientFolder).filter(isOfScreen);
  await page.route(
    ({ pathname }) => files.includes(pathname.slice(1)),
    (route) => route.abort(),
  );
  await page.goto('/doctors/overview?specialty=Cardiologie');
  const again = page.getByRole('button', { name: 'Încearcă din nou' });
  await expect(again).toBeVisible();
  await expect(page).toHaveURL('/doctors/overview?specialty=Cardiologie');
  // The block must be lifted before the retry. The URL still has its query, so the same filtered
  // list can load.
  await page.unrouteAll();
  await again.click();
  await expect(page.locator('doctors-list').getByRole('link').first()).toBeVisible();
});

for (const language of ['ro', 'en']) {
  test(`the start page (${language}) loads at most 160 kB of scripts and styles`, async ({ page }) => {
    // Holds promises, because the listener can't wait for the sizes. They are awaited together
    // once the network is idle.
    const sizes: Promise<number>[] = [];
    page.on('requestfinished', (request) => {
      if (!['script', 'stylesheet'].includes(request.resourceType())) return;
      sizes.push(request.sizes().then(({ responseBodySize }) => responseBodySize));
    });
    await page.goto(`/doctors/overview?lang=${language}`);
    await expect(page.locator('doctors-list').getByRole('link')).not.toHaveCount(0);
    await page.waitForLoadState('networkidle');
    // Adds up the bodies as transferred, in units of 1000 bytes. The log rounds but the check
    // doesn't: 160.4 is printed as 160 and still fails.
    const loaded = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
    console.log(`The start page (${language}) loads ${loaded.toFixed()} kB, compressed`);
    expect(loaded).toBeLessThanOrEqual(160);
    // Limits the number of requests too, so the size can't be kept down by splitting the code into
    // many small files.
    expect(sizes.length).toBeLessThanOrEqual(25);
  });
}
