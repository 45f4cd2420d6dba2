import type { Locator, Page } from '@playwright/test';
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { User, UserRole } from '../model/records/user';
import { demoLogins } from '../platform/demo/demo-data';
import type { LocalPlatform } from '../platform/platform';
import { expect, test } from './fixtures';

const screens = { phone: { width: 390, height: 844 }, desktop: { width: 1280, height: 720 } };

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const ask = (page: Page) => button(page, 'Scrie întrebare');
const notice = (page: Page) => page.getByText('Doctorul este indisponibil momentan');
const path = (page: Page) => new URL(page.url()).pathname;

/** A doctor of the test's own, like one of the demo data, so that tests don't see each other's changes. */
function addDoctor({ data }: LocalPlatform, profile: Partial<DoctorProfile> = {}): string {
  const model = data.users.findOne(({ doctorProfile }) => doctorProfile?.lastName === 'Brădescu')!;
  return data.users.insert({ roles: ['doctor'], doctorProfile: { ...model.doctorProfile!, ...profile } })._id;
}
const changeProfile = ({ data }: LocalPlatform, id: string, profile: Partial<DoctorProfile>) =>
  data.users.update(id, ({ doctorProfile }) => ({ doctorProfile: { ...doctorProfile!, ...profile } }));

function userOf({ data }: LocalPlatform, role: UserRole): User {
  const { email } = demoLogins.find((login) => login.role === role)!;
  return data.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
}

/** Reaches the element as the keyboard does. */
async function tabTo(target: Locator): Promise<void> {
  await target.waitFor();
  for (let presses = 0; presses < 60; presses++) {
    if (await target.evaluate((element) => element === document.activeElement)) return;
    await target.page().keyboard.press('Tab');
  }
  await expect(target).toBeFocused();
}

/** Holds back each answer of the platform that the test names, until the test lets it go. */
async function holdAnswers(page: Page, isHeld: (method: string, params: unknown[]) => boolean) {
  const held: (() => void)[] = [];
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    const ids = new Set<string>();
    socket.onMessage((text) => {
      const { msg, id, method, name, params } = JSON.parse(String(text));
      if ((msg === 'method' || msg === 'sub') && isHeld(method ?? name, params)) ids.add(id);
      server.send(text);
    });
    server.onMessage((text) => {
      const { msg, id, subs } = JSON.parse(String(text));
      const isAnswer = (msg === 'result' && ids.has(id)) || (msg === 'ready' && ids.has(subs[0]));
      if (isAnswer) held.push(() => socket.send(text));
      else socket.send(text);
    });
  });
  return { release: () => held.splice(0).forEach((send) => send()), count: () => held.length };
}

for (const [screen, viewport] of Object.entries(screens)) {
  test.describe(`On a ${screen}`, () => {
    test.use({ viewport });

    test('a practice becomes that of the visitor who signs in on its page, by keyboard', async ({
      page,
      platform,
    }) => {
      const username = `cabinet-${screen}.a.b`;
      const doctor = addDoctor(platform, { virtualPractice: { enabled: true, status: true, username } });
      const { _id, patientProfile } = platform.data.users.findOne(
        ({ emails }) => emails?.[0]?.address === 'ion@example.org',
      )!;
      platform.data.users.update(_id, { patientProfile: { ...patientProfile!, myDoctors: [] } });

      await page.goto(`/dr/${username}`);
      await expect(page.getByRole('heading', { name: 'Dr. Ilinca Brădescu' })).toBeVisible();
      await expect(page.locator('link[rel=canonical]')).toHaveAttribute(
        'href',
        new RegExp(`/doctors/${doctor}$`),
      );
      await expect(page.getByRole('link', { name: 'Înapoi' })).toBeHidden();
      expect(await page.evaluate(() => localStorage.getItem('source'))).toBe(`cv-cabinet-${screen}a.b`);

      await tabTo(ask(page));
      await page.keyboard.press('Enter');
      const login = page.getByRole('dialog');
      await login.getByPlaceholder('Adresă de e-mail').fill('ion@example.org');
      await page.keyboard.press('Enter');
      await login.getByPlaceholder('Parolă').fill('parola-ion');
      await page.keyboard.press('Enter');
      await expect.poll(() => platform.data.users.get(_id)?.patientProfile?.myDoctors).toEqual([doctor]);
      await expect(login).toBeHidden();
      expect(path(page)).toBe(`/dr/${username}`);
    });

    test('a doctor who leaves can no longer be asked, and nothing on the page moves', async ({
      page,
      platform,
    }) => {
      const doctor = addDoctor(platform);
      await page.goto(`/doctors/${doctor}`);
      await expect(ask(page)).toBeEnabled();
      await expect(ask(page)).toBeInViewport();
      const heading = page.getByRole('heading', { name: 'Activitate' });
      const place = await heading.boundingBox();

      changeProfile(platform, doctor, { status: 'red' });
      await expect(notice(page)).toBeInViewport();
      await expect(ask(page)).toBeDisabled();
      expect(await heading.boundingBox()).toEqual(place);

      changeProfile(platform, doctor, { status: 'green' });
      await expect(ask(page)).toBeEnabled();
      await expect(notice(page)).toBeHidden();
    });

    test('the way to ask stays in view to the end of the page', async ({ page, platform }) => {
      await page.goto(`/doctors/${addDoctor(platform)}`);
      await page.getByRole('link', { name: 'Testimoniale' }).press('Enter');
      await expect(
        page.getByRole('heading', { name: 'Testimoniale de la alți utilizatori' }),
      ).toBeInViewport();
      await expect(page).toHaveURL(/#feedbacks$/);
      await page.getByRole('button', { name: 'Afișează mai multe (1)' }).click();
      await page.getByRole('figure').last().scrollIntoViewIfNeeded();
      await expect(ask(page)).toBeInViewport();
      await expect(page.getByRole('figure')).toHaveCount(11);
      expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth)).toBe(true);
    });

    test('everything has its place before its data is here', async ({ page, platform }) => {
      const doctor = addDoctor(platform);
      const answers = await holdAnswers(page, (name) =>
        ['doctorProfiles', 'getAllMedicalTests'].includes(name),
      );
      await page.goto(`/doctors/${doctor}`);
      const portrait = page.locator('doctor-profile .portrait');
      await expect(page.getByText('Se încarcă ...')).toBeAttached();
      const room = await portrait.boundingBox();
      await expect.poll(answers.count).toBe(1);
      answers.release();
      await expect(page.getByRole('heading', { name: 'Interpretare analize' })).toBeVisible();
      expect(await portrait.boundingBox()).toEqual(room);

      const places = () =>
        page.getByRole('heading').evaluateAll((all) => all.map((one) => one.getBoundingClientRect().top));
      const before = await places();
      await expect.poll(answers.count).toBe(1);
      answers.release();
      await expect(page.getByText('Analize de sânge')).toBeVisible();
      expect(await places()).toEqual(before);
    });
  });
}

