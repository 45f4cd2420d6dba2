/*
 * Runs a table of editing conflicts through one shared test. In each case an administrator fills
 * in a form without saving, a colleague's change is written straight to the platform's data, and
 * the administrator then saves. The test waits for the colleague's change to reach the page before
 * it saves, since otherwise the form could not know about the conflict. Changes to different
 * values must both survive; where both touched the same value, the form usually has to show the
 * colleague's version first, and the administrator's value wins.
 */
import type { Locator, Page, WebSocket } from '@playwright/test';
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { MedicalTest } from '../model/records/medical-test';
import { homeDay } from '../model/rules/time-zones';
import { DefaultPriceSettings } from '../model/tables/prices';
import { cardiologist, demoId, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { changeDoctor, changePatient, expect, test, userOf } from './fixtures';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first();
/**
 * Takes the last match, because a newly added row is drawn below the stored ones and a dialog's
 * field may share its label with the page. `exact` keeps a label such as `Titlu` from matching
 * longer labels.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true }).last();
const internist = doctorId('Medicină internă');
const profile = ({ data }: LocalPlatform) => data.users.get(internist)!.doctorProfile!;
const change = (platform: LocalPlatform, part: Partial<DoctorProfile>) =>
  changeDoctor(platform, part, internist);
/**
 * Spreads the stored documents first, so that only the identity card is replaced. `lastDay` is an
 * ISO day such as `2040-03-15`, which `Date` reads as midnight UTC.
 */
const changeIdentityCard = (platform: LocalPlatform, lastDay: string) => {
  const identityCard = { fileId: 'card', type: 'application/pdf', expiryDate: new Date(lastDay) };
  change(platform, { documents: { ...profile(platform).documents, identityCard } });
};
/**
 * Searches by the doctor's ID, so that the first settings button belongs to `internist`, the same
 * user that `change` and `profile` work on.
 */
const openDoctorSettings = async (page: Page, tab: string) => {
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${internist}`);
  await button(page, 'Doctor profile settings').click();
  await button(page, tab).click();
};
const patientsNote = (platform: LocalPlatform) => userOf(platform, 'patient').patientProfile!.notes?.note;
const notePatient = (platform: LocalPlatform, note: string) => changePatient(platform, { notes: { note } });
const eczemaQuestion = ({ data }: LocalPlatform) => data.questions.get(demoId('eczemă'))!;
const clickQuestionAction = (page: Page, action: string) =>
  page
    .goto(`/control-panel/questions?assigned=all&answered=all&search=${demoId('eczemă')}`)
    .then(() => button(page, action).click());
/**
 * Sorts by descending creation time. The news test clicks the first `Editează` button on the page,
 * so the item chosen here has to be the one that the page lists first.
 */
const newestNews = ({ data }: LocalPlatform) =>
  data.news.find().toSorted((one, other) => other.createdAt!.getTime() - one.createdAt!.getTime())[0]!;

/**
 * Finds the test by its having variants, not by its name, because some cases rename it. The record
 * is looked up again on each call, so the callers below work with the current data and not with an
 * earlier copy.
 */
const ultrasound = ({ data }: LocalPlatform) => data.medicalTests.findOne(({ variants }) => !!variants)!;
const changeTest = (platform: LocalPlatform, part: Partial<MedicalTest>) =>
  platform.data.medicalTests.update(ultrasound(platform)._id, part);
/**
 * Edit mode has to be on before callers look for the edit buttons in the row. The returned locator
 * is resolved only when it is used, so it follows a row that is redrawn later.
 */
const catalogue = async (page: Page): Promise<Locator> => {
  await page.goto('/control-panel/medical-tests');
  await page.getByRole('switch', { name: 'Edit mode' }).check();
  return page.getByRole('row', { name: 'Ecografie' });
};
const emil = (page: Page) => page.getByRole('option', { name: /Emil Ghindaru/ });
const findEmil = async (page: Page, within: Locator) => {
  await within.getByRole('combobox', { name: 'Alege un doctor' }).fill('ghindaru');
  await expect(emil(page)).toBeVisible();
};

/**
 * `write` prepares the data and fills the form but doesn't save; `colleagueSaves` is synchronous
 * and bypasses the page. `warning` is a text that the form must show before saving and is left out
 * where no such text is expected. `save` is a button's name, or a function if another element has
 * to be clicked. `stored` reads the result back for comparison with `both`, where a plain object
 * lists only the fields that matter.
 */
const edits: {
  what: string;
  write(page: Page, platform: LocalPlatform): Promise<void>;
  colleagueSaves(platform: LocalPlatform): void;
  warning?: string;
  save: string | RegExp | ((page: Page) => Locator);
  stored(platform: LocalPlatform): unknown;
  both: unknown;
}[] = [
  {
    what: 'the note on a user',
    async write(page, platform) {
      await page.goto(`/control-panel/users?search=${userOf(platform, 'patient')._id}`);
      await button(page, /ă notă/).click();
      await page.getByRole('dialog').getByRole('textbox').fill('Sună seara');
    },
    colleagueSaves(platform) {
      notePatient(platform, 'Alergic la penicilină');
      platform.data.users.update(userOf(platform, 'patient')._id, { roles: ['patient'] });
    },
    warning: 'Alergic la penicilină',
    save: 'Salvează',
    stored: patientsNote,
    both: 'Sună seara',
  },
  {
    what: 'the note in the support console',
    async write(page) {
      await page.goto(`/control-panel/support-chat/${demoId('chat rambursare')}`);
      await button(page, 'Notă utilizator').click();
      await button(page, 'Editează nota').click();
      await page.getByRole('dialog').getByRole('textbox').fill('Sună seara');
    },
    colleagueSaves: (platform) => notePatient(platform, 'Alergic la penicilină'),
    warning: 'Alergic la penicilină',
    save: 'Salvează',
    stored: patientsNote,
    both: 'Sună seara',
  },
  {
    what: 'the note on a question',
    async write(page) {
      await clickQuestionAction(page, 'Adaugă notă');
      await page.getByRole('dialog').getByRole('textbox').fill('Sună seara');
    },
    colleagueSaves: ({ data }) =>
      data.questions.update(demoId('eczemă'), { note: { content: 'Revine luni' } }),
    warning: 'Revine luni',
    save: 'Salvează',
    stored: (platform) => eczemaQuestion(platform).note!.content,
    both: 'Sună seara',
  },
  {
    what: 'the nickname under a patient’s thank-you message',
    async write(page, platform) {
      const { _id, answers } = eczemaQuestion(platform);
      const feedback = { userFeedbackText: 'multumesc', thumbsUpOrDown: 'up' as const };
      // Leaves one answer whose feedback has neither a nickname nor an edited text. The colleague
      // then adds `Mulțumesc!` and `M. P.`, while the administrator types only `Mara`: the text
      // has to survive and the nickname has to become `Mara`.
      platform.data.questions.update(_id, { answers: [{ ...answers![0]!, feedback }] });
      await clickQuestionAction(page, 'Feedback');
      await button(page, 'Editează').click();
      await field(page, 'Nickname').fill('Mara');
    },
    colleagueSaves(platform) {
      const { _id, answers } = eczemaQuestion(platform);
      const [first, ...others] = answers!;
      const feedback = { ...first!.feedback!, enchantedFeedbackText: 'Mulțumesc!', nickname: 'M. P.' };
      platform.data.questions.update(_id, { answers: [{ ...first!, feedback }, ...others] });
    },
    warning: '„M. P.”',
    save: 'Modifică',
    stored: (platform) => eczemaQuestion(platform).answers![0]!.feedback,
    both: { enchantedFeedbackText: 'Mulțumesc!', nickname: 'Mara' },
  },
  {
    what: 'the doctors assigned to a question',
    async write(page, { data }) {
      // Starts from no assigned doctors, which makes the final count meaningful: one doctor from
      // the colleague plus the one picked in the dialog gives 2. A result of 1 would mean that one
      // list had overwritten the other.
      data.questions.update(demoId('eczemă'), { assignedDoctors: [], answers: [] });
      await clickQuestionAction(page, 'Asignează doctori');
      await findEmil(page, page.getByRole('dialog'));
    },
    colleagueSaves: ({ data }) =>
      data.questions.update(demoId('eczemă'), { assignedDoctors: [{ doctorId: internist }] }),
    save: emil,
    stored: (platform) => eczemaQuestion(platform).assignedDoctors!.length,
    both: 2,
  },
  {
    what: 'the doctor’s fee for a question',
    async write(page, { data }) {
      data.questions.update(demoId('eczemă'), { assignedDoctors: [], answers: [] });
      await clickQuestionAction(page, 'Asignează doctori');
      await page.getByLabel('Onorariu doctor setat pe întrebare').fill('70');
    },
    colleagueSaves(platform) {
      // Copies the question's other `type` fields, so that the fee is the only value in conflict:
      // 55 from the colleague against the 70 that was typed.
      const { _id, type } = eczemaQuestion(platform);
      platform.data.questions.update(_id, { type: { ...type, doctorFee: 55 } });
    },
    warning: '„55”',
    save: 'Salvează onorariul',
    stored: (platform) => eczemaQuestion(platform).type!.doctorFee,
    both: 70,
  },
  {
    what: 'a news item',
    async write(page) {
      await page.goto('/control-panel/news');
      await button(page, 'Editează').click();
      await field(page, 'Titlu').fill('Program de iarnă');
    },
    // Changes two fields, of which only the title collides with the administrator's input. The new
    // `meta` must therefore still be there after the form is saved.
    colleagueSaves: (platform) =>
      platform.data.news.update(newestNews(platform)._id, {
        title: 'Program de vară',
        meta: 'Din decembrie',
      }),
    warning: '„Program de vară”',
    save: 'Modifică',
    stored: newestNews,
    both: { title: 'Program de iarnă', meta: 'Din decembrie' },
  },
  {
    what: 'a doctor’s links',
    async write(page) {
      await openDoctorSettings(page, 'Setări');
      await page.getByLabel('Website', { exact: true }).fill('https://example.org/ea');
    },
    colleagueSaves: (platform) =>
      change(platform, {
        social: { linkedInUrl: 'https://linkedin.com/in/ea', personalWebsiteUrl: 'https://example.org' },
      }),
    warning: '„https://example.org”',
    // Picks the button inside the `saved-field` that holds the website, because searching the page
    // by name could hit the button of another field.
    save: (page) =>
      page.locator('saved-field', { has: page.getByLabel('Website', { exact: true }) }).getByRole('button'),
    stored: (platform) => profile(platform).social,
    both: { linkedInUrl: 'https://linkedin.com/in/ea', personalWebsiteUrl: 'https://example.org/ea' },
  },
  {
    what: 'a doctor’s articles',
    async write(page) {
      await openDoctorSettings(page, 'Setări');
      await button(page, 'Adaugă articol').click();
      // Wait until the new row is drawn below the stored articles.
      await expect(field(page, 'Titlu')).toHaveValue('');
      await field(page, 'Titlu').fill('Somnul');
      await field(page, 'Link').fill('https://example.org/somn');
    },
    // The colleague's list lacks the row that the administrator is still typing, so saving has to
    // merge the lists. `stored` sorts the titles because the test doesn't depend on the order of
    // the merged articles.
    colleagueSaves: (platform) =>
      change(platform, { medicalArticles: [{ title: 'Tensiunea', url: 'https://example.org/tensiune' }] }),
    save: 'Salvează',
    stored: (platform) =>
      profile(platform)
        .medicalArticles?.map(({ title }) => title)
        .toSorted(),
    both: ['Somnul', 'Tensiunea'],
  },
  {
    what: 'the title of a doctor’s article',
    async write(page, platform) {
      // Stores the article before the page opens, so that both sides edit the same entry. The URL
      // stays the same while the titles differ, and the expected list has one title: a merge that
      // kept both versions would fail.
      change(platform, { medicalArticles: [{ title: 'Tensiunea', url: 'https://example.org/tensiune' }] });
      await openDoctorSettings(page, 'Setări');
      await field(page, 'Titlu').fill('Tensiunea arterială');
    },
    colleagueSaves: (platform) =>
      change(platform, {
        medicalArticles: [{ title: 'Hipertensiunea', url: 'https://example.org/tensiune' }],
      }),
    warning: '„Hipertensiunea”',
    save: 'Salvează',
    stored: (platform) => profile(platform).medicalArticles?.map(({ title }) => title),
    both: ['Tensiunea arterială'],
  },
  {
    what: 'the expiry date of a document',
    async write(page, platform) {
      // The form starts with 15 March 2040 and the administrator changes the day to 20. Although
      // the colleague stores 10 June 2041 meanwhile, the expected result is 20.03.2040: the date
      // counts as one value, and mixing the typed day with the colleague's month and year would
      // give a date that nobody chose.
      changeIdentityCard(platform, '2040-03-15');
      await openDoctorSettings(page, 'Documente');
      await page.getByLabel('Ziua').first().fill('20');
    },
    colleagueSaves: (platform) => changeIdentityCard(platform, '2041-06-10'),
    warning: '„2041”',
    // No button is pressed in this case. Clicking the heading moves the focus out of the day
    // field, and that alone has to store the date.
    save: (page) => page.getByRole('heading', { name: 'Carte de identitate' }),
    stored: (platform) => homeDay(profile(platform).documents!.identityCard!.expiryDate!),
    both: '20.03.2040',
  },
  {
    what: 'a doctor’s prices',
    async write(page, platform) {
      change(platform, { priceSettings: { ...DefaultPriceSettings } });
      await openDoctorSettings(page, 'Onorarii');
      await page.getByLabel('Tarif prima intrebare').fill('120');
    },
    // Touches `baseFee` while the form changes `basePrice`, so there is no conflict to warn about
    // and both numbers must be stored.
    colleagueSaves: (platform) =>
      change(platform, { priceSettings: { ...DefaultPriceSettings, baseFee: 77 } }),
    save: 'Salvează prețuri suprascrise',
    stored: (platform) => profile(platform).priceSettings,
    both: { basePrice: 120, baseFee: 77 },
  },
  {
    what: 'a doctor’s contract',
    async write(page) {
      await openDoctorSettings(page, 'Contract');
      await page.getByLabel('Forma PJ', { exact: true }).first().fill('SRL');
      // The form has several address blocks; the second one has to end up in `legalPerson`, as
      // `stored` and `both` show.
      await page.locator('contract-address').nth(1).getByLabel('Strada').fill('Teilor');
    },
    // Replaces `legalPerson` as a whole but keeps the rest of the contract. The bank must survive
    // beside the typed legal form and street.
    colleagueSaves: (platform) =>
      change(platform, { contract: { ...profile(platform).contract, legalPerson: { bank: 'BT' } } }),
    save: 'Salvează',
    stored: (platform) => profile(platform).contract!.legalPerson,
    both: { position: 'SRL', bank: 'BT', address: { street: 'Teilor' } },
  },
  {
    what: 'the name of a medical test',
    async write(page) {
      await (await catalogue(page)).getByRole('button', { name: 'Editează Ecografie' }).click();
      await field(page, 'Tip analiză în română').fill('Ecografii');
    },
    colleagueSaves: (platform) => changeTest(platform, { name: { ro: 'Ecografie', en: 'Echo' } }),
    save: 'Salvează',
    stored: (platform) => ultrasound(platform).name,
    both: { ro: 'Ecografii', en: 'Echo' },
  },
  {
    what: 'the name of a medical test’s subtype',
    async write(page, platform) {
      const [first] = ultrasound(platform).subtypes!;
      await (await catalogue(page)).getByRole('button', { name: `Editează ${first!.name!.ro}` }).click();
      await field(page, 'Subtip în română').fill('De sarcină');
    },
    colleagueSaves(platform) {
      const [first, ...others] = ultrasound(platform).subtypes!;
      changeTest(platform, {
        subtypes: [{ ...first!, name: { ...first!.name!, en: 'Pregnancy' } }, ...others],
      });
    },
    save: 'Salvează',
    stored: (platform) => ultrasound(platform).subtypes![0]!.name,
    both: { ro: 'De sarcină', en: 'Pregnancy' },
  },
  {
    what: 'the price and the fee for interpreting a medical test',
    async write(page, platform) {
      const [first] = ultrasound(platform).interpretation!;
      await (
        await catalogue(page)
      )
        .getByRole('button', { name: `Editează ${first!.name!.ro}` })
        .first()
        .click();
      // Only 99 is typed, yet `both` also expects the English price 19.8, a fifth of 99. The
      // colleague's fee of 33 must remain.
      await field(page, 'Preț interpretare').fill('99');
    },
    colleagueSaves(platform) {
      const [first, ...others] = ultrasound(platform).interpretation!;
      changeTest(platform, { interpretation: [{ ...first!, fee: 33 }, ...others] });
    },
    save: 'Salvează',
    stored: (platform) => ultrasound(platform).interpretation![0],
    both: { price: { ro: 99, en: 19.8 }, fee: 33 },
  },
  {
    what: 'the name of a group of doctors',
    async write(page, platform) {
      const [variant] = ultrasound(platform).variants!;
      await (await catalogue(page)).getByRole('button', { name: `Editează ${variant!.name}` }).click();
      await field(page, 'Nume variație Ecografie (rol intern)').fill('Cardiologi');
    },
    colleagueSaves(platform) {
      const [variant] = ultrasound(platform).variants!;
      changeTest(platform, { variants: [{ ...variant!, name: 'Inimă' }] });
    },
    warning: '„Inimă”',
    save: 'Salvează',
    stored: (platform) => ultrasound(platform).variants![0]!.name,
    both: 'Cardiologi',
  },
  {
    what: 'the members of a group of doctors',
    async write(page) {
      await findEmil(page, await catalogue(page));
    },
    colleagueSaves(platform) {
      const [variant] = ultrasound(platform).variants!;
      // The colleague's list holds two doctors, and the one picked on the page makes three.
      // Replacing the list instead of adding to it would give another number.
      changeTest(platform, { variants: [{ ...variant!, doctorsList: [cardiologist, internist] }] });
    },
    save: emil,
    stored: (platform) => ultrasound(platform).variants![0]!.doctorsList!.length,
    both: 3,
  },
  {
    what: 'an administrator’s name',
    async write(page) {
      await page.goto('/profile/edit-admin');
      await page.getByLabel('Prenume').fill('Ioana');
    },
    colleagueSaves(platform) {
      const { _id, adminProfile } = userOf(platform, 'admin');
      platform.data.users.update(_id, { adminProfile: { ...adminProfile!, lastName: 'Nistor' } });
    },
    save: 'Salvează',
    stored: (platform) => userOf(platform, 'admin').adminProfile,
    both: { firstName: 'Ioana', lastName: 'Nistor' },
  },
];

for (const { what, write, colleagueSaves, warning, save, stored, both } of edits) {
  test(`if two administrators edit ${what} at the same time, no change is silently lost`, async ({
    page,
    platform,
    signIn,
  }) => {
    let connection: WebSocket;
    // Registered before signing in, so that no connection is missed. Each page load opens a new
    // socket and the variable keeps the latest, which after `write` belongs to the page with the
    // form.
    page.on('websocket', (socket) => (connection = socket));
    await signIn('admin');
    await write(page, platform);
    // Starts listening after `write`, whose own loading also brings data, and before the colleague
    // saves, because a frame that arrives earlier than the listener would be lost and the wait
    // would time out.
    const news = connection!.waitForEvent('framereceived', ({ payload }) =>
      /"changed"|"added"/.test(`${payload}`),
    );
    colleagueSaves(platform);
    await news;
    if (warning) await expect(page.locator('form-field', { hasText: warning })).toBeVisible();
    // The cast only satisfies the type: regular expressions work here too. If `save` is a
    // function, this locator is built but not used, which has no effect on the page. Of several
    // visible matches the last is clicked, so that a dialog's button wins over one behind it.
    const press = page.getByRole('button', { name: save as string });
    await (typeof save === 'function' ? save(page) : press.filter({ visible: true }).last()).click();
    // A plain object is compared by its listed fields only, so records may carry others such as an
    // ID. Nested objects, arrays and single values have to match completely.
    const expected =
      typeof both === 'object' && !Array.isArray(both) ? expect.objectContaining({ ...both }) : both;
    // The save travels over the connection after the click, so the stored value is polled until it
    // matches.
    await expect.poll(() => stored(platform)).toEqual(expected);
  });
}
