import type { Page } from '@playwright/test';
import type { User } from '../model/records/user';
import {
  DoctorCategories,
  FORCE_INCLUDE_IN_PRIMARY_LIST,
  PLATFORM_MAIN_TYPES,
} from '../model/tables/specialties';
import type { LocalPlatform } from '../platform/platform';
import { expect, test } from './fixtures';

const PHONE = { width: 390, height: 844 };
const viewports = [PHONE, { width: 1280, height: 720 }, { width: 2560, height: 1440 }];

const specialty = (page: Page, name: string) => page.getByRole('link', { name, exact: true });
const doctors = (page: Page) => page.locator('doctor-row');
const box = (page: Page) => page.getByRole('textbox', { name: 'Caută doctori' });
const backArrow = (page: Page) => page.locator('doctors-list').getByRole('link', { name: 'Înapoi' });

const doctorsOf = ({ data }: LocalPlatform, category: string): User[] =>
  data.users.find(
    ({ doctorProfile }) =>
      doctorProfile?.category === category && doctorProfile.verified && !doctorProfile.hidden,
  );

const hide = ({ data }: LocalPlatform, { _id }: User, hidden: boolean) =>
  data.users.update(_id, ({ doctorProfile }) => ({ doctorProfile: { ...doctorProfile!, hidden } }));

for (const viewport of viewports) {
  test.describe(`At ${viewport.width} x ${viewport.height}`, () => {
    test.use({ viewport });

    test('every way back leads one step back, also after a reload', async ({ page }) => {
      await page.goto('/');
      await expect(page).toHaveURL('/doctors/overview');
      await specialty(page, 'Cardiologie').click();
      await doctors(page).filter({ hasText: 'Ana Pădureanu' }).click();
      const profile = page.getByRole('heading', { name: 'Dr. Ana Pădureanu' });
      await expect(profile).toBeVisible();
      await page.reload();
      await expect(profile).toBeVisible();

      await page.goBack();
      await expect(profile).toBeHidden();
      await expect(doctors(page).first()).toBeVisible();
      await backArrow(page).click();
      await expect(page).toHaveURL('/doctors/overview');
      await expect(specialty(page, 'Urologie')).toBeVisible();
      await page.goBack();
      await expect(doctors(page).first()).toBeVisible();
      await page.goBack();
      await expect(specialty(page, 'Urologie')).toBeVisible();
      await page.goBack();
      await expect(page).toHaveURL('about:blank');
    });

    for (const few of [false, true]) {
      test(`scrolling reaches each specialty ${few ? 'where only two of the first ten have doctors' : 'once and in order'}`, async ({
        page,
        platform,
      }) => {
        const missing = few
          ? DoctorCategories.slice(0, 10)
              .filter((name) => !['Urologie', 'Cardiologie'].includes(name))
              .flatMap((name) => doctorsOf(platform, name))
          : [];
        missing.forEach((doctor) => hide(platform, doctor, true));
        const inGroups = PLATFORM_MAIN_TYPES.flatMap(({ categories }) => categories);
        const expected = DoctorCategories.filter(
          (name) =>
            doctorsOf(platform, name).length &&
            (!inGroups.includes(name) || FORCE_INCLUDE_IN_PRIMARY_LIST.includes(name)),
        );
        expect(expected.length).toBeGreaterThan(10);
        try {
          await page.goto('/');
          await specialty(page, 'Cardiologie').hover();
          await expect(async () => {
            await page.mouse.wheel(0, 400);
            expect(
              await page.locator('doctors-list').getByRole('heading', { level: 2 }).allInnerTexts(),
            ).toEqual(expected);
            await expect(specialty(page, expected.at(-1)!)).toBeInViewport({ timeout: 50 });
          }).toPass({ intervals: [50] });
        } finally {
          missing.forEach((doctor) => hide(platform, doctor, false));
        }
      });
    }

    test('a specialty found by a search opens each time, by keyboard too', async ({ page }) => {
      await page.goto('/');
      await specialty(page, 'Urologie').waitFor();
      await box(page).focus();
      await page.keyboard.type('cardio');
      await specialty(page, 'Cardiologie').press('Enter');
      await expect(doctors(page).first()).toBeVisible();

      await backArrow(page).press('Enter');
      await specialty(page, 'Cardiologie').press('Enter');
      await expect(doctors(page).first()).toBeVisible();

      await page.getByRole('button', { name: 'Șterge căutarea' }).press('Enter');
      await specialty(page, 'Cardiologie').press('Enter');
      await expect(doctors(page).first()).toBeVisible();

      await box(page).fill('zzzz');
      await expect(page.getByText('Niciun rezultat pentru "zzzz"')).toBeVisible();
      await box(page).fill('');
      await expect(page.getByRole('heading', { name: 'Căutări recente' })).toBeVisible();
      await expect(specialty(page, 'Cardiologie')).toHaveCount(1);
    });
  });
}

