/*
 * Checks the settings of a doctor's virtual practice and the page for sharing its link. The tests
 * fill in the form in the browser, but read and change the doctor's record directly in the
 * platform's data, which also lets them act as a second device while the form is open. A
 * successful save leads to the profile overview, so tests wait for that address before they look
 * at the stored practice. Helpers that refuse, delay or hold back server calls are set up before
 * the action they should affect.
 */
import type { VirtualPracticeSettings } from '../model/records/doctor-profile';
import type { LocalPlatform } from '../platform/platform';
import {
  button,
  callsOf,
  changeDoctor,
  delayCalls,
  describePatient,
  openDialog,
  expect,
  holdBack,
  holdBackOwnRecord,
  loseResponse,
  clickInDialog,
  refuseCalls,
  test,
  userOf,
} from './fixtures';

/**
 * Looks the doctor up at every call, so call it again after a save instead of reusing an earlier
 * result.
 */
const practiceOf = (platform: LocalPlatform) => userOf(platform, 'doctor').doctorProfile!.virtualPractice!;

/**
 * Merges only the top level: a nested value such as remoteConsultation or discountCodes replaces
 * the stored one completely, so callers must spread what they want to keep. A key given as
 * undefined overwrites the stored value.
 */
const changePractice = (platform: LocalPlatform, changes: Partial<VirtualPracticeSettings>) =>
  changeDoctor(platform, { virtualPractice: { ...practiceOf(platform), ...changes } });

const SETTINGS = '/profile/doctor-virtual-practice-settings';

