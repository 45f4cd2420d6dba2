/*
 * Checks the pages on which patients manage their own account: profile, phone number, saved card
 * and invitation code. Each test prepares the stored patient or the connection, works on the page,
 * and then compares the record read by `profileOf` with what was entered. Much of it concerns
 * timing: data arriving while someone types, saves that overlap, a user record that comes late,
 * and calls that are refused. The order of waiting matters there, since a check made too early
 * would pass without proving anything.
 */
import type { LocalPlatform } from '../platform/platform';
import { changePatient, delayCalls, expect, holdBackOwnRecord, refuseCalls, test, userOf } from './fixtures';
import { inputMethods } from './input-methods';

/**
 * Looks the patient up again at each call, so it shows the state after the latest change. It
 * throws if there is no profile.
 */
const profileOf = (platform: LocalPlatform) => userOf(platform, 'patient').patientProfile!;

for (const [name, hand] of Object.entries(inputMethods)) {
  test(`new data from the server doesn’t overwrite what a patient is typing into the profile (page operated by ${name})`, async ({
    page,
    platform,
    signIn,
  }) => {
    await signIn('patient');
    await page.goto('/profile/overview');
    await hand.press(page.getByRole('link', { name: 'Editare profil' }));
    const [firstName, phone] = [page.getByLabel('Prenume'), page.getByLabel('Telefon')];
    // Waits for the stored name to be filled in before typing, so loading can't interfere with
    // what is typed.
    await expect(firstName).toHaveValue('Maria');
    await hand.type(firstName, 'Mara <b>');
    // Changes one field the patient has edited and one left alone. The untouched phone number must
    // follow the server, while the first name keeps what was typed.
    changePatient(platform, { phone: '0722 123 456', firstName: 'Marina' });
    // Checked before the name, because the new number proves that the update has reached the page.
    await expect(phone).toHaveValue('0722 123 456');
    await expect(firstName).toHaveValue('Mara <b>');
    await hand.press(page.getByRole('button', { name: 'Salvează' }));
    await expect(page).toHaveURL('/profile/overview');
    await expect(page.getByRole('heading', { name: 'Mara <b> Popa' })).toBeVisible();
    // `credits` isn't in the form. Saving must merge the fields into the profile and not replace
    // it, or the credits would be lost.
    expect(profileOf(platform)).toMatchObject({
      firstName: 'Mara <b>',
      phone: '0722 123 456',
      credits: expect.anything(),
    });
  });

  test(`a patient can delete the saved card by ${name}`, async ({ page, platform, signIn }) => {
    await signIn('patient');
    await page.goto('/profile/wallet');
    await expect(page.getByText('•••• 4242')).toBeVisible();
    // Without `exact`, this would also match "Șterge card", the button that confirms the deletion.
    const remove = page.getByRole('button', { name: 'Șterge', exact: true });
    await hand.press(remove);
    // Cancelling must leave the card in place, so the record is checked before the deletion is
    // tried in earnest.
    await hand.press(page.getByRole('button', { name: 'Anulează' }));
    expect(profileOf(platform).mobilpay).toBeDefined();
    await hand.press(remove);
    await hand.press(page.getByRole('button', { name: 'Șterge card' }));
    await expect(page.getByRole('heading', { name: 'Momentan nu ai niciun card salvat' })).toBeVisible();
    expect(profileOf(platform).mobilpay).toBeUndefined();
  });
}

test('a patient’s profile marks a missing name, which prevents saving', async ({
  page,
  platform,
  signIn,
}) => {
  changePatient(platform, { lastName: undefined });
  await signIn('patient');
  await page.goto('/profile/edit-patient');
  // Editing another field gives the form something to save, so the button is disabled because of
  // the missing name and not for lack of changes.
  await page.getByLabel('Telefon').fill('0722 123 456');
  await expect(page.getByRole('button', { name: 'Salvează' })).toBeDisabled();
  await expect(page.getByLabel('Nume de familie')).toHaveAttribute('aria-invalid', 'true');
  await expect(page.getByLabel('Prenume')).toHaveAttribute('aria-invalid', 'false');
});

test('a phone number copied with its country code can be saved', async ({ page, platform, signIn }) => {
  await signIn('patient');
  await page.goto('/profile/edit-patient');
  // The spaces are dropped and +40 becomes 0, so the stored number is 0712345678.
  await page.getByLabel('Telefon').fill('+40 712 345 678');
  await page.getByRole('button', { name: 'Salvează' }).click();
  await expect(page).toHaveURL('/profile/overview');
  expect(profileOf(platform).phone).toBe('0712345678');

  // Profiles may contain numbers that were saved in another format.
  changePatient(platform, { phone: '+40 712 345 679' });
  await page.goto('/profile/marketing-communication');
  // The number is already converted when shown. The record itself changes only on saving, which
  // the poll waits for.
  await expect(page.getByLabel('Telefon')).toHaveValue('0712345679');
  await page.getByRole('button', { name: 'Actualizează' }).click();
  await expect.poll(() => profileOf(platform).phone).toBe('0712345679');
});

