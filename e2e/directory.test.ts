/*
 * Walks through the directory of doctors, from specialties to a list of doctors to a profile, and
 * checks navigation, loading on scroll, search, keyboard use, and slow or failing responses. The
 * short helpers at the top return locators, which look up their element anew at each use and so
 * survive navigation. Tests that need other data change the platform's users before they open the
 * page, and those that delay or refuse traffic install their route before the load or click it
 * should affect. Blocks inside a viewport loop repeat their tests for each window size.
 */
import type { Page } from '@playwright/test';
import type { User } from '../model/records/user';
import {
  DoctorCategories,
  FORCE_INCLUDE_IN_PRIMARY_LIST,
  PLATFORM_MAIN_TYPES,
} from '../model/tables/specialties';
import { demoLogins } from '../platform/demo/demo-data';
import { cardiologist, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { callsOf, changeDoctor, expect, screens, test, waitUntilLoaded } from './fixtures';
import { inputMethods, tabTo } from './input-methods';

const { phone, desktop } = screens;
const viewports = [phone, desktop, { width: 2560, height: 1440 }];

/**
 * Matches the whole name, so that a link whose text merely contains the specialty isn't taken for
 * it.
 */
const specialty = (page: Page, name: string) => page.getByRole('link', { name, exact: true });
const doctors = (page: Page) => page.locator('doctor-row');
const box = (page: Page) => page.getByRole('textbox', { name: 'Caută doctori' });
const backArrow = (page: Page) => page.locator('doctors-list').getByRole('link', { name: 'Înapoi' });
const profile = (page: Page) => page.getByRole('heading', { name: 'Dr. Ana Pădureanu' });

/**
 * Returns the doctors that visitors can see in a specialty: verified and not hidden. Unlike the
 * find of an array, this one yields all matches, so callers can use length and flatMap.
 */
const doctorsOf = ({ data }: LocalPlatform, category: string): User[] =>
  data.users.find(
    ({ doctorProfile }) =>
      doctorProfile?.category === category && doctorProfile.verified && !doctorProfile.hidden,
  );

const hide = (platform: LocalPlatform, { _id }: User) => changeDoctor(platform, { hidden: true }, _id);
/** Hides all doctors of eight of the first ten specialties. */
const thinOut = (platform: LocalPlatform) =>
  DoctorCategories.slice(0, 10)
    .filter((name) => !['Urologie', 'Cardiologie'].includes(name))
    .flatMap((name) => doctorsOf(platform, name))
    .forEach((doctor) => hide(platform, doctor));

// The size is part of the title, because Playwright rejects two tests with the same full title in
// one file.
for (const viewport of viewports) {
  test.describe(`At ${viewport.width} x ${viewport.height} pixels`, () => {
    test.use({ viewport });

    test('the browser’s "back" and the page’s back arrow work after a reload', async ({ page }) => {
      await page.goto('/');
      await expect(page).toHaveURL('/doctors/overview');
      await specialty(page, 'Cardiologie').click();
      await doctors(page).filter({ hasText: 'Ana Pădureanu' }).click();
      await expect(profile(page)).toBeVisible();
      // A reload discards the state held in memory, so the steps below have to work from the
      // address and the browser's history alone.
      await page.reload();
      await expect(profile(page)).toBeVisible();

      await page.goBack();
      await expect(profile(page)).toBeHidden();
      await expect(doctors(page).first()).toBeVisible();
      // The arrow adds a history entry instead of going back. The history then reads blank,
      // overview, Cardiologie, overview, which is why three more steps back are needed to reach
      // the blank page.
      await backArrow(page).click();
      await expect(page).toHaveURL('/doctors/overview');
      await expect(specialty(page, 'Urologie')).toBeVisible();
      await page.goBack();
      await expect(doctors(page).first()).toBeVisible();
      await page.goBack();
      await expect(specialty(page, 'Urologie')).toBeVisible();
      // Reaching about:blank also shows that the redirect from / replaced its entry. Otherwise
      // this step would end at / and be redirected again.
      await page.goBack();
      await expect(page).toHaveURL('about:blank');
    });

    for (const few of [false, true]) {
      test(`scrolling down loads the remaining specialties${few ? ' even if many are hidden for lack of doctors' : ''}`, async ({
        page,
        platform,
      }) => {
        // Has to happen before the page is opened, so that the first load already meets
        // specialties without doctors.
        if (few) thinOut(platform);
        const inGroups = PLATFORM_MAIN_TYPES.flatMap(({ categories }) => categories);
        // A specialty is expected in the main list if it has a visible doctor and either belongs
        // to no group or is forced into the list. The filter keeps the order of DoctorCategories,
        // so the comparison below checks the order too.
        const expected = DoctorCategories.filter(
          (name) =>
            doctorsOf(platform, name).length &&
            (!inGroups.includes(name) || FORCE_INCLUDE_IN_PRIMARY_LIST.includes(name)),
        );
        // With ten or fewer, the first load might already show everything, and the test would say
        // nothing about scrolling.
        expect(expected.length).toBeGreaterThan(10);
        await page.goto('/');
        // Puts the pointer over the list, since the wheel scrolls what is under it.
        await specialty(page, 'Cardiologie').hover();
        // Each try scrolls 400 pixels further and fails until the headings are complete and the
        // last specialty is on the screen. The short inner timeout keeps a failed try from
        // delaying the next scroll.
        await expect(async () => {
          await page.mouse.wheel(0, 400);
          expect(
            await page.locator('doctors-list').getByRole('heading', { level: 2 }).allInnerTexts(),
          ).toEqual(expected);
          await expect(specialty(page, expected.at(-1)!)).toBeInViewport({ timeout: 50 });
        }).toPass({ intervals: [50] });
      });
    }

    test('specialties can be searched and opened with the keyboard', async ({ page }) => {
      await page.goto('/');
      await specialty(page, 'Urologie').waitFor();
      await box(page).focus();
      await page.keyboard.type('cardio');
      // Look only in the search results: the list of specialties may still have a link with the same name.
      await page
        .locator('search-recommendations')
        .getByRole('link', { name: 'Cardiologie', exact: true })
        .press('Enter');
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
      // Cardiologie has been opened three times by now, but the recent searches may list it only
      // once. The count covers the whole page, so the list of specialties must not be showing it
      // either.
      await expect(specialty(page, 'Cardiologie')).toHaveCount(1);
    });
  });
}

test.describe('On a large screen', () => {
  test.use({ viewport: { width: 2560, height: 1440 } });

  test('if the first specialties don’t fill the screen, the next ones load without scrolling', async ({
    page,
  }) => {
    const specialties = page.locator('doctors-list h2');
    // If the stylesheet's route were never hit, this would stay Infinity and the last check could
    // not pass by accident.
    let first = Infinity;
    // Holds back the stylesheet until the first specialties are in the page, and counts them at
    // that moment. Any growth beyond this number comes from loading more, as the test itself
    // doesn't scroll.
    await page.route('**/styles-*.css', async (route) => {
      await expect(specialties).not.toHaveCount(0);
      first = await specialties.count();
      await route.continue();
    });
    await page.goto('/');
    await expect.poll(() => specialties.count()).toBeGreaterThan(first);
  });
});

test.describe('On a phone', () => {
  test.use({ viewport: phone });
  // Rounded, because scrollY can be a fraction and the positions are compared for equality.
  const offset = (page: Page) => page.evaluate(() => Math.round(scrollY));
  const scrollTo = async (page: Page, name: string) => {
    await specialty(page, name).evaluate((link) => link.scrollIntoView({ block: 'center' }));
    return offset(page);
  };

  test('going back from a doctor or a specialty restores the scroll position', async ({ page }) => {
    await page.goto('/');
    await specialty(page, 'Urologie').waitFor();
    const inSpecialties = await scrollTo(page, 'Cardiologie');
    // Near the top, a lost position could hardly be told from a restored one, so the test insists
    // on a real distance.
    expect(inSpecialties).toBeGreaterThan(200);
    await specialty(page, 'Cardiologie').click();

    await expect(doctors(page).first()).toBeInViewport();
    const doctor = doctors(page).nth(9);
    await doctor.scrollIntoViewIfNeeded();
    const inDoctors = await offset(page);
    expect(inDoctors).toBeGreaterThan(200);
    // The page's link and the browser's "back" must both lead to the same pixel. The second round
    // relies on this, as it starts where the first one ended.
    for (const goBack of [() => page.getByRole('link', { name: 'Înapoi' }).click(), () => page.goBack()]) {
      await doctor.click();
      await expect(page.locator('doctor-profile').getByRole('heading', { level: 1 })).toBeInViewport();
      await goBack();
      await expect(doctor).toBeInViewport();
      expect(await offset(page)).toBe(inDoctors);
    }

    await backArrow(page).click();
    await expect(specialty(page, 'Cardiologie')).toBeInViewport();
    expect(await offset(page)).toBe(inSpecialties);
  });

  test('after going back from a doctor’s page to the search results, the focus is on that doctor', async ({
    page,
  }) => {
    await page.goto('/');
    await box(page).fill('ana păd');
    const found = page.locator('search-recommendations').getByRole('link', { name: 'Ana Pădureanu' });
    await box(page).press('Enter');
    await expect(box(page)).not.toBeFocused();
    await found.click();
    await expect(profile(page)).toBeVisible();
    // Waits until the network has been quiet for a while, so that requests still running for the
    // profile don't interfere with going back.
    await page.waitForLoadState('networkidle');
    await page.getByRole('link', { name: 'Înapoi' }).click();
    await expect(found).toBeFocused();

    await box(page).fill('');
    await expect(page.getByRole('heading', { name: 'Căutări recente' })).toBeVisible();
    // A list with one pattern demands exactly one link, so the typed fragment "ana păd" must not
    // have become a recent search of its own.
    await expect(page.locator('search-recommendations').getByRole('link')).toHaveText([/Ana Pădureanu/]);
  });

  test('the last visible specialty group is cut off to hint at scrolling', async ({ page }) => {
    for (const width of [320, 360, 390, 430, 540, 700]) {
      await page.setViewportSize({ width, height: 800 });
      await page.goto('/');
      const items = page.locator('doctors-list nav .item');
      await items.first().waitFor();
      // Computes how much of each item lies left of the window's right edge. In a 390 pixel
      // window, an item that starts at 340 and is 100 wide gives 0.5. Fully visible items give 1
      // or more, and those beyond the edge a negative number.
      const shares = await items.evaluateAll((all) =>
        all.map((item) => (innerWidth - item.getBoundingClientRect().left) / item.clientWidth),
      );
      // One item has to be between a quarter and three quarters visible. Less could look like a
      // stray edge, and more like a complete item. The message prints the shares if the check
      // fails.
      expect(
        shares.some((share) => share > 0.25 && share < 0.75),
        `${width} px: ${shares}`,
      ).toBe(true);
    }
  });

  test('a clicked specialty group is marked as selected', async ({ page }) => {
    await page.goto('/');
    for (const name of ['Psihologi', 'Stomatologi']) {
      const group = page.getByRole('link', { name, exact: true });
      await group.click();
      await expect(group).toHaveAttribute('aria-current', 'true');
    }
  });

  test('long lists of doctors scroll smoothly', async ({ page, platform }) => {
    const [{ doctorProfile }] = doctorsOf(platform, 'Urologie') as [User];
    for (let index = 0; index < 300; index++) {
      const lastName = `Numărul ${index}`;
      // Copies an existing profile, so that the new doctors are verified and in the same
      // specialty, and changes only the last name to tell them apart.
      platform.data.users.insert({ roles: ['doctor'], doctorProfile: { ...doctorProfile!, lastName } });
    }
    // Kept in the test's process rather than in the page. The exposed functions below let the page
    // report to it.
    const seen = { jumps: 0, longestTask: 0 };
    await page.exposeFunction('jumped', (distance: number) => (seen.jumps += distance));
    await page.exposeFunction('worked', (time: number) => {
      seen.longestTask = Math.max(seen.longestTask, time);
    });
    // Runs in each new document before the page's own scripts, so the observers don't miss what
    // happens during loading.
    await page.addInitScript(() => {
      type Shift = PerformanceEntry & { value: number; sources: { node?: Node }[] };
      const { jumped, worked } = window as unknown as Record<string, (value: number) => void>;
      new PerformanceObserver((list) => {
        for (const { value, sources } of list.getEntries() as Shift[]) {
          // Ignore icons: loading them counts as a shift, although nothing else moves.
          if (sources.some(({ node }) => node?.parentElement?.matches('doctors :not(i)'))) jumped!(value);
        }
      }).observe({ type: 'layout-shift', buffered: true });
      // Browsers report a task here only if it blocks the main thread for more than 50
      // milliseconds, so longestTask stays 0 when all tasks are shorter.
      new PerformanceObserver((list) => {
        list.getEntries().forEach(({ duration }) => worked!(duration));
      }).observe({ type: 'longtask' });
    });
    /** Retries, because scrolling can stutter on a busy machine. */
    const scrollSmoothly = () =>
      expect(async () => {
        // Each try begins at the top with a fresh longestTask, so one stutter doesn't spoil the
        // retries. The jumps are not reset: they add up over the whole test and have to be 0 at
        // the end.
        await page.evaluate(() => window.scrollTo(0, 0));
        seen.longestTask = 0;
        // Scrolls up to 25 times 1500, or 37,500 pixels, with a pause of about one frame at 60 Hz
        // after each step.
        for (let step = 0; step < 25; step++) {
          await page.mouse.wheel(0, 1500);
          await page.waitForTimeout(16);
        }
        expect(seen.longestTask).toBeLessThan(100);
      }).toPass();

    await page.goto('/');
    await specialty(page, 'Urologie').hover();
    await scrollSmoothly();
    await specialty(page, 'Urologie').click();
    // The 300 copies and the one doctor they were made from.
    await expect(doctors(page)).toHaveCount(301);
    await scrollSmoothly();
    await expect(doctors(page).last()).toBeInViewport();
    // Going back and forward again must restore the position in both lists, even at the end of the
    // long one.
    await page.goBack();
    await expect(specialty(page, 'Urologie')).toBeInViewport();
    await page.goForward();
    await expect(doctors(page).last()).toBeInViewport();
    expect(seen.jumps).toBe(0);
  });

  test('the row of specialty groups scrolls to the chosen group on page load', async ({ page }) => {
    await page.goto('/doctors/overview?type=Parenting&specialty=Parenting');
    await expect(specialty(page, 'Parenting')).toBeInViewport({ ratio: 1 });
  });

  test('pictures are loaded at one to three times their displayed size', async ({ page }) => {
    // Compares the width in a picture's address with the width on the page: an address containing
    // /200x for a picture shown 80 pixels wide gives 2.5.
    const timesTooLarge = () =>
      page
        .locator('doctors-list img')
        .evaluateAll((pictures) =>
          (pictures as HTMLImageElement[]).map(({ src, width }) => Number(/\/(\d+)x/.exec(src)![1]) / width),
        );
    await page.goto('/');
    // The first round measures the list of specialties and then opens Cardiologie; the second
    // measures its list of doctors.
    for (const next of [specialty(page, 'Cardiologie'), doctors(page).first()]) {
      await next.waitFor();
      const times = await timesTooLarge();
      // Also guards the next two checks, because for an empty list Math.min returns Infinity and
      // Math.max returns -Infinity, and both would pass.
      expect(times.length).toBeGreaterThan(10);
      expect(Math.min(...times)).toBeGreaterThanOrEqual(1);
      expect(Math.max(...times)).toBeLessThan(3);
      await next.click();
    }
  });
});

test.describe('On a desktop', () => {
  test.use({ viewport: desktop });

  test('going back to the specialties closes the doctor’s profile', async ({ page }) => {
    // The third way enters the search box first, so the arrow is also tried from there.
    const waysToTheStart = [
      () => backArrow(page).click(),
      () => page.getByRole('link', { name: 'Medici', exact: true }).click(),
      async () => {
        await box(page).click();
        await backArrow(page).click();
      },
    ];
    await page.goto('/doctors/overview?specialty=Cardiologie');
    for (const wayToTheStart of waysToTheStart) {
      await doctors(page).first().click();
      await expect(profile(page)).toBeVisible();
      await wayToTheStart();
      await expect(specialty(page, 'Urologie')).toBeVisible();
      await expect(page).toHaveURL('/doctors/overview');
      await expect(profile(page)).toBeHidden();
      // Opens the list again, so that each way, and the check after the loop, starts from the same
      // place.
      await specialty(page, 'Cardiologie').click();
    }

    await doctors(page).first().click();
    await page.getByRole('link', { name: 'Închide' }).click();
    await expect(profile(page)).toBeHidden();
    await expect(page).toHaveURL('/doctors/overview?specialty=Cardiologie');
    await expect(doctors(page).first()).toBeVisible();
  });
});

for (const viewport of [phone, desktop]) {
  test.describe(`With slow responses at ${viewport.width} x ${viewport.height} pixels`, () => {
    test.use({ viewport });
    const address = `/doctors/${cardiologist}`;
    const login = (page: Page) => page.getByRole('button', { name: 'Login' });

    test('a click on "Login" works while a doctor’s page is loading', async ({ page }) => {
      const gates: (() => void)[] = [];
      // Makes a promise and stores the function that resolves it. The order of the calls sets the
      // index: gates[0] lets the doctor's data through, gates[1] the scripts for the login.
      const gate = () => new Promise<void>((open) => gates.push(open));
      const doctorComes = gate();
      await page.routeWebSocket('**/websocket', (socket) => {
        // Only messages from the server that contain a doctor's profile are held back. Others pass
        // at once, and what the page sends is forwarded as usual.
        socket.connectToServer().onMessage(async (text) => {
          if (String(text).includes('"doctorProfile"')) await doctorComes;
          socket.send(text);
        });
      });
      await page.goto(address);
      await page.locator('doctor-profile').waitFor();

      const loginComes = gate();
      // Starts listening before the click, since a request sent in between would otherwise be
      // missed and the wait would time out.
      const isLoginAskedFor = page.waitForRequest('**/*.js');
      // Installed after the page has rendered, so it holds back scripts requested from now on, not
      // those that brought up the page.
      await page.route('**/*.js', async (route) => {
        await loginComes;
        await route.continue();
      });
      await login(page).click();
      await isLoginAskedFor;
      // The doctor's data arrives while the login is still waiting for its script. The profile has
      // to appear, and the earlier click must still open the login afterwards.
      gates[0]!();
      await expect(profile(page)).toBeVisible();
      gates[1]!();
      await expect(page.getByPlaceholder('Adresă de e-mail')).toBeVisible();
      if (viewport === desktop) await expect(page).toHaveURL(/specialty=Cardiologie/);
    });

    test('a doctor’s public profile finishes loading even if a visitor clicks "Login" in the meantime', async ({
      page,
    }) => {
      await page.route('**/*.js', async (route) => {
        await new Promise((resolve) => setTimeout(resolve, 300));
        await route.continue();
      });
      // Returns as soon as the response starts to arrive. Waiting for the load event would let the
      // delayed scripts finish, and the click would come too late to test anything.
      await page.goto(address, { waitUntil: 'commit' });
      await login(page).click();
      await page.getByPlaceholder('Adresă de e-mail').waitFor();
      // The menu opens the login as a dialog on a desktop, and as a page on a phone.
      if (viewport === desktop) await page.keyboard.press('Escape');
      else {
        // On a phone the login takes the place of the profile, so the visitor signs in and is
        // expected to end up at the doctor's page again.
        const { email, password } = demoLogins.find(({ role }) => role === 'patient')!;
        await page.getByPlaceholder('Adresă de e-mail').fill(email);
        await page.getByRole('button', { name: 'Continuă', exact: true }).click();
        await page.getByPlaceholder('Parolă').fill(password);
        await page.getByRole('button', { name: 'Conectează-te' }).click();
      }
      await expect(profile(page)).toBeVisible();
    });
  });
}

test('the list of doctors can be used with the keyboard alone', async ({ page }) => {
  const { press, type } = inputMethods.keyboard;
  const list = page.locator('doctors-list');
  await page.goto('/');
  await press(specialty(page, 'Cardiologie'));
  await doctors(page).first().waitFor();
  // The link that was pressed belongs to the previous view. The focus has to move to something in
  // the new list instead of being lost, or a keyboard user would start again at the top.
  await expect(list.locator(':focus')).toHaveCount(1);
  await press(list.getByRole('link', { name: 'Ana Pădureanu' }));
  await expect(profile(page)).toBeFocused();

  await page.getByRole('link', { name: 'Închide' }).press('Enter');
  await type(box(page), 'uro');
  await press(specialty(page, 'Urologie'));
  await press(backArrow(page));
  await tabTo(specialty(page, 'Urologie'));
});

test('a list of doctors that fails to load can be retried', async ({ page, platform }) => {
  // Together with the very large window, this leaves the first batch too short to fill the screen,
  // so the page asks for a second batch without any scrolling.
  thinOut(platform);
  await page.setViewportSize({ width: 2560, height: 1440 });
  const refused: string[] = [];
  let isRefused = true;
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      const { id, method, params } = JSON.parse(String(text));
      const isFirstBatch = method === 'getDoctorsListCategoryInfo' && params[0] === 0;
      // Passes on everything once isRefused is false, and before that the first batch and all
      // calls other than the two that load doctors. The page can therefore start normally and fail
      // only later.
      if (!isRefused || isFirstBatch || !/^getDoctors(ByCategory|ListCategoryInfo)$/.test(method)) {
        return server.send(text);
      }
      refused.push(method);
      // In DDP, a call is finished only after both a result and an updated message that carry its
      // id. Without the second one the page would go on waiting instead of showing the failure.
      socket.send(JSON.stringify({ msg: 'result', id, error: { error: 400 } }));
      socket.send(JSON.stringify({ msg: 'updated', methods: [id] }));
    });
  });
  const tryAgain = page.getByRole('button', { name: 'Încearcă din nou' });
  const failure = page.getByText('Doctorii nu au putut fi încărcați.');

  await page.goto('/');
  await expect(failure).toBeVisible();
  await expect(tryAgain).toBeVisible();
  await specialty(page, 'Urologie').hover();
  // Exactly one refused call: the page must wait for the button and not repeat the request by
  // itself, not even when the pointer moves over the list.
  expect(refused).toEqual(['getDoctorsListCategoryInfo']);
  await specialty(page, 'Cardiologie').click();
  await expect.poll(() => refused).toContain('getDoctorsByCategory');
  await expect(tryAgain).toBeVisible();
  // The route reads this variable for each message, so from here on the same connection answers
  // normally.
  isRefused = false;
  await tryAgain.click();
  await expect(doctors(page).first()).toBeVisible();
  await backArrow(page).click();
  // thinOut hides the doctors of eight of the first ten specialties and spares only Urologie and
  // Cardiologie, so Neurologie can only come from beyond those ten. The batch refused earlier must
  // have been loaded.
  await expect(specialty(page, 'Neurologie')).toBeVisible();
});

