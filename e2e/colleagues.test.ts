import type { Page } from '@playwright/test';
import { DEFAULT_PAGE_SIZE } from '../model/tables/limits';
import { demoId, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { changeDoctor, changePatient, expect, test, userOf } from './fixtures';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first();
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true }).last();
const internist = doctorId('Medicină internă');
const profile = ({ data }: LocalPlatform) => data.users.get(internist)!.doctorProfile!;
const settings = async (page: Page, tab: string) => {
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${internist}`);
  await button(page, 'Doctor profile settings').click();
  await button(page, tab).click();
};
const patientsNote = (platform: LocalPlatform) => userOf(platform, 'patient').patientProfile!.notes?.note;
const notePatient = (platform: LocalPlatform, note: string) => changePatient(platform, { notes: { note } });
const thanked = ({ data }: LocalPlatform) => data.questions.get(demoId('eczemă'))!;
const newest = ({ data }: LocalPlatform) =>
  data.news.find().toSorted((one, other) => other.createdAt!.getTime() - one.createdAt!.getTime())[0]!;

/** An administrator writes, and a colleague saves something else of the same before that. */
const texts: {
  what: string;
  write(page: Page, platform: LocalPlatform): Promise<void>;
  colleagueSaves(platform: LocalPlatform): void;
  /** What the colleague has written can't stand beside it: it is said before it goes. */
  warning?: string;
  save: string | RegExp;
  stored(platform: LocalPlatform): unknown;
  both: unknown;
}[] = [
  {
    what: 'the note on a user who leaves the list',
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
    what: 'the name under a thank-you',
    async write(page, platform) {
      const { _id, answers } = thanked(platform);
      const feedback = { userFeedbackText: 'multumesc', thumbsUpOrDown: 'up' as const };
      platform.data.questions.update(_id, { answers: [{ ...answers![0]!, feedback }] });
      await page.goto(`/control-panel/questions?assigned=all&answered=all&search=${demoId('eczemă')}`);
      await button(page, 'Feedback').click();
      await button(page, 'Editează').click();
      await field(page, 'Nickname').fill('Mara');
    },
    colleagueSaves(platform) {
      const { _id, answers } = thanked(platform);
      const [first, ...others] = answers!;
      const feedback = { ...first!.feedback!, enchantedFeedbackText: 'Mulțumesc!' };
      platform.data.questions.update(_id, { answers: [{ ...first!, feedback }, ...others] });
    },
    save: 'Modifică',
    stored: (platform) => thanked(platform).answers![0]!.feedback,
    both: { enchantedFeedbackText: 'Mulțumesc!', nickname: 'Mara' },
  },
  {
    what: 'a news item that newer ones move to the next page',
    async write(page) {
      await page.goto('/control-panel/news');
      await button(page, 'Editează').click();
      await field(page, 'Titlu').fill('Program de iarnă');
    },
    colleagueSaves(platform) {
      const { _id } = newest(platform);
      platform.data.news.update(_id, { meta: 'De la 1 decembrie' });
      for (let count = 0; count < DEFAULT_PAGE_SIZE; count++) {
        platform.data.news.insert({ title: `Alta ${count}`, createdAt: new Date('2100-01-01') });
      }
    },
    save: 'Modifică',
    stored: ({ data }) => data.news.findOne(({ title }) => title === 'Program de iarnă'),
    both: { meta: 'De la 1 decembrie' },
  },
  {
    what: 'a doctor’s articles',
    async write(page) {
      await settings(page, 'Setări');
      await button(page, 'Adaugă articol').click();
      await field(page, 'Titlu').fill('Somnul');
      await field(page, 'Link').fill('https://example.org/somn');
    },
    colleagueSaves: (platform) =>
      changeDoctor(
        platform,
        { medicalArticles: [{ title: 'Tensiunea', url: 'https://example.org/tensiune' }] },
        internist,
      ),
    save: 'Salvează',
    stored: (platform) =>
      profile(platform)
        .medicalArticles?.map(({ title }) => title)
        .toSorted(),
    both: ['Somnul', 'Tensiunea'],
  },
  {
    what: 'a doctor’s contract',
    async write(page) {
      await settings(page, 'Contract');
      await page.getByLabel('Forma PJ', { exact: true }).first().fill('SRL');
    },
    colleagueSaves: (platform) =>
      changeDoctor(
        platform,
        { contract: { ...profile(platform).contract, legalPerson: { bank: 'BT' } } },
        internist,
      ),
    save: 'Salvează',
    stored: (platform) => profile(platform).contract!.legalPerson,
    both: { position: 'SRL', bank: 'BT' },
  },
];

for (const { what, write, colleagueSaves, warning, save, stored, both } of texts) {
  test(`of two who write at once, neither loses a word unseen: ${what}`, async ({
    page,
    platform,
    signIn,
  }) => {
    await signIn('admin');
    await write(page, platform);
    colleagueSaves(platform);
    if (warning) await expect(page.getByRole('dialog')).toContainText(warning);
    await page.getByRole('button', { name: save }).filter({ visible: true }).last().click();
    const expected =
      typeof both === 'object' && !Array.isArray(both) ? expect.objectContaining({ ...both }) : both;
    await expect.poll(() => stored(platform)).toEqual(expected);
  });
}