test('a practice page shows the prices that its doctor set', async ({ browser, page, platform, signIn }) => {
  await signIn('doctor');
  await page.goto(SETTINGS);
  const save = page.getByRole('button', { name: 'Salvează' });
  // The trailing space is deliberate. The visitor later opens the address without it, so it must
  // be removed before saving.
  await page.getByLabel('Numele din link').fill('dr-ana.2 ');
  await page.getByLabel('Prima întrebare').fill('25 RON');
  // The cells' texts follow each other without spaces. The three amounts add up to the price: 17.5
  // + 3.99 + 3.51 = 25.
  await expect(page.getByRole('row', { name: 'Prima întrebare' })).toContainText('17.5 lei3.99 lei3.51 lei');
  await page.getByRole('switch', { name: 'Vrei să primești cereri de consultații video?' }).uncheck();
  await expect(page.getByRole('row', { name: 'Consultație video' })).toHaveCount(0);

  await page.getByRole('button', { name: 'Adaugă cod discount' }).click();
  // The doctor already has three codes, so the new row is the fourth.
  const row = page.getByRole('group', { name: 'Codul de discount 4' });
  // The empty row blocks saving until it has both a discount and a code.
  await expect(save).toBeDisabled();
  await row.getByLabel('Discount', { exact: true }).selectOption('60%');
  await row.getByLabel('Cod discount', { exact: true }).fill('Vara ');
  await page
    .getByRole('group', { name: 'Codul de discount 2' })
    .getByRole('button', { name: 'Șterge cod discount' })
    .click();
  const [first, second, third] = practiceOf(platform).discountCodes!;
  // Acts as another device while the form has unsaved edits. It changes prices that the page
  // didn't touch, uses two codes, one of them just removed in the form, and adds two codes, one of
  // which the doctor has also typed.
  changePractice(platform, {
    followupPrice: 17,
    remoteConsultation: {
      ...practiceOf(platform).remoteConsultation,
      phoneCall: { enabled: true, price: 90, duration: 25 },
    },
    discountCodes: [
      ...practiceOf(platform).discountCodes!.map((code) =>
        [first, second].includes(code)
          ? { ...code, usages: [...code.usages!, { usedAt: new Date() }] }
          : code,
      ),
      { code: 'TOAMNA', discount: 0.2, active: true, usages: [] },
      { code: 'VARA', discount: 1, active: true, usages: [] },
    ],
  });
  const used = page.getByRole('group', { name: 'Codul de discount 1' });
  // Two usages show that the other device's change has reached the form. Saving earlier would not
  // test the merge.
  await expect(used.locator('.label')).toHaveText('2');
  await used.getByLabel('Cod discount', { exact: true }).fill('inima');
  await save.click();
  await expect(page).toHaveURL('/profile/overview');

  const { discountCodes, followupPrice, remoteConsultation } = practiceOf(platform);
  expect(followupPrice).toBe(17);
  // The saved list combines both sides. INIMA keeps the usage added meanwhile, CONTROL survives
  // its removal with its one usage, and TOAMNA comes from the other device. VARA exists once, with
  // the page's 60% instead of the other device's 100%.
  expect(discountCodes!.map(({ code, discount, usages }) => [code, discount, usages!.length])).toEqual([
    ['INIMA', 0.2, 2],
    ['CONTROL', 1, 1],
    [third!.code, 0.4, 1],
    ['TOAMNA', 0.2, 0],
    ['VARA', 0.6, 0],
  ]);
  // A removed code that has been used stays in the list but no longer works.
  expect(discountCodes![1]!.active).toBe(false);
  // Switching video calls off keeps their price and duration, so they are still there when the
  // doctor switches them on again.
  expect(remoteConsultation!.videoCall).toEqual({ enabled: false, price: 120, duration: 20 });

  // A page made from the browser gets a context of its own, so the visitor shares no login with
  // the doctor. It also needs the base URL again.
  const visitor = await browser.newPage({ baseURL: platform.rootUrl });
  await visitor.goto('/dr/dr-ana.2');
  await visitor.getByRole('button', { name: 'Cum funcționează' }).click();
  const prices = visitor.getByRole('dialog', { name: 'Cum funcționează?' });
  await expect(prices).toContainText('25 lei');
  await expect(prices).toContainText('Consultație telefonică (25 minute)');
  await expect(prices).not.toContainText('video');
  await visitor.close();

  const patient = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn('patient', patient);
  await patient.goto('/dr/dr-ana.2');
  await patient.getByRole('button', { name: 'Scrie întrebare', exact: true }).click();
  await describePatient(patient, 'Palpitații');
  const wizard = openDialog(patient);
  await wizard.getByLabel('Explică problema în detaliu').fill('De două luni am palpitații după efort.');
  await clickInDialog(patient, 'Continuă');
  await expect(wizard.locator('price-breakdown')).toContainText('Preț total 25 lei');
  // Typed in lower case although VARA is stored. With 60% off, 25 lei become 25 × 0.4 = 10 lei.
  await wizard.getByLabel('Ai un cod promoțional?').fill('vara');
  await clickInDialog(patient, 'Aplică');
  await expect(wizard.locator('price-breakdown')).toContainText('Preț total 10 lei');
  await clickInDialog(patient, 'Plătește');
  await patient.getByRole('button', { name: 'Aprobă plata', exact: true }).click();
  await patient.waitForURL(/\/conversations\//);
  expect(platform.data.questions.findOne(({ title }) => title === 'Palpitații')!.type!.price).toBe(10);
  // VARA is the last code, and its usages go from none to one with this payment.
  expect(practiceOf(platform).discountCodes!.at(-1)!.usages).toHaveLength(1);
  await patient.close();
});

test('an invalid discount code shows its errors although the doctor’s record arrives late', async ({
  page,
  platform,
  signIn,
}) => {
  // Wrong in two ways, a hyphen in the code and a missing discount, which gives the two invalid
  // fields expected below.
  changePractice(platform, { discountCodes: [{ code: 'PROMO-10', discount: undefined!, active: true }] });
  await signIn('doctor');
  const sendRest = await holdBackOwnRecord(page);
  await page.goto(SETTINGS);
  // Makes sure that the form is already displayed without the doctor's record. Only then does the
  // rest arrive, so the errors must appear in a form that was built before its data.
  await expect(page.getByRole('heading', { name: 'Coduri de discount' })).toBeAttached();
  await sendRest();
  const code = page.getByRole('group', { name: 'Codul de discount 1' });
  await expect(code.locator('[aria-invalid=true]')).toHaveCount(2);
});

test('a practice page’s settings are saved only if they are valid', async ({ page, platform, signIn }) => {
  const { _id } = userOf(platform, 'doctor');
  // Any other doctor will do; this one gets the username that must later be refused.
  const other = platform.data.users.findOne((user) => user._id !== _id && !!user.doctorProfile)!;
  changeDoctor(platform, { virtualPractice: { username: 'taken' } }, other._id);
  // Read before the next change clears it, because the test types it back in.
  const { description } = practiceOf(platform);
  const discountCodes = [{ code: 'PROMO-10', discount: undefined!, active: true }];
  changePractice(platform, { description: undefined, discountCodes });
  await signIn('doctor');
  await page.goto(SETTINGS);
  const save = page.getByRole('button', { name: 'Salvează' });
  const greeting = page.getByLabel('Mesaj de întâmpinare').and(page.locator('textarea'));
  // Stored values that are invalid are marked at once, before the doctor touches the field.
  await expect(greeting).toHaveAttribute('aria-invalid', 'true');
  await greeting.fill(description!);
  const oldCode = page.getByRole('group', { name: 'Codul de discount 1' });
  await expect(oldCode.locator('[aria-invalid=true]')).toHaveCount(2);
  await oldCode.getByLabel('Discount', { exact: true }).selectOption('20%');
  await oldCode.getByLabel('Cod discount', { exact: true }).fill('PROMO10');
  await expect(save).toBeEnabled();
  await page.getByRole('button', { name: 'Adaugă cod discount' }).click();
  await expect(save).toBeDisabled();
  const newCode = page.getByRole('group', { name: 'Codul de discount 2' });
  // Unlike the stored code above, a new row shows no errors before it is filled in, although it
  // already blocks saving.
  await expect(newCode.locator('[aria-invalid=true]')).toHaveCount(0);
  await newCode.getByLabel('Discount', { exact: true }).selectOption('60%');
  // Differs from the first code only in case, and still counts as a duplicate.
  await newCode.getByLabel('Cod discount', { exact: true }).fill('promo10');
  await expect(newCode).toContainText('Codul există deja');
  await expect(save).toBeDisabled();
  await newCode.getByRole('button').click();
  await expect(save).toBeEnabled();

  const name = page.getByLabel('Numele din link');
  // Breaks two rules at once, a capital letter and fewer than three characters, so both messages
  // must appear together.
  await name.fill('A');
  await name.blur();
  await expect(page.getByText('Trebuie să conțină doar litere mici, numere, sau punct')).toBeVisible();
  await expect(page.getByText('Trebuie să conțină minim 3 caractere')).toBeVisible();
  await name.fill('taken');
  await expect(page.getByText('Acest nume de utilizator este folosit deja de alt doctor')).toBeVisible();
  await expect(save).toBeDisabled();
  const warning = page.getByText('După salvare, linkul /dr/ana.padureanu nu va mai funcționa');
  await expect(warning).toBeVisible();
  // The doctor's own current name isn't reported as taken, and as the link stays the same, the
  // warning disappears.
  await name.fill('ana.padureanu');
  await expect(save).toBeEnabled();
  await expect(warning).toHaveCount(0);

  const length = page.getByLabel('Durată consultație telefonică');
  // Tries both sides of the upper limit, a value that is too low and an empty field, which is
  // allowed. The refused 61 comes last because the step after the loop needs it.
  for (const [typed, isAccepted] of [
    ['4', false],
    ['', true],
    ['60', true],
    ['61', false],
  ] as const) {
    await length.fill(typed);
    await expect(save).toBeEnabled({ enabled: isAccepted });
  }
  // The field still holds 61, but a duration no longer matters once phone consultations are
  // switched off.
  await page.getByRole('switch', { name: 'Vrei să primești cereri de consultații telefonice?' }).uncheck();
  await expect(save).toBeEnabled();
  await expect(page.locator('.way-back')).not.toHaveAttribute('href');
});

test('a practice’s username is saved only if the server confirms that it is free', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = userOf(platform, 'doctor');
  const other = platform.data.users.findOne((user) => user._id !== _id && !!user.doctorProfile)!;
  await signIn('doctor');
  const saved = callsOf(page, 'updateDoctorProfile');
  await page.goto(SETTINGS);
  const save = page.getByRole('button', { name: 'Salvează' });
  // Nobody has this name yet. It is given to another doctor only after the page has found it free.
  await page.getByLabel('Numele din link').fill('taken');
  // The button is disabled while the server is asked and enabled after its answer, so the order of
  // these two checks matters.
  await expect(save).toBeDisabled();
  await expect(save).toBeEnabled();
  const parts = [page.getByText('După salvare, linkul /dr/ana.padureanu'), page.locator('.foot-bar')];
  const [warning, bar] = await Promise.all(parts.map((part) => part.boundingBox()));
  // The warning's lower edge must not lie below the top of the bar, or the bar would cover it.
  expect(warning!.y + warning!.height).toBeLessThanOrEqual(bar!.y);
  // The name is taken between the check and the click, so the earlier answer is out of date and
  // saving has to find that out.
  changeDoctor(platform, { virtualPractice: { username: 'taken' } }, other._id);
  await save.click();
  const refusal = 'Acest nume de utilizator este folosit deja de alt doctor';
  await expect(page.locator('.toasts').getByText(refusal)).toBeVisible();
  await expect(page.locator('form-field').getByText(refusal)).toBeVisible();
  await expect(save).toBeDisabled();

  // Now the question itself fails. An unanswered check must not count as a free name.
  await refuseCalls(page, 'virtualPracticeUsernameExists');
  await page.goto(SETTINGS);
  await page.getByLabel('Numele din link').fill('taken');
  await save.click();
  await expect(page.getByText('Nu s-au putut salva modificările')).toBeVisible();
  // Covers both attempts: neither the taken name nor the unconfirmed one led to a call that saves
  // the profile.
  expect(saved).toEqual([]);
  // The check is still being refused, so this save succeeds only because the doctor's current name
  // needs no confirmation.
  await page.getByLabel('Numele din link').fill('ana.padureanu');
  await save.click();
  await expect(page).toHaveURL('/profile/overview');
});

