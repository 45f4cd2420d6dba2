/*
 * These end-to-end tests open the public pages of a doctor, `/doctors/<id>` and the practice page
 * `/dr/<username>`, and the list that leads to them. Most of them insert their own copy of a demo
 * doctor, open a page, and then compare what the browser shows with what was stored. Some change
 * the same record while the page is open, because the page has to follow without a reload. Others
 * hold back answers or replace server methods, which has to happen before the page asks for the
 * data. Tests that depend on the layout run once for each entry of `screens`.
 */
import type { Page } from '@playwright/test';
import { PlatformError } from '../model/ddp/messages';
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { UserRole } from '../model/records/user';
import { doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  button,
  changeDoctor,
  changePatient,
  expect,
  holdBack,
  holdBackOwnRecord,
  screens,
  test,
  userOf,
} from './fixtures';
import { tabTo } from './input-methods';

/**
 * A locator is looked up again at each use, so one call can't go stale, but it belongs to the page
 * passed in. Tests with several signed-in users pass each user's own page.
 */
const ask = (page: Page) => button(page, 'Scrie întrebare');
const notice = (page: Page) => page.getByText('Doctorul este indisponibil momentan');
/**
 * Drops the origin, the query and the fragment, so a comparison with it says nothing about search
 * parameters.
 */
const path = (page: Page) => new URL(page.url()).pathname;

/** Inserts a copy of a demo doctor with the given changes, and returns its id. */
function addDoctor({ data }: LocalPlatform, profile: Partial<DoctorProfile> = {}): string {
  // The last name must exist in the demo data, otherwise the `!` hides an `undefined` and the next
  // line throws.
  const model = data.users.findOne(({ doctorProfile }) => doctorProfile?.lastName === 'Brădescu')!;
  // The changes are spread last and only one level deep. A given `virtualPractice` therefore
  // replaces the model's whole object, and a key given as `undefined` blanks the model's value,
  // which several tests use to create a doctor without badges or without a practice.
  return data.users.insert({ roles: ['doctor'], doctorProfile: { ...model.doctorProfile!, ...profile } })._id;
}

/**
 * Sums up the layout shifts of the document that is open when the returned function is called.
 * Call it before `goto`, because an init script runs only in documents that load afterwards.
 */
async function watchShifts(page: Page): Promise<() => Promise<number>> {
  await page.addInitScript(() => {
    // The leading 0 lets `reduce` work without an initial value when nothing shifted; on an empty
    // array it would throw. Shifts of 0.002 and 0.001 give [0, 0.002, 0.001] and a sum of 0.003.
    const shifts = ((window as { shifts?: number[] }).shifts = [0]);
    // With `buffered`, the observer also receives shifts that happened before it started
    // observing.
    new PerformanceObserver((list) =>
      shifts.push(...list.getEntries().map((entry) => (entry as unknown as { value: number }).value)),
    ).observe({ type: 'layout-shift', buffered: true });
  });
  // The sum is computed inside the browser at the time of the call, so call it only after the last
  // expected content is visible.
  return () =>
    page.evaluate(() =>
      (window as unknown as { shifts: number[] }).shifts.reduce((sum, shift) => sum + shift),
    );
}