test.describe('On a phone', () => {
  test.use({ viewport: PHONE });
  const offset = (page: Page) => page.evaluate(() => Math.round(scrollY));
  const scrollTo = async (page: Page, name: string) => {
    await specialty(page, name).evaluate((link) => link.scrollIntoView({ block: 'center' }));
    return offset(page);
  };

  test('the way back from a doctor, and from a specialty, leads to where the patient was', async ({
    page,
  }) => {
    await page.goto('/');
    await specialty(page, 'Urologie').waitFor();
    const inSpecialties = await scrollTo(page, 'Cardiologie');
    expect(inSpecialties).toBeGreaterThan(200);
    await specialty(page, 'Cardiologie').click();

    await expect(doctors(page).first()).toBeInViewport();
    const doctor = doctors(page).nth(9);
    await doctor.scrollIntoViewIfNeeded();
    const inDoctors = await offset(page);
    expect(inDoctors).toBeGreaterThan(200);
    for (const wayBack of [() => page.getByRole('link', { name: 'Înapoi' }).click(), () => page.goBack()]) {
      await doctor.click();
      await expect(page.locator('doctor-profile h1')).toBeInViewport();
      await wayBack();
      await expect(doctor).toBeInViewport();
      expect(await offset(page)).toBe(inDoctors);
    }

    await backArrow(page).click();
    await expect(specialty(page, 'Cardiologie')).toBeInViewport();
    expect(await offset(page)).toBe(inSpecialties);
  });

  test('a specialty with 300 doctors scrolls smoothly, and nothing jumps', async ({ page, platform }) => {
    const [model] = doctorsOf(platform, 'Urologie');
    const many = Array.from({ length: 300 }, (_, index) =>
      platform.data.users.insert({
        roles: ['doctor'],
        doctorProfile: { ...model!.doctorProfile!, lastName: `Numărul ${index}` },
      }),
    );
    try {
      await page.addInitScript(() => {
        const record = { jumps: 0, longest: 0 };
        Object.assign(window, { record });
        new PerformanceObserver((list) =>
          list
            .getEntries()
            .forEach((entry) => (record.jumps += (entry as unknown as { value: number }).value)),
        ).observe({ type: 'layout-shift', buffered: true });
        new PerformanceObserver((list) =>
          list.getEntries().forEach(({ duration }) => (record.longest = Math.max(record.longest, duration))),
        ).observe({ type: 'longtask' });
      });
      const record = () =>
        page.evaluate(() => (window as unknown as { record: { jumps: number; longest: number } }).record);
      await page.goto('/');
      await specialty(page, 'Urologie').click();
      await expect(doctors(page)).toHaveCount(301);
      await page.evaluate(() =>
        Object.assign((window as unknown as { record: object }).record, { longest: 0 }),
      );
      await doctors(page).first().hover();
      for (let step = 0; step < 25; step++) {
        await page.mouse.wheel(0, 1500);
        await page.waitForTimeout(16);
      }
      await expect(doctors(page).last()).toBeInViewport();
      const { jumps, longest } = await record();
      expect(jumps).toBeLessThan(0.01);
      expect(longest).toBeLessThan(100);
    } finally {
      many.forEach(({ _id }) => platform.data.users.remove(_id));
    }
  });
});

test('a failed load says so, and can be tried again', async ({ page }) => {
  let isRefused = true;
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      const { id, method } = JSON.parse(String(text));
      if (method !== 'getDoctorsByCategory' || !isRefused) return server.send(text);
      socket.send(JSON.stringify({ msg: 'result', id, error: { error: 500 } }));
      socket.send(JSON.stringify({ msg: 'updated', methods: [id] }));
    });
  });
  await page.goto('/doctors/overview?specialty=Cardiologie');
  await expect(page.getByText('Doctorii nu au putut fi încărcați.')).toBeVisible();
  isRefused = false;
  await page.getByRole('button', { name: 'Încearcă din nou' }).click();
  await expect(doctors(page).first()).toBeVisible();
});

test('an administrator changes the order of the doctors', async ({ page, platform, signIn }) => {
  await signIn('admin');
  await page.goto('/doctors/overview?specialty=Cardiologie');
  const names = () => doctors(page).locator('strong').allInnerTexts();
  await doctors(page).first().waitFor();
  const [first, second, third] = await names();
  await page.getByRole('button', { name: 'Ordonează doctorii' }).click();
  await page.getByRole('button', { name: 'Mută mai sus' }).nth(2).click();
  await expect.poll(async () => (await names()).slice(0, 3)).toEqual([first, third, second]);
  platform.data.doctorsOrders.remove('Cardiologie');
});

test("a signed-in patient's choices are remembered in the account", async ({ page, platform, signIn }) => {
  await signIn('patient');
  await page.goto('/');
  await specialty(page, 'Urologie').click();
  await expect(doctors(page).first()).toBeVisible();
  await box(page).click();
  await expect(page.locator('search-recommendations').getByRole('link').first()).toHaveText('Urologie');
  const remembering = platform.data.users.find(
    ({ searchHistory }) => searchHistory?.[0]?.categoryName === 'Urologie',
  );
  expect(remembering).toHaveLength(1);
});