test('a doctor’s page opens although its script fails to load once', async ({ page }) => {
  await page.goto('/doctors/overview?specialty=Cardiologie');
  await doctors(page).first().waitFor();
  // Set only after the list is there, so the single aborted script is one that the click on the
  // doctor asks for. Later requests go through.
  await page.route('**/*.js', (route) => route.abort(), { times: 1 });
  await doctors(page).filter({ hasText: 'Ana Pădureanu' }).click();
  await expect(profile(page)).toBeVisible();
});

test('an administrator can reorder the doctors with the keyboard and the mouse', async ({ page, signIn }) => {
  await signIn('admin');
  await page.goto('/doctors/overview?specialty=Cardiologie');
  const names = () => doctors(page).locator('strong').allInnerTexts();
  await doctors(page).first().waitFor();
  const [first, second, third] = await names();
  await page.getByRole('button', { name: 'Ordonează doctorii' }).click();
  const up = page.getByRole('button', { name: 'Mută mai sus' });
  // Moves the third doctor up by one: from A, B, C to A, C, B. The focus has to follow the moved
  // doctor to the second row, so that pressing Enter again gives C, A, B.
  await up.nth(2).press('Enter');
  await expect.poll(async () => (await names()).slice(0, 3)).toEqual([first, third, second]);
  await expect(up.nth(1)).toBeFocused();
  await page.keyboard.press('Enter');
  await expect.poll(async () => (await names()).slice(0, 3)).toEqual([third, first, second]);

  // The first click turns C, A, B into A, C, B. The second lands on the same spot, where C is now,
  // and must not move C back up.
  await up.nth(1).dblclick();
  await expect(up.first()).toBeFocused();
  expect((await names()).slice(0, 3)).toEqual([first, third, second]);
});

