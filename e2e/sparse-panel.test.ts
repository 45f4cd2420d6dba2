/*
 * Fills the local platform with users and medical tests that lack nearly all their fields, then
 * walks the control panel as an admin and looks for traces of the gaps. The first test visits the
 * last user page of each role, opens the dialogs and tabs of the sparse rows, and finishes with
 * the medical test editor. `look` checks the texts after each step, while page and console errors
 * gather in one array that is checked last. The second test renames a subtype and a variant in the
 * editor and compares the stored record.
 */
import type { Page } from '@playwright/test';
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { MedicalTest } from '../model/records/medical-test';
import type { PatientProfile } from '../model/records/user';
import { expect, waitUntilLoaded, test } from './fixtures';

/**
 * There are no word boundaries here, so the letters "null" inside a longer word count too. Empty
 * brackets are what remains when a template puts a missing value between them.
 */
const HOLE = /undefined|null|NaN|\(\)|\[object/;

async function look(page: Page, what: string): Promise<void> {
  await waitUntilLoaded(page);
  const text = await page.locator('main').innerText();
  const dialogs = await page.locator('dialog[open]').allInnerTexts();
  // A soft expectation records the failure and lets the walk go on, so one run reports every
  // faulty dialog, each labelled by `what`.
  expect.soft([text, ...dialogs].join('\n'), what).not.toMatch(HOLE);
}

test('the control panel never displays missing data as "undefined"', async ({ page, platform, signIn }) => {
  test.slow();
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(String(error)));
  page.on('console', (message) => message.type() === 'error' && faults.push(message.text()));
  const { medicalTests, users } = platform.data;
  const documents = { identityCard: { fileId: 'card' }, contractV3: { fileId: 'act' } };
  // The three profiles differ in kind: nothing at all, documents with only a file ID, and empty
  // objects beside an active contract that names no existing document.
  const doctors = [
    {},
    { documents, activeContractDocument: 'contractV3', feeTransfers: [{ committed: false }] },
    { activeContractDocument: 'gone', virtualPractice: {}, badges: {}, onboarding: {} },
  ] as DoctorProfile[];
  users.insert({ roles: ['admin'] });
  users.insert({ roles: ['patient'] });
  users.insert({ roles: ['patient'], patientProfile: { notes: {} } as PatientProfile });
  for (const doctorProfile of doctors) users.insert({ roles: ['doctor'], doctorProfile });
  medicalTests.insert({ interpretation: [] });
  medicalTests.insert({ interpretation: [{}], subtypes: [{}], variants: [{}] } as unknown as MedicalTest);

  await signIn('admin');
  for (const role of ['admin', 'patient', 'doctor'] as const) {
    const found = users.find((user) => user.roles?.includes(role) && !user.doctorProfile?.verified);
    // New users are expected at the end of the list, hence the last page. With 23 matches that is
    // page 3 with 3 rows; with 20 it is page 2, where the remainder 0 becomes 10.
    const lastPage = Math.ceil(found.length / 10);
    await page.goto(`/control-panel/users?role=${role}&search=&page=${lastPage}`);
    const rows = page.locator('tbody tr');
    await expect(rows).toHaveCount(found.length % 10 || 10);
    await look(page, role);
    const bare = found.filter(({ emails }) => !emails).length;
    // The users inserted above have no emails, so their number tells how many rows to visit.
    // `nth(-1)` is the last row, and counting goes upwards from there.
    for (let back = 1; back <= bare; back++) {
      const row = rows.nth(-back);
      // All buttons open a dialog, except for this one.
      const copies = '[aria-label="Copiază ID-ul"]';
      for (const opener of await row.locator(`button:not(.negative, ${copies})`).all()) {
        const name = await opener.evaluate((button) => button.ariaLabel ?? button.textContent);
        await opener.click();
        await expect(page.locator('dialog[open]')).toBeVisible();
        await look(page, `${role} ${back}: ${name}`);
        for (const tab of await page.locator('dialog[open] .tabs button').all()) {
          await tab.click();
          await look(page, `${role} ${back}: ${name}, ${await tab.innerText()}`);
        }
        await page.keyboard.press('Escape');
        // The next opener must wait for this, because `look` reads all open dialogs and would
        // blame the wrong button.
        await expect(page.locator('dialog[open]')).toHaveCount(0);
      }
    }
  }

  await page.goto('/control-panel/medical-tests');
  await expect(page.locator('tbody > tr')).toHaveCount(medicalTests.find().length);
  await page.getByRole('switch', { name: 'Edit mode' }).check();
  await look(page, 'tests');
  // The last row should be the test inserted last, whose subtypes and variants are empty objects.
  const pencils = page.locator('tbody > tr').last().locator('edit-pencil button');
  for (const pencil of await pencils.all()) {
    await pencil.click();
    await look(page, 'form of a test');
  }
  expect(faults).toEqual([]);
});

test('renaming a subtype or variant of a medical test doesn’t create a second one', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = platform.data.medicalTests.insert({
    name: { ro: 'EEG', en: 'EEG' },
    interpretation: [],
    subtypes: [{ name: { ro: 'De somn', en: 'Sleep' } }],
    variants: [{ name: 'Neurologi' }],
  } as unknown as MedicalTest);
  await signIn('admin');
  await page.goto('/control-panel/medical-tests');
  await page.getByRole('switch', { name: 'Edit mode' }).check();
  const row = page.getByRole('row', { name: 'EEG' });
  for (const [part, field, name] of [
    ['De somn', 'Subtip în română', 'De veghe'],
    ['Neurologi', 'Nume variație EEG', 'Epileptologi'],
  ] as const) {
    await row.getByRole('button', { name: `Editează ${part}` }).click();
    await row.getByLabel(field).fill(name);
    await row.getByRole('button', { name: 'Salvează' }).click();
    await expect(row.getByText(name)).toBeVisible();
  }
  // `toMatchObject` compares array lengths too, so a second entry beside the renamed one would
  // fail. The first expectation also proves that the English name survives a change of the
  // Romanian one.
  const { subtypes, variants } = platform.data.medicalTests.get(_id)!;
  expect(subtypes).toMatchObject([{ name: { ro: 'De veghe', en: 'Sleep' } }]);
  expect(variants).toMatchObject([{ name: 'Epileptologi' }]);
});