// The loop runs while the tests are being collected. The screen's name is part of the group title,
// which keeps the titles of the repeated tests distinct.
for (const [screen, viewport] of Object.entries(screens)) {
  test.describe(`On a ${screen}`, () => {
    test.use({ viewport });

    test('a user who logs in on a doctor’s practice page becomes that doctor’s patient', async ({
      page,
      platform,
    }) => {
      // The two dots matter for the stored source checked below, and the screen's name keeps the
      // username different for each run of the loop.
      const username = `cabinet-${screen}.a.b`;
      const doctor = addDoctor(platform, {
        virtualPractice: {
          enabled: true,
          status: true,
          username,
          description: 'Aici răspund eu.',
          remoteConsultation: { phoneCall: { enabled: true } },
        },
      });
      // This is the account whose address is typed into the login form further down, so its record
      // is the one to watch.
      const { _id, patientProfile } = platform.data.users.findOne(
        ({ emails }) => emails?.[0]?.address === 'ion@example.org',
      )!;
      // Starting with an empty list proves that the doctor found there later was added by the
      // login.
      platform.data.users.update(_id, { patientProfile: { ...patientProfile!, myDoctors: [] } });

      await page.goto(`/dr/${username}`);
      await expect(page.getByRole('heading', { name: 'Dr. Ilinca Brădescu' })).toBeVisible();
      // The page is reached by username, but its canonical address is the profile page with the
      // doctor's id.
      await expect(page.locator('link[rel=canonical]')).toHaveAttribute(
        'href',
        new RegExp(`/doctors/${doctor}$`),
      );
      await expect(page.getByText('Aici răspund eu.')).toBeVisible();
      await expect(button(page, 'Consultație telefonică')).toBeEnabled();
      await expect(page.getByRole('link', { name: 'Înapoi' })).toBeHidden();
      // The source is `cv-` plus the username without its first dot: `cabinet-phone.a.b` would
      // become `cv-cabinet-phonea.b`. The second dot stays.
      expect(await page.evaluate(() => localStorage.getItem('source'))).toBe(`cv-cabinet-${screen}a.b`);

      // From here to the end of the login the test uses only the keyboard, which also shows that
      // the button can be reached with Tab.
      await tabTo(ask(page));
      await page.keyboard.press('Enter');
      const login = page.getByRole('dialog');
      await login.getByPlaceholder('Adresă de e-mail').fill('ion@example.org');
      await page.keyboard.press('Enter');
      await login.getByPlaceholder('Parolă').fill('parola-ion');
      await page.keyboard.press('Enter');
      // The list is written on the server some time after Enter is pressed, so the stored record
      // has to be polled.
      await expect.poll(() => platform.data.users.get(_id)?.patientProfile?.myDoctors).toEqual([doctor]);
      // The login continues the interrupted action: the question dialog opens without a second
      // press of the button.
      await expect(page.getByRole('dialog', { name: 'Scrie întrebare' })).toBeVisible();
      expect(path(page)).toContain(`/dr/${username}`);
    });

    test('a doctor’s page has no layout shift when the doctor goes offline', async ({ page, platform }) => {
      const doctor = addDoctor(platform);
      await page.goto(`/doctors/${doctor}`);
      await expect(ask(page)).toBeEnabled();
      await expect(ask(page)).toBeInViewport();
      const heading = page.getByRole('heading', { name: 'Activitate' });
      // The box is relative to the viewport, so both a shifted layout and an unwanted scroll would
      // change it.
      const place = await heading.boundingBox();

      changeDoctor(platform, { status: 'red' }, doctor);
      // Waiting for the notice first ensures that the new status has reached the page. Without it,
      // the boxes could be compared before anything had changed.
      await expect(notice(page)).toBeInViewport();
      await expect(ask(page)).toBeDisabled();
      expect(await heading.boundingBox()).toEqual(place);

      // The way back is checked too: the button must recover and the notice must go, again without
      // a reload.
      changeDoctor(platform, { status: 'green' }, doctor);
      await expect(ask(page)).toBeEnabled();
      await expect(notice(page)).toBeHidden();
    });

    test('the button to ask a doctor stays visible while scrolling', async ({ page, platform }) => {
      await page.goto(`/doctors/${addDoctor(platform)}`);
      await page.getByRole('link', { name: 'Testimoniale' }).press('Enter');
      await expect(
        page.getByRole('heading', { name: 'Testimoniale de la alți utilizatori' }),
      ).toBeInViewport();
      // The fragment adds a history entry, which `goBack` undoes at the end of the test.
      await expect(page).toHaveURL(/#feedbacks$/);
      // The number in the button is the count of testimonials still missing: 10 are shown at first
      // and 1 is left, which makes the 11 figures counted below.
      await page.getByRole('button', { name: 'Afișează mai multe (1)' }).click();
      await page.getByRole('figure').last().scrollIntoViewIfNeeded();
      await expect(ask(page)).toBeInViewport();
      await expect(page.getByRole('figure')).toHaveCount(11);
      // Content wider than the window would make `scrollWidth` exceed `innerWidth` and let the
      // page scroll sideways.
      expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth)).toBe(true);
      // Going back has to restore the position at which the link was pressed, not just remove the
      // fragment.
      await page.goBack();
      await expect(page.getByRole('link', { name: 'Testimoniale' })).toBeInViewport();
    });

    test('a doctor’s page has no layout shifts while its data loads', async ({ page, platform }) => {
      const doctor = addDoctor(platform, { videoMeeting: true });
      const flags = ['flags', 'videoMeetingsFlag', 'doctorsStatsFlag', 'showTypesMenuFlag'];
      // These answers are released after the profile itself, in this order, so that each arrives
      // on a page that is already laid out.
      const late = ['getAllMedicalTests', ...flags, 'getDoctorFeedbacks'];
      // Both the holding back and the shift counter have to be in place before the navigation
      // below.
      const answers = await holdBack(page, 'doctorProfiles', ...late);
      const shift = await watchShifts(page);
      await page.goto(`/doctors/${doctor}`);
      await expect(page.getByRole('article').getByText('Se încarcă ...')).toBeAttached();
      const portrait = page.locator('doctor-profile .portrait');
      // The portrait's space is measured while the profile is still missing, and it must be the
      // same once the profile has arrived.
      const room = await portrait.boundingBox();
      await answers.release('doctorProfiles');
      await expect(page.getByRole('heading', { name: 'Interpretare analize' })).toBeVisible();
      expect(await portrait.boundingBox()).toEqual(room);

      // Releasing the answers one by one gives each of them the chance to move the content that is
      // already there.
      for (const name of late) await answers.release(name);
      await expect(page.getByText('Analize de sânge')).toBeVisible();
      await expect(page.getByRole('link', { name: '11 Testimoniale' })).toBeVisible();
      await expect(page.getByText('Utilizatori mulțumiți: 98%')).toBeVisible();
      // The limit applies to the sum of all shifts since the document started, not to a single
      // one.
      expect(await shift()).toBeLessThan(0.005);
    });

    test('a doctor’s page can be opened, used and closed by keyboard alone', async ({ page, platform }) => {
      // The changed last name tells this doctor from the model. Of the 8 conferences 3 are visible
      // at first, hence the 5 in the button's label below.
      const doctor = addDoctor(platform, {
        lastName: 'Tastă',
        conferences: Array.from({ length: 8 }, (_, index) => ({ name: `Congresul ${index + 1}` })),
      });
      await page.goto('/doctors/overview?specialty=Medicină internă');
      // The id in the address identifies the link even if other doctors in the list have similar
      // names.
      const link = page.locator(`doctors-list a[href*="${doctor}"]`);
      await tabTo(link);
      await page.keyboard.press('Enter');
      // Opening a doctor moves the focus to the heading, so Tab continues from the start of the
      // profile instead of from the list.
      await expect(page.getByRole('heading', { name: 'Dr. Ilinca Tastă' })).toBeFocused();
      await tabTo(ask(page));
      await tabTo(page.getByRole('button', { name: 'Afișează mai multe (5)' }));
      await page.keyboard.press('Enter');
      // The second press comes without another Tab, so the button must keep the focus after the
      // first. The eighth conference is the last one and shows that the list is complete.
      await page.keyboard.press('Enter');
      await expect(page.getByText('Congresul 8')).toBeVisible();
      // Either name is accepted for the link that closes the profile.
      await tabTo(page.getByRole('article').getByRole('link', { name: /Închide|Înapoi/ }));
      await page.keyboard.press('Enter');
      // After closing, the focus must be back on the link that was used, so that a keyboard user
      // doesn't lose the place in the list.
      await expect(link).toBeFocused();
    });
  });
}

