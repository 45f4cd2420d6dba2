/*
 * Checks the main menu, the notifications it leads to and the banner about them, for visitors, for
 * each role and during impersonation. Menus are compared as ordered lists of titles, and that
 * comparison also serves as the signal that a login, logout or reload has taken effect. Tests
 * prepare the platform's records first, act in the browser, and then look at both the page and the
 * stored data. Many of them open an address that leads nowhere, so that the menu is tested without
 * the content of a real page.
 */
import type { Page } from '@playwright/test';
import type { UserRole } from '../model/records/user';
import { demoLogins } from '../platform/demo/demo-data';
import { demoId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { recordPayment } from '../platform/questions/payment';
import {
  button,
  changeDoctor,
  expect,
  impersonate,
  refuseCalls,
  test,
  userOf,
  waitUntilLoaded,
} from './fixtures';
import { InputMethod, inputMethods } from './input-methods';

/**
 * Entries are found by their title because their text can also contain a counter, which changes
 * during a test.
 */
const entry = (page: Page, title: string) => page.locator('main-menu nav').getByTitle(title, { exact: true });
const bell = (page: Page) => entry(page, 'Notificări');
const banner = (page: Page) => page.locator('consent-banner');

/**
 * Compares the direct children of the menu, in order, so an extra, missing or misplaced entry
 * fails. It polls because evaluateAll() reads the page at once without waiting. Called without
 * titles, it expects an empty menu.
 */
const expectMenu = (page: Page, ...titles: string[]) =>
  expect
    .poll(() =>
      page.locator('main-menu nav > *').evaluateAll((all) => all.map((one) => one.getAttribute('title'))),
    )
    .toEqual(titles);

const visitorMenu = ['i18n', 'Doctori', 'Login'];
/**
 * The order is the one on the screen. Typing the object by role makes the compiler demand a list
 * for any role that is added.
 */
const menus: Record<UserRole, string[]> = {
  patient: ['Doctorul meu', 'Doctori', 'Conversații', 'Ajutor', 'Notificări', 'Invită oameni', 'Maria Popa'],
  doctor: ['Doctori', 'Conversații', 'Ajutor', 'Notificări', 'Invită pacienți', 'Dr. Ana Pădureanu'],
  admin: ['Doctori', 'Panou de Control', 'Ajutor', 'Notificări', 'Irina Lazăr'],
};

/**
 * Starts from a visitor's menu, as it needs the Login entry. It doesn't wait for the new menu, so
 * callers follow it with expectMenu(). The check for the optional button gives its answer at once,
 * which works because the e-mail field has been filled by then.
 */
async function logIn(page: Page, role: UserRole, { press, type }: InputMethod): Promise<void> {
  const { email, password } = demoLogins.find((login) => login.role === role)!;
  await press(entry(page, 'Login'));
  await type(page.getByPlaceholder('Adresă de e-mail', { exact: true }), email);
  // Returning users see the password field at once, without this button.
  if (await button(page, 'Continuă').isVisible()) await press(button(page, 'Continuă'));
  await type(page.getByPlaceholder('Parolă', { exact: true }), password);
  await press(button(page, 'Conectează-te'));
}

/**
 * Needs a page where an administrator is signed in. It returns once the patient's menu is shown
 * with the extra entry for stopping, so callers can use that entry right away.
 */
async function impersonatePatient(page: Page, platform: LocalPlatform): Promise<void> {
  await impersonate(page, platform, userOf(platform, 'patient'));
  await expectMenu(page, ...menus.patient, 'Oprește impersonarea');
}

test('the menu counts a doctor’s new question as soon as it is paid', async ({ page, platform, signIn }) => {
  const asked = demoId('plată eșuată');
  // The question is given to the doctor before its payment is recorded. It isn't counted at first,
  // and the payment alone must raise the number from 2 to 3 on the open page.
  platform.data.questions.update(asked, { chosenDoctor: userOf(platform, 'doctor')._id });
  await signIn('doctor');
  await page.goto('/profile/overview');
  await expect(entry(page, 'Conversații')).toContainText('2');
  recordPayment(platform.backend, asked);
  await expect(entry(page, 'Conversații')).toContainText('3');
});

// The widths stand for both layouts: below 768 px the notifications have a page of their own, and
// from 768 px on they open as a list over the current page. The middle width is the first one of
// the larger layout.
for (const width of [390, 768, 1280]) {
  for (const [name, hand] of Object.entries(inputMethods)) {
    test.describe(`On a ${width} px wide screen, by ${name}`, () => {
      test.use({ viewport: { width, height: 800 } });

      test('the menu changes at login and logout without a reload', async ({ page, platform }) => {
        const { _id: maria } = userOf(platform, 'patient');
        const chat = platform.data.chats.findOne(
          ({ ownerId, ownerClosed }) => ownerId === maria && !ownerClosed,
        )!;
        // An answer from someone else in an open chat gives the patient one unread message, which
        // the menu shows beside the help entry.
        const answer = { userId: userOf(platform, 'admin')._id, text: 'Banii ajung mâine.' };
        platform.data.chats.update(chat._id, { messages: [...chat.messages!, answer] });

        await page.goto('/nicăieri');
        // This mark lives only in the loaded document. A reload would wipe it, so finding it at
        // the end proves that both logins and the logout happened without one.
        await page.evaluate(() => (document.body.dataset['visit'] = 'the first'));
        await expectMenu(page, ...visitorMenu);
        await logIn(page, 'patient', hand);
        await expectMenu(page, ...menus.patient);
        await expect(entry(page, 'Ajutor')).toContainText('1');

        await hand.press(entry(page, 'Maria Popa'));
        await hand.press(button(page, 'Logout'));
        await expectMenu(page, ...visitorMenu);
        // The focused entry disappears with the logout, so focus must move to the heading of the
        // page that is shown next.
        await expect(page.getByRole('heading', { name: 'Doctori', exact: true })).toBeFocused();
        // The platform must forget the user as well: no open connection may still carry a user id.
        await expect.poll(() => platform.data.connections.find(({ userId }) => userId)).toEqual([]);

        await logIn(page, 'doctor', hand);
        await expectMenu(page, ...menus.doctor);
        await expect(entry(page, 'Conversații')).toContainText('2');
        // An exact match, so there is no counter: the patient's unread message must not show up in
        // the menu of the next user.
        await expect(entry(page, 'Ajutor')).toHaveText('Ajutor');
        await expect(page.locator('body')).toHaveAttribute('data-visit', 'the first');
      });

      test('opening a notification marks it as read', async ({ page, platform, signIn }) => {
        const { _id } = userOf(platform, 'doctor');
        // A question that has been answered but was neither accepted by this doctor nor addressed
        // to her. Its notification therefore leads to the message that the conversation is no
        // longer available.
        const taken = platform.data.questions.findOne(
          ({ acceptedBy, chosenDoctor, answers }) =>
            !!answers?.length && acceptedBy !== _id && chosenDoctor !== _id,
        )!;
        // Texts and links belong together by index: the first leads to an unavailable
        // conversation, the second has a line break and no link, and the third opens a page. The
        // other 28 get a numbered text and no link. With 31 in all, there is one more than the 30
        // that the list on larger screens shows.
        const texts = ['Întrebare nouă', 'Bine ai venit!\nSuntem aici', 'Profilul tău este complet'];
        const links = [`conversations/${taken._id}`, undefined, 'profile/overview'];
        platform.data.users.update(_id, {
          notifications: {
            unAcknowledgedNotifications: 3,
            notifications: Array.from({ length: 31 }, (_, index) => ({
              description: texts[index] ?? `Știrea ${index}`,
              createdAt: new Date(Date.now() - (index + 1) * 3_600_000),
              link: links[index],
            })),
          },
        });
        // Gives the positions of the notifications that are stored as read, so [0, 1] means the
        // first two. Comparing the whole array also shows that no other one was marked.
        const read = () =>
          platform.data.users
            .get(_id)!
            .notifications!.notifications!.flatMap(({ viewed }, index) => (viewed ? [index] : []));
        const isPhone = width < 768;
        const rows = page.locator('notification-list').getByRole('button');
        /** On larger screens, the list of notifications closes after each click, and must be reopened. */
        const openList = () => (isPhone ? undefined : hand.press(bell(page)));

        await signIn('doctor');
        await page.goto('/nicăieri');
        await expect(bell(page)).toContainText('3');
        await hand.press(bell(page));
        // The address is matched by its first letters only, because the browser encodes the "ă"
        // that follows them.
        await expect(page).toHaveURL(isPhone ? '/notifications' : /nic/);
        // Opening the list clears the counter, although none of the notifications counts as read
        // yet.
        await expect(bell(page)).toHaveText('Notificări');
        await expect(rows).toHaveCount(isPhone ? 31 : 30);
        // The creation times go back one hour per position, so the first is an hour old.
        await expect(rows.first()).toContainText('Acum o oră');
        expect(await rows.locator('.description').allInnerTexts()).toEqual(expect.arrayContaining(texts));

        await hand.press(rows.nth(0));
        await expect(page.getByText('Conversația nu mai este valabilă')).toBeVisible();
        await expect.poll(read).toEqual([0]);
        await openList();
        await expect(rows.nth(0).getByRole('img', { name: 'Notificare vizualizată' })).toBeVisible();
        await hand.press(rows.nth(1));
        await expect.poll(read).toEqual([0, 1]);
        // A notification without a link is marked as read but leaves the user on the same page.
        await expect(page).toHaveURL(isPhone ? '/notifications' : /nic/);
        await openList();
        await hand.press(rows.nth(2));
        await expect(page).toHaveURL('/profile/overview');
        await expect.poll(read).toEqual([0, 1, 2]);
        if (isPhone) {
          await page.goBack();
          await rows.last().scrollIntoViewIfNeeded();
          // Makes sure that the page has really scrolled. Otherwise, the later check of the
          // restored position could pass with a page that never left the top.
          expect(await page.evaluate(() => scrollY)).toBeGreaterThan(200);
          // The last notification had no link. It needs one now, so that pressing it leaves the
          // page and going back can be tested.
          platform.data.users.update(_id, ({ notifications }) => ({
            notifications: {
              ...notifications!,
              notifications: notifications!.notifications!.map((one) => ({ ...one, link: 'help' })),
            },
          }));
          // Store the scroll position at the click: Playwright may scroll again if a toast covers the row.
          await page.evaluate(() =>
            addEventListener('click', () => (document.body.dataset['left'] = `${scrollY}`), true),
          );
          // The listener above runs in the capture phase, so it notes the position before the
          // row's own handler can open another page.
          await hand.press(rows.last());
          await expect(page).toHaveURL('/help');
          await page.goBack();
          // The position may differ by less than 2 px. If the note on the body were lost, the
          // difference would be NaN, which is not below 2, so the check would fail and not pass by
          // accident.
          await expect
            .poll(() => page.evaluate(() => Math.abs(scrollY - Number(document.body.dataset['left']))))
            .toBeLessThan(2);
          return;
        }

        // On larger screens, an open list stays open while the user goes back to another page, and
        // the bell closes and opens it in turn.
        await hand.press(bell(page));
        await page.goBack();
        await expect(page).toHaveURL(/nic/);
        await expect(rows.first()).toBeVisible();
        await hand.press(bell(page));
        await expect(rows.first()).toBeHidden();
        await hand.press(bell(page));
        await hand.press(page.getByRole('link', { name: 'Vezi toate' }));
        await expect(page).toHaveURL('/notifications');
        await expect(rows).toHaveCount(31);
      });

      test('turning on notifications closes the banner about them', async ({ page, platform, signIn }) => {
        const { _id } = userOf(platform, 'patient');
        // The banner appears for a patient who has no kind of notification turned on.
        platform.data.users.update(_id, { marketingCommunicationOptions: [] });
        await signIn('patient');
        await page.goto('/nicăieri');
        await expect(banner(page)).toContainText('atunci când doctorul îți răspunde');
        await hand.press(banner(page).getByRole('link', { name: 'Setări' }));
        await expect(page).toHaveURL('/profile/marketing-communication');

        await hand.press(button(page, 'Activează toate notificările'));
        await expect(banner(page)).toBeHidden();
        expect(platform.data.users.get(_id)!.marketingCommunicationOptions).toHaveLength(6);
        await page.reload();
        // The menu is awaited first, because the banner is also absent while the page is still
        // loading, and the next check would then prove nothing.
        await expectMenu(page, ...menus.patient);
        await expect(banner(page)).toBeHidden();
      });

      test('an administrator can stop impersonating a patient', async ({ page, platform, signIn }) => {
        await signIn('admin');
        await page.goto('/nicăieri');
        await impersonatePatient(page, platform);
        // The impersonated login is kept in the session storage of the tab. Its token must be read
        // before stopping, to check afterwards that the platform no longer accepts it.
        const { token } = await page.evaluate(() => JSON.parse(sessionStorage.getItem('login')!));
        await hand.press(entry(page, 'Oprește impersonarea'));
        const toast = page.getByText('Impersonarea a fost oprită cu succes');
        // The forced click skips Playwright's checks that the element is stable and uncovered.
        await toast.click({ force: true });
        await expect(toast).toBeHidden();
        await expect(page).toHaveURL(/\/control-panel\/tasks/);
        await expectMenu(page, ...menus.admin);
        await expect.poll(() => platform.services.credentials.redeem(token, 'login')).toBeUndefined();
      });
    });
  }
}

test('the menu highlights the entry of the current page', async ({ page, signIn }) => {
  await signIn('doctor');
  for (const [address, title] of [
    ['/profile/doctor-referral', 'Invită pacienți'],
    ['/profile/doctor-fees', 'Dr. Ana Pădureanu'],
    ['/conversations', 'Conversații'],
  ] as const) {
    await page.goto(address);
    // This assertion fails if several elements match, so it also proves that only one entry is
    // highlighted at a time. Pages without an entry of their own, such as the fees, count towards
    // the one with the doctor's name.
    await expect(page.locator('main-menu [aria-current]')).toHaveAttribute('title', title);
  }
});

test('the banner about notifications stays if turning them on fails', async ({ page, platform, signIn }) => {
  platform.data.users.update(userOf(platform, 'patient')._id, { marketingCommunicationOptions: [] });
  await refuseCalls(page, 'updateMarketingCommunicationOptions');
  await signIn('patient');
  await page.goto('/nicăieri');
  await button(page, 'Activează toate notificările').click();
  await expect(page.getByText('Notificările nu au putut fi activate.')).toBeVisible();
  // The banner has to stay after the error, as it holds the button for another attempt.
  await expect(banner(page)).toBeVisible();
});

test('the banner about notifications is hidden from an administrator who impersonates a patient', async ({
  page,
  platform,
  signIn,
}) => {
  platform.data.users.update(userOf(platform, 'patient')._id, { marketingCommunicationOptions: [] });
  await signIn('admin');
  await page.goto('/nicăieri');
  await impersonatePatient(page, platform);
  // An absent banner means something only when the page has finished loading, so the count comes
  // after this wait.
  await waitUntilLoaded(page);
  await expect(banner(page)).toHaveCount(0);
});

test('a logout in one tab signs out the other tabs', async ({ context, page, platform, signIn }) => {
  await signIn('patient');
  await page.goto('/profile/overview');
  // Pages of one context share their storage, so the second tab is signed in without a login of
  // its own. It must then notice the logout without being touched.
  const other = await context.newPage();
  await other.goto('/nicăieri');
  await expectMenu(other, ...menus.patient);
  await button(page, 'Logout').click();
  await expectMenu(other, ...visitorMenu);
  await expect.poll(() => platform.data.connections.find(({ userId }) => userId)).toEqual([]);
});

test('an error appears when an impersonation can’t be stopped', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/nicăieri');
  await impersonatePatient(page, platform);
  // Stopping returns to the administrator's own login in the local storage. Replacing its token
  // with an unknown one makes that fail, and the patient's session must then go on as before.
  await page.evaluate(() => localStorage.setItem('login', '{"userId":"admin","token":"gone"}'));
  await entry(page, 'Oprește impersonarea').click();
  await expect(page.getByText('Impersonarea nu a putut fi oprită')).toBeVisible();
  await expectMenu(page, ...menus.patient, 'Oprește impersonarea');
});

