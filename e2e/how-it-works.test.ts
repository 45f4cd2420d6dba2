/*
 * Checks the price explanations behind the "Cum funcționează?" button on the pages where patients
 * ask doctors, along with the ways into and out of those pages. The helpers find elements by
 * accessible name, so the tests depend on the app's labels. The `panes` table feeds both the
 * navigation tests, which run for each window size and input method, and the check of the English
 * translation. Tests that need special flags or doctors write them straight into the platform's
 * data and then look at the page.
 */
import type { Page } from '@playwright/test';
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { UserRole } from '../model/records/user';
import { FlagTypes } from '../model/tables/feature-flags';
import { DefaultPriceSettings } from '../model/tables/prices';
import type { LocalPlatform } from '../platform/platform';
import { button, expect, screens, test } from './fixtures';
import { inputMethods } from './input-methods';

const ask = (page: Page) => button(page, 'Scrie întrebare');
const howItWorks = (page: Page) => button(page, 'Cum funcționează?');
const explanation = (page: Page) => page.getByRole('dialog', { name: 'Cum funcționează?' });
/**
 * The accessible name of a table row joins the text of its cells, so one exact name such as `Prima
 * întrebare 60 lei` checks a label together with its price.
 */
const row = (page: Page, name: string) => explanation(page).getByRole('row', { name, exact: true });
const title = (page: Page, name: string) => page.getByRole('heading', { level: 1, name });

const switchFlag = ({ data }: LocalPlatform, { label }: { label: string }, active: boolean) =>
  data.flags.update(data.flags.findOne((flag) => flag.label === label)!._id, { active });

/**
 * `from` is the page with the link, and closing must lead back to it, query included. `texts` may
 * occur anywhere in the explanation, whereas an entry of `prices` must be the full name of a table
 * row.
 */
const panes = [
  {
    name: 'Nu cunoști specialitatea?',
    from: '/doctors/overview',
    path: '/doctors/auto',
    responseTime: '3-6 ore (estimat)',
    texts: ['Trei pași simpli', 'Alege un doctor'],
    prices: ['Prima întrebare 60 lei', 'Întrebare suplimentară de la 25 lei', 'Extra opțiuni de la 10 lei'],
  },
  {
    name: 'Interpretare analize',
    from: '/doctors/overview',
    path: '/doctors/interpret-medical-test',
    responseTime: '3-6 ore (estimat)',
    texts: ['Trei pași simpli', 'Atașează analiza', 'Radiografie', '110 lei', '150 lei'],
    prices: ['Extra opțiuni 10 lei', 'Întrebare suplimentară de la 25 lei'],
  },
  {
    name: 'Primul doctor disponibil',
    from: '/doctors/overview?specialty=Pediatrie',
    path: '/doctors/dynamic',
    responseTime: '<30 minute (cel mai rapid)',
    texts: ['Doi pași simpli', 'Scrie întrebarea'],
    prices: ['Prima întrebare 60 lei', 'Întrebare suplimentară de la 25 lei', 'Extra opțiuni de la 10 lei'],
  },
];

for (const [screen, viewport] of Object.entries(screens)) {
  for (const [means, hand] of Object.entries(inputMethods)) {
    test.describe(`In a ${screen}-sized window, by ${means}`, () => {
      test.use({ viewport });

      for (const { name, from, path, responseTime, texts, prices } of panes) {
        test(`the help button on the page "${name}" opens a list of prices`, async ({ page }) => {
          await page.goto(from);
          const entry = page.locator('doctors-list').getByRole('link', { name });
          await hand.press(entry);
          await expect(title(page, name)).toBeInViewport();
          expect(new URL(page.url()).pathname).toBe(path);
          await expect(page.getByRole('article')).toContainText(`Timp de răspuns: ${responseTime}`);

          await hand.press(howItWorks(page));
          for (const text of texts) await expect(explanation(page)).toContainText(text);
          for (const name of [...prices, `Timp de răspuns ${responseTime}`]) {
            await expect(row(page, name)).toBeVisible();
          }
          await hand.press(button(explanation(page), 'Ok'));
          await expect(explanation(page)).toBeHidden();
          await expect(howItWorks(page)).toBeFocused();

          await hand.press(page.getByRole('article').getByRole('link', { name: /Închide|Înapoi/ }));
          await expect(page).toHaveURL(from);
          await expect(entry).toBeVisible();
          await expect(entry).toBeFocused();
        });
      }
    });
  }
}