test('asking doctors requires a login and an e-mail address', async ({ browser, page, platform, signIn }) => {
  const doctor = addDoctor(platform, { freeAnswer: true });
  await page.goto(`/doctors/${doctor}?specialty=Cardiologie`);
  // The whole address is kept, including the specialty, because the login dialog must open over
  // the page without navigating.
  const address = page.url();
  await ask(page).click();
  await expect(page.getByRole('dialog').getByPlaceholder('Adresă de e-mail')).toBeVisible();
  expect(page.url()).toBe(address);

  // Each role gets its own browser context, so the sessions don't share cookies or storage and the
  // visitor's `page` stays logged out.
  const as = async (role: UserRole) => {
    const own = await (await browser.newContext({ baseURL: platform.rootUrl })).newPage();
    await signIn(role, own);
    await own.goto(`/doctors/${doctor}`);
    // The page may first look as it does for a visitor. Once the login button is gone, the page
    // knows the user and the following checks concern the role.
    await expect(button(own, 'Login')).toBeHidden();
    return own;
  };
  await expect(ask(await as('doctor'))).toBeDisabled();

  const administrator = await as('admin');
  await ask(administrator).click();
  // An absent dialog can't be waited for: a count of 0 would hold at once, before a dialog had
  // time to open. The pause gives it that time.
  await administrator.waitForTimeout(300);
  await expect(administrator.locator('dialog[open], [popover]:popover-open')).toHaveCount(0);
  expect(path(administrator)).toBe(`/doctors/${doctor}`);

  const patient = await as('patient');
  // The address is emptied while the patient's page is already open, so the page has to notice the
  // change before the click can lead to the dialog.
  platform.data.users.update(userOf(platform, 'patient')._id, { emails: [{ address: '' }] });
  await ask(patient).click();
  const dialog = patient.getByRole('dialog', { name: 'Trebuie să adaugi o adresă de email' });
  // The first address belongs to the doctor's account and is refused; the second is new and
  // accepted. The check at the start of the second round also shows that the refusal left the
  // dialog open.
  for (const address of [userOf(platform, 'doctor').emails![0]!.address, 'maria.noua@example.org']) {
    await expect(dialog).toBeVisible();
    for (const field of await dialog.getByRole('textbox').all()) await field.fill(address);
    await dialog.getByRole('button', { name: 'Trimite' }).click();
    if (address.startsWith('maria')) await expect(dialog).toBeHidden();
    else await expect(patient.getByText('Adresa de e-mail este deja folosită')).toBeVisible();
  }
});

