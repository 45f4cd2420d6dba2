/*
 * Tests how visitors log in, sign up and log out, and which page, dialog, title and history they
 * are left with. The first block repeats its flows for the window sizes in screens, and some of
 * them for the input methods too; later tests cover single cases such as expired sessions,
 * cancelled social logins and several tabs. logIn and choose carry out the password and provider
 * flows, but both need a login form that is already open, and the caller has to wait for the
 * result. Several tests reach behind the browser through platform, to read mails, issue or revoke
 * credentials, or delay and replace methods.
 */
import type { Page } from '@playwright/test';
import { PlatformError } from '../model/ddp/messages';
import { DefaultPriceSettings } from '../model/tables/prices';
import { demoLogins } from '../platform/demo/demo-data';
import { cardiologist, demoId, doctorId } from '../platform/demo/demo-values';
import { button, changeDoctor, delayCalls, expect, holdBackOwnRecord, screens, test } from './fixtures';
import { InputMethod, inputMethods } from './input-methods';

/**
 * The page of Dr. Ana Pădureanu, who is also the demo patient's own doctor. A patient who orders
 * from her here ends up on /dr/ana.padureanu, so the tests that compare the address before and
 * after a patient's password login open OTHER_DOCTOR.
 */
const START = `/doctors/${cardiologist}`;
const PRACTICE = '/dr/dr-ana.2';
const OTHER_DOCTOR = `/doctors/${doctorId('Cardiologie', 2)}`;
/**
 * Without exact, Playwright would also accept longer placeholders that contain the name, in upper
 * or lower case.
 */
const field = (page: Page, name: string) => page.getByPlaceholder(name, { exact: true });
/**
 * Drops the query but keeps an open dialog's part in parentheses, since that belongs to the
 * pathname: "/doctors/1(modal:write-question)?a=1" gives "/doctors/1(modal:write-question)".
 */
const path = (page: Page) => new URL(page.url()).pathname;

/** Chooses an identity on the login provider's page, which is a popup on larger screens. */
async function choose(page: Page, provider: string, identity: string): Promise<void> {
  const hasRoom = page.viewportSize()!.width > screens.phone.width;
  // Listening has to start before the click, or a popup that opens quickly would be missed. In a
  // phone-sized window the provider's page replaces the current one, so page itself takes the
  // popup's place.
  const popup = hasRoom ? page.waitForEvent('popup') : page;
  await button(page, `Continuă cu ${provider}`).click();
  await (await popup).getByRole('button', { name: identity }).click();
}

/**
 * Enters a wrong password first, so each login also checks that a refusal leaves the form usable.
 * It expects the form at the e-mail step and returns right after the last press, without waiting
 * for the login to succeed.
 */
async function logIn(page: Page, role: string, { press, type }: InputMethod): Promise<void> {
  const { email, password } = demoLogins.find((demo) => demo.role === role)!;
  await type(field(page, 'Adresă de e-mail'), email);
  await press(button(page, 'Continuă'));
  await type(field(page, 'Parolă'), 'altă parolă');
  await press(button(page, 'Conectează-te'));
  await expect(page.getByText('Parola nu este corectă!')).toBeVisible();
  // The input method has to replace the wrong password here; appending to it would make the second
  // attempt fail as well.
  await type(field(page, 'Parolă'), password);
  await press(button(page, 'Conectează-te'));
}

