/*
 * These tests work the dialog in which an administrator edits a doctor's documents, contract,
 * settings and prices. They open a tab with `openSettings`, use its controls, and compare the
 * messages on the page with the profile stored in `platform`. Many of them let a second party
 * interfere: the record changes meanwhile, the connection drops, or the server delays or refuses a
 * call. The helpers that watch or intercept calls have to be set up before `openSettings` loads
 * the page.
 */
import type { Locator, Page } from '@playwright/test';
import type { DoctorProfile } from '../model/records/doctor-profile';
import { cardiologist, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  callsOf,
  changeDoctor,
  clickInDialog,
  delayCalls,
  prepareOffline,
  expect,
  holdBack,
  nextFrame,
  openDialog,
  pdfWith,
  refuseCalls,
  screens,
  test,
} from './fixtures';

const internist = doctorId('Medicină internă');
/**
 * Reads the stored profile at the time of the call. Tests wrap it in a function such as `stored`
 * to see later changes when they poll.
 */
const profileOf = ({ data }: LocalPlatform, doctor: string): DoctorProfile =>
  data.users.get(doctor)!.doctorProfile!;
/**
 * Builds a file in memory in the form that `setInputFiles` accepts. The text makes the upload
 * recognizable in the stored bytes.
 */
const pdf = (text: string) => ({
  name: 'act.pdf',
  mimeType: 'application/pdf',
  buffer: pdfWith(text),
});

/**
 * Searching by the doctor's id narrows the table to one row, so the settings button in
 * `openSettingsTab` is unambiguous.
 */