test('a click on "Scrie întrebare" works while the patient’s own record is loading', async ({
  page,
  signIn,
}) => {
  // This has to come before the login, because the record is sent as soon as the user is known.
  const sendRest = await holdBackOwnRecord(page);
  await signIn('patient');
  await page.goto(`/doctors/${doctorId('Cardiologie', 2)}`);
  await ask(page).click();
  // The rest of the record is sent only after the click, so the dialog can open only if the page
  // remembers the click until then.
  await sendRest();
  await expect(page.getByRole('dialog').getByLabel('Explică problema în detaliu')).toBeVisible();
});

test('a doctor’s public profile redirects patients of the doctor’s own practice to the practice’s page', async ({
  page,
  platform,
  signIn,
}) => {
  const doctor = addDoctor(platform, { category: 'Cardiologie', virtualPractice: { username: 'propriu' } });
  changePatient(platform, { myDoctors: [doctor] });
  await signIn('patient');
  // This visit creates the history entry to which the test returns below.
  await page.goto('/profile/overview');
  await page.goto(`/doctors/${doctor}`);
  await expect(page).toHaveURL('/dr/propriu');
  await expect(page.getByRole('heading', { name: 'Dr. Ilinca Brădescu' })).toBeVisible();
  // Back leads straight to the earlier page, so the redirect must replace the profile's history
  // entry. If it added one, Back would reach the profile and be redirected again.
  await page.goBack();
  await expect(page).toHaveURL('/profile/overview');

  await page.setViewportSize(screens.phone);
  await page.goto('/doctors/overview?specialty=Cardiologie');
  const row = page.getByRole('link', { name: 'Ilinca Brădescu' });
  // Waiting first makes sure that the row exists, so the next check is about its position. It must
  // start outside the window, or the restored scroll position at the end would prove nothing.
  await row.waitFor();
  await expect(row).not.toBeInViewport();
  await row.click();
  await expect(page).toHaveURL('/dr/propriu');
  await page.goBack();
  await expect(row).toBeInViewport();
});