for (const [screen, viewport] of Object.entries(screens)) {
  test.describe(`In a ${screen}-sized window`, () => {
    test.use({ viewport });

    for (const [name, hand] of Object.entries(inputMethods)) {
      // Playwright rejects equal titles within a file, so the keyboard variant gets a suffix; the
      // window size is already in the title of the group.
      test(`a visitor who signs up${name === 'keyboard' ? ' by keyboard' : ''} to ask a doctor a question gets to the question form`, async ({
        page,
        platform,
      }) => {
        const email = `ana.${screen}.${name}@example.org`;
        await page.goto(START);
        await hand.press(button(page, 'Scrie întrebare'));
        // The spaces around the address must be trimmed by the application: the mail is looked up
        // below under the address without them.
        await hand.type(field(page, 'Adresă de e-mail'), ` ${email} `);
        await hand.press(button(page, 'Continuă'));

        await hand.type(field(page, 'Prenume'), 'Ana');
        await hand.type(field(page, 'Nume de familie'), 'Ionescu');
        // Five characters are one too few and six are just enough. The names aren't typed again,
        // so the form has to keep them after the refusal.
        await hand.type(field(page, 'Parolă'), '12345');
        await hand.press(button(page, 'Acceptă și continuă'));
        await expect(page.getByText('Lungimea parolei trebuie să fie de minim 6 caractere')).toBeVisible();
        await hand.type(field(page, 'Parolă'), '123456');
        await hand.press(button(page, 'Acceptă și continuă'));

        const welcome = page.getByRole('dialog', { name: 'Bine ai venit pe Kelvora' });
        // Restricted to the welcome dialog because a role's name matches parts of names by
        // default, and "Acceptă și continuă" contains "continuă" too.
        await hand.press(welcome.getByRole('button', { name: 'Continuă' }));
        await expect(page.getByRole('dialog', { name: 'Scrie întrebare' })).toBeVisible();
        // The login and the welcome dialog must both be gone, not just covered by the question
        // form.
        await expect(page.getByRole('dialog')).toHaveCount(1);
        await expect.poll(() => path(page)).toBe(`${START}(modal:write-question)`);

        // The outbox is read once, without retrying; the dialogs above already show that the
        // sign-up has finished.
        const mails = platform.services.outbox.messages.filter(({ to }) => to === email);
        expect(mails.map(({ link }) => link)).toContainEqual(
          expect.stringContaining(`${platform.rootUrl}verify-mail/`),
        );
      });
    }

    for (const [role, destination] of [
      ['doctor', /^\/conversations/],
      ['admin', /^\/control-panel/],
      ['patient', screen === 'phone' ? /^\/dr\/ana\.padureanu$/ : /^\/doctors\/overview$/],
    ] as const) {
      for (const [name, hand] of Object.entries(inputMethods)) {
        test(`after a login${name === 'keyboard' ? ' by keyboard' : ''}, ${role}s see the start page for ${role}s`, async ({
          page,
        }) => {
          await page.goto(START);
          // The plain login button asks for no particular page, so the role alone decides on the
          // destination.
          await hand.press(button(page, 'Login'));
          await logIn(page, role, hand);

          await expect(button(page, 'Login')).toBeHidden();
          await expect.poll(() => path(page)).toMatch(destination);
          await expect(page.getByRole('dialog')).toHaveCount(0);
          // Looks for the heading that has the focus rather than the first one, so it doesn't
          // matter where in main that heading is.
          if (screen === 'desktop') await expect(page.locator('main h1:focus')).toBeVisible();
        });
      }
    }

    test('a visitor who signs up with Google stays on the page', async ({ page }) => {
      await page.goto(START);
      await button(page, 'Login').click();
      await choose(page, 'Google', 'Persoană nouă');
      await expect(field(page, 'Prenume')).toHaveValue('Ioana');
      // Phones may reload the page after the terms were read in another tab.
      if (screen === 'phone') await page.reload();
      // The unfinished sign-up has to survive the reload; the next test finds it in sessionStorage
      // under "pending-sign-up".
      await expect(field(page, 'Prenume')).toHaveValue('Ioana');
      await expect(field(page, 'Adresă de e-mail')).not.toBeEditable();
      await expect(page.getByText('Aceste informații au fost furnizate de Google')).toBeVisible();
      await button(page, 'Acceptă și continuă').click();
      const welcome = page.getByRole('heading', { name: 'Bine ai venit pe Kelvora' });
      await expect(welcome).toBeVisible();
      // The welcome dialog must have replaced the sign-up form, not been opened on top of it.
      await expect(page.getByRole('dialog')).toHaveCount(1);
      expect(path(page)).toBe(START);
      await button(page, 'Continuă').click();
      await expect(welcome).toBeHidden();
      // With the dialog closed, the focus has to go to the page's content instead of getting lost
      // on the body.
      await expect(page.locator('main h1').first()).toBeFocused();
      await expect(page).toHaveTitle('Dr. Ana Pădureanu | Kelvora');
    });

    test('an expired sign-up with Google returns to the login', async ({ page, platform }) => {
      await page.goto(START);
      await button(page, 'Login').click();
      await choose(page, 'Google', 'Persoană nouă');
      // Waits until the provider's answer has been processed; before that, the storage read below
      // might still be empty.
      await expect(field(page, 'Prenume')).toHaveValue('Ioana');
      const kept = await page.evaluate(() => sessionStorage.getItem('pending-sign-up'));
      // Revoking the credential on the platform has the effect of an expiry without any waiting.
      // The browser doesn't learn of it until the form is submitted.
      platform.services.credentials.revoke(JSON.parse(kept!)._id, 'sign-up');
      await button(page, 'Acceptă și continuă').click();
      await expect(page.getByText('Înregistrarea a expirat. Încearcă din nou')).toBeVisible();
      await expect(button(page, 'Continuă cu Google')).toBeVisible();
      // If the entry stayed, a reload could bring back a sign-up that can no longer be completed.
      expect(await page.evaluate(() => sessionStorage.getItem('pending-sign-up'))).toBeNull();
    });

    test('a doctor’s start page opens after the login even if the doctor’s role arrives late', async ({
      page,
    }) => {
      // Set up before the page loads, so that the login already runs with part of the user's
      // record held back.
      const sendRest = await holdBackOwnRecord(page);
      await page.goto(START);
      await button(page, 'Login').click();
      await logIn(page, 'doctor', inputMethods.mouse);
      // logIn doesn't wait for the outcome, so the rest of the record arrives after the password
      // was sent. The doctor must still get to the conversations and not stay on a page chosen
      // without the role.
      await sendRest();
      await expect.poll(() => path(page)).toBe('/conversations');
    });

    test('a patient who logs in with Apple stays on the page', async ({ page }) => {
      await page.goto(START);
      await button(page, 'Login').click();
      await choose(page, 'Apple', 'Pacient cunoscut');
      await expect(button(page, 'Login')).toBeHidden();
      await expect(page.getByRole('dialog')).toHaveCount(0);
      expect(path(page)).toBe(START);
    });

    for (const [identity, message] of [
      ['Adresa unui doctor', 'Adresa de e-mail este deja folosită'],
      ['Persoană fără nume', 'A apărut o eroare la autentificare.'],
    ] as const) {
      test(`a refused Facebook login shows "${message}"`, async ({ page }) => {
        await page.goto(START);
        await button(page, 'Login').click();
        await choose(page, 'Facebook', identity);
        await expect(page.getByRole('status').getByText(message)).toBeVisible();
        // A refusal leads from the doctor's page to the login page, where the enabled button below
        // allows another attempt.
        expect(path(page)).toBe('/login');
        await expect(button(page, 'Continuă cu Facebook')).toBeEnabled();
      });
    }

    test('after a refused Google login, a login with a password opens the requested page', async ({
      page,
    }) => {
      // This page needs a login. Its address must outlast the refused attempt, which on a phone
      // includes leaving the site and coming back.
      await page.goto('/notifications');
      await choose(page, 'Google', 'Adresa unui doctor');
      await expect(page.getByRole('status').getByText('Adresa de e-mail este deja folosită')).toBeVisible();
      await logIn(page, 'doctor', inputMethods.mouse);
      await expect.poll(() => path(page)).toBe('/notifications');
    });

    // Pairs the word for the title with the platform method that has to be delayed for it.
    for (const [way, method] of [
      ['login', 'login'],
      ['sign-up', 'createPatientUser'],
    ] as const) {
      test(`closing the form during a slow ${way} leaves the visitor on the same page`, async ({
        page,
        platform,
      }) => {
        await page.goto(OTHER_DOCTOR);
        await button(page, 'Login').click();
        const { email, password } = demoLogins.find(({ role }) => role === 'patient')!;
        // The address selects the form that follows: a known one leads to the password, a new one
        // to the sign-up with its name fields.
        await field(page, 'Adresă de e-mail').fill(way === 'login' ? email : `slow.${screen}@example.org`);
        await button(page, 'Continuă').click();
        if (way === 'sign-up') {
          await field(page, 'Prenume').fill('Ana');
          await field(page, 'Nume de familie').fill('Ionescu');
        }
        await field(page, 'Parolă').fill(password);
        // The delay must be in place before Enter sends the call. The returned function lets the
        // call go on.
        const release = delayCalls(platform, method);
        await page.keyboard.press('Enter');
        // Makes sure that the call is under way before the form is closed; otherwise nothing slow
        // would be interrupted.
        await expect(page.locator('.loading.button')).toBeVisible();
        // On a phone the form is left with the browser's "back" button, in the larger windows with
        // Escape.
        if (screen === 'phone') await page.goBack();
        else await page.keyboard.press('Escape');
        await expect.poll(() => path(page)).toBe(OTHER_DOCTOR);

        release();
        // Closing the form doesn't cancel the call: once released, it still logs the visitor in.
        await expect(button(page, 'Login')).toHaveCount(0);
        const welcome = page.getByRole('heading', { name: 'Bine ai venit pe Kelvora' });
        // With visible set to false, the assertion demands the opposite. The welcome must thus
        // appear after a sign-up and stay away after a login.
        await expect(welcome).toBeVisible({ visible: way === 'sign-up' });
        // Having closed the form, the visitor isn't taken to the patient's start page.
        expect(path(page)).toBe(OTHER_DOCTOR);
      });
    }
  });
}