test('saving the profile right after the phone number keeps both changes', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('patient');
  await page.goto('/profile/marketing-communication');
  await page.getByLabel('Telefon').fill('0722123456');
  // Holds up the phone number's call on the server until `release()`. The test then moves on by
  // links and not with `page.goto`, which would reload the page while that call is pending.
  const release = delayCalls(platform, 'updatePatientPhoneNumber');
  await page.getByRole('button', { name: 'Actualizează' }).click();
  await page.getByRole('link', { name: 'Înapoi' }).click();
  await page.getByRole('link', { name: 'Editare profil' }).click();
  await page.getByLabel('Prenume').fill('Mara');
  await page.getByRole('button', { name: 'Salvează' }).click();
  // The form is inert while it is being saved. Waiting for this ensures that the profile was
  // submitted before the phone number's call is let through, so the two really overlap.
  await expect(page.locator('[inert]').getByLabel('Prenume')).toBeVisible();
  release();
  await expect(page).toHaveURL('/profile/overview');
  // The form was opened while the old number was still stored. Saving it may not write that number
  // over the new one.
  expect(profileOf(platform)).toMatchObject({ firstName: 'Mara', phone: '0722123456' });
});

for (const [role, names] of [
  ['patient', ['wallet', 'edit-patient', 'ambassador-referral']],
  ['doctor', ['doctor-feedbacks']],
] as const) {
  test(`after a reload, the ${role}’s pages stay open although the user’s record arrives late`, async ({
    page,
    signIn,
  }) => {
    // Has to be in place before signing in. `sendRest` then delivers the withheld part of the
    // user's record, once after each page load.
    const sendRest = await holdBackOwnRecord(page);
    await signIn(role);
    for (const name of names) {
      await page.goto(`/profile/${name}`);
      // Gives the page time to act on the incomplete record, for example by redirecting, before
      // the rest is sent.
      await page.waitForLoadState('networkidle');
      await sendRest();
      // The name in the link shows that the full record has arrived. Only then does the unchanged
      // address mean that the page stayed open.
      await expect(page.getByRole('link', { name: /Maria Popa|Ana Pădureanu/ })).toBeVisible();
      await expect(page).toHaveURL(`/profile/${name}`);
    }
  });
}

test('refused changes to a patient’s account show an error', async ({ page, signIn }) => {
  await signIn('patient');
  await refuseCalls(page, 'updatePatientProfile', 'removeCard');
  await page.goto('/profile/edit-patient');
  await page.getByLabel('Nume de familie').fill('Pop');
  await page.getByRole('button', { name: 'Salvează' }).click();
  await expect(page.getByText('Profilul nu a putut fi salvat.')).toBeVisible();
  // The typed name must remain after the refusal so that the patient can try again. Likewise, the
  // card must still be shown below when its removal fails.
  await expect(page.getByLabel('Nume de familie')).toHaveValue('Pop');

  await page.goto('/profile/wallet');
  await page.getByRole('button', { name: 'Șterge', exact: true }).click();
  await page.getByRole('button', { name: 'Șterge card' }).click();
  await expect(page.getByText('Cardul nu a putut fi șters.')).toBeVisible();
  await expect(page.getByText('•••• 4242')).toBeVisible();
});

test('a patient can copy a code to invite others', async ({ browser, context, page, platform, signIn }) => {
  // Reading the clipboard from a script needs permission, which must be granted before the page
  // asks for it.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await signIn('patient');
  await page.goto('/profile/ambassador-referral');
  await expect(page.getByRole('heading', { name: 'Trendsetter' })).toBeVisible();
  await expect(page.getByRole('row')).toHaveCount(5);
  await page.getByRole('button', { name: 'Copiază', exact: true }).click();
  await expect(page.getByText('Ai copiat codul cu succes')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('MARIA20');

  // A page from `browser.newPage` has a context of its own, so the doctor's login doesn't replace
  // the patient's.
  const doctor = await browser.newPage();
  await signIn('doctor', doctor);
  for (const path of ['ambassador-referral', 'wallet', 'edit-patient']) {
    // `rootUrl` already ends with a slash. These pages are for patients, so a doctor must be sent
    // to the overview from each of them.
    await doctor.goto(`${platform.rootUrl}profile/${path}`);
    await expect(doctor).toHaveURL(`${platform.rootUrl}profile/overview`);
  }
});