test('a new discount code is saved exactly once when the response is lost', async ({
  page,
  platform,
  signIn,
}) => {
  // The server does its work but the page doesn't learn of it, so a repeated save must not add the
  // code again.
  await loseResponse(page, 'updateDoctorProfile');
  await signIn('doctor');
  await page.goto(SETTINGS);
  await page.getByRole('button', { name: 'Adaugă cod discount' }).click();
  const row = page.getByRole('group', { name: 'Codul de discount 4' });
  await row.getByLabel('Discount', { exact: true }).selectOption('60%');
  await row.getByLabel('Cod discount', { exact: true }).fill('Vara');
  await page.getByRole('button', { name: 'Salvează' }).click();
  await expect(page).toHaveURL('/profile/overview');
  // Exactly one entry rules out both a lost code and a doubled one.
  expect(practiceOf(platform).discountCodes!.filter(({ code }) => code === 'VARA')).toHaveLength(1);
});

test('a click on "Salvează" doesn’t change a switch hidden behind the button', async ({ page, signIn }) => {
  await signIn('doctor');
  await page.goto(SETTINGS);
  const save = page.getByRole('button', { name: 'Salvează' });
  await expect(save).toBeEnabled();
  const { y } = (await save.boundingBox())!;
  const isActive = page.getByRole('group', { name: 'Codul de discount 1' }).getByRole('switch');
  // Scrolls by the distance between the switch and the button: with the switch at 900 and the
  // button at 600, the page moves by 300 and both are at the same height.
  await isActive.evaluate((field, bar) => scrollBy(0, field.getBoundingClientRect().top - bar), y);
  const hidden = (await isActive.boundingBox())!;
  // Confirms that the page could scroll far enough. Otherwise the click would land elsewhere and
  // prove nothing.
  expect(Math.abs(hidden.y - y)).toBeLessThan(2);
  // Clicks at bare coordinates, which hits whatever is on top. A locator's click would first check
  // that the switch itself receives it.
  await page.mouse.click(hidden.x + hidden.width / 2, hidden.y + hidden.height / 2);
  await expect(page).toHaveURL('/profile/overview');
});