for (const width of [390, 768, 1280]) {
  for (const role of ['patient', 'doctor', 'admin'] as const) {
    test(`the ${role}’s menu loads without jumps (${width} px)`, async ({ page, platform, signIn }) => {
      // With no notifications turned on, the banner takes part in the layout of patients and
      // doctors, so its late arrival would count as a jump too.
      platform.data.users.update(userOf(platform, role)._id, { marketingCommunicationOptions: [] });
      await page.setViewportSize({ width, height: 800 });
      await signIn(role);
      await page.goto('/notifications');
      // This first visit finishes loading the menu, so the reload below is measured for a user the
      // browser already knows.
      await expectMenu(page, ...menus[role]);

      // The promise runs its function at once, so the variable holds the real resolver before
      // anything can call it. The empty function is only there for the type checker.
      let letPlatformSpeak = () => {};
      const maySpeak = new Promise<void>((resolve) => (letPlatformSpeak = resolve));
      // Must be set up before the reload, since it affects only connections opened afterwards.
      // Messages from the platform wait for the promise and are then passed on in their order,
      // while those from the page go through without delay.
      await page.routeWebSocket('**/websocket', (socket) => {
        socket.connectToServer().onMessage((text) => void maySpeak.then(() => socket.send(text)));
      });
      await page.reload();
      await expect(bell(page)).toBeVisible();
      const places = () =>
        page
          .locator('main-menu :is(.logo img, nav > *), consent-banner')
          .evaluateAll((all) => all.map((one) => JSON.stringify(one.getBoundingClientRect())));
      // Measured while the platform is still silent, so these places come from what the page can
      // show by itself.
      const before = await places();
      letPlatformSpeak();
      await expectMenu(page, ...menus[role]);
      expect(await places()).toEqual(before);
      // Guards against comparing two incomplete menus. The entries are joined by the logo and the
      // banner, which administrators don't get: 7 + 2 = 9 for patients, 6 + 2 = 8 for doctors and
      // 5 + 1 = 6 for administrators.
      expect(before).toHaveLength(menus[role].length + (role === 'admin' ? 1 : 2));
    });
  }
}