test('the browser’s back button closes a dialog instead of leaving the page', async ({ page, platform }) => {
  const { _id, doctorProfile } = platform.data.users.findOne(
    ({ doctorProfile }) => doctorProfile?.lastName === 'Pădureanu',
  )!;
  const practice = doctorProfile!.virtualPractice!.username;
  for (const address of ['/doctors/auto', `/doctors/${_id}`, `/dr/${practice}`]) {
    for (const action of [ask, howItWorks]) {
      // Puts a known entry in the history before the tested page, so that the last step back has a
      // recognizable place to land.
      await page.goto('/nicăieri');
      await page.goto(address);
      await action(page).click();
      await expect(page.getByRole('dialog')).toBeVisible();
      await page.goBack();
      await expect(page.getByRole('dialog')).toBeHidden();
      await expect(page).toHaveURL(({ pathname }) => pathname === address);
      await action(page).click();
      await page.getByRole('dialog').getByRole('button', { name: 'Închide' }).first().click();
      await expect(page.getByRole('dialog')).toBeHidden();
      // The dialog was closed by its own button this time, so a single step back must leave the
      // page. A history entry left over from the dialog would keep the browser on `address`.
      await page.goBack();
      // The browser percent-encodes the `ă` in the address, so the pattern stops before it.
      await expect(page).toHaveURL(/nic/);
    }
  }
});

test('the page "Primul doctor disponibil" shows the specialty’s response time', async ({ page }) => {
  const pane = page.getByRole('article');
  await page.goto('/doctors/overview?specialty=Pediatrie');
  await page.getByRole('link', { name: 'Primul doctor disponibil' }).click();
  await expect(pane).toContainText('<30 minute');

  // The exact name matters because names otherwise match as case-insensitive substrings:
  // `Urologie` would also fit a link called `Neurologie`.
  const choose = async (specialty: string) => {
    await page.getByRole('textbox', { name: 'Caută doctori' }).fill(specialty);
    await page.locator('search-recommendations').getByRole('link', { name: specialty, exact: true }).click();
  };
  await choose('Ortopedie și traumatologie');
  await expect(pane).toContainText('2-4 ore');

  await choose('Urologie');
  await expect(pane).toContainText('această specialitate nu are un prim doctor disponibil');
  await expect(ask(page)).toBeDisabled();
  // From Urologie, the orthopedics state is expected two history steps back, and its response time
  // and enabled button must return with it.
  await page.goBack();
  await page.goBack();
  await expect(pane).toContainText('2-4 ore');
  await expect(ask(page)).toBeEnabled();

  await page.goto('/doctors/dynamic');
  await expect(page).toHaveURL('/doctors/overview');
});

test('if a feature flag is switched while the price explanation is open, the explanation changes without a reload', async ({
  page,
  platform,
}) => {
  await page.goto('/doctors/auto');
  await howItWorks(page).click();
  const consultations = row(page, 'Consultație voce/video (Telefon sau Zoom) 125 lei');
  const closing = explanation(page).getByText('Conversația se închide după 14 zile de la ultima întrebare.');
  // Covers switching in both directions whatever the flags' initial state, while the dialog stays
  // open. With `visible: false`, the same assertion checks that the part is hidden.
  for (const isOn of [true, false, true]) {
    switchFlag(platform, FlagTypes.VIDEO_CONSULTATIONS, isOn);
    switchFlag(platform, FlagTypes.SCHEDULED_EVENTS, isOn);
    for (const part of [consultations, closing]) await expect(part).toBeVisible({ visible: isOn });
  }
});

