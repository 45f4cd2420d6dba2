/*
 * Tests pages as a screen reader user meets them: through roles, accessible names, live regions
 * and the place of the keyboard focus. The tests that use screenReader get helpers which tab to a
 * control and then press Enter or type; before tabbing, they check that the previous step didn't
 * lose the focus. Other tests watch live regions while text is typed, or while the platform
 * changes data behind an open page. The last ones cover deleting time intervals, by keyboard and
 * by mouse, and the description of a searchable select.
 */
import type { Locator, Page } from '@playwright/test';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { demoLogins } from '../platform/demo/demo-data';
import { demoId, doctorId } from '../platform/demo/demo-values';
import { acceptQuestion, answerQuestion } from '../platform/questions/answers';
import { recordPayment } from '../platform/questions/payment';
import { button, expect, openDialog, test } from './fixtures';
import { tabTo } from './input-methods';

/**
 * Derived from Playwright's own signature, so the helpers accept exactly the roles that getByRole
 * accepts.
 */
type Role = Parameters<Page['getByRole']>[0];

/**
 * Has to be the doctor whom the first test opens through the link "Adela Alunaru", because that
 * test also accepts and answers the question with this ID.
 */
const doctor = doctorId('Cardiologie', 2);
const { email, password } = demoLogins.find(({ role }) => role === 'patient')!;

/** Uses the page like a screen reader: by keyboard, roles and accessible names. */
function screenReader(page: Page) {
  // True while the focus may still be on the body, as it is after a page load. The first reach on
  // a page clears it.
  let isNewPage = true;
  page.on('request', (request) => {
    // Counts document loads in the main frame. Navigation through the history API sends no such
    // request, so after it the page itself has to put the focus somewhere useful.
    if (request.isNavigationRequest() && request.frame() === page.mainFrame()) isNewPage = true;
  });
  const named = (role: Role, name: string | RegExp): Locator => {
    const options = { name, exact: true };
    const inDialog = page.getByRole('dialog').getByRole(role, options);
    // Both alternatives can match the same or several elements; without first(), Playwright's
    // strict mode would reject the locator.
    return inDialog.or(page.getByRole(role, options)).first();
  };
  const reach = async (role: Role, name: string | RegExp) => {
    const target = named(role, name);
    await target.waitFor();
    // When a focused element is removed, browsers fall back to the body and a screen reader loses
    // its place. The assertion retries, which leaves the page time to move the focus after the
    // target has appeared.
    if (!isNewPage) await expect(page.locator('body')).not.toBeFocused();
    isNewPage = false;
    await tabTo(target);
  };
  return {
    named,
    // Looks at the focus without moving it, so it tests what the page did by itself after the last
    // step.
    expectFocus: (role: Role, name: string | RegExp) => expect(named(role, name)).toBeFocused(),
    async press(role: Role, name: string | RegExp) {
      await reach(role, name);
      // Enter goes to whatever has the focus, so this depends on reach having ended on the target.
      await page.keyboard.press('Enter');
    },
    async type(role: Role, name: string, text: string) {
      await reach(role, name);
      await page.keyboard.type(text);
    },
  };
}