test('if a patient tries to switch to a doctor without a practice page, the current doctor’s page stays open', async ({
  page,
  platform,
  signIn,
}) => {
  const shown = addDoctor(platform, { virtualPractice: { username: 'propriu' } });
  // The explicit `undefined` removes the practice that the copy might otherwise take over from the
  // model.
  const other = addDoctor(platform, { firstName: 'Fără', lastName: 'Cabinet', virtualPractice: undefined });
  changePatient(platform, { myDoctors: [shown, other] });
  await signIn('patient');
  await page.goto('/dr/propriu');
  const picker = page.locator('my-doctors');
  await picker.click();
  await page.getByRole('option', { name: 'Fără Cabinet' }).click();
  // The picker must return to the doctor whose page is open, instead of showing a choice that had
  // no effect.
  await expect(picker).toContainText('Ilinca Brădescu');
  await expect(page).toHaveURL('/dr/propriu');
});

test('going back from a doctor restores the list’s scroll position', async ({ page }) => {
  await page.setViewportSize(screens.phone);
  await page.goto('/doctors/overview?specialty=Cardiologie');
  // `nth` counts from 0, so this is the twelfth link, far enough down to need scrolling on a
  // phone.
  const doctor = page.getByRole('link', { name: 'Dr.' }).nth(11);
  await doctor.scrollIntoViewIfNeeded();
  const place = await page.evaluate(() => scrollY);
  // Guards the test itself: with a position near 0, a list that simply opens at the top could pass
  // the last check.
  expect(place).toBeGreaterThan(300);
  await doctor.click();
  await expect(ask(page)).toBeVisible();
  expect(await page.evaluate(() => scrollY)).toBe(0);
  await page.getByRole('link', { name: 'Înapoi' }).click();
  await expect(page).toHaveURL('/doctors/overview?specialty=Cardiologie');
  // The position can be restored only when the list has its rows again, which may be later than
  // the change of the address.
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(place);
});

