/*
 * Browser tests of the administrator's work with users: approving doctors' withdrawals,
 * impersonating users, and changing, finding or deleting their entries. The withdrawal tests start
 * from one demo doctor, `dermatologist`, whose profile has a requested transfer, and copy that
 * data to other doctors when they need more requests. Several tests change the store while a
 * dialog is open, to check that the dialog follows the change or refuses to act on outdated data.
 * Helpers that hold back, refuse, lose or slow down calls are set up before the step that sends
 * them. After the page has reported a result, the tests read the store directly.
 */
import type { Page } from '@playwright/test';
import { notAllowed } from '../platform/ddp/handlers';
import { doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  callsOf,
  changeDoctor,
  clickInDialog,
  expect,
  holdBack,
  loseResponse,
  refuseCalls,
  slowDown,
  test,
  userOf,
} from './fixtures';

/**
 * `hasText` finds the name anywhere in the row and ignores case, so it can match several rows. A
 * click on such a locator would fail, so callers pass a distinctive name or add `first()`.
 */
const rowOf = (page: Page, name: string) => page.getByRole('row').filter({ hasText: name });
const dermatologist = doctorId('Dermatovenerologie');
/**
 * Gives the doctor's notifications that link to the fees page, or undefined when the profile has
 * no list of notifications. Callers that expect none have to allow for that.
 */
const feeNotices = ({ data }: LocalPlatform, doctor = dermatologist) =>
  data.users.get(doctor)!.notifications?.notifications?.filter(({ link }) => link?.includes('doctor-fees'));

test('a double click approves a withdrawal only once', async ({ page, platform, signIn }) => {
  await signIn('admin');
  // Searching by id narrows the list to this doctor, so the buttons can be looked up on the whole
  // page instead of in a row.
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${dermatologist}`);
  await page.getByRole('button', { name: '904 lei NET (1,005 lei BRUT)' }).click();
  const dialog = page.getByRole('dialog', { name: 'Aprobă transferul onorariilor' });
  await expect(dialog.getByLabel('Entitate Juridică')).toHaveValue('Persoană fizică');
  // The button writes the gross amount with a separator, "1,005", and the field in the dialog
  // without one.
  await expect(dialog.getByLabel('Suma')).toHaveValue('904 lei NET (1005 lei BRUT)');
  await expect(dialog.getByText('Detalii facturare')).toBeHidden();
  // Both clicks may arrive before the first response. The second must not send another approval or
  // another notification, which the single notice at the end confirms.
  await dialog.getByRole('button', { name: 'Aprobă' }).dblclick();
  await expect(page.getByText('Notificarea a fost trimisă')).toBeVisible();
  await expect(dialog).toBeHidden();
  await expect(page.getByRole('button', { name: 'lei NET' })).toHaveCount(0);
  expect(platform.data.users.get(dermatologist)!.doctorProfile!.feeTransfers!.at(-1)).toMatchObject({
    amount: 1005,
    committed: true,
  });
  expect(feeNotices(platform)).toHaveLength(1);
});

test('an administrator can approve several withdrawals without waiting for each response', async ({
  page,
  platform,
  signIn,
}) => {
  const names = ['Morărescu', 'Ogoranu', 'Zăvoianu'];
  const idOf = (name: string) =>
    platform.data.users.findOne(({ doctorProfile }) => doctorProfile?.lastName === name)!._id;
  // Copies the withdrawal to three more doctors. `activeContractDocument` is a key into
  // `documents`, so the two have to be copied together, otherwise the key could point to a
  // contract that the doctor doesn't have.
  const { activeContractDocument, documents, feeTransfers } =
    platform.data.users.get(dermatologist)!.doctorProfile!;
  names.forEach((name) =>
    changeDoctor(platform, { activeContractDocument, documents, feeTransfers }, idOf(name)),
  );
  // Holds the responses, so that the first two approvals are still open in the page when the third
  // dialog is filled in.
  const responses = await holdBack(page, 'commitDoctorTransfer');
  await signIn('admin');
  await page.goto('/control-panel/users?role=doctor&activated=true');
  const message = page.getByRole('dialog').getByLabel('Mesaj notificare');
  for (const name of names) {
    await rowOf(page, name).getByRole('button', { name: 'lei NET' }).click();
    await message.fill(`Pentru ${name}`);
    // The third withdrawal is left unapproved with its dialog open and its message typed. The
    // other two dialogs are closed while their approvals are still waiting.
    if (name === names[2]) break;
    await clickInDialog(page, 'Aprobă');
    await clickInDialog(page, 'Anulează');
  }
  for (const name of names.slice(0, 2)) {
    // Releases one doctor's response at a time. The message shown must be the one typed for that
    // doctor, although a dialog for somebody else is open by now.
    await responses.release('commitDoctorTransfer', idOf(name));
    await expect(page.getByText(`Pentru ${name}`, { exact: true })).toBeVisible();
  }
  // The late responses must not close this dialog or empty its field.
  await expect(message).toHaveValue('Pentru Zăvoianu');
  const isApproved = (name: string) =>
    !!platform.data.users.get(idOf(name))!.doctorProfile!.feeTransfers!.at(-1)!.committed;
  expect(names.map(isApproved)).toEqual([true, true, false]);
  // The third doctor has no notice about fees, so the optional chaining gives undefined for that
  // entry.
  expect(names.map((name) => feeNotices(platform, idOf(name))?.[0]?.description)).toEqual([
    'Pentru Morărescu',
    'Pentru Ogoranu',
    undefined,
  ]);
});

test('a failed approval of a withdrawal doesn’t notify the doctor', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await refuseCalls(page, 'commitDoctorTransfer');
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${dermatologist}`);
  await page.getByRole('button', { name: '904 lei NET (1,005 lei BRUT)' }).click();
  const dialog = page.getByRole('dialog', { name: 'Aprobă transferul onorariilor' });
  await dialog.getByRole('button', { name: 'Aprobă' }).click();
  // The error has to appear first. Only then does the missing notice show that a failed approval
  // sends none. The dialog stays open with it.
  await expect(page.getByText('Tudor Izvoreanu: Eroare la aprobare!')).toBeVisible();
  await expect(dialog).toBeVisible();
  expect(feeNotices(platform) ?? []).toHaveLength(0);
});

