/*
 * Follows the credentials of an account through the browser: signing up, verifying an address,
 * resetting a forgotten password and changing a known one. Several tests create their own patient,
 * then get a link either from the outbox, as a user would, or straight from
 * `services.credentials.issue`. They act on the page and afterwards check the outcome in the
 * stored user or with `checkPassword`. Where timing or failure matters, the connection, a server
 * method or the page's clock is manipulated first, before the action that depends on it.
 */
import type { Page } from '@playwright/test';
import { hashPassword } from '../model/rules/credentials';
import { PlatformError } from '../model/ddp/messages';
import type { LocalPlatform } from '../platform/platform';
import { button, expect, holdBack, openDialog, screens, test, userOf, waitUntilLoaded } from './fixtures';
import { inputMethods } from './input-methods';

/**
 * Works in a fixed order: the insertion yields the id, the address is built from it, and the
 * password is stored for it last. As the address contains the id, patients made by different calls
 * don't collide. The password is returned in plain text because tests must type it, while the
 * service is given its hash.
 */
async function newPatient({ data, services }: LocalPlatform) {
  const password = 'parola veche';
  const profile = { firstName: 'Ilinca', lastName: 'Stan' };
  const { _id } = data.users.insert({
    roles: ['patient'],
    // An additional social login mustn't hide the password form.
    services: { password: true, google: true },
    patientProfile: profile,
  });
  const email = `${_id.toLowerCase()}@example.org`;
  data.users.update(_id, { emails: [{ address: email }] });
  await services.credentials.setPassword(_id, hashPassword(password));
  return { _id, email, password };
}

/**
 * Takes the first matching message. The reset test asks again after a second request and expects a
 * different link, so newer mail has to come before older mail in the outbox. Without a match this
 * throws, which fails the test.
 */
const mailedLink = ({ services }: LocalPlatform, email: string, path: string) =>
  services.outbox.messages.find(({ to, link }) => to === email && link?.includes(path))!.link!;

/**
 * Labels otherwise match by substring: "Parolă" would also find "Parolă nouă".
 */
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });

/**
 * Fills a field and presses the button that leads on. The tests that run once per input method
 * hide this name behind their own `type`, which takes a locator and a text.
 */
async function type(page: Page, label: string, text: string, next: string) {
  await field(page, label).fill(text);
  await button(page, next).click();
}

/**
 * Types into whatever has the focus, so the caller must focus the first field. Tab is pressed
 * between texts but not before the first or after the last: "a", "b" gives a, Tab, b. A single
 * space operates a check box.
 */
async function typeOn(page: Page, ...texts: string[]) {
  for (const [at, text] of texts.entries()) {
    if (at) await page.keyboard.press('Tab');
    await page.keyboard.type(text);
  }
}

