/*
 * Drives the pages where doctors pick the medical tests they interpret and administrators set up
 * those tests, then compares what the browser shows with the records the platform holds. The two
 * lookup helpers read the platform's data directly and afresh on each call, so a test can look
 * before and after a step. Where a record may change later than the page does, the test polls;
 * elsewhere it first waits for a visible result and then reads once. Several tests refuse, slow or
 * hold calls, or change records behind the page's back, and this has to be arranged before the
 * click it should affect.
 */
import { doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  clickInDialog,
  delayCalls,
  prepareOffline,
  expect,
  refuseCalls,
  screens,
  slowDown,
  test,
  userOf,
} from './fixtures';
import { inputMethods } from './input-methods';

/**
 * The exclamation mark only silences the type checker: a name that isn't in the data gives
 * undefined, and the test then stops at the first property it reads.
 */
const testNamed = ({ data }: LocalPlatform, name: string) =>
  data.medicalTests.findOne((found) => found.name?.ro === name)!;

/**
 * A doctor's offer stores the id of the medical test, not its name, so the name is first turned
 * into an id. The result is undefined when the doctor has no such offer, which is how a deletion
 * is checked below.
 */
const offerOf = (platform: LocalPlatform, name: string) =>
  userOf(platform, 'doctor').doctorProfile!.medicalTests!.find(
    ({ medicalTestTypeId }) => medicalTestTypeId === testNamed(platform, name)._id,
  );

// Each input method gets its own test, but only the button presses differ. Choosing in the select
// and typing into the combobox go through Playwright's own calls in each of them.
for (const [hand, { press }] of Object.entries(inputMethods)) {
  test(`doctors can choose by ${hand} which kinds of medical tests they interpret`, async ({
    page,
    platform,
    signIn,
  }) => {
    const { _id, subtypes, interpretation } = testNamed(platform, 'RMN');
    // The names rely on the order of the demo data: the first two subtypes must be the ones that
    // the typed texts below select.
    const [brain, neck] = subtypes!;
    await signIn('doctor');
    await page.goto('/profile/edit-medical-tests');
    await press(page.getByRole('button', { name: 'Adaugă analiză' }));
    const kind = page.getByLabel('Tipul investigației medicale');
    await expect(kind).toBeFocused();
    const save = page.getByRole('button', { name: 'Salvează' });
    await expect(save).toBeDisabled();
    await kind.selectOption('RMN');
    // The first of these buttons fills in the kinds of interpretation. The subtypes are left
    // alone, which is why the saved offer holds all interpretation ids but a single subtype.
    await press(page.getByRole('button', { name: 'Selectează tot' }).first());
    const parts = page.getByRole('combobox', { name: 'Specificul investigației' });
    // These letters also occur in "cervicală", the subtype added later, yet Enter must add just
    // the first subtype.
    await parts.fill('cer');
    await parts.press('Enter');
    await parts.press('Escape');
    await press(save);

    const card = page.locator('offered-test-card', { hasText: 'RMN' });
    await expect(card).toContainText('Raport medical - 30 lei');
    // Focus goes back to the button that opened the form, so someone using the keyboard can carry
    // on from there.
    await expect(page.getByRole('button', { name: 'Adaugă analiză' })).toBeFocused();
    // This comparison isn't retried. It can follow directly because the card with the new offer
    // has already been awaited.
    expect(offerOf(platform, 'RMN')).toEqual({
      medicalTestTypeId: _id,
      variant: '',
      interpretationTypeIds: interpretation!.map((type) => type._id),
      medicalTestSubtypeIds: [brain!._id],
    });

    await press(card.getByRole('button', { name: 'Editează' }));
    // When an existing offer is edited, its kind is fixed and only the choices within it can
    // change.
    await expect(kind).toBeDisabled();
    await parts.fill('cervicală');
    await parts.press('Enter');
    await parts.press('Escape');
    await press(save);
    await expect(card).toContainText('Coloană cervicală');
    // The order counts in this comparison: the new subtype is appended and the earlier one is
    // kept.
    expect(offerOf(platform, 'RMN')!.medicalTestSubtypeIds).toEqual([brain!._id, neck!._id]);

    await press(card.getByRole('button', { name: 'Șterge' }));
    await press(page.getByRole('dialog').getByRole('button', { name: 'Da' }));
    await expect(card).toBeHidden();
    expect(offerOf(platform, 'RMN')).toBeUndefined();
  });
}