test('if a doctor can’t be notified of an approved withdrawal, the administrator’s message stays on screen', async ({
  page,
  platform,
  signIn,
}) => {
  const { activeContractDocument, documents, feeTransfers } =
    platform.data.users.get(dermatologist)!.doctorProfile!;
  // Without an id this changes the default doctor of `changeDoctor`, the second one in the loop
  // below, who needs a withdrawal to approve as well.
  changeDoctor(platform, { activeContractDocument, documents, feeTransfers });
  await signIn('admin');
  // The notification fails in two ways. In the first round the call is lost before it reaches the
  // server, and in the second it is refused by the method that replaces the original at the end of
  // round one.
  await loseResponse(page, 'sendPlatformNotification', { isReceived: false });
  await page.goto('/control-panel/users?role=doctor&activated=true');
  const messages = page.locator('.toasts .message', { hasText: 'Transfer aprobat. Trimite-i mesajul:' });
  for (const [index, name] of ['Izvoreanu', 'Pădureanu'].entries()) {
    await rowOf(page, name).getByRole('button', { name: 'lei NET' }).click();
    await page.getByRole('dialog').getByLabel('Mesaj notificare').fill(`Pentru ${name}`);
    await clickInDialog(page, 'Aprobă');
    // The client first looks for the lost notification.
    await expect(messages).toHaveCount(index + 1, { timeout: 30_000 });
    platform.methods['sendPlatformNotification'] = () => Promise.reject(notAllowed());
  }
  // Given a list, `toContainText` compares the messages one by one and in order. Both must still
  // be there, each with the text and the name of its own doctor.
  await expect(messages).toContainText(['Pentru Izvoreanu', 'Pentru Pădureanu']);
  await expect(messages).toContainText(['Tudor Izvoreanu: ', 'Ana Pădureanu: ']);
  // The withdrawals themselves were approved, so the page must not claim that nothing was sent.
  await expect(page.getByText('nu s-a trimis nimic')).toHaveCount(0);
});