for (const [screen, viewport] of Object.entries(screens)) {
  test.describe(`In a ${screen}-sized window`, () => {
    test.use({ viewport });

    // Repeats the whole reset for each way of operating the page, within each window size. `press`
    // and `type` are the only means used on the controls, so the keyboard run needs no mouse.
    for (const [name, { press, type }] of Object.entries(inputMethods)) {
      test(`a forgotten password can be reset${name === 'keyboard' ? ' by keyboard alone' : ''}`, async ({
        page,
        platform,
      }) => {
        const { email, password } = await newPatient(platform);
        // Expects the login page to be at its password step already, with the address known.
        const logIn = async (secret: string) => {
          await type(field(page, 'Parolă'), secret);
          await press(button(page, 'Conectează-te'));
        };
        await page.goto('/login');
        await type(field(page, 'Adresă de e-mail'), email);
        await press(button(page, 'Continuă'));
        await press(button(page, 'Ai uitat parola?'));
        const recovery = page.getByRole('dialog', { name: 'Recuperează parola' });
        // An unknown address comes first. The dialog must stay usable after the error, as the
        // correct address is entered into the same field.
        await type(recovery.getByLabel('Introdu adresa de email'), 'nimeni@example.org');
        await press(recovery.getByRole('button', { name: 'Resetează parola' }));
        await expect(recovery.getByText('Adresa de email nu a fost gasită')).toBeVisible();
        await type(recovery.getByLabel('Introdu adresa de email'), email);
        await press(recovery.getByRole('button', { name: 'Resetează parola' }));
        await expect(recovery.getByText('Ați primit pe mail link-ul de resetare')).toBeVisible();
        await press(recovery.getByRole('button', { name: 'Închide' }));
        // Asking for a link must not invalidate the current password, so the old one still works
        // here.
        await logIn(password);
        await expect(page).not.toHaveURL(/login/);

        const link = mailedLink(platform, email, 'reset-password');
        await page.goto(link);
        // Breaks both rules at once: five characters are one too few, and the repetition differs.
        await type(field(page, 'Parolă nouă'), '12345');
        await type(field(page, 'Repetă parola'), '123456');
        await expect(button(page, 'Salvează')).toBeDisabled();
        // The button is disabled, but Enter in a field must still explain why by showing the
        // messages and moving the focus to the first wrong field.
        await page.keyboard.press('Enter');
        await expect(page.getByText('Lungimea parolei trebuie să fie de minim 6 caractere')).toBeVisible();
        await expect(page.getByText('Cele două parole trebuie să coincidă')).toBeVisible();
        await expect(field(page, 'Parolă nouă')).toBeFocused();
        // Six characters are exactly the minimum, and they equal the repetition typed earlier, so
        // both messages lose their cause.
        await type(field(page, 'Parolă nouă'), '123456');
        await expect(page.getByText('Cele două parole trebuie să coincidă')).toBeHidden();
        await press(button(page, 'Salvează'));

        await expect(page).toHaveURL(/\/login$/);
        // The login page greets the patient by name, so it already knows the account and goes
        // straight to the password.
        await expect(page.getByRole('heading', { name: 'Bine ai revenit, Ilinca' })).toBeVisible();
        // The old password must fail before the new one is tried, which shows it was replaced and
        // not just supplemented.
        await logIn(password);
        await expect(page.getByText('Parola nu este corectă!')).toBeVisible();
        await logIn('123456');
        await expect(page).not.toHaveURL(/login/);
        // Going back after the login must lead neither to the used reset form nor to a blank or
        // logged-out page.
        await page.goBack();
        await expect(page).not.toHaveURL(/reset-password/);
        await expect(page.getByRole('main')).not.toBeEmpty();
        await expect(button(page, 'Login')).toHaveCount(0);

        await page.goto(link);
        await expect(button(page, 'Login')).toBeVisible();
        // The passwords are equal and seven characters long, so the form itself has no objection.
        // The refusal can only come from the link, which worked once already.
        for (const name of ['Parolă nouă', 'Repetă parola']) await type(field(page, name), 'a treia');
        await press(button(page, 'Salvează'));
        await expect(page.getByText('A avut loc o eroare la schimbarea parolei')).toBeVisible();
        await expect(openDialog(page).getByRole('link')).toHaveAttribute('href', /^mailto:.+@/);
        await press(button(page, 'Cere un link nou'));
        await type(recovery.getByLabel('Introdu adresa de email'), email);
        await press(recovery.getByRole('button', { name: 'Resetează parola' }));
        await expect(recovery.getByText('Ați primit pe mail link-ul de resetare')).toBeVisible();
        // The second request must issue a new link, not mail the used one again.
        expect(mailedLink(platform, email, 'reset-password')).not.toBe(link);
      });
    }

    test('a doctor can sign up with a picture', async ({ page, platform }) => {
      const { email: taken } = await newPatient(platform);
      await page.goto('/doctor-signup');
      await button(page, 'Creează cont de doctor').click();
      // Submitting the empty form marks the missing fields and focuses the first of them.
      await expect(page.getByText('Există erori în formular!')).toBeVisible();
      await expect(page.getByText('Câmp obligatoriu')).toHaveCount(6);
      await expect(page.getByText('Contul nu poate fi creat fără acceptarea')).toBeVisible();
      await expect(field(page, 'E-mail')).toBeFocused();

      await button(page, 'Modifică').click();
      // The path is relative to the working directory of the test run. The file is a PNG, but the
      // picture is expected to be served as a JPEG at the end, so it must have been converted.
      await page.locator('input[type=file]').setInputFiles('platform/media/ambassadors/level-1-pioneer.png');
      await button(page, 'Ok').click();
      await expect(button(page, 'Șterge')).toBeVisible();
      // Both address fields agree, so the form can't object. That the address is taken becomes
      // known only after submitting.
      for (const name of ['E-mail', 'Confirmă e-mail']) await field(page, name).fill(taken);
      await field(page, 'Parolă').fill('123456');
      await field(page, 'Prenume').fill('Radu');
      await field(page, 'Nume de familie').fill('Moga');
      await field(page, 'Locație').fill('Iași');
      // Has the right length, but 08 doesn't begin a valid number here. The later `+40712.345.678`
      // is accepted and stored as typed, dots included.
      await field(page, 'Telefon personal (nu va fi afișat public)').fill('0812345678');
      await field(page, 'Titlu profesional').selectOption('Medic Specialist');
      await field(page, 'Specialitate').fill('fără rost');
      await expect(page.getByRole('listbox').getByText('Nu s-a găsit specialitatea')).toBeVisible();
      // The search has to find a word inside the name and ignore the trailing space: "internă "
      // offers "Medicină internă".
      await field(page, 'Specialitate').fill('internă ');
      await page.getByRole('option', { name: 'Medicină internă' }).click();
      await expect(page.getByText('Numărul de telefon nu este valid')).toBeVisible();
      await field(page, 'Telefon personal (nu va fi afișat public)').fill('+40712.345.678');
      await field(page, 'Website personal').focus();
      // `insertText` sends an input event without key presses, much like pasting. The surrounding
      // spaces must be missing from the stored URL.
      await page.keyboard.insertText(' https://example.org ');
      await field(page, 'Sunt de acord cu').check();
      await button(page, 'Creează cont de doctor').click();
      await expect(page.getByText('Adresa de e-mail este deja folosită!')).toBeVisible();

      // Only the address is corrected. The rest of the form, including the picture, has to survive
      // the refused attempt.
      const email = `new.${taken}`;
      for (const name of ['E-mail', 'Confirmă e-mail']) await field(page, name).fill(email);
      await expect(page.getByText('Adresa de e-mail este deja folosită!')).toBeHidden();
      await button(page, 'Creează cont de doctor').click();
      await expect(page.getByText('Felicitări, contul a fost creat!')).toBeVisible();
      await expect(page).toHaveURL(/\/profile\/overview$/);

      const { doctorProfile } = platform.data.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
      expect(doctorProfile).toMatchObject({ specialityIndex: 0, phone: '+40712.345.678', verified: false });
      expect(doctorProfile!.social!.personalWebsiteUrl).toBe('https://example.org');
      // Turns the stored path into the address it is served from: `/profile-picture/x` would
      // become `/cdn/x`.
      const picture = await page.request.get(
        `/cdn${doctorProfile!.profilePicture!.replace('/profile-picture', '')}`,
      );
      expect(picture.headers()['content-type']).toBe('image/jpeg');
    });
  });
}