for (const [identity, title, outcome] of [
  ['Persoană nouă', 'a visitor can sign up with Google', 'Aceste informații au fost furnizate de Google'],
  ['Adresa unui doctor', 'a refused Google login shows the reason', 'Adresa de e-mail este deja folosită'],
] as const) {
  test(`${title} after turning the phone on Google’s page`, async ({ page }) => {
    const { width, height } = screens.phone;
    // Starts at the phone's width, where the provider's page opens in the same window. choose
    // can't be used because the window has to change between its two clicks.
    await page.setViewportSize({ width, height });
    await page.goto(START);
    await button(page, 'Login').click();
    await button(page, 'Continuă cu Google').click();
    const person = page.getByRole('button', { name: identity });
    await person.waitFor();
    // Swapping width and height turns the phone. The login began without a popup and must finish
    // that way, even though the width is now a different one.
    await page.setViewportSize({ width: height, height: width });
    await person.click();
    await expect(page.getByText(outcome)).toBeVisible();
  });
}

test('a visitor gets the requested page after the login', async ({ page }) => {
  // Gives the history an entry before the protected page, which goBack is expected to reach below.
  await page.goto('/help');
  await page.goto('/profile/change-password?lang=ro');
  await logIn(page, 'doctor', inputMethods.mouse);
  await expect.poll(() => path(page)).toBe('/profile/change-password');
  // One step back must lead to the help page, so the login may not leave an entry of its own in
  // the history.
  await page.goBack();
  await expect.poll(() => path(page)).toBe('/help');

  // Someone who is already logged in has no use for the login page and is sent on to the profile.
  await page.goto('/login');
  await expect.poll(() => path(page)).toBe('/profile/overview');
});

