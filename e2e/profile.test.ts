/*
 * Checks the account pages: the doctor's availability switch, the notification preferences, the
 * links on the profile page, the doctor's figures and the choice of language. The first tests are
 * repeated for every combination of window size and input method, and the others run once. Tests
 * set up a user's record directly in the platform's data, act through the page and then compare
 * the page with the stored record. Stored values are polled where the page may be ahead of the
 * platform. Calls are refused, delayed or held back to reach states that pass too quickly
 * otherwise.
 */
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { UserRole } from '../model/records/user';
import {
  callsOf,
  changeDoctor,
  delayCalls,
  expect,
  holdBackOwnRecord,
  refuseCalls,
  screens,
  test,
  userOf,
} from './fixtures';
import { inputMethods, tabTo } from './input-methods';

for (const [screen, viewport] of Object.entries(screens)) {
  for (const [name, hand] of Object.entries(inputMethods)) {
    test.describe(`In a ${screen}-sized window, by ${name}`, () => {
      test.use({ viewport });

      test('a doctor must confirm to stop or start taking questions', async ({ page, platform, signIn }) => {
        changeDoctor(platform, { status: 'green' });
        // Looks the record up anew on each call, so that polling sees later changes.
        const status = () => userOf(platform, 'doctor').doctorProfile?.status;
        await signIn('doctor');
        await page.goto('/profile/overview');
        const toggle = page.getByRole('switch', { name: 'Vrei să primești intrebari?' });
        await expect(toggle).toBeChecked();

        await hand.press(toggle);
        const choice = page.getByRole('group', {
          name: /nu mai primești .* consultațiile stabilite rămân la tine/,
        });
        await expect(choice).toBeVisible();
        // Cancelling must leave the stored status alone and bring the focus back to the switch, so
        // that keyboard users keep their place.
        await hand.press(page.getByRole('button', { name: 'Anulează' }));
        await expect(toggle).toBeChecked();
        await expect(toggle).toBeFocused();
        expect(status()).toBe('green');

        await hand.press(toggle);
        await hand.press(page.getByRole('button', { name: 'Confirmă' }));
        await expect(toggle).not.toBeChecked();
        await expect.poll(status).toBe('red');
        // The description depends on both the status and the virtual practice. Red with an open
        // practice says that the practice still receives questions, red with a closed one says
        // nothing, and green with a closed one says that the practice is closed.
        await expect(toggle).toHaveAccessibleDescription(/^Cabinetul tău virtual primește în continuare/);
        const { virtualPractice } = userOf(platform, 'doctor').doctorProfile!;
        changeDoctor(platform, { virtualPractice: { ...virtualPractice!, status: false } });
        await expect(toggle).toHaveAccessibleDescription('');
        changeDoctor(platform, { status: 'green' });
        await expect(toggle).toHaveAccessibleDescription(/^Cabinetul tău virtual este închis/);
        // The status goes back to red so that the refused call below is an attempt to turn the
        // switch on, after which it must still be off.
        changeDoctor(platform, { status: 'red' });

        await refuseCalls(page, 'updateDoctorProfileStatus');
        await page.reload();
        await hand.press(toggle);
        await hand.press(page.getByRole('button', { name: 'Confirmă' }));
        await expect(page.getByText('Disponibilitatea nu a putut fi schimbată.')).toBeVisible();
        await expect(toggle).not.toBeChecked();
      });

      test('SMS can be turned on only with a valid phone number', async ({ page, platform, signIn }) => {
        const { _id, patientProfile } = userOf(platform, 'patient');
        // The test needs a patient without a phone number, whose only option is e-mail about the
        // account.
        platform.data.users.update(_id, {
          patientProfile: { ...patientProfile!, phone: undefined },
          marketingCommunicationOptions: ['account'],
        });
        await signIn('patient');
        await page.goto('/profile/overview?source=mail');
        await hand.press(page.getByRole('link', { name: 'Preferințe notificări' }));
        const sms = page
          .getByRole('group', { name: 'Informații activitate cont' })
          .getByRole('switch', { name: 'SMS' });
        const phone = page.getByLabel('Telefon / SMS');
        const save = page.getByRole('button', { name: 'Actualizează' });
        await expect(sms).toBeDisabled();
        // The hint is expected twice on the page, so a single visible match would not be enough.
        await expect(page.getByText('Este necesar să ai un numar de telefon')).toHaveCount(2);

        await hand.type(phone, '0722 12');
        await expect(page.getByText('Formatul numărului de telefon nu este valid')).toBeVisible();
        await expect(save).toBeDisabled();

        await hand.type(phone, '0722 123 456');
        // Typing a valid number is not enough: the SMS switch stays disabled until the number has
        // been saved.
        await expect(sms).toBeDisabled();
        // Changes the record from outside while the typed number is still unsaved. The e-mail
        // switch must follow the new record, but the text in the phone field must not be
        // overwritten by it.
        platform.data.users.update(_id, { marketingCommunicationOptions: ['account', 'marketing'] });
        await expect(
          page.getByRole('group', { name: 'Informații utile' }).getByLabel('E-mail'),
        ).toBeChecked();
        await expect(phone).toHaveValue('0722 123 456');

        await hand.press(save);
        await expect(page.getByText('Numărul de telefon a fost actualizat cu succes.')).toBeVisible();
        expect(userOf(platform, 'patient').patientProfile?.phone).toBe('0722 123 456');
        await expect(save).toBeEnabled();
        await hand.press(sms);
        await expect(sms).toBeChecked();
        // The comparison includes the order: the new option is added after the two that were
        // stored.
        await expect
          .poll(() => userOf(platform, 'patient').marketingCommunicationOptions)
          .toEqual(['account', 'marketing', 'account-sms']);
      });

      test('a single switch turns on all notifications', async ({ page, platform, signIn }) => {
        const { _id } = userOf(platform, 'doctor');
        platform.data.users.update(_id, { marketingCommunicationOptions: ['marketing'] });
        await signIn('doctor');
        await page.goto('/profile/marketing-communication?source=mail');
        const all = page.getByRole('group', { name: 'Toate notificările' }).getByRole('switch');
        await hand.press(all);
        await expect(all).toBeChecked();
        await expect(all).toBeDisabled();
        // The stored list must have exactly this order, even though 'marketing' was the only
        // option at the start.
        await expect
          .poll(() => userOf(platform, 'doctor').marketingCommunicationOptions)
          .toEqual(['dynamic', 'dynamic-sms', 'account', 'account-sms', 'marketing', 'marketing-sms']);
        await page.reload();
        // Six switches for the single options and the one for all of them make seven.
        await expect(page.getByRole('switch', { checked: true })).toHaveCount(7);
      });
    });
  }
}