test('settings of a practice page aren’t lost when saving fails', async ({ page, platform, signIn }) => {
  await refuseCalls(page, 'updateDoctorProfile');
  await signIn('doctor');
  await page.goto(SETTINGS);
  const greeting = page.getByLabel('Mesaj de întâmpinare').and(page.locator('textarea'));
  await greeting.fill('Bun venit!');
  const { _id, notifications } = userOf(platform, 'doctor');
  // The number in the menu is a visible sign that changes from the server reach the page while the
  // greeting is being edited.
  platform.data.users.update(_id, { notifications: { ...notifications, unAcknowledgedNotifications: 7 } });
  changePractice(platform, { description: 'Scris pe alt dispozitiv' });
  await expect(page.locator('main-menu')).toContainText('7');
  await expect(greeting).toHaveValue('Bun venit!');

  await page.getByRole('button', { name: 'Salvează' }).click();
  await expect(page.getByText('Nu s-au putut salva modificările')).toBeVisible();
  // Neither the other device's text nor the failed save may replace what the doctor typed.
  await expect(greeting).toHaveValue('Bun venit!');
  await expect(page.getByRole('button', { name: 'Salvează' })).toBeEnabled();
  await page.getByRole('button', { name: 'Anulează' }).click();
  await expect(page).toHaveURL('/profile/overview');
});

