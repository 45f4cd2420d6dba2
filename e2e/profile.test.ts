import type { Page } from '@playwright/test';
import type { User, UserRole } from '../model/records/user';
import { demoLogins } from '../platform/demo/demo-data';
import type { LocalPlatform } from '../platform/platform';
import { expect, test } from './fixtures';

const PHONE = { width: 390, height: 844 };

/** The record of the user that `signIn` signs in. */
function userOf({ data }: LocalPlatform, role: UserRole): User {
  const { email } = demoLogins.find((login) => login.role === role)!;
  return data.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
}

/** Has the platform refuse every call of the methods. */
const refuse = (page: Page, ...methods: string[]) =>
  page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      const { id, method: called } = JSON.parse(String(text));
      if (!methods.includes(called)) return server.send(text);
      socket.send(JSON.stringify({ msg: 'result', id, error: { error: 500 } }));
      socket.send(JSON.stringify({ msg: 'updated', methods: [id] }));
    });
  });

test.describe('The profile page', () => {
  const entries: Record<UserRole, string[]> = {
    patient: [
      'ambassador-referral',
      'edit-patient',
      'wallet',
      '/help',
      'marketing-communication',
      'change-password',
    ],
    doctor: [
      'doctor-referral',
      'doctor-feedbacks',
      'edit-doctor',
      'edit-medical-tests',
      'video-meetings-schedule',
      'doctor-virtual-practice-share',
      'doctor-virtual-practice-settings',
      'documents',
      'doctor-fees',
      'doctor-feedbacks',
      'news',
      '/help',
      'marketing-communication',
      'change-password',
    ],
    admin: ['edit-admin', 'change-password'],
  };

  for (const [role, expected] of Object.entries(entries) as [UserRole, string[]][]) {
    test(`leads the ${role} to every screen of the account, by keyboard alone, on a narrow phone`, async ({
      page,
      signIn,
    }) => {
      await page.setViewportSize({ width: 360, height: 740 });
      await signIn(role);
      // The address of a mailed link: its query doesn't blank the page.
      await page.goto('/profile?source=mail');
      const hub = page.locator('user-profile');
      await expect(hub.getByRole('button', { name: 'Logout' })).toBeVisible();

      const addresses = expected.map((path) => (path.startsWith('/') ? path : `/profile/${path}`));
      await expect
        .poll(() =>
          hub.getByRole('link').evaluateAll((links) => links.map((link) => link.getAttribute('href'))),
        )
        .toEqual(addresses);
      expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth)).toBe(true);

      await hub.getByRole('button', { name: 'Logout' }).focus();
      await page.keyboard.press('Shift+Tab');
      await page.keyboard.press('Enter');
      await expect(page).toHaveURL('/profile/change-password');
    });
  }

  test('asks a doctor twice before it changes the availability, and tells the truth after a refusal', async ({
    page,
    platform,
    signIn,
  }) => {
    const doctor = userOf(platform, 'doctor');
    platform.data.users.update(doctor._id, { doctorProfile: { ...doctor.doctorProfile!, status: 'green' } });
    const status = () => platform.data.users.get(doctor._id)?.doctorProfile?.status;
    await signIn('doctor');
    await page.goto('/profile/overview');
    const toggle = page.getByRole('switch', { name: 'Vrei să primești intrebari?' });
    await expect(toggle).toBeChecked();

    await toggle.press('Space');
    await expect(page.getByText('Vrei să nu mai primești intrebari?')).toBeVisible();
    await expect(page.getByRole('button', { name: 'Anulează' })).toBeFocused();
    await page.keyboard.press('Enter');
    await expect(toggle).toBeFocused();
    await expect(toggle).toBeChecked();
    expect(status()).toBe('green');

    await toggle.press('Space');
    await page.getByRole('button', { name: 'Confirmă' }).click();
    await expect(toggle).not.toBeChecked();
    await expect.poll(status).toBe('red');

    await refuse(page, 'updateDoctorProfileStatus');
    await page.reload();
    await toggle.press('Space');
    await page.getByRole('button', { name: 'Confirmă' }).click();
    await expect(toggle).not.toBeChecked();
  });

  test('tells doctors what their figures mean', async ({ page, platform, signIn }) => {
    const { _id, doctorProfile } = userOf(platform, 'doctor');
    platform.data.users.update(_id, {
      doctorProfile: {
        ...doctorProfile!,
        badges: { greatFeedback: { thumbsRatio: 0.875 } },
        activity: { helped: 1, thumbsUps: 7, thumbsDowns: 1 },
        feedbacks: [{ visibleToAll: true }, { visibleToAll: false }, { visibleToAll: true }],
      },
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
    await page.keyboard.press('Escape');
    await expect(dialog).toBeHidden();
    await expect(figures.first().getByRole('button')).toBeFocused();
  });

  test('speaks the language that a patient chooses, now and later, and signs out', async ({
    page,
    signIn,
  }) => {
    await signIn('patient');
    await page.goto('/profile/overview');
    await page.getByLabel('Schimbă limba').selectOption('en');
    await expect(page.getByRole('link', { name: 'Notification preferences' })).toBeVisible();
    await page.reload();
    await expect(page.getByRole('heading', { name: 'General settings' })).toBeVisible();

    await page.getByRole('button', { name: 'Logout' }).click();
    await expect(page).toHaveURL('/doctors/overview');
    await page.goto('/profile/overview');
    await expect(page).toHaveURL(/\/login/);
  });
});