test('asking leads each visitor to the step that is next for them', async ({
  browser,
  page,
  platform,
  signIn,
}) => {
  const doctor = addDoctor(platform, { freeAnswer: true });
  await page.goto(`/doctors/${doctor}?specialty=Cardiologie`);
  const address = page.url();
  await ask(page).click();
  await expect(page.getByRole('dialog').getByPlaceholder('Adresă de e-mail')).toBeVisible();
  expect(page.url()).toBe(address);

  const as = async (role: UserRole) => {
    const own = await (await browser.newContext({ baseURL: platform.rootUrl })).newPage();
    await signIn(role, own);
    await own.goto(`/doctors/${doctor}`);
    await expect(button(own, 'Login')).toBeHidden();
    return own;
  };
  await expect(ask(await as('doctor'))).toBeDisabled();

  const administrator = await as('admin');
  await ask(administrator).click();
  await expect(administrator.getByRole('dialog')).toBeHidden();

  const patient = await as('patient');
  const { _id, emails } = userOf(platform, 'patient');
  platform.data.users.update(_id, { emails: [] });
  await ask(patient).click();
  await expect(patient.getByRole('dialog', { name: 'Trebuie să adaugi o adresă de email' })).toBeVisible();
  platform.data.users.update(_id, { emails });
});

test("a patient's own doctor shows in the practice, and the way back leads one step back", async ({
  page,
  platform,
  signIn,
}) => {
  const doctor = addDoctor(platform, { virtualPractice: { username: 'propriu' } });
  const { _id, patientProfile } = userOf(platform, 'patient');
  platform.data.users.update(_id, { patientProfile: { ...patientProfile!, myDoctors: [doctor] } });
  await signIn('patient');
  await page.goto('/profile/overview');
  await page.goto(`/doctors/${doctor}`);
  await expect(page).toHaveURL('/dr/propriu');
  await expect(page.getByRole('heading', { name: 'Dr. Ilinca Brădescu' })).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('/profile/overview');
});

test('on a phone a doctor opens at the top, and "Înapoi" leads to the same place of the list', async ({
  page,
}) => {
  await page.setViewportSize(screens.phone);
  await page.goto('/doctors/overview?specialty=Cardiologie');
  const doctor = page.getByRole('link', { name: 'Dr.' }).nth(11);
  await doctor.scrollIntoViewIfNeeded();
  const place = await page.evaluate(() => scrollY);
  expect(place).toBeGreaterThan(300);
  await doctor.click();
  await expect(ask(page)).toBeVisible();
  expect(await page.evaluate(() => scrollY)).toBe(0);
  await page.getByRole('link', { name: 'Înapoi' }).click();
  await expect(page).toHaveURL('/doctors/overview?specialty=Cardiologie');
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(place);
});

test('a late answer for the doctor before is dropped', async ({ page, platform }) => {
  const [first, second] = [addDoctor(platform), addDoctor(platform, { lastName: 'Nouă', feedbacks: [] })];
  const answers = await holdAnswers(
    page,
    (method, [doctorId]) => method === 'getDoctorFeedbacks' && doctorId === first,
  );
  await page.goto(`/doctors/${second}`);
  await page.evaluate((id) => history.pushState(null, '', `/doctors/${id}`), first);
  await page.goBack();
  await page.goForward();
  await expect(page.getByRole('heading', { name: 'Brădescu' })).toBeVisible();
  await expect.poll(answers.count).toBe(1);
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Nouă' })).toBeVisible();
  answers.release();
  await page.waitForTimeout(200);
  await expect(page.getByRole('figure')).toHaveCount(0);
});

test('an address that a doctor typed is a link only when it leads to the web', async ({ page, platform }) => {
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
  await expect(links).toHaveCount(2);
  for (const link of await links.all()) {
    await expect(link).toHaveAttribute('href', /^https:/);
    await expect(link).toHaveAttribute('rel', 'noopener');
  }
});

test('an unknown practice says so', async ({ page }) => {
  await page.goto('/dr/nimeni.x');
  await expect(page.getByText('Nu s-a găsit doctorul cu identificatorul: nimeni.x')).toBeVisible();
});