test('patients can request only services that the doctor currently offers', async ({ page, platform }) => {
  // The second half of the test spreads this object anew for each case, so it describes the
  // practice with everything switched on.
  const practice = {
    username: 'comutat',
    enabled: true,
    status: true,
    remoteConsultation: { phoneCall: { enabled: true }, videoCall: { enabled: true } },
  };
  const doctor = addDoctor(platform, { videoMeeting: true, virtualPractice: practice });
  // Rounds up to the next midnight in UTC, as a day has 86,400,000 ms. 1.5 days after the epoch
  // become 2 days.
  const tomorrow = Math.ceil(Date.now() / 86_400_000) * 86_400_000;
  // The schedule is stored under the doctor's own id. Its single interval lasts one hour
  // (3,600,000 ms) and gives the video meeting a time to offer.
  platform.data.videoMeetingsSchedules.insert({
    _id: doctor,
    schedule: [
      {
        date: new Date(tomorrow),
        intervals: [{ startingTime: new Date(tomorrow), endingTime: new Date(tomorrow + 3_600_000) }],
        available: true,
      },
    ],
  });
  const videoMeeting = button(page, 'Consultație video');
  const consultation = button(page, 'Consultație telefonică/video');

  await page.goto(`/doctors/${doctor}`);
  await expect(consultation).toBeHidden();
  // The cases build on each other: `hidden` stays set until the third case clears it, and the
  // fourth changes only the status. A hidden doctor still shows as available, but the buttons are
  // disabled and no notice explains it.
  for (const [profile, status, isOpen, isNoticed] of [
    [{}, 'Disponibil', true, false],
    [{ hidden: true }, 'Disponibil', false, false],
    [{ hidden: false, status: 'orange' }, 'Acceptă Programări', false, true],
    [{ status: 'red' }, 'Indisponibil Momentan', false, true],
  ] as const) {
    changeDoctor(platform, profile, doctor);
    await expect(page.getByRole('heading').getByRole('img', { name: status })).toBeVisible();
    // `enabled: false` makes the same assertion wait for a disabled button.
    for (const action of [ask(page), videoMeeting]) await expect(action).toBeEnabled({ enabled: isOpen });
    await expect(notice(page)).toBeVisible({ visible: isNoticed });
  }

  await page.goto('/dr/comutat');
  // Here each case starts from the full practice. The status of the profile is still red from the
  // loop above, yet the first case shows as available, so the practice page follows its own
  // switches. Only a practice that isn't `enabled` goes without the notice.
  for (const [switches, status, isOpen, isNoticed, verified] of [
    [{}, 'Disponibil', true, false, true],
    [{ enabled: false }, 'Indisponibil Momentan', false, false, true],
    [{ status: false }, 'Indisponibil Momentan', false, true, true],
    [{}, 'Indisponibil Momentan', false, true, false],
  ] as const) {
    changeDoctor(platform, { verified, virtualPractice: { ...practice, ...switches } }, doctor);
    await expect(page.getByRole('heading').getByRole('img', { name: status })).toBeVisible();
    for (const action of [ask(page), consultation]) await expect(action).toBeEnabled({ enabled: isOpen });
    // The ordinary video meeting stays disabled on the practice page in all four cases, although
    // the profile has `videoMeeting` set.
    await expect(videoMeeting).toBeDisabled();
    await expect(notice(page)).toBeVisible({ visible: isNoticed });
  }
});

test('a doctor’s page shows no data of the previously opened doctor', async ({ page, platform }) => {
  const first = addDoctor(platform);
  // The three `undefined` fields leave this doctor without data of its own where the first doctor
  // has some, so anything left over would become visible.
  const second = addDoctor(platform, {
    lastName: 'Nouă',
    feedbacks: [{ userFeedbackText: 'Prima mulțumire', createdAt: new Date(), visibleToAll: true }],
    badges: undefined,
    activity: undefined,
    medicalTests: undefined,
  });
  const answers = await holdBack(page, 'getDoctorFeedbacks');
  const testimonials = page.getByRole('figure');
  await page.goto(`/doctors/${first}`);
  // The id selects whose answer is released, which lets the test decide the order in which the two
  // doctors' answers arrive.
  await answers.release('getDoctorFeedbacks', first);
  await expect(testimonials).toHaveCount(10);
  await expect(page.getByText('Analize de sânge')).toBeVisible();
  // The click sends a second request for the first doctor. Its answer stays held back until the
  // other doctor is open.
  await page.getByRole('button', { name: 'Afișează mai multe (1)' }).click();

  await page.locator(`doctors-list a[href*="${second}"]`).click();
  const profile = page.getByRole('article');
  await expect(profile.getByRole('heading', { name: 'Dr. Ilinca Nouă' })).toBeVisible();
  const isBlank = async () => {
    // The exact match keeps the last name `Nouă` from being counted.
    await expect(profile.getByText('Nou', { exact: true })).toHaveCount(4);
    await expect(profile.getByText('Interpretare analize')).toBeHidden();
    await expect(testimonials).toHaveCount(0);
  };
  await isBlank();
  // The late answer for the first doctor arrives now. The pause gives a wrong update time to show,
  // because nothing visible marks its arrival.
  await answers.release('getDoctorFeedbacks', first);
  await page.waitForTimeout(200);
  await isBlank();
  await answers.release('getDoctorFeedbacks', second);
  await expect(testimonials).toHaveText([/Prima mulțumire/]);
});