test.describe('The profile page', () => {
  const doctorsSettings = ['documents', 'doctor-fees', 'doctor-feedbacks', 'news'];
  const account = ['/help', 'marketing-communication', 'change-password'];
  // Each entry describes one kind of user. The optional doctorProfile overrides fields of the
  // doctor's profile, reads is a text that the page must contain, and entries lists the expected
  // links in the order of the page. Entries without a leading slash are relative to /profile/.
  const visitors: {
    who: string;
    role: UserRole;
    doctorProfile?: Partial<DoctorProfile>;
    reads?: string;
    entries: string[];
  }[] = [
    { who: 'an administrator', role: 'admin', entries: ['edit-admin', 'change-password'] },
    {
      who: 'a patient',
      role: 'patient',
      entries: ['ambassador-referral', 'edit-patient', 'wallet', ...account],
    },
    {
      who: 'a doctor with a practice',
      role: 'doctor',
      entries: [
        'doctor-referral',
        'doctor-feedbacks',
        'edit-doctor',
        'edit-medical-tests',
        'video-meetings-schedule',
        'doctor-virtual-practice-share',
        'doctor-virtual-practice-settings',
        ...doctorsSettings,
        ...account,
      ],
    },
    {
      who: 'a new doctor',
      role: 'doctor',
      doctorProfile: {
        verified: false,
        badges: {},
        documents: {},
        virtualPractice: undefined,
        videoMeeting: false,
      },
      reads: 'este necesară încărcarea documentelor',
      entries: ['edit-doctor', 'edit-medical-tests', ...doctorsSettings, ...account],
    },
    {
      who: 'a resident doctor',
      role: 'doctor',
      doctorProfile: {
        verified: false,
        titleCategory: 'Medic Rezident',
        badges: {},
        virtualPractice: undefined,
        editProfileFreeze: true,
      },
      reads: 'procesul de activare pentru medici rezidenti este oprit',
      entries: ['video-meetings-schedule', ...doctorsSettings, ...account],
    },
  ];

  // Where no special text is given, the page must at least contain 'Logout', which shows that it
  // isn't empty.
  for (const { who, role, doctorProfile, reads = 'Logout', entries } of visitors) {
    test(`${who} sees links to all account pages that they may use`, async ({ page, platform, signIn }) => {
      if (doctorProfile) changeDoctor(platform, doctorProfile);
      await page.setViewportSize({ width: 360, height: 740 });
      await signIn(role);
      // Links from e-mails add this query, which must not leave the page empty.
      await page.goto('/profile?source=mail');
      const hub = page.locator('user-profile');
      await expect(hub).toContainText(reads);

      // For example, 'wallet' becomes '/profile/wallet', while '/help' stays as it is.
      const addresses = entries.map((path) => (path.startsWith('/') ? path : `/profile/${path}`));
      // Links are compared in page order, so a missing, additional or misplaced one fails the
      // test. Addresses that don't start with a slash are left out. Polling allows for links that
      // appear only once the user's record has loaded.
      await expect
        .poll(() =>
          hub
            .getByRole('link')
            .evaluateAll((links) =>
              links.map((link) => link.getAttribute('href')).filter((address) => address?.startsWith('/')),
            ),
        )
        .toEqual(addresses);
      // At a width of 360 pixels the page must not scroll sideways.
      expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth)).toBe(true);

      // Every list of entries ends with 'change-password', so the last link leads there for each
      // kind of user. Reaching it with the Tab key shows that the links work without a mouse.
      await tabTo(hub.getByRole('link').last());
      await page.keyboard.press('Enter');
      await expect(page).toHaveURL('/profile/change-password');
    });
  }

  test('a doctor’s profile explains the share of satisfied patients', async ({ page, platform, signIn }) => {
    // Seven of eight votes give the ratio 0.875, which the list rounds to 88% and the dialog shows
    // as 87.50%. Two of the three feedbacks are visible to all, hence '2 Testimoniale', and a
    // single person helped needs the singular 'om'.
    changeDoctor(platform, {
      badges: { greatFeedback: { thumbsRatio: 0.875 } },
      activity: { helped: 1, thumbsUps: 7, thumbsDowns: 1 },
      feedbacks: [{ visibleToAll: true }, { visibleToAll: false }, { visibleToAll: true }],
    });
    await signIn('doctor');
    await page.goto('/profile/overview');
    const figures = page.locator('doctor-badges > ul > li');
    await expect(figures).toContainText([
      'Utilizatori mulțumiți: 88%',
      'Am ajutat 1 om',
      '2 Testimoniale',
      'Timp de răspuns: 10-24 ore (estimat)',
    ]);
    await figures.first().getByRole('button').click();
    const dialog = page.getByRole('dialog', { name: 'Utilizatori mulțumiți' });
    await expect(dialog).toContainText('Procentajul tău actual este de 87.50%');
    // Closing the dialog must return the focus to the button that opened it.
    await page.keyboard.press('Escape');
    await expect(dialog).toBeHidden();
    await expect(figures.first().getByRole('button')).toBeFocused();
  });

  test('a patient who switches the language to English sees the whole page in English', async ({
    page,
    signIn,
  }) => {
    // These letters don't occur in ordinary English words, so finding one in the main part of the
    // page reveals a text left in Romanian. Romanian words without such letters go unnoticed.
    const romanian = /[ăâîșț]/i;
    await signIn('patient');
    await page.goto('/profile/overview');
    await page.getByLabel('Schimbă limba').selectOption('en');
    await expect(page.getByRole('heading', { name: 'General settings' })).toBeVisible();
    await expect(page.locator('main')).not.toContainText(romanian);
    await page.getByRole('link', { name: 'Notification preferences' }).click();
    await expect(page.getByRole('switch', { name: 'SMS' }).first()).toBeVisible();
    await expect(page.locator('main')).not.toContainText(romanian);
    // Opening the page afresh shows that the chosen language outlasts a page load.
    await page.goto('/profile/overview');
    await expect(page.getByRole('heading', { name: 'General settings' })).toBeVisible();

    await page.getByRole('button', { name: 'Logout' }).click();
    await expect(page).toHaveURL('/doctors/overview');
    // After logging out, the same address must lead to the login page.
    await page.goto('/profile/overview');
    await expect(page).toHaveURL(/\/login/);
  });
});