test.describe('The notification preferences', () => {
  test.use({ viewport: PHONE });

  test('open the SMS switches only once a valid phone number is stored', async ({
    page,
    platform,
    signIn,
  }) => {
    const { _id, patientProfile } = userOf(platform, 'patient');
    platform.data.users.update(_id, {
      patientProfile: { ...patientProfile!, phone: undefined },
      marketingCommunicationOptions: ['account'],
    });
    const stored = () => platform.data.users.get(_id)!;
    await signIn('patient');
    await page.goto('/profile/marketing-communication?source=mail');
    const sms = page
      .getByRole('group', { name: 'Informații activitate cont' })
      .getByRole('switch', { name: 'SMS' });
    const phone = page.getByLabel('Telefon / SMS');
    const save = page.getByRole('button', { name: 'Actualizează' });
    await expect(sms).toBeDisabled();
    await expect(page.getByText('Este necesar să ai un numar de telefon')).toHaveCount(2);

    await phone.fill('0722 12');
    await expect(page.getByText('Formatul numărului de telefon nu este valid')).toBeVisible();
    await expect(save).toBeDisabled();

    await phone.fill('0722 123 456');
    await expect(sms).toBeDisabled();
    // Another device changes the record: what is being typed stays.
    platform.data.users.update(_id, { marketingCommunicationOptions: ['account', 'marketing'] });
    await expect(page.getByRole('group', { name: 'Informații utile' }).getByLabel('E-mail')).toBeChecked();
    await expect(phone).toHaveValue('0722 123 456');

    await save.click();
    await expect(page.getByText('Numărul de telefon a fost actualizat cu succes.')).toBeVisible();
    expect(stored().patientProfile?.phone).toBe('0722 123 456');
    await sms.press('Space');
    await expect(sms).toBeChecked();
    await expect
      .poll(() => stored().marketingCommunicationOptions)
      .toEqual(['account', 'marketing', 'account-sms']);
  });

  test('switch everything on at once, and keep fast choices together', async ({ page, platform, signIn }) => {
    const { _id } = userOf(platform, 'doctor');
    platform.data.users.update(_id, { marketingCommunicationOptions: [] });
    const stored = () => platform.data.users.get(_id)!.marketingCommunicationOptions;
    await signIn('doctor');
    await page.goto('/profile/marketing-communication');
    const all = page.getByRole('group', { name: 'Toate notificările' }).getByRole('switch');
    await all.press('Space');
    await expect(all).toBeChecked();
    await expect(all).toBeDisabled();
    await expect
      .poll(stored)
      .toEqual(['dynamic', 'dynamic-sms', 'account', 'account-sms', 'marketing', 'marketing-sms']);

    // Faster than the platform answers.
    await page.evaluate(() =>
      document.querySelectorAll<HTMLInputElement>('input[id$="-by-sms"]').forEach((box) => box.click()),
    );
    await expect.poll(stored).toEqual(['dynamic', 'account', 'marketing']);
    await expect(all).not.toBeChecked();
  });

  test('say so when a change was refused, and show what is stored', async ({ page, platform, signIn }) => {
    const { _id, patientProfile } = userOf(platform, 'patient');
    platform.data.users.update(_id, {
      patientProfile: { ...patientProfile!, phone: '0700 000 001' },
      marketingCommunicationOptions: ['account'],
    });
    await refuse(page, 'updateMarketingCommunicationOptions', 'updatePatientPhoneNumber');
    await signIn('patient');
    await page.goto('/profile/marketing-communication');
    const news = page.getByRole('group', { name: 'Informații utile' }).getByLabel('E-mail');
    await news.press('Space');
    await expect(page.getByText('Modificarea nu a putut fi salvată.')).toBeVisible();
    await expect(news).not.toBeChecked();

    const phone = page.getByLabel('Telefon / SMS');
    await phone.fill('0722 123 456');
    await page.getByRole('button', { name: 'Actualizează' }).click();
    await expect(phone).toHaveValue('0700 000 001');
    await expect(page.getByText('actualizat cu succes')).toHaveCount(0);
  });
});