test('a doctor’s page shows testimonials as edited by administrators', async ({ page, platform }) => {
  const doctor = addDoctor(platform, {
    feedbacks: [
      {
        userFeedbackText: 'Mulțumesc! Ioana, 0712 345 678',
        enchantedFeedbackText: 'Mulțumesc!',
        createdAt: new Date(),
        visibleToAll: true,
      },
    ],
  });
  await page.goto(`/doctors/${doctor}`);
  // The text must match completely, so the original with the name and phone number would fail
  // here.
  await expect(page.getByRole('figure').locator('blockquote')).toHaveText('Mulțumesc!');
});

test('a doctor’s page is fully translated into English', async ({ page, platform }) => {
  // The doctor's own texts contain no Romanian letters, so any that the pattern below finds come
  // from the interface.
  const doctor = addDoctor(platform, {
    lastName: 'Bradescu',
    titleCategory: 'Medic Rezident',
    supraCategory: undefined,
    about: 'In my own words. '.repeat(40),
    status: 'orange',
    videoMeeting: true,
    virtualPractice: {
      username: 'english',
      description: 'Hello',
      remoteConsultation: { phoneCall: { enabled: true }, videoCall: { enabled: true } },
    },
    currentWorkPlace: [{ workplace: 'Aurora Clinic', address: '1 Main Street' }],
    workExperience: [{ workplace: 'Aurora Clinic', startDate: '2014' }],
    education: [{ university: 'Cluj', endDate: '2007' }],
    papers: [{ title: 'On fever' }],
    conferences: [{ name: 'Heart Days' }],
    certifications: [{ title: 'Ultrasound' }],
    memberships: [{ institution: 'College of Physicians' }],
    medicalArticles: [{ title: 'On tests', url: 'https://example.org' }],
  });
  await page.setViewportSize(screens.phone);
  // The language is stored before the page's scripts run, so the first rendering is already in
  // English.
  await page.addInitScript(() => localStorage.setItem('i18n', 'en'));
  const readTexts = () =>
    page.locator('main').evaluate((main: HTMLElement) => {
      // These attributes hold texts that people read or hear but that `innerText` leaves out.
      const attributes = ['aria-label', 'data-tooltip', 'placeholder', 'title'];
      const described = [...main.querySelectorAll('*')].flatMap((element) =>
        attributes.map((name) => element.getAttribute(name)),
      );
      // Elements without an attribute yield `null`, which the filter drops together with empty
      // texts.
      return [document.title, main.innerText, ...described].filter(Boolean).join('\n');
    });
  for (const [address, ...expected] of [
    [`/doctors/${doctor}`, 'Back', 'Academic title', 'Accepts appointments', 'Blood tests'],
    ['/dr/english', 'Phone/video consultation', 'Temporarily Unavailable', 'Blood tests'],
    ['/dr/nobody', 'No doctor was found under the name: nobody', 'Virtual practice | Kelvora'],
  ] as const) {
    await page.goto(address);
    // The last expected text serves as the sign that the page has loaded, so put the one that
    // appears latest at the end of each row.
    await expect.poll(readTexts).toContain(expected.at(-1));
    const texts = await readTexts();
    for (const text of expected) expect(texts).toContain(text);
    // Looks for Romanian letters and for Romanian words that are spelled without them. The word
    // boundaries keep `nou` from matching inside `noun`.
    expect(texts).not.toMatch(/[ăâîșț]|\b(ani|oameni|nou|sumar|membru|prezent|disponibil|gratuit|titlu)\b/i);
  }
});

