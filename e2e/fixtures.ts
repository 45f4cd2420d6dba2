import { test as base, expect, Page } from '@playwright/test';
import { createPlatform, LocalPlatform } from '../platform/platform';
import { addDemoData, demoLogins } from '../platform/demo/demo-data';
import type { UserRole } from '../model/records/user';

interface Fixtures {
  /** A platform of the test's own with demo data: its records can be read and changed. */
  platform: LocalPlatform;
  signIn(role: UserRole, page?: Page): Promise<void>;
}

export const test = base.extend<Fixtures>({
  platform: async ({}, use, { parallelIndex }) => {
    const platform = createPlatform({
      port: Number(process.env.E2E_PORT ?? 4200) + parallelIndex,
      clientFolder: process.env.CLIENT_FOLDER ?? 'dist/client',
    });
    await addDemoData(platform);
    await platform.start();
    await use(platform);
    await platform.stop();
  },
  baseURL: async ({ platform }, use) => use(platform.rootUrl),
  signIn: async ({ platform, page: ownPage }, use) =>
    use(async (role, page = ownPage) => {
      const { email } = demoLogins.find((login) => login.role === role)!;
      const user = platform.data.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
      const token = platform.services.credentials.issue(user._id, 'login');
      await page.addInitScript(
        ([key, login]) => {
          // Once: a logout in the test must last.
          if (sessionStorage.getItem('signed-in')) return;
          sessionStorage.setItem('signed-in', 'yes');
          localStorage.setItem(key!, login!);
        },
        ['login', JSON.stringify({ userId: user._id, token })],
      );
    }),
});

export { expect };