test('a doctor’s individual prices replace the standard prices in the price list on the doctor’s page', async ({
  page,
  platform,
}) => {
  const { data } = platform;
  const model = data.users.findOne(({ doctorProfile }) => doctorProfile?.lastName === 'Brădescu')!;
  // Inserts a copy of the model doctor with its own prices and returns the new id. `profile` is
  // spread last, so a test case can override any copied field.
  const addDoctor = (profile: Partial<DoctorProfile>) =>
    data.users.insert({
      roles: ['doctor'],
      doctorProfile: {
        ...model.doctorProfile!,
        priceSettings: {
          ...DefaultPriceSettings,
          basePrice: 80,
          followupPrice: 35,
          videoMeetingBasePrice: 0,
        },
        ...profile,
      },
    })._id;
  // Differs from `priceSettings` in both prices, 0 and 62.5 lei against 80 and 35, so a row shows
  // which of the two sources the page used.
  const practice = {
    enabled: true,
    status: true,
    username: 'explicat',
    basePrice: 0,
    followupPrice: 62.5,
    remoteConsultation: {
      phoneCall: { enabled: false },
      videoCall: { enabled: true, duration: 20, price: 90 },
    },
  };
  const prices = ['Prima întrebare 80 lei', 'Întrebare suplimentară 35 lei'];

  // Each entry holds an address followed by the row names expected there. The doctors are inserted
  // while this array is built, so they all exist before the first page opens. In the `/dr/`
  // addresses, `addDoctor` returns a non-empty id, so `&&` yields the username. With `freeAnswer`,
  // a follow-up question must cost 0 lei although the practice sets 62.5.
  for (const [address, ...rows] of [
    [`/doctors/${addDoctor({})}`, ...prices, 'Timp de răspuns <2 ore (estimat)'],
    [`/doctors/${addDoctor({ activity: { helped: 0 } })}`, ...prices, 'Timp de răspuns Nou'],
    [
      `/doctors/${addDoctor({ videoMeeting: true })}`,
      'Consult text de la 80 lei',
      'Control text de la 35 lei',
      'Consult video de la 200 lei',
      'Control video de la 180 lei',
    ],
    [
      `/doctors/${addDoctor({ videoMeeting: true, freeAnswer: true })}`,
      'Consult text 0 lei',
      'Consult video de la 200 lei',
      'Extra opțiuni 0 lei',
    ],
    [
      `/dr/${addDoctor({ virtualPractice: { ...practice, username: 'gratuit' }, freeAnswer: true }) && 'gratuit'}`,
      'Întrebare suplimentară 0 lei',
      'Consultație video (20 minute) 90 lei',
    ],
    [
      `/dr/${addDoctor({ virtualPractice: practice }) && practice.username}`,
      'Prima întrebare 0 lei',
      'Întrebare suplimentară 62.5 lei',
      'Consultație video (20 minute) 90 lei',
    ],
  ]) {
    await page.goto(address!);
    await howItWorks(page).click();
    for (const name of rows) await expect(row(page, name)).toBeVisible();
  }
  // The page still shows the last address of the loop, a practice with phone calls disabled, so
  // its explanation must not mention them.
  await expect(explanation(page)).not.toContainText('telefonică');
});

test('the price explanations are fully translated into English', async ({ page }) => {
  // Runs before the page's own scripts on every load, so the app finds the language already set
  // when it starts.
  await page.addInitScript(() => localStorage.setItem('i18n', 'en'));
  for (const address of [...panes.map(({ path }) => path), '/dr/ana.padureanu']) {
    await page.goto(`${address}?specialty=Pediatrie`);
    await button(page, 'How does it work?').click();
    const dialog = page.getByRole('dialog', { name: 'How does it work?' });
    await expect(dialog).toContainText('Pricing');
    const texts = [await dialog.innerText()];
    if (!address.startsWith('/dr')) texts.push(await page.getByRole('article').innerText());
    // Looks for Romanian letters or whole words that would be left over from Romanian. The word
    // boundaries let the English `minutes` pass but catch `30 minute`.
    expect(texts.join()).not.toMatch(/[ăâîșț]|\b(pentru|text|minute|ore|zile)\b/i);
  }
});

test('visitors have to log in before asking a doctor', async ({ browser, page, platform, signIn }) => {
  await page.goto('/doctors/overview');
  await page.goto('/doctors/auto');
  await ask(page).click();
  const login = page.getByRole('dialog').getByPlaceholder('Adresă de e-mail');
  await expect(login).toBeVisible();
  await expect(page).toHaveURL('/doctors/auto');

  // Opens a separate browser context for the role, so its login doesn't affect the other pages.
  // Waiting until the login button is gone ensures that the page has recognized the user before a
  // test acts on it.
  const as = async (role: UserRole) => {
    const own = await (await browser.newContext({ baseURL: platform.rootUrl })).newPage();
    await signIn(role, own);
    await own.goto('/doctors/auto');
    await expect(button(own, 'Login')).toBeHidden();
    return own;
  };
  const doctor = await as('doctor');
  for (const action of [ask(doctor), howItWorks(doctor)]) await expect(action).toBeDisabled();

  const administrator = await as('admin');
  await ask(administrator).click();
  await howItWorks(administrator).click();
  // The locator must match exactly one dialog, so this also shows that the click on the question
  // button left no other dialog open.
  await expect(administrator.getByRole('dialog')).toHaveAccessibleName('Cum funcționează?');

  const patient = await as('patient');
  await ask(patient).click();
  await expect(patient.getByRole('dialog')).toHaveAccessibleName('Scrie întrebare');
});