test('a specialty that a patient opens is added to the patient’s search history', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('patient');
  await page.goto('/');
  await specialty(page, 'Urologie').click();
  await expect(doctors(page).first()).toBeVisible();
  await box(page).click();
  await expect(page.locator('search-recommendations').getByRole('link').first()).toHaveText('Urologie');
  // Looks in the platform's data for users whose latest search is Urologie. Exactly one may match,
  // so the entry was saved for the patient and for nobody else.
  const remembering = platform.data.users.find(
    ({ searchHistory }) => searchHistory?.[0]?.categoryName === 'Urologie',
  );
  expect(remembering).toHaveLength(1);

  await page.goto(`/doctors/${doctorId('Dermatovenerologie')}`);
  // Opening a doctor's page directly also records the specialty. The user is read again on each
  // poll, because the page may finish loading before the entry is stored.
  await expect
    .poll(() => platform.data.users.get(remembering[0]!._id)!.searchHistory?.[0]?.categoryName)
    .toBe('Dermatovenerologie');
});

test('the start page requests the first specialties only once', async ({ page }) => {
  await page.setViewportSize({ width: 800, height: 1100 });
  const requests = callsOf(page, 'getDoctorsListCategoryInfo');
  await page.goto('/');
  await specialty(page, 'Cardiologie').waitFor();
  // Changes the layout while the page may still be loading, which must not make it ask for the
  // first batch again. Calls that start at a later position are ignored.
  await page.setViewportSize({ width: 1100, height: 800 });
  await waitUntilLoaded(page);
  expect(requests.filter(([from]) => from === 0)).toEqual([[0, 10, 9]]);

  // Block the client's main script, to check the prerendered page.
  await page.setViewportSize(screens.phone);
  // The promise never resolves, so the main script never arrives and what the checks below find
  // has to be in the served page already.
  await page.route('**/main-*.js', () => new Promise(() => undefined));
  // Navigates from within the page, because goto would wait for the load event, which the blocked
  // script holds up.
  await page.evaluate(() => location.assign('/?lang=en'));
  await expect(page.locator('#opening')).toBeVisible();
  await expect(page.locator('html')).toHaveAttribute('lang', 'en');
  await expect(page).toHaveTitle('Ask a doctor | Kelvora');
});