test.describe('The notification preferences', () => {
  test('several quick changes are all saved', async ({ page, platform, signIn }) => {
    const { _id } = userOf(platform, 'doctor');
    platform.data.users.update(_id, { marketingCommunicationOptions: ['account'] });
    await signIn('doctor');
    await page.goto('/profile/marketing-communication');
    // The script below doesn't wait for elements, so all seven switches must be there before it
    // runs.
    await expect(page.getByRole('switch')).toHaveCount(7);
    // Clicking all the boxes within one script leaves no time for a reply between the clicks. Each
    // save therefore has to include the changes made before it, or an earlier choice would be
    // lost.
    await page.evaluate(() =>
      document.querySelectorAll<HTMLInputElement>('input[id$="-by-sms"]').forEach((box) => box.click()),
    );
    await expect
      .poll(() => userOf(platform, 'doctor').marketingCommunicationOptions)
      .toEqual(['account', 'dynamic-sms', 'account-sms', 'marketing-sms']);
  });

  test('no preference can be changed before the stored preferences have loaded', async ({ page, signIn }) => {
    // Only part of the user's own record arrives until sendRest is called.
    const sendRest = await holdBackOwnRecord(page);
    await signIn('patient');
    await page.goto('/profile/marketing-communication');
    // The e-mail address proves that the page is already drawn from the partial record. Without
    // this step, the count of zero enabled switches would also hold for an empty page.
    await expect(page.getByLabel('E-mail').first()).toHaveValue('maria@example.org');
    await expect(page.getByRole('switch', { disabled: false })).toHaveCount(0);
    await sendRest();
    await expect(page.getByRole('switch', { disabled: false }).first()).toBeVisible();
  });

  test('a switch that is changed while all notifications are being turned on leaves the others on', async ({
    page,
    platform,
    signIn,
  }) => {
    platform.data.users.update(userOf(platform, 'patient')._id, { marketingCommunicationOptions: [] });
    // Recording starts before the page is used, so that the first save has index 0 and the second
    // has index 1.
    const saves = callsOf(page, 'updateMarketingCommunicationOptions');
    await signIn('patient');
    await page.goto('/profile/marketing-communication');
    // Saving is held up until release is called, so the switch is pressed while the first save is
    // still under way.
    const release = delayCalls(platform, 'updateMarketingCommunicationOptions');
    await page.getByRole('button', { name: 'Activează toate notificările' }).click();
    await page.getByRole('group', { name: 'Informații utile' }).getByLabel('E-mail').press('Space');
    release();
    // The second save must still contain the options that the first one turned on. Until it has
    // been recorded, saves[1] is undefined and polling goes on.
    await expect.poll(() => saves[1]?.[1]).toEqual(expect.arrayContaining(['account', 'marketing']));
  });

  test('a preference returns to its stored value when saving fails', async ({ page, platform, signIn }) => {
    const { _id, patientProfile } = userOf(platform, 'patient');
    // The stored number differs from the one typed below, so the field shows which of the two it
    // kept.
    platform.data.users.update(_id, {
      patientProfile: { ...patientProfile!, phone: '0700 000 001' },
      marketingCommunicationOptions: ['account'],
    });
    await refuseCalls(page, 'updateMarketingCommunicationOptions', 'updatePatientPhoneNumber');
    await signIn('patient');
    await page.goto('/profile/marketing-communication');
    const news = page.getByRole('group', { name: 'Informații utile' }).getByLabel('E-mail');
    await news.press('Space');
    await expect(page.getByText('Preferințele nu au putut fi salvate.')).toBeVisible();
    // A refused switch goes back to the stored value, whereas a refused phone number stays in its
    // field, so that the user can try again without retyping it.
    await expect(news).not.toBeChecked();

    const phone = page.getByLabel('Telefon / SMS');
    await phone.fill('0722 123 456');
    const update = page.getByRole('button', { name: 'Actualizează' });
    await update.click();
    await expect(update).toBeEnabled();
    await expect(phone).toHaveValue('0722 123 456');
    await expect(page.getByText('Numărul de telefon nu a putut fi salvat.')).toBeVisible();
    await expect(page.getByText('actualizat cu succes')).toHaveCount(0);
  });
});
