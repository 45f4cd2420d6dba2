import { randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { test as base, expect, Page } from '@playwright/test';
import { createPlatform, LocalPlatform } from '../platform/platform';
import { addDemoData, demoLogins } from '../platform/demo/demo-data';
import type { User, UserRole } from '../model/records/user';

interface Fixtures {
  /** Holds the built client. */
  clientFolder: string;
  /** A platform of the test's own with demo data: its records can be read and changed. */
  platform: LocalPlatform;
  signIn(who: UserRole | User, page?: Page): Promise<void>;
}

/** The record of the user that `signIn` signs in. */
export function userOf({ data }: LocalPlatform, role: UserRole): User {
  const { email } = demoLogins.find((login) => login.role === role)!;
  return data.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
}

/** An administrator's page goes on in the user's place. */
export async function actAs(page: Page, platform: LocalPlatform, { _id: userId }: User): Promise<void> {
  const own = await page.evaluate(() => JSON.parse(localStorage.getItem('login')!).token);
  const token = platform.services.credentials.issue(userId, 'login', own);
  await page.evaluate((login) => sessionStorage.setItem('login', login), JSON.stringify({ userId, token }));
  await page.reload();
}

/** Has the platform refuse every call of the methods. */
export const refuse = (page: Page, ...methods: string[]): Promise<void> =>
  page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      const { id, method: called } = JSON.parse(String(text));
      if (!methods.includes(called)) return server.send(text);
      socket.send(JSON.stringify({ msg: 'result', id, error: { error: 500 } }));
      socket.send(JSON.stringify({ msg: 'updated', methods: [id] }));
    });
  });

/** The platform carries the call out, and the line breaks before it can say so. */
export function loseAnswer(page: Page, method: string): Promise<void> {
  let isLost = false;
  return page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      server.send(text);
      if (isLost || JSON.parse(String(text)).method !== method) return;
      isLost = true;
      server.onMessage(() => undefined);
      setTimeout(() => socket.close(), 200);
    });
  });
}

/** Each message of the platform takes so many milliseconds more. */
export const slowDown = (page: Page, pause: number): Promise<void> =>
  page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    server.onMessage((text) => void setTimeout(() => socket.send(text), pause));
  });

/** A document that can be read, with anything after its end. */
export function pdfWith(rest: string | Buffer): Buffer {
  const document = readFileSync('platform/demo/files/document.pdf');
  const end = document.subarray(document.lastIndexOf('startxref'));
  return Buffer.concat([document, Buffer.from(rest), end]);
}

/** On the disk, from where a browser takes a large file much faster. */
export function savedFile(name: string, size: number): { path: string; bytes: Buffer } {
  const path = test.info().outputPath(name);
  const isDocument = name.endsWith('.pdf');
  const bytes = isDocument ? pdfWith(randomBytes(size - pdfWith('').length)) : randomBytes(size);
  writeFileSync(path, bytes);
  return { path, bytes };
}

/** The screen takes a moment to follow the window's size, and to fill a part that has just been loaded. */
export const nextFrame = (page: Page): Promise<void> =>
  page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => window.setTimeout(resolve))));

/** Waits until nothing stands in for something that is still on its way. */
export async function settle(page: Page): Promise<void> {
  await page.waitForLoadState('networkidle');
  const standIns = '.active.loader, awaited-doctor, .panel-placeholder';
  // A busy machine takes its time to draw documents.
  await expect(page.locator(standIns).filter({ visible: true })).toHaveCount(0, { timeout: 60_000 });
  await nextFrame(page);
}

/** Each worker keeps to a port of its own; where somebody else is there, it moves on. */
let port = Number(process.env.E2E_PORT ?? 4200) + Number(process.env.TEST_PARALLEL_INDEX);

async function startPlatform(clientFolder: string): Promise<LocalPlatform> {
  for (let triesLeft = 20; ; triesLeft--) {
    const platform = createPlatform({ port, clientFolder });
    await addDemoData(platform);
    try {
      await platform.start();
      return platform;
    } catch (error) {
      if (!triesLeft) throw error;
      port += 100;
    }
  }
}

export const test = base.extend<Fixtures>({
  clientFolder: process.env.CLIENT_FOLDER ?? 'dist/client',
  platform: async ({ clientFolder }, use) => {
    const platform = await startPlatform(clientFolder);
    await use(platform);
    await platform.stop();
  },
  page: async ({ page }, use, info) => {
    const goto = page.goto.bind(page);
    page.goto = async (...visit) => {
      const response = await goto(...visit);
      // What the page draws ahead makes way for the first screen.
      await page.locator('#opening').waitFor({ state: 'hidden' });
      return response;
    };
    await use(page);
    // The platform goes next, and a page that looks for it could still be on its way when another test begins.
    if (info.status === info.expectedStatus && !page.isClosed()) await goto('about:blank');
  },
  baseURL: async ({ platform }, use) => use(platform.rootUrl),
  signIn: async ({ platform, page: ownPage }, use) =>
    use(async (who, page = ownPage) => {
      const { _id: userId } = typeof who === 'string' ? userOf(platform, who) : who;
      const token = platform.services.credentials.issue(userId, 'login');
      await page.addInitScript(
        ([key, login]) => {
          // Once: a logout in the test must last.
          if (sessionStorage.getItem('signed-in')) return;
          sessionStorage.setItem('signed-in', 'yes');
          localStorage.setItem(key!, login!);
        },
        ['login', JSON.stringify({ userId, token })],
      );
    }),
});

export { expect };