test('a doctor’s page has no links with unsafe URLs', async ({ page, platform }) => {
  const doctor = addDoctor(platform, {
    social: { personalWebsiteUrl: 'javascript:alert(1)', linkedInUrl: 'https://example.org/in/ana' },
    medicalArticles: [
      { title: 'Fără link', url: 'javascript:alert(1)' },
      { title: 'Cu link', url: 'https://example.org' },
    ],
  });
  await page.goto(`/doctors/${doctor}`);
  await expect(page.getByText('Fără link')).toBeVisible();
  const links = page.getByRole('article').locator('a[target=_blank]');
  // Four addresses were given, but the two that start with `javascript:` must not become links.
  // The article's title still appears as plain text.
  await expect(links).toHaveCount(2);
  for (const link of await links.all()) {
    await expect(link).toHaveAttribute('href', /^https:/);
    await expect(link).toHaveAttribute('rel', 'noopener');
  }
});

test('an unknown practice page offers a link to the list of doctors', async ({ page }) => {
  await page.goto('/dr/nimeni.x');
  await expect(page.getByText('Nu s-a găsit doctorul cu identificatorul: nimeni.x')).toBeVisible();
  await page.getByRole('link', { name: 'Caută doctorul' }).click();
  await expect(page).toHaveURL('/doctors/overview');
  // The capital letters are deliberate: the lookup must find the practice whose username is
  // otherwise written `ana.padureanu`.
  await page.goto('/dr/Ana.Padureanu');
  await expect(page.getByRole('heading', { name: 'Ana Pădureanu' })).toBeVisible();
});

test('a practice page that fails to load can be retried', async ({ page, platform }) => {
  // An id that doesn't exist gets a message of its own, unlike a lookup that fails, which offers a
  // retry.
  await page.goto('/doctors/nimeni');
  await expect(page.getByRole('heading', { name: 'Doctorul nu a fost găsit' })).toBeVisible();

  // The original method is kept so that it can be put back before the retry; otherwise the second
  // attempt would fail as well.
  const lookUp = platform.methods['getDoctorIdByVirtualPracticeUsername']!;
  platform.methods['getDoctorIdByVirtualPracticeUsername'] = () => {
    throw new PlatformError(503);
  };
  await page.goto('/dr/ana.padureanu');
  const retry = page.getByRole('button', { name: 'Încearcă din nou' });
  await retry.waitFor();
  platform.methods['getDoctorIdByVirtualPracticeUsername'] = lookUp;
  await retry.click();
  await expect(page.getByRole('heading', { name: 'Ana Pădureanu' })).toBeVisible();
});

test('the button for more testimonials keeps the focus after each click', async ({ page, platform }) => {
  // This constant hides the imported function of the same name within the test.
  const doctorId = addDoctor(platform);
  const feedbacks = Array.from({ length: 10 }, (_, index) => ({ visibleToAll: true, nickname: `n${index}` }));
  // Each call returns the same 10 of 40 testimonials, whatever its arguments. After the first load
  // 30 are left, and the two presses below bring that to 20 and then 10.
  platform.methods['getDoctorFeedbacks'] = () => ({ numFeedbacks: 40, showFeedbacks: true, feedbacks });
  await page.goto(`/doctors/${doctorId}`);
  const more = page.locator('#feedbacks').getByRole('button', { name: 'Afișează mai multe' });
  // The focus is set only once, so the second press reaches the button only if it was kept.
  await more.focus();
  for (const left of [20, 10]) {
    await page.keyboard.press('Enter');
    await expect(more).toContainText(`(${left})`);
    await expect(more).toBeFocused();
  }
});
