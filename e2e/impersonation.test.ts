/*
 * Checks that an administrator can look through the pages of an impersonated patient or doctor
 * without changing stored data. The test first prepares the user's data, takes a snapshot of the
 * tables once impersonation has started, and compares them after each visited address.
 * `lookAround` does the actual browsing: it presses buttons that only open something, types into a
 * search or message field, and moves the page's clock forward, which relies on the test having
 * installed that clock before.
 */
import type { Locator, Page } from '@playwright/test';
import type { User } from '../model/records/user';
import { Table } from '../platform/data/table';
import { pagesOf } from './addresses';
import { impersonate, expect, waitUntilLoaded, test, userOf } from './fixtures';

/** Buttons that open something without changing data. */
const opening = /^(Factură|Fișier|Vezi|Editează|Refuză|Raportează problemă|Trimite clarificări)/;
/** Milliseconds until the page has sent its delayed requests. */
const LATER = 60_000;

/** Uses the page without changing data, and lets a minute pass. */
async function lookAround(page: Page): Promise<void> {
  const dialogs = page.locator('dialog[open]');
  /** Retries the click, because a dialog that opens late may cover the target. */
  const press = (target: Locator) =>
    expect(async () => {
      if (await dialogs.count()) await page.keyboard.press('Escape');
      await target.click({ timeout: 2000 });
    }).toPass();
  const buttons = page.locator('main').getByRole('button', { name: opening });
  // Counts again in each round, since pressing a button can change how many there are.
  for (let at = 0; at < (await buttons.count()); at++) {
    await press(buttons.nth(at));
    await waitUntilLoaded(page);
  }
  const field = page.locator('main').getByPlaceholder(/^(Caută doctori|Scrie un mesaj)/);
  if (await field.count()) {
    await press(field);
    await field.pressSequentially('cardio');
    // Typing may start delayed work, and timers follow the installed clock, so those due within a
    // second are run before looking for results.
    await page.clock.runFor(1000);
    const found = page.locator('main').getByRole('link', { name: /Cardiologie/ });
    if (await found.count()) await found.first().click();
    else await field.clear();
  }
  await page.clock.fastForward(LATER);
  await waitUntilLoaded(page);
}

for (const role of ['patient', 'doctor'] as const) {
  test(`an administrator who only looks at pages while impersonating a ${role} changes no stored data`, async ({
    page,
    platform: { data },
    platform,
    signIn,
  }) => {
    const user = userOf(platform, role);
    const { _id } = user;
    const theirs = data.questions.find(({ owner, chosenDoctor }) => [owner, chosenDoctor].includes(_id));
    // Opening the notifications must not reset this count while an administrator impersonates the user.
    const unread = { unAcknowledgedNotifications: 2 };
    data.users.update(_id, { notifications: { ...user.notifications!, ...unread } });
    const clarified = theirs.find(({ acceptedBy, answers }) => !acceptedBy && !answers?.length);
    if (role === 'doctor') data.questions.update(clarified!._id, { isFreeClarification: true });
    // With none of the user's codes left, a page that stores one when opened would show up in the
    // comparison.
    data.codes.find(({ ownerId }) => ownerId === _id).forEach((code) => data.codes.remove(code._id));
    data.flags.find().forEach((flag) => data.flags.update(flag._id, { active: flag.name !== 'Maintenance' }));

    await page.clock.install();
    await signIn('admin');
    await page.goto('/nicăieri');
    await impersonate(page, platform, user);
    const { connections } = data;
    // Connections come and go as pages load, so they're left out here and checked separately
    // below.
    const tables = Object.values(data).filter((table) => table instanceof Table && table !== connections);
    const records = () => tables.map((table) => [table.name, (table as Table<User>).find()] as const);
    const before = new Map(records());
    await page.goto('/notifications');
    await page.locator('notification-list').getByRole('button').first().click();
    const questions = theirs.map((question) => `conversations/${question._id}`);
    for (const address of new Set([...pagesOf[role], ...questions])) {
      await page.goto(`/${address}`);
      await waitUntilLoaded(page);
      await page.mouse.wheel(0, 10_000);
      await lookAround(page);
      // The administrator's visit must not be recorded as a connection of the impersonated user.
      expect(connections.find(({ userId }) => userId === _id)).toEqual([]);
      // Comparing after each address lets the failure message name the page after which a table
      // differed.
      for (const [name, now] of records()) expect(now, `${name} after ${address}`).toEqual(before.get(name));
    }
  });
}