test('a patient can ask a question with only a screen reader', async ({ page, platform }) => {
  const { expectFocus, named, press, type } = screenReader(page);
  await page.goto('/');
  await press('button', 'Sari la conținut');
  await expectFocus('heading', 'Doctori');
  await press('link', 'Cardiologie');
  await press('link', /Adela Alunaru/);
  await expectFocus('heading', /Adela Alunaru/);

  await press('button', 'Scrie întrebare');
  await type('textbox', 'Adresă de e-mail', email);
  await press('button', 'Continuă');
  await type('textbox', 'Parolă', password);
  await press('button', 'Conectează-te');

  await type('textbox', 'Localitate', 'Cluj-Napoca');
  await type('textbox', 'Vârstă', '44');
  await type('combobox', 'Sex', 'Femeie');
  await type('textbox', 'Explică problema pe scurt', 'Palpitații');
  await type('textbox', 'Explică problema în detaliu', 'De două luni am palpitații după efort.');
  await press('button', 'Continuă');
  await expectFocus('heading', 'Sumar întrebare');
  await press('button', 'Plătește');
  await press('button', 'Aprobă plata');

  // A new page has loaded after the payment, so the way to the content starts again with the skip
  // button.
  await press('button', 'Sari la conținut');
  await expectFocus('heading', 'Palpitații');
  const { backend, data } = platform;
  // The ID isn't known from the page; the title typed into the form above identifies the stored
  // question.
  const { _id: asked } = data.questions.findOne(({ title }) => title === 'Palpitații')!;
  // The doctor acts directly on the backend while the patient's page stays open. The page must
  // therefore show the answer without a reload.
  acceptQuestion(backend, asked, doctor);
  answerQuestion(backend, asked, doctor, { answer: 'Bună ziua! Sunt nevinovate.' });
  // With an array, the locator may match several status elements; one of them has to contain the
  // text.
  await expect(page.getByRole('status')).toContainText(['Răspuns nou de la Dr. Adela Alunaru']);
  await expect(named('heading', 'Răspuns')).toBeAttached();
  // Going through reach, this also fails if the arriving answer has thrown the focus back to the
  // body.
  await press('button', 'Scrie întrebare suplimentară');
  await type('textbox', 'Explică problema în detaliu', 'Pot alerga?');
});

test('screen readers announce that a text has reached its limit', async ({ page, signIn }) => {
  await signIn('patient');
  await page.goto(`/doctors/${doctor}`);
  await button(page, 'Scrie întrebare').click();
  const text = openDialog(page).getByLabel('Explică problema în detaliu');
  // Fills in 749 characters at once; the key press below makes it 750, the length at which the
  // announcement is due.
  await text.fill('x'.repeat(749));
  const announcement = openDialog(page).locator('[aria-live=polite]', { hasText: 'Ai atins limita' });
  await text.press('x');
  // During typing, each key press would silence the screen reader.
  await expect(announcement).toHaveCount(0);
  // Leaving the field ends the typing, and the announcement may now be inserted.
  await text.press('Tab');
  await expect(announcement).toHaveCount(1);
});

test('adding an entry by keyboard moves the focus to its first field', async ({ page, signIn }) => {
  const { expectFocus, press } = screenReader(page);
  await signIn('patient');
  await page.goto(`/doctors/${doctor}`);
  await press('button', 'Scrie întrebare');
  await openDialog(page).getByLabel('Adaugă analize').check();
  await press('button', 'Adaugă analiză');
  await expectFocus('combobox', 'Tipul investigației medicale');

  // A full load, so the next press again accepts a focus on the body.
  await page.goto('/dr/ana.padureanu');
  await press('button', 'Consultație telefonică/video');
  await press('button', 'Adaugă interval de timp');
  await expectFocus('combobox', 'dată');
});

test('a doctor can answer a question with only a screen reader', async ({ page, signIn }) => {
  const { expectFocus, named, press, type } = screenReader(page);
  await signIn('doctor');
  await page.goto('/conversations');
  await press('link', /Palpitații de o săptămână/);
  await expectFocus('heading', 'Palpitații de o săptămână');
  await press('button', 'Acceptă');
  await press('button', /^Răspuns final/);
  await type('textbox', 'Răspuns', 'Bună ziua! Sunt nevinovate.');
  await press('button', 'Trimite răspuns');
  await press('button', 'Da, trimite');
  // Both confirmations have a button "Da, trimite". Waiting for the second heading keeps the next
  // press from hitting the first confirmation again.
  await named('heading', 'Ai încărcat toate documentele necesare?').waitFor();
  await press('button', 'Da, trimite');
  await expect(page.getByRole('status')).toContainText(['Răspunsul a fost trimis.']);
  await press('button', 'Modifică răspuns');
  await press('button', 'Anulează');
  // Repeated because reach fails if cancelling the form has left the focus on the body.
  await press('button', 'Modifică răspuns');
});