test('a login in one tab replaces the user in other tabs', async ({ context, page, platform, signIn }) => {
  await signIn('patient');
  await page.goto('/profile/edit-patient');
  const name = page.getByLabel('Prenume');
  await expect(name).toHaveValue('Maria');
  // Leaves an unsaved change in the field, which must not survive when another user takes over the
  // tab.
  await name.fill('Marioara');

  const ion = demoLogins[1]!;
  const { _id: uid } = platform.data.users.findOne(({ emails }) => emails?.[0]?.address === ion.email)!;
  const other = await context.newPage();
  // The token and user ID in the address log the second tab in without a form. The first tab has
  // to follow by itself.
  const token = platform.services.credentials.issue(uid, 'one-time-login');
  await other.goto(`${platform.rootUrl}profile/overview?token=${token}&uid=${uid}`);
  await expect(name).toHaveValue('Ion');

  await button(other, 'Logout').click();
  // The first tab moves on to the form for another account and must still take over the login that
  // follows in the second tab.
  await button(page, 'Folosește un alt cont').click();
  await button(other, 'Login').click();
  // No address is typed here: the login form still knows Ion from before the logout.
  await field(other, 'Parolă').fill(ion.password);
  await button(other, 'Conectează-te').click();
  await expect(name).toHaveValue('Ion');
});

test('a logout revokes the login token even if the browser is closed immediately', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('patient');
  await page.goto('/profile/overview');
  // Read before the logout, while the browser still holds the login.
  const { token, userId } = await page.evaluate(() => JSON.parse(localStorage.getItem('login')!));
  // Prevent a reconnect, as if the browser were closed.
  await page.evaluate(() => (window.WebSocket = EventTarget as never));
  await button(page, 'Logout').click();
  // Asks the platform rather than the browser: a token that is merely forgotten locally would
  // still be redeemable.
  await expect.poll(() => platform.services.credentials.redeem(token, 'login', userId)).toBeUndefined();
});