test('a doctor’s form for medical tests stays open when saving fails', async ({ page, platform, signIn }) => {
  await refuseCalls(page, 'editMedicalTest');
  await signIn('doctor');
  const before = offerOf(platform, 'Ecografie');
  await page.goto('/profile/edit-medical-tests');
  await page.getByRole('button', { name: 'Editează Ecografie' }).click();
  await expect(page.locator('offered-test-form')).toContainText('Imagistică - 65 lei');
  // The last of these buttons empties the subtypes, so that the one typed next is clearly a new,
  // unsaved choice.
  await page.getByRole('button', { name: 'Șterge tot' }).last().click();
  const parts = page.getByRole('combobox', { name: 'Specificul investigației' });
  await parts.fill('cardiacă');
  await parts.press('Enter');
  await parts.press('Escape');
  await page.getByRole('button', { name: 'Salvează' }).click();
  await expect(page.getByText('Analiza medicală nu a putut fi salvată')).toBeVisible();
  // The unsaved choice must survive the refusal, so the doctor can try again without entering it
  // anew, while the stored offer stays as it was.
  await expect(page.locator('offered-test-form')).toContainText('Cardiacă');
  expect(offerOf(platform, 'Ecografie')).toEqual(before);
});

// The administrator builds a test from nothing while a doctor's page stays open beside it. The
// doctor's fee for a medical report shows which price list applies: 3 lei in the default variant,
// 40 lei once she is moved to the second variant, and 3 lei again after she is removed from it.
for (const [device, viewport] of Object.entries(screens)) {
  test(`on a ${device}-sized screen, an administrator can set the fees of a medical test`, async ({
    browser,
    page,
    platform,
    signIn,
  }) => {
    await page.setViewportSize(viewport);
    await signIn('admin');
    await page.goto('/control-panel/medical-tests');
    await page.getByRole('switch', { name: 'Edit mode' }).check();
    await page.getByLabel('Tip analiză în română').fill('EEG');
    await page.getByLabel('Medical test in English').fill('EEG');
    await page.getByRole('button', { name: 'Adaugă analiză' }).click();
    const row = page.getByRole('row', { name: 'EEG' });
    const button = (name: string) => row.getByRole('button', { name });
    // Waiting for the button to vanish makes sure that the row has left its editing state before
    // the next step looks for buttons in it.
    const save = async () => {
      await row.getByRole('button', { name: 'Salvează' }).click();
      await expect(button('Salvează')).toBeHidden();
    };
    // The last button belongs to the variant added most recently, or to the default one while
    // there is no other. The same helper therefore fills both, depending on when it is called.
    const addKind = async (kind: string, price: string, fee: string) => {
      await button('Adaugă tip de interpretare').last().click();
      await row.getByLabel('Tip interpretare').selectOption(kind);
      await row.getByLabel('Preț interpretare').fill(`${price} RON`);
      await row.getByLabel('Onorariu doctor').fill(fee);
      await save();
    };
    await button('Adaugă subtip').click();
    await row.getByLabel('Subtip în română').fill('De somn');
    await row.getByLabel('Subtype in English').fill('Sleep');
    await save();
    await expect(button('Adaugă subtip')).toBeFocused();
    // A test without any kind of interpretation can't be chosen by doctors. The notice goes away
    // with the first kind that is added.
    await expect(row).toContainText('analiza nu poate fi aleasă');
    await addKind('Raport medical', '39,9', '3');
    await expect(row).not.toContainText('analiza nu poate fi aleasă');
    // The price was typed with a decimal comma and a currency, and is shown with a point. The
    // amount in euros follows from 5 lei to the euro: 39.9 / 5 = 7.98.
    await expect(row).toContainText('Preț: 39.9 lei (€7.98)');
    await addKind('Imagistică', '50', '20');
    // Both kinds are now in use, so there is nothing left to add here. The button comes back with
    // the new variant, which starts without kinds.
    await expect(button('Adaugă tip de interpretare')).toHaveCount(0);
    await button('Adaugă variație analiză').click();
    await row.getByLabel('Nume variație EEG').fill('Neurologi');
    await save();
    await addKind('Raport medical', '100', '40');
    await expect(row.getByText('2. Neurologi')).toBeVisible();

    // A page made by the browser itself gets its own context with separate storage, so the doctor
    // and the administrator can be signed in at the same time.
    const doctorsPage = await browser.newPage({ baseURL: platform.rootUrl, viewport });
    await signIn('doctor', doctorsPage);
    await doctorsPage.goto('/profile/edit-medical-tests');
    await doctorsPage.getByRole('button', { name: 'Adaugă analiză' }).click();
    await doctorsPage.getByLabel('Tipul investigației medicale').selectOption('EEG');
    // The call to all() returns the fields present at that moment and doesn't wait for others.
    for (const field of await doctorsPage.locator('choices-field').all()) {
      await field.getByRole('button', { name: 'Selectează tot' }).click();
    }
    await doctorsPage.getByRole('button', { name: 'Salvează' }).click();
    const card = doctorsPage.locator('offered-test-card', { hasText: 'EEG' });
    // Doctors see their fee of 20 lei, not the 50 lei set as the price.
    await expect(card).toContainText('Imagistică - 20 lei');

    const doctors = row.getByRole('combobox', { name: 'Alege un doctor' });
    const chooseAna = async () => {
      await doctors.fill('pădureanu');
      await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
    };
    const dialog = page.getByRole('dialog');
    // The dialog must be gone before the next step, or a later check could read the text of the
    // old one.
    const confirm = async () => {
      await dialog.getByRole('button', { name: 'Confirmă' }).click();
      await expect(dialog).toBeHidden();
    };
    await chooseAna();
    // The dialog lists prices, not fees. Confirming costs the doctor one kind of interpretation,
    // because the new variant offers only the medical report; the warning goes with that, and the
    // removal further down shows none.
    await expect(dialog).toContainText('Varianta default: Raport medical - 39.9 lei, Imagistică - 50 lei');
    await expect(dialog.locator('.warning')).toBeVisible();
    await confirm();
    await expect(row.getByRole('listitem')).toContainText(['De somn', 'Ana Pădureanu']);
    await expect(card).toContainText('Raport medical - 40 lei');
    await expect(card).not.toContainText('Imagistică');

    // Choosing the same doctor twice changes nothing: the dialog names the variant she is already
    // in and is closed with Ok.
    await chooseAna();
    await expect(dialog).toContainText('este deja ales în varianta Neurologi!');
    await dialog.getByRole('button', { name: 'Ok' }).click();

    await button('Șterge doctor').click();
    await expect(dialog.locator('.warning')).toHaveCount(0);
    await confirm();
    // Removal puts the doctor back on the default variant and its fee of 3 lei. The kind she lost
    // by the move isn't restored, so her offer holds just the first default interpretation.
    await expect(card).toContainText('Raport medical - 3 lei');
    // Given an array, toHaveText also checks the number of items: the subtype is the only one
    // left, and the doctor's entry is gone.
    await expect(row.getByRole('listitem')).toHaveText([/De somn/]);
    const [own, variant] = [testNamed(platform, 'EEG'), testNamed(platform, 'EEG').variants![0]!];
    expect(variant.doctorsList).toEqual([]);
    expect(offerOf(platform, 'EEG')).toMatchObject({
      variant: '',
      interpretationTypeIds: [own.interpretation![0]!._id],
    });
  });
}

