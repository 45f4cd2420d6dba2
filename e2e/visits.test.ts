/*
 * Checks that an administrator acting as a patient or a doctor leaves no trace in the data. The
 * test prepares records that a visit could change, signs in, switches to the user and takes a
 * snapshot of the tables. It then opens the user's pages and conversations, and compares the
 * tables with that snapshot after each.
 */
import type { User } from '../model/records/user';
import { Table } from '../platform/data/table';
import { pagesOf } from './addresses';
import { actAs, expect, settle, test, userOf } from './fixtures';

for (const role of ['patient', 'doctor'] as const) {
  test(`an administrator who looks at all that a ${role} sees, in their place, changes none of it`, async ({
    page,
    platform: { data },
    platform,
    signIn,
  }) => {
    const user = userOf(platform, role);
    const { _id } = user;
    const theirs = data.questions.find(({ owner, chosenDoctor }) => [owner, chosenDoctor].includes(_id));
    // What the next look at it would change.
    const unread = { unAcknowledgedNotifications: 2 };
    data.users.update(_id, { notifications: { ...user.notifications!, ...unread } });
    const clarified = theirs.find(({ acceptedBy, answers }) => !acceptedBy && !answers?.length);
    if (role === 'doctor') data.questions.update(clarified!._id, { isFreeClarification: true });

    await signIn('admin');
    await page.goto('/nicăieri');
    await actAs(page, platform, user);
    const { connections } = data;
    // Connections are checked apart from the snapshot: none may carry the user's id while the
    // administrator is in their place.
    const tables = Object.values(data).filter((table) => table instanceof Table && table !== connections);
    const records = () => tables.map((table) => [table.name, (table as Table<User>).find()] as const);
    // Taken after the sign-in and the switch, so that what those two write doesn't count as a
    // change.
    const before = new Map(records());
    // What has been read is read by a press.
    await page.goto('/notifications');
    await page.locator('notification-list').getByRole('button').first().click();
    const questions = theirs.map((question) => `conversations/${question._id}`);
    for (const address of new Set([...pagesOf[role], ...questions])) {
      await page.goto(`/${address}`);
      await settle(page);
      await page.mouse.wheel(0, 10_000);
      expect(connections.find(({ userId }) => userId === _id)).toEqual([]);
      for (const [name, now] of records()) expect(now, `${name} after ${address}`).toEqual(before.get(name));
    }
  });
}