async function openSettings(page: Page, doctor: string, tab: string): Promise<Locator> {
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${doctor}`);
  return openSettingsTab(page, tab);
}
/**
 * Expects the list to show a single doctor and the dialog to be closed. The returned locator is
 * resolved at each use, so an older `dialog` variable still works after the dialog has been
 * reopened.
 */
async function openSettingsTab(page: Page, tab: string): Promise<Locator> {
  await page.getByRole('button', { name: 'Doctor profile settings' }).click();
  const dialog = page.getByRole('dialog', { name: 'Setări profil doctor' });
  await dialog.getByRole('button', { name: tab, exact: true }).click();
  return dialog;
}
/**
 * Finds the component by the accessible name of its switch, but clicks the label. The inner
 * locator is built from the page because `has` matches it relative to the outer element.
 */
const clickSwitch = (dialog: Locator, name: string) =>
  dialog
    .locator('stored-switch')
    .filter({ has: dialog.page().getByRole('switch', { name, exact: true }) })
    .locator('label')
    .click();
const documentIn = (dialog: Locator, name: string) =>
  dialog.locator('doctor-document').filter({ has: dialog.page().getByRole('heading', { name }) });

test('an administrator can upload and verify a doctor’s document', async ({ page, platform, signIn }) => {
  await page.setViewportSize(screens.phone);
  await signIn('admin');
  // Collects the calls that the page sends, which allows the test to prove below that an invalid
  // date wasn't sent at all.
  const sentDates = callsOf(page, 'updateDocumentExpiryDate');
  const dialog = await openSettings(page, internist, 'Documente');
  const card = documentIn(dialog, 'Carte de identitate');
  // The bytes are those of a PDF and only the declared type differs, so the refusal is based on
  // that type.
  await card.locator('input[type=file]').setInputFiles({ ...pdf(''), mimeType: 'image/gif' });
  await expect(page.getByText('Ați atașat un fișier de tipul GIF')).toBeVisible();
  await card.locator('input[type=file]').setInputFiles(pdf('buletin'));
  await expect(page.getByText('Document urcat cu succes!')).toBeVisible();
  const stored = () => profileOf(platform, internist).documents?.identityCard;
  // The path contains the doctor's id and the new file's id, so this also checks that the upload
  // was filed under the right doctor.
  const file = platform.services.files.get(`doctors/${internist}/documents/${stored()!.fileId}`);
  expect(file?.bytes.toString()).toContain('buletin');

  await card.getByRole('button', { name: 'Vezi' }).click();
  const viewer = page.getByRole('dialog', { name: 'Carte de identitate' });
  await expect(viewer).toBeVisible();
  // Closes the viewer, which lies above the settings. The settings dialog must still be open
  // afterwards.
  await viewer.locator('modal-actions').getByRole('button').click();
  await expect(dialog).toBeVisible();

  const lacksDate = card.getByText('Introduceti o data de expirare');
  await expect(lacksDate).toBeVisible();
  // Writes December 31, which exists in every year, and then leaves the last field with Tab. The
  // loop further down skips the Tab to test saving on closing.
  const write = async (year: number) => {
    await card.getByLabel('Ziua').fill('31');
    await card.getByLabel('Luna').fill('12');
    await card.getByLabel('Anul').fill(String(year));
    await card.getByLabel('Anul').press('Tab');
  };
  const year = new Date().getFullYear();
  // A date in the past shows a message and sends no call, as the empty `sentDates` confirms.
  await write(year - 1);
  await expect(card.getByText('trebuie sa fie mai mare de 7 zile')).toBeVisible();
  expect(sentDates).toEqual([]);
  await write(year + 1);
  await expect(lacksDate).toBeHidden();
  // The date is stored as midnight at an offset of two hours from UTC, which is 22:00 UTC on the
  // day before.
  await expect.poll(() => stored()?.expiryDate).toEqual(new Date(`${year + 1}-12-31T00:00+02:00`));

  // A complete date is saved when the dialog closes, and an incomplete one would be lost.
  for (const [day, leave] of [
    ['30', () => page.keyboard.press('Escape')],
    ['29', () => dialog.getByRole('button', { name: 'Închide' }).first().click()],
    ['28', () => page.mouse.click(2, 2)],
  ] as const) {
    // Each round uses a different day, so the stored date can only come from that round's way of
    // closing.
    await card.getByLabel('Ziua').fill(day);
    await card.getByLabel('Luna').fill('');
    // Gives the page a frame to take in the new values before the dialog is asked to close.
    await nextFrame(page);
    // With the month empty the date is incomplete, so the dialog asks instead of closing. The same
    // action succeeds below, once the month is filled in.
    await leave();
    await clickInDialog(page, 'Înapoi la text');
    await card.getByLabel('Luna').fill('12');
    await nextFrame(page);
    await leave();
    await expect(openDialog(page)).toHaveCount(0);
    await expect.poll(() => stored()?.expiryDate).toEqual(new Date(`${year + 1}-12-${day}T00:00+02:00`));
    await openSettingsTab(page, 'Documente');
  }
  // The method is replaced to make saving fail and put back afterwards, because the rest of the
  // test needs the real one.
  const save = platform.methods['updateDocumentExpiryDate']!;
  platform.methods['updateDocumentExpiryDate'] = () => Promise.reject(new Error());
  await write(year + 2);
  await expect(page.getByText('Data expirării nu a putut fi salvată.')).toBeVisible();
  await page.keyboard.press('Escape');
  await clickInDialog(page, 'Înapoi la text');
  platform.methods['updateDocumentExpiryDate'] = save;
  await card.getByLabel('Anul').focus();
  // The date that couldn't be saved still counts as unsaved, so closing asks again. This time the
  // change is given up.
  await page.keyboard.press('Escape');
  await clickInDialog(page, 'Renunță');
  await expect(openDialog(page)).toHaveCount(0);
  await openSettingsTab(page, 'Documente');
  // The reopened dialog shows the last date that was stored, not the year that failed to save.
  await expect(card.getByLabel('Anul')).toHaveValue(`${year + 1}`);

  await clickSwitch(dialog, 'Carte de identitate: verificat');
  await expect(page.getByText('Documentul a fost marcat: VERIFICAT')).toBeVisible();
  await expect(page.getByText('Eveniment reminder creat!')).toBeVisible();
  expect(stored()?.verified).toBe(true);

  // A verification applies to one file only: uploading another gives the document a new id and
  // takes the mark away.
  const verified = stored()!.fileId;
  await card.locator('input[type=file]').setInputFiles(pdf('altul'));
  await expect.poll(() => stored()?.fileId).not.toBe(verified);
  expect(stored()?.verified).toBe(false);
});

test('clicking the switch of a verified document twice leaves the document verified', async ({
  page,
  platform,
  signIn,
}) => {
  const toggles = callsOf(page, 'toggleDocumentVerified');
  // The calls wait until `release`, so the second click happens while the first is still
  // unanswered.
  const release = delayCalls(platform, 'toggleDocumentVerified');
  await signIn('admin');
  const dialog = await openSettings(page, cardiologist, 'Documente');
  await clickSwitch(dialog, 'Carte de identitate: verificat');
  await clickSwitch(dialog, 'Carte de identitate: verificat');
  release();
  await expect.poll(() => toggles.length).toBe(2);
  // The document starts out verified, so two toggles lead from true through false back to true. If
  // the second click were dropped, it would end as false.
  await expect.poll(() => profileOf(platform, cardiologist).documents!.identityCard!.verified).toBe(true);
});

test('an administrator can’t approve a doctor’s document if the file was replaced after the administrator viewed it', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('admin');
  const { files } = platform.services;
  const stored = () => profileOf(platform, cardiologist).documents!.identityCard!;
  // Acts as the doctor who uploads a new file: the bytes are stored first, then the profile points
  // to them with `verified` reset. The other documents are copied because `documents` is replaced
  // as a whole.
  const replace = (fileId: string) => {
    files.put(`doctors/${cardiologist}/documents/${fileId}`, { type: 'application/pdf', bytes: pdfWith('') });
    const { documents } = profileOf(platform, cardiologist);
    const identityCard = { type: 'application/pdf', fileId, verified: false };
    changeDoctor(platform, { documents: { ...documents, identityCard } }, cardiologist);
  };
  let overtakes = false;
  // Puts the test between the page and the server. With a handler for the page's messages, they
  // are no longer forwarded by themselves, so each has to be passed on with `server.send`.
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      if (overtakes && String(text).includes('toggleDocumentVerified')) {
        // Resetting the flag limits the interference to one call. The file is replaced before the
        // message is forwarded, so the server already has `third` when it handles a click that was
        // meant for `second`.
        overtakes = false;
        replace('third');
      }
      server.send(text);
    });
  });
  replace('first');
  const dialog = await openSettings(page, cardiologist, 'Documente');
  const card = documentIn(dialog, 'Carte de identitate');
  // Opens the viewer and closes it again, which makes the current file the one the administrator
  // has seen.
  const look = async () => {
    await card.getByRole('button', { name: 'Vezi' }).click();
    await page.locator('file-dialog modal-actions:visible').getByRole('button').click();
  };
  await look();
  await card.getByRole('button', { name: 'Șterge' }).click();
  // The file changes while the confirmation is open, so the deletion would hit a file that the
  // administrator hasn't seen.
  replace('second');
  await page
    .getByRole('dialog', { name: 'Ești sigur că vrei să ștergi documentul?' })
    .getByRole('button', { name: 'Șterge' })
    .click();
  await expect(page.getByText('Documentul nu a putut fi șters. Fișierul a fost')).toBeVisible();
  // The file seen last is still `first`, so the switch is refused as well, and the stored document
  // stays unverified.
  await clickSwitch(dialog, 'Carte de identitate: verificat');
  await expect(page.getByText('„Carte de identitate: verificat”. Fișierul a fost')).toBeVisible();
  expect(stored()).toMatchObject({ fileId: 'second', verified: false });

  await look();
  await expect(card.getByText('Fișierul a fost înlocuit')).toBeHidden();
  // Until the click, the page believes that the viewed file is current. This covers the case in
  // which only the server can notice the replacement.
  overtakes = true;
  await clickSwitch(dialog, 'Carte de identitate: verificat');
  await expect(card.getByText('Fișierul a fost înlocuit')).toBeVisible();
  await expect.poll(() => stored()).toMatchObject({ fileId: 'third', verified: false });

  await look();
  // After the third file has been viewed the same click succeeds, so a refusal doesn't block the
  // document for good.
  await clickSwitch(dialog, 'Carte de identitate: verificat');
  await expect(page.getByText('Documentul a fost marcat: VERIFICAT')).toBeVisible();
  expect(stored()).toMatchObject({ fileId: 'third', verified: true });
});

test('if an administrator opens another doctor’s settings while a document uploads, the document is saved for the first doctor', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('admin');
  // Pause reading the chosen file until the event `read-on`.
  await page.addInitScript(() => {
    // The original function is kept and later called with the same reader and file. The upload
    // therefore hangs between choosing the file and sending it.
    const read = FileReader.prototype.readAsDataURL;
    FileReader.prototype.readAsDataURL = function (file) {
      addEventListener('read-on', () => read.call(this, file), { once: true });
    };
  });
  const dialog = await openSettings(page, internist, 'Documente');
  await documentIn(dialog, 'Carte de identitate').locator('input[type=file]').setInputFiles(pdf('buletin'));
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
  await page.getByPlaceholder('Caută utilizator').fill('Pădureanu');
  // Waits until the first doctor's row is gone, so that the settings button belongs to the other
  // doctor.
  await expect(page.getByRole('row').filter({ hasText: 'Brădescu' })).toHaveCount(0);
  await openSettingsTab(page, 'Documente');
  await expect(dialog.getByRole('heading', { name: 'Ana Pădureanu' })).toBeVisible();
  // Remembered before the upload goes on, to show at the end that the doctor now in the dialog
  // kept the old file.
  const { fileId } = profileOf(platform, cardiologist).documents!.identityCard!;
  // The upload continues while the other doctor's settings are open. It must use the doctor for
  // whom the file was chosen.
  await page.evaluate(() => dispatchEvent(new Event('read-on')));
  await expect(page.getByText('Document urcat cu succes!')).toBeVisible();
  expect(profileOf(platform, internist).documents?.identityCard?.fileId).toBeTruthy();
  expect(profileOf(platform, cardiologist).documents!.identityCard!.fileId).toBe(fileId);
});

test('an administrator’s unsaved contract fields aren’t lost if a colleague changes others', async ({
  page,
  platform,
  signIn,
}) => {
  const change = (part: Partial<DoctorProfile>) => changeDoctor(platform, part, internist);
  change({ identityCard: { serie: 'RX', address: 'Str. Teilor 3, Iași' } });
  await signIn('admin');
  const dialog = await openSettings(page, internist, 'Contract');
  const card = dialog.locator('contract-tab > form > div').nth(1);
  await expect(card.getByText('Str. Teilor 3, Iași')).toBeVisible();
  // Typing key by key lets the field filter the input: the letter in `12A4` is dropped and `124`
  // remains.
  await card.getByLabel('CNP').pressSequentially('12A4');
  await expect(card.getByLabel('CNP')).toHaveValue('124');
  // The colleague's change has to appear in the field that wasn't edited, while the typed but
  // unsaved number stays.
  change({ identityCard: { serie: 'MX', address: 'Str. Teilor 3, Iași' } });
  await expect(card.getByLabel('Seria')).toHaveValue('MX');
  await expect(card.getByLabel('CNP')).toHaveValue('124');

  await dialog.getByRole('button', { name: 'Salvează' }).last().click();
  await expect(page.getByText('S-a actualizat contractul pentru Dr. Brădescu Ilinca')).toBeVisible();
  const stored = () => profileOf(platform, internist).identityCard;
  // An address stored as a single text is kept until somebody fills in the separate fields.
  expect(stored()).toEqual({ serie: 'MX', cnp: '124', address: 'Str. Teilor 3, Iași' });
  // Filling in a separate field replaces the old single text with an object that holds only the
  // fields filled in, here the street.
  await card.getByLabel('Strada').fill('Teilor');
  await dialog.getByRole('button', { name: 'Salvează' }).last().click();
  await expect(card.getByText('Str. Teilor 3, Iași')).toBeHidden();
  expect(stored()?.address).toEqual({ street: 'Teilor' });
});

test('saving a contract offline doesn’t undo a colleague’s changes', async ({ page, platform, signIn }) => {
  // Returns a function that runs its callback without a connection, so everything inside happens
  // before the server can receive the saved contract.
  const whileOffline = await prepareOffline(page);
  await signIn('admin');
  const dialog = await openSettings(page, internist, 'Contract');
  const company = (name: string) => dialog.getByLabel(name, { exact: true }).first();
  await company('Forma PJ').fill('SRL');
  await whileOffline(async () => {
    await dialog.getByRole('button', { name: 'Salvează' }).last().click();
    // The dialog stays open while it is saving.
    await page.keyboard.press('Escape');
    // Typed after the save was started, so it must survive in the field when the answer and the
    // colleague's change arrive.
    await company('Nume PJ').fill('Cabinetul');
    // Replaces the whole `legalPerson` with just a bank, as a colleague's saved change would look
    // on the server.
    const contract = { ...profileOf(platform, internist).contract, legalPerson: { bank: 'BT' } };
    changeDoctor(platform, { contract }, internist);
  });
  await expect(page.getByText('S-a actualizat contractul')).toBeVisible();
  // Both changes are present, so the delayed save must write only what the administrator edited
  // and leave the bank alone.
  expect(profileOf(platform, internist).contract!.legalPerson).toMatchObject({ position: 'SRL', bank: 'BT' });
  await expect(company('Banca')).toHaveValue('BT');
  await expect(company('Nume PJ')).toHaveValue('Cabinetul');
});

test('hiding a doctor shows a warning if patients can still write to the doctor', async ({
  page,
  platform,
  signIn,
}) => {
  const { virtualPractice } = profileOf(platform, internist);
  const withPractice = (status: boolean) => ({
    virtualPractice: { ...virtualPractice, enabled: true, status },
  });
  // With a red status and the practice switched off, patients can't write to the doctor, so hiding
  // the doctor needs no warning.
  changeDoctor(platform, { status: 'red', ...withPractice(false) }, internist);
  await signIn('admin');
  const dialog = await openSettings(page, internist, 'Setări');
  const warning = page.getByText('Pacienții îi pot scrie cât timp');
  // Hiding and showing the doctor leaves the setting as it was, ready for the third click below.
  // The `!!` treats a missing value as not hidden.
  for (const isHidden of [true, false]) {
    await clickSwitch(dialog, 'Ascuns din listă');
    await expect.poll(() => !!profileOf(platform, internist).hidden).toBe(isHidden);
  }
  changeDoctor(platform, withPractice(true), internist);
  // This change arrives after the responses to both clicks.
  await expect(dialog.getByRole('switch', { name: 'Status cabinet virtual' })).toBeChecked();
  // The practice's new status has been seen by now, so a warning caused by the first two clicks
  // would already be visible.
  await expect(warning).toHaveCount(0);
  await clickSwitch(dialog, 'Ascuns din listă');
  await expect(warning).toBeVisible();
});

test('a doctor’s settings return to their old values if saving fails', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await refuseCalls(page, 'updateDoctorHidden');
  const dialog = await openSettings(page, internist, 'Setări');
  const hidden = dialog.getByRole('switch', { name: 'Ascuns din listă' });
  await clickSwitch(dialog, 'Ascuns din listă');
  await expect(page.getByText('Nu s-a putut schimba „Ascuns din listă”.')).toBeVisible();
  // The refused switch must return to its stored position, or the dialog would show a setting that
  // doesn't exist.
  await expect(hidden).not.toBeChecked();

  // The number is normalized on saving: the leading `+4`, the space and the dot are removed, which
  // leaves `0712345678`.
  await dialog.getByLabel('Număr telefon').fill('+4 0712 345.678');
  await dialog.getByLabel('Număr telefon').press('Enter');
  await expect(page.getByText('S-a actualizat numărul de telefon pentru Dr. Ilinca Brădescu')).toBeVisible();
  await expect(dialog.getByLabel('Număr telefon')).toHaveValue('0712345678');

  // The phone number can be edited only while text messages are on.
  await clickSwitch(dialog, 'Notificări SMS');
  await expect(dialog.getByLabel('Număr telefon')).toBeDisabled();
  await clickSwitch(dialog, 'Notificări SMS');
  await expect(dialog.getByLabel('Număr telefon')).toBeEnabled();

  // When the doctor's record disappears, the open dialog has nothing left to edit and must close
  // by itself.
  platform.data.users.remove(internist);
  await expect(dialog).toBeHidden();
});

test('an administrator who deactivates a doctor is reminded of unanswered questions', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('admin');
  const dialog = await openSettings(page, internist, 'Setări');
  // The switch named `Profil` controls `verified`, so switching it off is what deactivates the
  // doctor.
  await clickSwitch(dialog, 'Profil');
  await expect.poll(() => profileOf(platform, internist).verified).toBe(false);
  await expect(dialog.getByRole('switch', { name: 'Profil', exact: true })).not.toBeChecked();
  await expect(page.getByText('Dacă doctorul are întrebări fără răspuns, dă-le altui doctor.')).toBeVisible();
});

test('a doctor’s phone number stays editable if the server refuses to switch off text messages', async ({
  page,
  signIn,
}) => {
  await signIn('admin');
  await refuseCalls(page, 'updateDoctorSmsNotifications');
  const dialog = await openSettings(page, internist, 'Setări');
  await clickSwitch(dialog, 'Notificări SMS');
  await expect(page.getByText('Nu s-a putut schimba „Notificări SMS”.')).toBeVisible();
  // The field is locked only when text messages are really off. After the refusal they are still
  // on, so it must not stay disabled.
  await expect(dialog.getByLabel('Număr telefon')).toBeEnabled();
});

test('an administrator can set and reset a doctor’s prices', async ({ page, platform, signIn }) => {
  // The answers to this method wait for `release`, so each save and each deletion below needs its
  // own release.
  const { release } = await holdBack(page, 'updateDoctorPriceSettings');
  await signIn('admin');
  const dialog = await openSettings(page, internist, 'Onorarii');
  const overwrite = dialog.getByText('Suprascrie tarife și onorarii');
  const save = dialog.getByRole('button', { name: 'Salvează prețuri suprascrise' });
  await overwrite.click();
  const fields = dialog.locator('price-override input[kvNumber]');
  await expect(fields).toHaveCount(8);
  // Fills the fields with 1,5 to 8,5, using a decimal comma. The distinct values reveal any mix-up
  // between fields in the stored object.
  for (const [at, field] of (await fields.all()).entries()) await field.fill(`${at + 1},5`);
  // A price of 0,5 in the first field blocks saving, although the other seven are valid.
  await fields.first().fill('0,5');
  await expect(save).toBeDisabled();
  await fields.first().fill('70');
  await save.click();
  await release('updateDoctorPriceSettings');
  await expect(page.getByText('Prețurile au fost suprascrise pentru Dr. Ilinca Brădescu')).toBeVisible();
  // The keys follow the order of the fields: the first was changed to 70, and the second holds
  // 2,5, stored as the number 2.5.
  const prices = {
    basePrice: 70,
    baseFee: 2.5,
    followupPrice: 3.5,
    followupFee: 4.5,
    videoMeetingBasePrice: 5.5,
    videoMeetingFee: 6.5,
    videoMeetingFollowupPrice: 7.5,
    videoMeetingFollowupFee: 8.5,
  };
  const stored = () => profileOf(platform, internist).priceSettings;
  expect(stored()).toEqual(prices);
  // Switching the override off deletes the stored prices right away, without the save button.
  await overwrite.click();
  // While the prices are being deleted, another click is ignored.
  await overwrite.click();
  await release('updateDoctorPriceSettings');
  await expect(page.getByText('S-au dezactivat prețuri suprascrise')).toBeVisible();
  expect(stored()).toBeUndefined();
  await expect(fields).toHaveCount(0);

  await overwrite.click();
  await expect(fields).toHaveCount(8);
  // Switched on again but not saved, the prices count as an unsaved change, so Escape asks before
  // closing.
  await page.keyboard.press('Escape');
  await clickInDialog(page, 'Înapoi la text');
  await save.click();
  await release('updateDoctorPriceSettings');
  // Nothing was typed again, so the equal result shows that the fields came back with the earlier
  // prices.
  await expect.poll(stored).toEqual(prices);
});