test('a doctor still offers a medical test after being added to one of its variants by mistake and quickly removed', async ({
  page,
  platform,
  signIn,
}) => {
  let delay = 0;
  // The delay is read through a function at the time of use, so the preparations run at full speed
  // and only the steps after the later assignment are slowed.
  await slowDown(page, () => delay);
  const ilinca = doctorId('Medicină internă');
  const offers = () => platform.data.users.get(ilinca)!.doctorProfile!.medicalTests;
  const before = offers();
  await signIn('admin');
  await page.goto('/control-panel/medical-tests');
  await page.getByRole('switch', { name: 'Edit mode' }).check();
  const row = page.getByRole('row', { name: 'Ecografie' });
  await row.getByRole('combobox', { name: 'Alege un doctor' }).fill('brădescu');
  await page.getByRole('option', { name: /Ilinca Brădescu/ }).click();
  // Raised before the first confirmation, so the removal is requested while the addition may still
  // be on its way. Both the doctor's offers and the variant's list must end up as if neither had
  // happened.
  delay = 1500;
  await clickInDialog(page, 'Confirmă');
  // The name is part of the pattern because the variant lists another doctor too, with a similar
  // button.
  await row.getByRole('button', { name: /^Șterge doctor .*Brădescu/ }).click();
  await clickInDialog(page, 'Confirmă');
  await expect.poll(offers).toEqual(before);
  await expect.poll(() => testNamed(platform, 'Ecografie').variants![0]!.doctorsList).not.toContain(ilinca);
});