test('a doctor can sign up with the keyboard alone', async ({ page, platform }) => {
  await page.goto('/doctor-signup');
  await field(page, 'E-mail').focus();
  // From here on the order of the texts is the tab order of the form, so adding or moving a field
  // there means changing these lists too.
  await typeOn(page, 'radu@example.org', 'radu@example.org', '123456');
  await page.keyboard.press('Tab');
  await expect(button(page, 'Modifică')).toBeFocused();
  await page.keyboard.press('Tab');
  // A select jumps to the option that starts with the typed letters, so "Medic R" chooses "Medic
  // Rezident". "parent" merely filters the specialities, and the Enter that follows accepts
  // "Parenting".
  await typeOn(page, 'Radu', 'Moga', 'Iași', '0712345678', 'Medic R', 'parent');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Tab');
  // "07" is refused as years of experience because of the leading zero. The two spaces at the end
  // tick check boxes, and the Enter after them submits the form.
  await typeOn(
    page,
    '07',
    'Spital',
    'https://example.org/in/radu',
    'https://example.org',
    'Universitate',
    '1990',
    ' ',
    ' ',
  );
  await page.keyboard.press('Enter');
  await expect(page.getByText('Există erori în formular!')).toBeVisible();
  await expect(field(page, 'Ani de experiență')).toBeFocused();
  // The focus was moved to the wrong field by the form. Selecting everything makes the next key
  // replace "07" instead of being added to it.
  await page.keyboard.press('ControlOrMeta+A');
  await page.keyboard.type('7');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Felicitări, contul a fost creat!')).toBeVisible();

  const doctor = platform.data.users.findOne(({ emails }) => emails?.[0]?.address === 'radu@example.org')!;
  expect(doctor.marketingCommunicationOptions).toContain('marketing');
  // The degree was never typed, so "Licență" is the value the form starts with.
  expect(doctor.doctorProfile).toMatchObject({
    titleCategory: 'Medic Rezident',
    category: 'Parenting',
    specialityIndex: 65,
    summary: { experience: '7' },
    social: { linkedInUrl: 'https://example.org/in/radu', personalWebsiteUrl: 'https://example.org' },
    education: [{ university: 'Universitate', degree: 'Licență', endDate: '1990' }],
  });
});