test('an administrator sees that the invoice for a doctor’s withdrawal was replaced', async ({
  page,
  platform,
  signIn,
}) => {
  const [transfer] = platform.data.users.get(dermatologist)!.doctorProfile!.feeTransfers!;
  // Replaces the list of transfers with the same transfer and another invoice file. Between the
  // two calls only the file's id differs, so the page has to notice the replacement by that.
  const invoice = (fileId: string) => {
    const invoiceData = { ...transfer!.invoiceData, fileId, fileType: 'image/jpeg' };
    changeDoctor(platform, { feeTransfers: [{ ...transfer, invoiceData }] }, dermatologist);
  };
  invoice('first');
  await signIn('admin');
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${dermatologist}`);
  await page.getByRole('button', { name: 'lei NET' }).click();
  const dialog = page.getByRole('dialog', { name: 'Aprobă transferul onorariilor' });
  await expect(dialog.getByRole('button', { name: 'Factura' })).toBeVisible();
  invoice('second');
  await expect(dialog.getByText('Fișierul a fost înlocuit')).toBeVisible();
  await dialog.getByRole('button', { name: 'Factura' }).click();
  // The name contains the new id, which shows that the dialog, though opened with the first file,
  // now offers the second.
  await expect(page.getByRole('link', { name: 'Descarcă imaginea' })).toHaveAttribute(
    'download',
    'factura-second.png',
  );
});

test('an open dialog can only approve the withdrawal that it was opened for', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('admin');
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${dermatologist}`);
  await page.getByRole('button', { name: 'lei NET' }).click();
  const dialog = page.getByRole('dialog', { name: 'Aprobă transferul onorariilor' });
  // Wait until the dialog has loaded the IBAN. A change made earlier would simply become part of
  // what the dialog was opened with.
  await expect(dialog.getByLabel('IBAN')).toHaveValue(/RO/);
  const [transfer] = platform.data.users.get(dermatologist)!.doctorProfile!.feeTransfers!;
  const approve = dialog.getByRole('button', { name: 'Aprobă' });
  const { documents, activeContractDocument } = platform.data.users.get(dermatologist)!.doctorProfile!;
  const IBANUpdatedAt = new Date();
  const contract = {
    ...documents![activeContractDocument!],
    IBAN: 'RO00BANK0000000000000000',
    IBANUpdatedAt,
  };
  // The notice about a changed IBAN needs an earlier payment.
  const paid = { ...transfer, committed: true, committedDate: new Date(0) };
  // Builds a new object in which only the active contract is replaced. `documents` itself stays as
  // it was and is used below to put the old IBAN back.
  const changed = { ...documents, [activeContractDocument!]: contract };
  // The earlier payment is dated 1970, before `IBANUpdatedAt`, so the IBAN has changed since the
  // last payment. The open withdrawal stays last in the list.
  changeDoctor(platform, { documents: changed, feeTransfers: [paid, transfer] }, dermatologist);
  await expect(dialog.getByText('Solicitarea sau IBAN-ul s-a schimbat între timp.')).toBeInViewport();
  await expect(approve).toBeDisabled();
  await expect(dialog.getByLabel('IBAN')).toHaveAccessibleDescription(/^IBAN-ul a fost actualizat/);
  // With the old IBAN back, the button works again: the dialog compares the current data with what
  // it was opened for and isn't blocked for good.
  changeDoctor(platform, { documents }, dermatologist);
  await expect(approve).toBeEnabled();
  const approved = { ...transfer, committed: true };
  // Now the same withdrawal has been approved elsewhere, which gives a different message from a
  // changed request.
  changeDoctor(platform, { feeTransfers: [approved] }, dermatologist);
  await expect(dialog.getByText('Transferul a fost deja aprobat.')).toBeInViewport();
  await expect(approve).toBeDisabled();

  // A new request with its own date and amount takes the last place. The dialog still belongs to
  // the old one, so it stays blocked until it is closed and opened again from the button for the
  // new amount.
  const next = { ...transfer, date: new Date(), amount: 250 };
  changeDoctor(platform, { feeTransfers: [approved, next] }, dermatologist);
  await expect(dialog.getByText('Solicitarea sau IBAN-ul s-a schimbat între timp.')).toBeInViewport();
  await expect(approve).toBeDisabled();
  await page.keyboard.press('Escape');
  // The button shows the net amount: 225 is 90% of the gross 250, as 904 is of 1005 when 904.5 is
  // rounded down.
  await page.getByRole('button', { name: '225 lei NET' }).click();
  await expect(approve).toBeEnabled();
});