test.describe('On the narrowest phone', () => {
  test.use({ viewport: { width: 360, height: 740 }, isMobile: true, hasTouch: true });

  for (const role of ['patient', 'doctor', 'admin'] as const) {
    test(`every entry of the ${role}’s menu is fully visible`, async ({ page, platform, signIn }) => {
      await signIn(role);
      await page.goto('/nicăieri');
      // Impersonation gives the fullest menu, the patient's 7 entries and the one for stopping, so
      // the administrator's case tests that one in place of the shorter menu of the control panel.
      if (role === 'admin') await impersonatePatient(page, platform);
      else await expectMenu(page, ...menus[role]);
      const boxes = await page
        .locator('main-menu :is(.logo img, nav > *)')
        .evaluateAll((all) => all.map((one) => one.getBoundingClientRect()));
      // Each box must start where the previous one ends or further right; the first is compared
      // with 0. With the logo, the fullest menu has 9 boxes, which leaves 40 px for each on a 360
      // px screen, so the minimum of 32 px is tight.
      boxes.forEach(({ left, right, width, height }, index) => {
        expect(left).toBeGreaterThanOrEqual(boxes[index - 1]?.right ?? 0);
        expect(right).toBeLessThanOrEqual(360);
        expect(Math.min(width, height)).toBeGreaterThanOrEqual(32);
      });
    });
  }
});