test('a link to verify an e-mail address works only while its owner is logged in', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id, email, password } = await newPatient(platform);
  // Issues a fresh token at each call. The first link is kept in `link`; the last part of the test
  // needs another, since the first is used up by then.
  const newLink = () => `/verify-mail/${platform.services.credentials.issue(_id, 'verify-email')}`;
  const link = newLink();
  await page.goto(link);
  await expect(page.getByText('Adresa nu a putut fi verificată')).toBeVisible();
  expect(platform.data.users.get(_id)!.emails![0]!.verified).toBeFalsy();
  // Logging in from here must return to the same link and complete the verification. The failed
  // attempt while logged out may therefore not use up the token.
  await page.getByRole('link', { name: 'Intră în cont' }).click();
  await type(page, 'Adresă de e-mail', email, 'Continuă');
  await type(page, 'Parolă', password, 'Conectează-te');
  await expect(page.getByText('Contul tău a fost activat!')).toBeVisible();
  await expect(page).toHaveURL(/\/profile\/overview$/);
  expect(platform.data.users.get(_id)!.emails![0]!.verified).toBe(true);

  await page.evaluate(() => sessionStorage.clear());
  await signIn('patient');
  // The link belongs to Ilinca while Maria is logged in. It must be refused, and the visit may not
  // switch accounts, as the heading afterwards confirms.
  await page.goto(newLink());
  await expect(page.getByText('este pentru un cont în care nu ești acum')).toBeVisible();
  await page.goto('/profile/overview');
  await expect(page.getByRole('heading', { name: 'Maria Popa' })).toBeVisible();
});

test('leaving the e-mail verification page cancels its redirect', async ({ page, platform, signIn }) => {
  const { _id } = userOf(platform, 'patient');
  await signIn('patient');
  // The clock has to be replaced before the page loads, or the redirect's timer would run on the
  // real one.
  await page.clock.install();
  await page.goto(`/verify-mail/${platform.services.credentials.issue(_id, 'verify-email')}`);
  await expect(page.getByText('Contul tău a fost activat!')).toBeVisible();
  await page.getByRole('link', { name: 'Doctori', exact: true }).click();
  await expect(page).toHaveURL(/\/doctors\/overview$/);
  // Lets five seconds of the page's time pass at once, so a redirect still pending would happen
  // now.
  await page.clock.runFor(5000);
  await expect(page).toHaveURL(/\/doctors\/overview$/);
  // The history must lead back to the profile, not to the link that has been used.
  await page.goBack();
  await expect(page).toHaveURL(/\/profile\/overview$/);
});

test('a password can be reset while signed in to another account', async ({ page, platform, signIn }) => {
  const { _id } = await newPatient(platform);
  // Makes logging out fail on the server. The reset must still end at the login page, although the
  // page can't properly end the other account's session.
  platform.methods['logout'] = () => {
    throw new PlatformError(500);
  };
  await signIn('patient');
  await page.goto('/profile/overview');
  await expect(page.getByRole('heading', { name: 'Maria Popa' })).toBeVisible();
  await page.goto(`/reset-password/${platform.services.credentials.issue(_id, 'reset-password')}`);
  await field(page, 'Parolă nouă').fill('parola nouă');
  await field(page, 'Repetă parola').fill('parola nouă');
  await button(page, 'Salvează').click();
  await expect(page).toHaveURL(/\/login$/);
  // This button belongs to the address step, so nothing of Maria's account is carried over. The
  // stored password is then checked for the patient whose link was used.
  await expect(button(page, 'Continuă')).toBeVisible();
  expect(await platform.services.credentials.checkPassword(_id, hashPassword('parola nouă'))).toBe(true);
});

test('the URL of a password reset link isn’t sent as the referrer', async ({ page, platform }) => {
  // Any token will do, as the page only has to open. What counts is that its address contains one.
  await page.goto('/reset-password/secret');
  // Starts waiting before the window is opened, so the event can't be missed. `void` keeps the
  // window object from being returned, which `evaluate` couldn't pass on.
  const next = page.waitForEvent('popup');
  await page.evaluate(() => void open('/doctors/overview'));
  // Only the root of the site may be passed on as the referrer, without the path that holds the
  // token.
  expect(await (await next).evaluate(() => document.referrer)).toBe(platform.rootUrl);
});