test('impersonating a patient in a tab doesn’t affect other tabs', async ({ context, page, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/users');
  await rowOf(page, 'Ion Rusu').getByRole('button', { name: 'Impersonate user' }).click();
  await page.getByRole('button', { name: 'Autentifică-te' }).click();
  await expect(page).toHaveURL('/profile/overview');
  await expect(page.getByText('Ion Rusu').first()).toBeVisible();
  await page.reload();
  await expect(page.getByText('Ion Rusu').first()).toBeVisible();
  // A page from the same context shares cookies and local storage with the first tab. The
  // administrator's list must still open here, so the impersonation can't be kept in anything that
  // the tabs share.
  const other = await context.newPage();
  await other.goto('/control-panel/users');
  await expect(rowOf(other, 'Ion Rusu')).toBeVisible();

  const stop = page.getByRole('button', { name: 'Oprește impersonarea' });
  // Going back in the history is the first way to end the impersonation. The loop below covers the
  // button for it and the normal logout.
  await page.goBack();
  await expect(page.getByText('Impersonarea a fost oprită cu succes')).toBeVisible();
  for (const end of [stop, page.getByRole('button', { name: 'Logout' })]) {
    await page.goto('/control-panel/users');
    await rowOf(page, 'Ion Rusu').getByRole('button', { name: 'Impersonate user' }).click();
    await page.getByRole('button', { name: 'Autentifică-te' }).click();
    // Logging out as the impersonated patient must lead back to the control panel and leave the
    // administrator signed in, in this tab and in the other. The next round and the reload of
    // `other` depend on it.
    await end.click();
    await expect(page).toHaveURL(/control-panel/);
    await expect(stop).toBeHidden();
    await other.reload();
    await expect(rowOf(other, 'Ion Rusu')).toBeVisible();
  }
});

test('the dialog for impersonating a user can’t be closed during the login', async ({ page, signIn }) => {
  let delay = 0;
  // Takes a function, so the delay can change during the test: none while signing in and loading
  // the list, then three seconds for the login in the dialog.
  await slowDown(page, () => delay);
  await signIn('admin');
  await page.goto('/control-panel/users');
  await rowOf(page, 'Ion Rusu').getByRole('button', { name: 'Impersonate user' }).click();
  const dialog = page.getByRole('dialog');
  delay = 3000;
  await clickInDialog(page, 'Autentifică-te');
  await expect(dialog.getByRole('button', { name: 'Anulează' })).toBeDisabled();
  // After several Escapes without a click, browsers may close a dialog without asking the page.
  for (let times = 0; times < 4; times++) await page.keyboard.press('Escape');
  // Still open after four presses of Escape. It closes only once the delayed login has led to the
  // profile page.
  await expect(dialog).toBeVisible();
  await expect(page).toHaveURL('/profile/overview');
  await expect(dialog).toBeHidden();
});

test('an answer stays unread when an administrator impersonates the patient', async ({ page, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/users');
  await rowOf(page, 'Maria Popa').getByRole('button', { name: 'Impersonate user' }).click();
  await page.getByRole('button', { name: 'Autentifică-te' }).click();
  await page.getByRole('link', { name: 'Conversații' }).click();
  const unread = page.getByText('Răspuns necitit');
  await expect(unread).toBeVisible();
  await page.getByText('Pot lua ceva pentru arsuri?').click();
  // Wait until the answer and its question about satisfaction are on screen. Going back earlier
  // would leave the answer unread simply because it hadn't been shown.
  await expect(page.getByText('Ești mulțumit(ă) de răspuns?')).toBeVisible();
  await page.getByRole('link', { name: 'Conversații' }).click();
  await expect(unread).toBeVisible();
});

test('extra features activated for a patient appear in the list of users', async ({ page, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/users');
  const row = rowOf(page, 'Ion Rusu');
  await row.getByRole('button', { name: 'Funcție ambasador INACTIVĂ' }).click();
  await page.getByRole('button', { name: 'Activează' }).click();
  await expect(page.getByText('Funcția ambasador este ACITVĂ!')).toBeVisible();
  await page.getByRole('button', { name: 'Anulează' }).click();
  // Names match by substring, but "INACTIVĂ" can't pass for "ACTIVĂ" here because the word before
  // it is part of the name. The label in the row must therefore really have changed, without a
  // reload.
  await expect(row.getByRole('button', { name: 'Funcție ambasador ACTIVĂ' })).toBeVisible();

  await row.getByRole('button', { name: 'Funcție prioritate gratuită INACTIVĂ' }).click();
  // A leap day makes a shifted date easy to see: the page has to show exactly 29.02.2040, not the
  // day before or after.
  await page.getByRole('dialog').getByLabel('Data de expirare').fill('2040-02-29');
  await page.getByRole('button', { name: 'Activează' }).click();
  await expect(page.getByText('până la 29.02.2040')).toBeVisible();
  await page.getByRole('button', { name: 'Dezctivează' }).click();
  await expect(page.getByRole('button', { name: 'Activează' })).toBeEnabled();
});

test('an administrator’s task to check a doctor’s documents links to the doctor’s entry in the list of users', async ({
  page,
  platform,
  signIn,
}) => {
  // An uploaded identity card on a profile that isn't verified is what puts this doctor on the
  // list of documents to check.
  changeDoctor(
    platform,
    { verified: undefined, documents: { identityCard: { fileId: 'new' } } },
    dermatologist,
  );
  await signIn('admin');
  await page.goto('/control-panel/tasks?type=documents');
  await rowOf(page, 'Izvoreanu').getByRole('link').click();
  await expect(page).toHaveURL(/users/);
  await expect(rowOf(page, 'Izvoreanu')).toBeVisible();
});

test('the details of a user without an e-mail address show the Facebook login', async ({
  page,
  platform,
  signIn,
}) => {
  // This user has neither a name nor an e-mail address, so the list is searched by id and the
  // button is found by the beginning of its label.
  const { _id } = platform.data.users.insert({ roles: ['patient'], services: { facebook: {} } });
  await signIn('admin');
  await page.goto(`/control-panel/users?search=${_id}`);
  await page.getByRole('button', { name: /^Vezi detalii/ }).click();
  await expect(page.getByRole('dialog').getByRole('img', { name: 'Facebook' })).toBeVisible();
});

test('a deleted user disappears from the list of users', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/users');
  const row = rowOf(page, 'Călin Marin');
  await row.getByRole('button', { name: 'Șterge utilizatorul Călin Marin' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Șterge' }).click();
  await expect(row).toHaveCount(0);
  // The record itself must be gone from the store, not just its row from the list.
  expect(
    platform.data.users.findOne(({ patientProfile }) => patientProfile?.lastName === 'Marin'),
  ).toBeUndefined();
});

test('arrow keys move the focus between the labels in a user’s row', async ({ page, signIn }) => {
  await signIn('admin');
  await page.goto('/control-panel/users');
  const labels = rowOf(page, 'Maria Popa').getByRole('toolbar', { name: 'Detalii' });
  await labels.getByRole('img').first().focus();
  await page.keyboard.press('ArrowRight');
  await expect(labels.getByRole('img', { name: 'Surse user' })).toBeFocused();
  await page.keyboard.press('End');
  await expect(labels.getByRole('button', { name: 'Funcție caractere' })).toBeFocused();
  // The labels share one stop in the tab order: arrow keys and End move among them, while Tab
  // leaves the whole toolbar instead of going to the next label.
  await page.keyboard.press('Tab');
  await expect(labels.locator(':focus')).toHaveCount(0);
});

test('administrators can change their own name', async ({ page, platform, signIn }) => {
  const { _id, adminProfile } = userOf(platform, 'admin');
  // Removes just the first name, so the form opens with that field marked as invalid. The last
  // name is kept by the spread, and the final check makes sure that saving the form doesn't lose
  // it.
  platform.data.users.update(_id, { adminProfile: { ...adminProfile, firstName: undefined } });
  await signIn('admin');
  await page.goto('/profile/edit-admin');
  await expect(page.getByLabel('Prenume')).toHaveAttribute('aria-invalid', 'true');
  await page.getByLabel('Prenume').fill('Ilona');
  await page.getByRole('button', { name: 'Salvează' }).click();
  await expect(page).toHaveURL('/profile/overview');
  expect(userOf(platform, 'admin').adminProfile).toMatchObject({ firstName: 'Ilona', lastName: 'Lazăr' });
});

test('the text of a note stays in its dialog when saving fails', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await refuseCalls(page, 'updateUserNotes');
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${dermatologist}`);
  await page.getByRole('button', { name: 'Editează notă' }).click();
  const dialog = page.getByRole('dialog', { name: 'Adaugă o notă pentru doctor' });
  await dialog.getByRole('textbox').fill('Revine luni.');
  await dialog.getByRole('button', { name: 'Salvează' }).click();
  // Wait for the error before looking at the field. The text has to remain so that the
  // administrator can try again, and the store must not contain it.
  await expect(page.getByText('Nota nu a putut fi salvată.')).toBeVisible();
  await expect(dialog.getByRole('textbox')).toHaveValue('Revine luni.');
  expect(platform.data.users.get(dermatologist)!.doctorProfile!.onboarding!.note).not.toBe('Revine luni.');
});

test('an administrator can open a user’s questions from the list of users', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id: maria } = userOf(platform, 'patient');
  await signIn('admin');
  await page.goto('/control-panel/users');
  await rowOf(page, 'Maria Popa').getByRole('link', { name: 'View all user questions' }).click();
  // The question mark is escaped because in a pattern it would make the letter before it optional
  // instead of matching the start of the query.
  await expect(page).toHaveURL(new RegExp(`/control-panel/questions\\?search=${maria}&assigned=all`));
  await expect(rowOf(page, 'Maria Popa').first()).toBeVisible();
});

test('"Începe" opens the chat that the user has started meanwhile', async ({ page, platform, signIn }) => {
  const { _id } = userOf(platform, 'doctor');
  await signIn('admin');
  // Recording starts before the dialog is used, so the empty list at the end proves that the page
  // asked for no second chat.
  const started = callsOf(page, 'createChatByAdmin');
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${_id}`);
  const row = rowOf(page, 'Ana Pădureanu');
  await row.getByRole('button', { name: 'Începe o conversație' }).click();
  const chat = { ownerId: _id, ownerName: 'Ana Pădureanu', ownerClosed: false, messages: [] };
  const chatId = platform.data.chats.insert({ ...chat, closed: false, createdAt: new Date() })._id;
  // An open modal dialog hides the rest of the page from lookups by role, hence `includeHidden`.
  // The row must know about the new chat before "Începe" is clicked, otherwise the page would have
  // reason to create another one.
  await expect(row.getByRole('button', { name: 'Deschide conversația', includeHidden: true })).toHaveCount(1);
  await clickInDialog(page, 'Începe');
  await expect(page).toHaveURL(new RegExp(`/support-chat/${chatId}\\?`));
  expect(started).toEqual([]);
});