test('a doctor who has just been removed from one variant of a medical test can be added to another', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id, variants } = testNamed(platform, 'Ecografie');
  const [variant] = variants!;
  // The second variant is a copy with its own id and no doctors, so the same doctor can be offered
  // by both.
  const other = { ...variant!, _id: 'other', name: 'Alți medici', doctorsList: [] };
  platform.data.medicalTests.update(_id, { variants: [variant!, other] });
  await signIn('admin');
  await page.goto('/control-panel/medical-tests');
  await page.getByRole('switch', { name: 'Edit mode' }).check();
  const row = page.getByRole('row', { name: 'Ecografie' });
  await row.getByRole('button', { name: 'Șterge doctor' }).click();
  // Calls are held from here until release(), so the doctor is picked for the second variant while
  // her removal from the first isn't stored yet. The page must already treat her as free.
  const release = delayCalls(platform, 'setDoctorsOnMedicalTestVariant');
  await clickInDialog(page, 'Confirmă');
  await row.getByRole('combobox', { name: 'Alege un doctor' }).last().fill('pădureanu');
  await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
  release();
  await clickInDialog(page, 'Confirmă');
  const doctors = () => testNamed(platform, 'Ecografie').variants!.map(({ doctorsList }) => doctorsList);
  // The whole list has moved: the first variant is empty and the second holds the doctor that the
  // first one had.
  await expect.poll(doctors).toEqual([[], variant!.doctorsList]);
});

test('an administrator’s failed save leaves a medical test unchanged', async ({ page, platform, signIn }) => {
  await refuseCalls(page, 'addMedicalTestSubtype', 'setDoctorsOnMedicalTestVariant');
  await signIn('admin');
  await page.goto('/control-panel/medical-tests');
  await page.getByRole('switch', { name: 'Edit mode' }).check();
  const row = page.getByRole('row', { name: 'Ecografie' });
  const refusal = page.getByText('Numele nu a putut fi salvat');
  await row.getByRole('button', { name: 'Adaugă subtip' }).click();
  await row.getByLabel('Subtip în română').fill('Renală');
  await row.getByLabel('Subtype in English').fill('Renal');
  await row.getByRole('button', { name: 'Salvează' }).click();
  await expect(refusal).toBeVisible();
  // The typed name stays in the field after the refusal, so it can be saved again.
  await expect(row.getByLabel('Subtip în română')).toHaveValue('Renală');
  await expect(refusal).toBeHidden();

  const before = testNamed(platform, 'Ecografie');
  await row.getByRole('button', { name: 'Anulează' }).click();
  await row.getByRole('combobox', { name: 'Alege un doctor' }).fill('ghindaru');
  await page.getByRole('option', { name: /Emil Ghindaru/ }).click();
  await expect(page.getByText('Lista doctorilor nu a putut fi schimbată')).toBeVisible();
  // One removal button means one doctor in the list: the doctor whose addition was refused isn't
  // shown as added.
  await expect(row.getByRole('button', { name: 'Șterge doctor' })).toHaveCount(1);
  expect(testNamed(platform, 'Ecografie')).toEqual(before);
});