test('a lost connection isn’t reported as an unknown e-mail address', async ({ page }) => {
  // Must be set up before the page opens its socket. With an `onMessage` handler, messages from
  // the page are no longer forwarded automatically, so each is sent on by hand until the one with
  // `forgotPassword` closes the connection instead. Messages from the server still pass by
  // themselves.
  await page.routeWebSocket(/websocket/, (client) => {
    const server = client.connectToServer();
    client.onMessage((message) =>
      String(message).includes('forgotPassword') ? client.close() : server.send(message),
    );
  });
  await page.goto('/login');
  await field(page, 'Adresă de e-mail').fill('maria@example.org');
  await button(page, 'Continuă').click();
  await button(page, 'Ai uitat parola?').click();
  await button(page, 'Resetează parola').click();
  await expect(page.getByRole('dialog').getByText('Conexiunea s-a întrerupt înainte')).toBeVisible();
});

// Covers both orders, so neither a late success nor a late error may be shown for the address
// typed since. For “found”, Maria's address is submitted and then replaced by the unknown one.
for (const [outcome, first, second] of [
  ['“found”', 'maria@example.org', 'nimeni@example.org'],
  ['“not found”', 'nimeni@example.org', 'maria@example.org'],
]) {
  test(`the response ${outcome} isn’t shown beside an e-mail address that was corrected meanwhile`, async ({
    page,
  }) => {
    const { release } = await holdBack(page, 'forgotPassword');
    await page.goto('/login');
    await field(page, 'Adresă de e-mail').fill('maria@example.org');
    await button(page, 'Continuă').click();
    await button(page, 'Ai uitat parola?').click();
    const recovery = page.getByRole('dialog', { name: 'Recuperează parola' });
    const email = recovery.getByLabel('Introdu adresa de email');
    await email.fill(first!);
    await button(recovery, 'Resetează parola').click();
    await email.fill(second!);
    await release('forgotPassword');
    // Gives the released response time to take effect. Otherwise the absence of an alert could be
    // confirmed before the page had even handled it.
    await waitUntilLoaded(page);
    await expect(recovery.getByRole('alert')).toHaveCount(0);
    // Now the response fits the address in the field, so the alert must appear. This shows that
    // the earlier silence wasn't a broken form.
    await button(recovery, 'Resetează parola').click();
    await release('forgotPassword');
    await expect(recovery.getByRole('alert')).toBeVisible();
  });
}

// Each page is paired with an error message, so that texts appearing only after a mistake are
// checked as well.
for (const [address, problem] of [
  ['login', 'The e-mail address is required'],
  ['signup', 'There are errors in the form!'],
  ['doctor-signup', 'There are errors in the form!'],
  ['reset-password/used', 'Required password'],
  ['verify-mail/used', 'The link was used already'],
] as const) {
  test(`the page /${address} is fully translated into English`, async ({ page }) => {
    await page.goto(`/${address}?lang=en`);
    const main = page.getByRole('main');
    // Enter in the empty first field submits the form and brings up the errors. The verification
    // page has no form and reports the invalid link by itself.
    if (!address.startsWith('verify-mail')) await main.locator('input:visible').first().press('Enter');
    await expect(main.getByText(problem).first()).toBeVisible();
    // Placeholders are attributes and don't appear in `innerText`, so they are collected
    // separately. This happens after the error is visible, or its text could be missed.
    const placeholders = await main
      .locator('[placeholder]')
      .evaluateAll((fields) => fields.map((field) => field.getAttribute('placeholder')));
    const texts = [await page.title(), await main.innerText(), ...placeholders];
    // Recognises Romanian by its special letters, in upper or lower case.
    expect(texts.join('\n')).not.toMatch(/[ăâîșț]/i);
  });
}

test('changing a password requires the old password', async ({ page, platform }) => {
  const { _id, password } = await newPatient(platform);
  // Logs the patient in through the address alone, without the password, so the old password is
  // first typed in the form under test.
  const token = platform.services.credentials.issue(_id, 'one-time-login');
  await page.goto(`/profile/change-password?token=${token}&uid=${_id}`);
  // The page reloads after the login.
  await expect(page).toHaveURL(/\/change-password$/);

  await field(page, 'Parolă veche').focus();
  // The old password is wrong but the new ones agree, so just the first field has to be corrected.
  // The form must focus it and keep the new password.
  await typeOn(page, 'greșită', 'parola nouă', 'parola nouă');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Parola nu este corectă')).toBeVisible();
  await expect(field(page, 'Parolă veche')).toBeFocused();
  await expect(field(page, 'Parolă nouă')).toHaveValue('parola nouă');
  await field(page, 'Parolă veche').fill(password);
  await button(page, 'Salvează').click();
  await expect(page).toHaveURL(/\/profile\/overview$/);
  expect(await platform.services.credentials.checkPassword(_id, hashPassword('parola nouă'))).toBe(true);
});