test('screen readers announce a refused card payment', async ({ page, platform, signIn }) => {
  const asked = demoId('plată în așteptare');
  await signIn('patient');
  await page.goto(`/conversations/${asked}?orderId=A1`);
  // The waiting message must be there before the refusal is recorded, so that the alert results
  // from a change on an open page.
  await expect(page.getByRole('status')).toContainText(['Așteptăm rezultatul plății']);
  recordPayment(platform.backend, asked, MobilpayErrorCode.TRANSACTION_DECLINED);
  await expect(page.getByRole('alert')).toContainText('Eroare la plată');
});

test('opening the list of users by a link focuses the heading', async ({ page, signIn }) => {
  const { expectFocus, press } = screenReader(page);
  await signIn('admin');
  await page.goto('/control-panel/tasks');
  await press('button', /^Documente de verificat/);
  await press('link', 'Vezi detalii');
  await expectFocus('heading', 'Utilizatori');
});

test('after a time interval is deleted by keyboard, pressing Enter again deletes nothing', async ({
  page,
  signIn,
}) => {
  await signIn('doctor');
  await page.goto('/profile/video-meetings-schedule');
  const day = page.locator('schedule-day:visible').last();
  const intervals = day.getByRole('group');
  const add = button(day, /^Adaugă un interval/);
  // count() doesn't retry, so the schedule has to be rendered before the stored intervals are
  // counted.
  await expect(add).toBeVisible();
  const stored = await intervals.count();
  for (let added = 1; added <= 3; added++) {
    await add.click();
    await expect(intervals).toHaveCount(stored + added);
  }
  // Three were added and one goes, which leaves stored + 2.
  await button(day, 'Șterge intervalul').first().press('Enter');
  await expect(intervals).toHaveCount(stored + 2);
  // The focus lands on an interval's group, not on the next delete button, where a second Enter
  // would delete again.
  await expect(intervals.first()).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(intervals).toHaveCount(stored + 2);
});

test('the page doesn’t move under the mouse when a time interval is deleted', async ({ page, signIn }) => {
  await page.setViewportSize({ width: 1280, height: 400 });
  await signIn('doctor');
  await page.goto('/profile/video-meetings-schedule');
  const day = page.locator('schedule-day:visible').last();
  const removals = button(day, 'Șterge intervalul');
  const add = button(day, /^Adaugă un interval/);
  await expect(add).toBeVisible();
  const stored = await removals.count();
  await add.click();
  await add.click();
  await expect(removals).toHaveCount(stored + 2);
  const top = await removals.first().evaluate((removal) => {
    // Puts the button's top 30 pixels above the lower edge of the window. With a top of 900 and a
    // height of 400, it scrolls by 530, and the button then starts at 370.
    scrollBy(0, removal.getBoundingClientRect().top - innerHeight + 30);
    return scrollY;
  });
  // The click point, 10 pixels below the button's top, lies within the visible 30 pixels, so
  // Playwright needn't scroll and change the measured position.
  await removals.first().click({ position: { x: 10, y: 10 } });
  await expect(removals).toHaveCount(stored + 1);
  expect(await page.evaluate(() => scrollY)).toBe(top);
});

test('screen readers read the chosen option of a searchable select', async ({ page, signIn }) => {
  await signIn('doctor');
  await page.goto('/profile/edit-doctor');
  await button(page, 'Editare Profil').click();
  const specialty = page.getByRole('combobox', { name: 'Specializare' });
  // The chosen option is expected in the description of the combobox, separate from its name.
  await expect(specialty).toHaveAccessibleDescription(/^Cardiologie/);
});