test('adding a doctor to a medical test doesn’t remove the doctors who are offline', async ({
  page,
  platform,
  signIn,
}) => {
  // The demo data marks a doctor who is offline with the status "red".
  const offline = platform.data.users.findOne(({ doctorProfile }) => doctorProfile?.status === 'red')!;
  const { _id, variants } = testNamed(platform, 'Ecografie');
  const [variant] = variants!;
  // The offline doctor is put first, so the final comparison shows that the save keeps both the
  // doctor and the order, and appends the new one at the end.
  const doctorsList = [offline._id, ...variant!.doctorsList!];
  platform.data.medicalTests.update(_id, { variants: [{ ...variant!, doctorsList }] });
  await signIn('admin');
  await page.goto('/control-panel/medical-tests');
  await page.getByRole('switch', { name: 'Edit mode' }).check();
  const row = page.getByRole('row', { name: 'Ecografie' });
  await row.getByRole('combobox', { name: 'Alege un doctor' }).fill('ghindaru');
  await page.getByRole('option', { name: /Emil Ghindaru/ }).click();
  const emil = platform.data.users.findOne(({ doctorProfile }) => doctorProfile?.lastName === 'Ghindaru')!;
  await expect
    .poll(() => testNamed(platform, 'Ecografie').variants![0]!.doctorsList)
    .toEqual([...doctorsList, emil._id]);
});

test('an offline edit of a medical test doesn’t undo newer changes on the server', async ({
  page,
  platform,
  signIn,
}) => {
  const whileOffline = await prepareOffline(page);
  await signIn('admin');
  await page.goto('/control-panel/medical-tests');
  await page.getByRole('switch', { name: 'Edit mode' }).check();
  const row = page.getByRole('row', { name: 'Ecografie' });
  await row.getByRole('combobox', { name: 'Alege un doctor' }).fill('ghindaru');
  const option = page.getByRole('option', { name: /Emil Ghindaru/ });
  // The option has to be on the page before the connection goes, since the click on it happens
  // offline.
  await expect(option).toBeVisible();

  const { _id, variants } = testNamed(platform, 'Ecografie');
  const [variant] = variants!;
  const added = platform.data.users.findOne(({ doctorProfile }) => doctorProfile?.status === 'red')!;
  const doctorsList = [...variant!.doctorsList!, added._id];
  // Two edits diverge here. The page adds one doctor and shows the change at once, while the
  // platform's list gains another doctor that the page can't have heard of.
  await whileOffline(async () => {
    await option.click();
    await expect(row.getByRole('listitem').filter({ hasText: 'Emil Ghindaru' })).toBeVisible();
    platform.data.medicalTests.update(_id, { variants: [{ ...variant!, doctorsList }] });
  });

  const emil = platform.data.users.findOne(({ doctorProfile }) => doctorProfile?.lastName === 'Ghindaru')!;
  // The edit made offline must be applied to the newer list. With a stored list of [A], a server
  // change to [A, B] and an offline addition of C, the result is [A, B, C]; sending the page's own
  // list would give [A, C] and lose B.
  await expect
    .poll(() => testNamed(platform, 'Ecografie').variants![0]!.doctorsList)
    .toEqual([...doctorsList, emil._id]);
});