test('the menu and the page change to the chosen language', async ({ page }) => {
  await page.goto('/nicăieri?successfulSignup=');
  await expect(page.getByRole('heading', { name: 'Pagină invalidă' })).toBeVisible();
  await page.getByLabel('Schimbă limba').selectOption('en');
  await expectMenu(page, 'i18n', 'Doctors', 'Login');
  await expect(page.getByRole('heading', { name: 'Invalid page' })).toBeVisible();
  // Changing the language must keep the rest of the address, including its query.
  await expect(page).toHaveURL(/nic.*successfulSignup/);

  await page.goto('/nicăieri?successfulSignup=true');
  const welcome = page.getByRole('dialog');
  await expect(welcome).toContainText('Welcome to Kelvora');
  await button(page, 'Continue').click();
  await expect(welcome).toBeHidden();
  // The address still asks for the welcome, so a reload shows it again and it has to be closed
  // once more.
  await page.reload();
  await button(page, 'Continue').click();
  await expect(welcome).toBeHidden();
  await page.getByRole('link', { name: 'Back to Homepage' }).click();
  await expect(page).toHaveURL('/doctors/overview');
  await page.goBack();
  // The heading shows that the page is back before the dialog is checked. Closed once, the dialog
  // must not return when the user comes back through the history.
  await expect(page.getByRole('heading', { name: 'Invalid page' })).toBeVisible();
  await expect(welcome).toBeHidden();
});

test('a practice’s page has no menu until a patient signs in', async ({ page, platform, signIn }) => {
  await page.goto('/dr/ana.padureanu');
  // Without titles, this expects a menu with no entries at all.
  await expectMenu(page);
  await signIn('patient');
  await page.reload();
  // On the practice's page, a patient gets the usual menu without the list of doctors; that entry
  // returns as soon as the patient opens another page.
  await expectMenu(page, ...menus.patient.filter((title) => title !== 'Doctori'));
  await entry(page, 'Conversații').click();
  await expectMenu(page, ...menus.patient);
  await entry(page, 'Doctorul meu').click();
  await expect(page).toHaveURL('/dr/ana.padureanu');

  await page.goBack();
  const { virtualPractice } = userOf(platform, 'doctor').doctorProfile!;
  changeDoctor(platform, { virtualPractice: { ...virtualPractice!, username: 'inima' } });
  // The event imitates a return to the tab, upon which the page must pick up the new username. The
  // link is awaited before the click, as the old one would lead to the previous address.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(entry(page, 'Doctorul meu')).toHaveAttribute('href', '/dr/inima');
  await entry(page, 'Doctorul meu').click();
  await expect(page).toHaveURL('/dr/inima');
});