test('the practice settings report changes from another device, but not the page’s own save', async ({
  page,
  platform,
  signIn,
}) => {
  const held = await holdBack(page, 'updateDoctorProfile');
  await signIn('doctor');
  await page.goto(SETTINGS);
  await page.getByLabel('Prima întrebare').fill('150');
  await page.getByRole('button', { name: 'Salvează' }).click();
  // The platform has stored the price, but the page is still waiting for the response that is held
  // back.
  await expect.poll(() => practiceOf(platform).basePrice).toBe(150);
  const { _id, notifications } = userOf(platform, 'doctor');
  // Sends the doctor's record to the page again, now with the page's own new price. Once the menu
  // shows 7, the page has seen it and must not take it for a foreign change.
  platform.data.users.update(_id, { notifications: { ...notifications, unAcknowledgedNotifications: 7 } });
  await expect(page.locator('main-menu')).toContainText('7');
  const notice = page.getByText('Setările s-au schimbat între timp pe alt dispozitiv.');
  await expect(notice).toHaveCount(0);
  await held.release('updateDoctorProfile');
  await expect(page).toHaveURL('/profile/overview');

  await page.goto(SETTINGS);
  await page.getByLabel('Prima întrebare').fill('160');
  // Changes a field that the doctor didn't edit, which must be reported all the same.
  changePractice(platform, { followupPrice: 17 });
  await expect(notice).toBeVisible();
});

test('a doctor who stays on the practice settings after saving can edit them again', async ({
  page,
  platform,
  signIn,
}) => {
  const release = delayCalls(platform, 'updateDoctorProfile');
  const { basePrice } = practiceOf(platform);
  await signIn('doctor');
  await page.goto('/profile/overview');
  // Arrives through a link in the app, so that going back stays within the app and its question
  // about leaving can appear.
  await page.locator(`main a[href="${SETTINGS}"]`).last().click();
  const price = page.getByLabel('Prima întrebare');
  await price.fill('150');
  await button(page, 'Adaugă cod discount').click();
  const row = page.getByRole('group', { name: 'Codul de discount 4' });
  await row.getByLabel('Discount', { exact: true }).selectOption('60%');
  const code = row.getByLabel('Cod discount', { exact: true });
  await code.fill('Vara');
  await button(page, 'Salvează').click();
  await page.goBack();
  const stay = button(openDialog(page), 'Rămâi pe pagină');
  await expect(stay).toBeVisible();
  // Released only after the dialog is visible, so the save finishes while the doctor is still
  // deciding.
  release();
  // The capital letters show that the form has taken over the saved version of the code.
  await expect(code).toHaveValue('VARA');
  await stay.click();
  await expect(page.getByText('Setările s-au schimbat între timp pe alt dispozitiv.')).toHaveCount(0);

  // Back to the price from before the first save. The form must compare it with the saved 150;
  // measured against the original value, it would look unchanged and not be stored.
  await price.fill(`${basePrice}`);
  await code.fill('IARNA');
  // The new edits aren't saved, so leaving must raise the question again. The locator finds the
  // new dialog because it is evaluated at each use.
  await page.goBack();
  await stay.click();
  await button(page, 'Salvează').click();
  await expect(page).toHaveURL('/profile/overview');
  expect(practiceOf(platform).basePrice).toBe(basePrice);
  // After the three original codes there is one entry: renaming VARA to IARNA changed the saved
  // code and didn't add a second one.
  expect(practiceOf(platform).discountCodes!.slice(3)).toMatchObject([{ code: 'IARNA', discount: 0.6 }]);
});

test('the practice settings show hints about video meetings only to doctors who offer them', async ({
  page,
  platform,
  signIn,
}) => {
  // This is the practice's own status, separate from the doctor's status in the cases below.
  changePractice(platform, { status: false });
  await signIn('doctor');
  await page.goto(SETTINGS);
  const price = page.getByText('la acest preț se pot rezerva și orele');
  const closed = page.getByText('Orele din pagina „Consultații video” pot fi rezervate în continuare.');
  // The hint about the price depends only on whether the doctor offers video meetings. The one
  // about hours that can still be booked also needs the green status.
  for (const [profile, hasPrice, staysOpen] of [
    [{ videoMeeting: true, status: 'green' }, true, true],
    [{ videoMeeting: true, status: 'red' }, true, false],
    [{ videoMeeting: false, status: 'green' }, false, false],
  ] as const) {
    changeDoctor(platform, profile);
    // The page stays open between the cases, so the hints must follow each change of the record. A
    // boolean becomes a count of 1 or 0.
    await expect(price).toHaveCount(Number(hasPrice));
    await expect(closed).toHaveCount(Number(staysOpen));
  }
});