test('a login on a doctor’s page keeps the URL, title and history', async ({ page }) => {
  // Serves as a recognisable history entry for the step back at the end.
  await page.goto('/nowhere');
  await page.goto(OTHER_DOCTOR);
  // The application adds this parameter itself, so the address and title are noted only after it
  // has appeared.
  await expect(page).toHaveURL(/\?specialty=/);
  await expect(page).toHaveTitle(/^Dr\. /);
  const [address, title] = [page.url(), await page.title()];
  await button(page, 'Login').click();
  await expect(field(page, 'Adresă de e-mail')).toBeVisible();
  // The login dialog is expected to open again after a reload, unlike the password recovery in a
  // later test.
  await page.reload();
  await expect(field(page, 'Adresă de e-mail')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page).toHaveTitle(title);

  await button(page, 'Scrie întrebare').click();
  await logIn(page, 'patient', inputMethods.mouse);
  await expect(page.getByRole('dialog', { name: 'Scrie întrebare' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(button(page, 'Login')).toBeHidden();
  // Compares just the beginning, which allows additions after the noted address.
  await expect(page).toHaveURL(({ href }) => href.startsWith(address));
  await expect(page).toHaveTitle(title);
  // A single step back must skip all the dialogs that were opened and closed here.
  await page.goBack();
  await expect.poll(() => path(page)).toBe('/nowhere');
});

for (const who of ['new', 'returning']) {
  test(`a ${who} user who logs in with Google on the password reset page gets to the list of doctors`, async ({
    page,
  }) => {
    // After a login there is no point in staying on this page, so the destination is the list of
    // doctors, not the page where the login began.
    await page.goto('/reset-password/token');
    await button(page, 'Login').click();
    await choose(page, 'Google', who === 'new' ? 'Persoană nouă' : 'Pacient cunoscut');
    // Only a new user has to accept the terms; a known one is logged in as soon as the identity is
    // chosen.
    if (who === 'new') await button(page, 'Acceptă și continuă').click();
    await expect.poll(() => path(page)).toBe('/doctors/overview');
    await expect(button(page, 'Login')).toHaveCount(0);
    await expect(page.getByRole('dialog', { name: 'Conectează-te' })).toHaveCount(0);
  });
}

for (const [service, form, price] of [
  ['Scrie întrebare', 'Scrie întrebare', 50],
  ['Consultație video', 'Programează o consultație video', 220],
] as const) {
  test(`a patient who logs in to order "${service}" from their own doctor sees the price on the practice page`, async ({
    page,
    platform,
  }) => {
    // Overrides the video price alone, which gives "Total - 220 lei" for the consultation. The 50
    // for a question doesn't come from this override.
    changeDoctor(platform, { priceSettings: { ...DefaultPriceSettings, videoMeetingBasePrice: 220 } });
    await page.goto(START);
    await button(page, service).click();
    await logIn(page, 'patient', inputMethods.mouse);
    await expect(page.getByRole('dialog', { name: form })).toContainText(`Total - ${price} lei`);
    // The login moves the patient from the doctor's public page to the practice page, and the form
    // has to be open there.
    await expect.poll(() => path(page)).toMatch(/^\/dr\/ana\.padureanu\(modal:/);
  });
}

test('a patient who logs in to ask their own doctor gets the question form, even if the patient’s record arrives late', async ({
  page,
}) => {
  const sendRest = await holdBackOwnRecord(page);
  await page.goto(START);
  await button(page, 'Scrie întrebare').click();
  await logIn(page, 'patient', inputMethods.mouse);
  // At first the form has to cope with an incomplete patient record; the total is expected once
  // the rest has arrived.
  await sendRest();
  await expect(page.getByRole('dialog', { name: 'Scrie întrebare' })).toContainText('Total');
});

test('a patient who logs in to ask a doctor gets the question form, even if the URL contains the doctor’s name', async ({
  page,
}) => {
  // The name is one more path segment after the ID. The form must open after the login despite it.
  await page.goto(`/doctors/${doctorId('Medicină internă')}/dr-ilinca-bradescu`);
  await button(page, 'Scrie întrebare').click();
  await logIn(page, 'patient', inputMethods.mouse);
  await expect(page.getByRole('dialog', { name: 'Scrie întrebare' })).toContainText('Total');
});

test('a patient who has to log in after a card payment sees that the payment’s result is awaited', async ({
  page,
}) => {
  // The login comes between the payment and this page, so the requested conversation has to be
  // remembered until the patient is logged in.
  await page.goto(`/conversations/${demoId('plată în așteptare')}?orderId=A1`);
  await logIn(page, 'patient', inputMethods.mouse);
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
});

test('after a sign-up, the browser’s "back" button closes the welcome dialog and shows the question form', async ({
  page,
}) => {
  await page.goto('/nowhere');
  await page.goto(START);
  await button(page, 'Scrie întrebare').click();
  await choose(page, 'Google', 'Persoană nouă');
  await button(page, 'Acceptă și continuă').click();
  await expect(page.getByRole('dialog', { name: 'Bine ai venit pe Kelvora' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('dialog', { name: 'Scrie întrebare' })).toBeVisible();
  // Waits until the history state has settled after the first step back. Going back again too
  // early could start from the wrong entry.
  await expect.poll(() => page.evaluate(() => history.state.steps[0])).toBe(1);
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // The second step back closes the form but stays on the doctor's page; it doesn't reach /nowhere
  // yet.
  expect(path(page)).toBe(START);
});

test('after a session has expired, the login page asks for the e-mail address before showing "Session expired"', async ({
  page,
}) => {
  await page.goto('/login?redirect=conversations');
  const address = field(page, 'Adresă de e-mail');
  const expired = page.getByText('Sesiunea a expirat!');
  // Typed key by key, so that the address is checked while it is still incomplete.
  await address.pressSequentially('ma');
  await expect(page.getByText('Adresa de e-mail nu este validă')).toBeVisible();
  // Browsers don't trim this kind of space.
  await address.fill('maria@example.org\u00a0');
  // At the address step the message must stay away, even though the redirect parameter is already
  // in the URL.
  await expect(expired).toHaveCount(0);
  await button(page, 'Continuă').click();
  await expect(expired).toBeVisible();
  // A single character is enough to remove the message.
  await field(page, 'Parolă').fill('a');
  await expect(expired).toHaveCount(0);
});

test('a returning user is greeted by name at the login', async ({ page, signIn }) => {
  await signIn('patient');
  await page.goto(START);
  // Waits for the login to finish before the storage is cleared, since it is the completed login
  // that makes the user a returning one.
  await expect(button(page, 'Login')).toBeHidden();
  // Removes the stored login without a logout, so the session counts as expired while the user is
  // still remembered.
  await page.evaluate(() => localStorage.clear());
  // The redirect value contains a question mark of its own and has to be read as one value,
  // "profile/change-password?a=1".
  await page.goto('/login?redirect=profile/change-password?a=1');

  await expect(page.getByRole('heading', { name: 'Bine ai revenit, Maria' })).toBeVisible();
  await expect(page.getByText('Sesiunea a expirat!')).toBeVisible();
  await expect(page).toHaveTitle('Login | Kelvora');
  await button(page, 'Folosește un alt cont').click();
  await expect(field(page, 'Adresă de e-mail')).toBeFocused();
  await expect(field(page, 'Adresă de e-mail')).toHaveValue('');
});

test('closing the login dialog removes the typed password', async ({ page, signIn }) => {
  await signIn('patient');
  await page.goto(START);
  // The name shows that the patient's data has arrived, so the login form will know the user after
  // the storage is cleared.
  await expect(page.getByRole('link', { name: 'Maria Popa' })).toBeVisible();
  await page.evaluate(() => localStorage.clear());
  await page.goto(START);
  await button(page, 'Login').click();
  const { email } = demoLogins.find(({ role }) => role === 'patient')!;
  // A remembered user sees the address and the password at once. Closing must discard both
  // entries: the address returns to the remembered one and the password is empty.
  await field(page, 'Adresă de e-mail').fill('altcineva@example.org');
  await field(page, 'Parolă').fill('secret');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await button(page, 'Login').click();
  await expect(field(page, 'Adresă de e-mail')).toHaveValue(email);
  await expect(field(page, 'Parolă')).toHaveValue('');
});

test('a click on "Ai uitat parola?" replaces the login dialog with the password recovery', async ({
  page,
}) => {
  await page.goto(START);
  await button(page, 'Login').click();
  await field(page, 'Adresă de e-mail').fill(demoLogins[0]!.email);
  await button(page, 'Continuă').click();
  await button(page, 'Ai uitat parola?').click();
  await expect(page.getByRole('dialog')).toHaveAccessibleName('Recuperează parola');
  // The recovery has its own part in the address, in place of the login's.
  await expect.poll(() => path(page)).toBe(`${START}(needToLogin:passwordRecovery)`);

  // The recovery isn't restored by a reload; the page comes back without a dialog and with its
  // plain address.
  await page.reload();
  await expect.poll(() => path(page)).toBe(START);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await button(page, 'Login').click();
  await expect(field(page, 'Adresă de e-mail')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect.poll(() => path(page)).toBe(START);
});

// The key is for the title, the value is the name that the form has in the address.
for (const [form, flow] of Object.entries({ question: 'modal', consultation: 'videoConsultation' })) {
  test(`a visitor who opens a link to a doctor’s ${form} form has to log in first`, async ({ page }) => {
    await page.goto(`${PRACTICE}(${flow}:open-modal)`);
    // Without a login the requested step is replaced: "(modal:open-modal)" becomes
    // "(modal:need-to-login)".
    await expect.poll(() => path(page)).toBe(`${PRACTICE}(${flow}:need-to-login)`);
    const { email, password } = demoLogins.find(({ role }) => role === 'patient')!;
    await field(page, 'Adresă de e-mail').fill(email);
    await button(page, 'Continuă').click();
    await field(page, 'Parolă').fill(password);
    await page.keyboard.press('Enter');
    await expect(button(page, 'Login')).toHaveCount(0);
    // Unlike after a click on the page's button, the form doesn't open by itself after this login;
    // the address loses its part in parentheses.
    await expect.poll(() => path(page)).toBe(PRACTICE);
    await expect(page.getByRole('dialog')).toHaveCount(0);
  });
}

test('a sign-up on the sign-up page leads to the list of doctors', async ({ page }) => {
  await page.goto('/signup');
  await field(page, 'Prenume').fill('Dan');
  await field(page, 'Nume de familie').fill('Ene');
  // This address belongs to the demo patient, so the first attempt is refused. The form keeps the
  // other entries, and a new address is all that the second attempt needs.
  await field(page, 'Adresă de e-mail').fill('maria@example.org');
  await field(page, 'Parolă').fill('parola-dan');
  await button(page, 'Acceptă și continuă').click();
  await expect(page.getByText('Adresa de e-mail este deja folosită!')).toBeVisible();
  await expect(button(page, 'Ai uitat parola?')).toBeVisible();
  await field(page, 'Adresă de e-mail').fill('dan@example.org');
  await button(page, 'Acceptă și continuă').click();
  await expect(page.getByRole('heading', { name: 'Bine ai venit pe Kelvora' })).toBeVisible();
  expect(path(page)).toBe('/doctors/overview');
});

test('a cancelled social login shows a message on the previous page', async ({ page }) => {
  // At this size the provider's page replaces the site's, so the message has to outlast leaving
  // the site and returning to it.
  await page.setViewportSize(screens.phone);
  await page.goto(START);
  await button(page, 'Login').click();
  await choose(page, 'Google', 'Închide fereastra');
  await expect(page.getByText('Autentificarea a fost întreruptă.')).toBeVisible();
  expect(path(page)).toBe(START);
});

test('on the English list of doctors, the message about a cancelled social login is in English', async ({
  page,
}) => {
  await page.setViewportSize(screens.phone);
  await page.goto('/doctors/overview?lang=en');
  await button(page, 'Login').click();
  // choose looks for the Romanian label and would find nothing on the English page. The provider's
  // page is still in Romanian.
  await button(page, 'Continue with Google').click();
  await button(page, 'Închide fereastra').click();
  await expect(page.getByText('Signing in was interrupted.')).toBeVisible();
});

test('the name from a cancelled sign-up doesn’t appear in the next user’s form', async ({ page }) => {
  await page.goto(START);
  await button(page, 'Scrie întrebare').click();
  await choose(page, 'Google', 'Persoană nouă');
  await expect(field(page, 'Prenume')).toHaveValue('Ioana');
  // Cancels the sign-up after the provider's name has already been filled in.
  await page.keyboard.press('Escape');

  // Search only the open dialog: closed dialogs still contain their forms.
  const dialog = page.locator('dialog[open]');
  const inDialog = (name: string) => dialog.getByPlaceholder(name, { exact: true });
  await button(page, 'Login').click();
  await inDialog('Adresă de e-mail').fill('altcineva@example.org');
  await button(page, 'Continuă').click();
  await expect(inDialog('Parolă')).toBeVisible();
  // toHaveValue also works on a hidden field, so the name field can be checked while the dialog
  // shows the password.
  await expect(inDialog('Prenume')).toHaveValue('');
});

// Holds the title, the button to click in the provider's window, and the message that must follow
// on the site.
for (const [outcome, identity, message] of [
  [
    'a patient can close the site’s login dialog while Google’s window is open, and still log in',
    'Pacient cunoscut',
    'Te-ai conectat la contul tău',
  ],
  [
    'new users can’t skip the terms of use by closing the site’s login dialog while they sign up with Google',
    'Persoană nouă',
    'trebuie ca mai întâi să accepți termenii',
  ],
  [
    'a patient who closes the site’s login dialog and Google’s window sees that the login was cancelled',
    'Închide fereastra',
    'Autentificarea a fost întreruptă.',
  ],
] as const) {
  test(outcome, async ({ page }) => {
    await page.goto(START);
    await button(page, 'Login').click();
    const popup = page.waitForEvent('popup');
    await button(page, 'Continuă cu Google').click();
    // The popup has to be open before Escape closes the dialog, because the tests are about a
    // login that is already running.
    await popup;
    await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await (await popup).getByRole('button', { name: identity }).click();
    await expect(page.getByRole('status').getByText(message)).toBeVisible();
    // The outcome is reported by the message alone; no dialog may open again, not even for a new
    // user who still has to accept the terms.
    await expect(page.getByRole('dialog')).toHaveCount(0);
  });
}

test('a returning visitor can log in after closing the login dialog and then Google’s window', async ({
  page,
}) => {
  await page.goto(START);
  await button(page, 'Login').click();
  await choose(page, 'Google', 'Pacient cunoscut');
  await expect(button(page, 'Login')).toBeHidden();
  // The first login makes the visitor a known one; clearing the storage then ends the session
  // without a logout.
  await page.evaluate(() => localStorage.clear());
  await page.goto(START);
  await button(page, 'Scrie întrebare').click();
  const popup = page.waitForEvent('popup');
  await button(page, 'Continuă cu Google').click();
  await popup;
  await page.keyboard.press('Escape');
  // Closes the window itself, without a click on the provider's page, so the site has to notice by
  // other means that no answer will come.
  await (await popup).close();
  await expect(page.getByText('Autentificarea a fost întreruptă.')).toBeVisible();
  // The abandoned attempt must leave nothing behind that blocks a second one.
  await button(page, 'Scrie întrebare').click();
  await choose(page, 'Google', 'Pacient cunoscut');
  await expect(button(page, 'Login')).toBeHidden();
});

test('a social login can be repeated after its popup was closed', async ({ page }) => {
  await page.goto(START);
  await button(page, 'Login').click();
  await choose(page, 'Google', 'Închide fereastra');
  await expect(page.getByRole('alert').getByText('Eroare autentificare')).toBeVisible();
  // The dialog stayed open after the failure, so the provider can be chosen again at once.
  await choose(page, 'Google', 'Pacient cunoscut');
  await expect(button(page, 'Login')).toBeHidden();
});

test('if the login page can’t look up a visitor’s account, the visitor can try again', async ({
  page,
  platform,
}) => {
  // Kept so that the real method can be put back below; until then each lookup fails with a 503.
  const check = platform.methods['getUserByEmail']!;
  platform.methods['getUserByEmail'] = () => {
    throw new PlatformError(503);
  };
  await page.goto('/login');
  await field(page, 'Adresă de e-mail').fill(demoLogins[0]!.email);
  await button(page, 'Continuă').click();
  await expect(page.getByText('Nu am putut verifica adresa de e-mail.')).toBeVisible();

  platform.methods['getUserByEmail'] = check;
  // The address isn't typed again: the failed lookup must leave the form filled in and ready for
  // another attempt.
  await button(page, 'Continuă').click();
  await expect(field(page, 'Parolă')).toBeFocused();
});

test('a link from an English e-mail opens the login in English', async ({ page }) => {
  await page.goto('/conversations?lang=en');
  // The page needs a login, and the language from the link has to survive the redirect.
  await expect(page).toHaveURL(/\/login/);
  await expect(page.locator('html')).toHaveAttribute('lang', 'en');
  // The language is also stored, so it doesn't depend on the parameter staying in the address.
  expect(await page.evaluate(() => localStorage.getItem('i18n'))).toBe('en');
});