test('a doctor can invite patients by SMS and by e-mail', async ({ context, page, platform, signIn }) => {
  // Without these permissions the browser may refuse to let the page write to the clipboard or the
  // test read from it.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const link = `${platform.rootUrl}dr/ana.padureanu`;
  await signIn('doctor');
  changePractice(platform, { status: false });
  await page.goto('/profile/doctor-virtual-practice-share');
  const closed = page.getByText('Cabinetul tău virtual este indisponibil momentan.');
  await expect(closed).toBeVisible();
  // Reopens the practice but removes its username, and without one there is no link to copy or
  // send.
  changePractice(platform, { status: true, username: '' });
  await expect(closed).toBeHidden();
  for (const name of ['Copiază link', 'Trimite link via SMS', 'Trimite link via e-mail'])
    await expect(page.getByRole('button', { name })).toBeDisabled();
  changePractice(platform, { username: 'ana.padureanu' });
  await page.getByRole('button', { name: 'Copiază link' }).click();
  await expect(page.getByText('Ai copiat în clipboard')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(link);
  await expect(page.getByRole('button', { name: 'Copiază cod TOAMNA40' })).toBeDisabled();

  const [phone, email] = [page.getByLabel('Telefonul pacientului'), page.getByLabel('E-mail-ul pacientului')];
  const [sms, mail] = ['SMS', 'e-mail'].map((way) => page.getByRole('button', { name: `via ${way}` }));
  await sms!.click();
  await expect(page.getByText('Numărul de telefon al utilizatorului este obligatoriu!')).toBeVisible();
  await expect(phone).toBeFocused();
  await phone.fill('0');
  await expect(page.getByText('Numărul de telefon al utilizatorului este obligatoriu!')).toBeHidden();
  // A wrong format is reported only when the doctor tries to send, not on leaving the field. In
  // the second round, the new text must first make the earlier message disappear.
  for (const wrong of ['0722 123', '0040 722 123 456']) {
    await phone.fill(wrong);
    await phone.blur();
    const refusal = page.getByText('Numărul de telefon nu are un format valid!');
    await expect(refusal).toBeHidden();
    await sms!.click();
    await expect(refusal).toBeVisible();
    await expect(phone).toHaveValue(wrong);
  }
  // An unfinished e-mail address must not prevent sending the SMS, because each button checks only
  // its own field.
  await email.fill('ioana@exam');
  await phone.fill('0722 123 456');
  await sms!.click();
  await expect(page.getByText('Mesajul a fost trimis via SMS!')).toBeVisible();
  // Only the field that was used is emptied; the e-mail address stays for the next step.
  await expect(phone).toHaveValue('');
  await expect(email).toHaveValue('ioana@exam');
  await email.fill('ioana@example.org');
  await mail!.click();
  await expect(page.getByText('Mesajul a fost trimis via e-mail!')).toBeVisible();

  // The outbox lists the newest message first, so the e-mail comes before the SMS that was sent
  // earlier.
  const [invitationByMail, invitationBySms] = platform.services.outbox.messages;
  expect(invitationBySms).toMatchObject({ channel: 'sms', to: '0722 123 456', link });
  expect(invitationByMail).toMatchObject({ channel: 'email', to: 'ioana@example.org', link });
  expect(invitationBySms!.text.split('\n')).toEqual([
    'Ai primit o invitație către cabinetul virtual de la Dr. Ana Pădureanu.',
    `Pentru a putea începe conversația, intră pe acest link: ${link}`,
    'O zi frumoasă,',
    'Kelvora',
  ]);

  await refuseCalls(page, 'sendVirtualPracticeLinkViaSms');
  await page.reload();
  await phone.fill('0722 123 456');
  await sms!.click();
  await expect(page.getByText('Mesajul nu a fost trimis via SMS!')).toBeVisible();
  // After a failure the number stays in the field, so that the doctor can try again without
  // retyping it.
  await expect(phone).toHaveValue('0722 123 456');
});
