import { randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { test as base, expect, Locator, Page } from '@playwright/test';
import { createPlatform, LocalPlatform } from '../platform/platform';
import { addDemoData, demoLogins } from '../platform/demo/demo-data';
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { PatientProfile, User, UserRole } from '../model/records/user';

export const screens = { phone: { width: 390, height: 844 }, desktop: { width: 1280, height: 720 } };

export const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: true });

/** The open one. */
export const openDialog = (page: Page): Locator => page.locator('dialog[open]');

/** Presses a button of the open dialog. */
export const clickInDialog = (page: Page, name: string | RegExp): Promise<void> =>
  button(openDialog(page), name).click();

/** Says in the open dialog who is ill, and what the question is about. */
export async function describePatient(page: Page, title: string, age = 44): Promise<void> {
  const form = openDialog(page);
  await form.getByLabel('Localitate').fill('Cluj-Napoca');
  await form.getByLabel('Vârstă').fill(`${age}`);
  await form.getByLabel('Sex').selectOption({ label: 'Femeie' });
  await form.getByLabel('Explică problema pe scurt').fill(title);
}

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

/** Changes a part of the profile of the doctor whom `signIn` signs in, or of another one. */
export function changeDoctor(
  platform: LocalPlatform,
  change: Partial<DoctorProfile>,
  doctorId = userOf(platform, 'doctor')._id,
): void {
  platform.data.users.update(doctorId, ({ doctorProfile }) => ({
    doctorProfile: { ...doctorProfile!, ...change },
  }));
}

/** Changes a part of the profile of the patient whom `signIn` signs in. */
export function changePatient(platform: LocalPlatform, change: Partial<PatientProfile>): void {
  const { _id, patientProfile } = userOf(platform, 'patient');
  platform.data.users.update(_id, { patientProfile: { ...patientProfile!, ...change } });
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
export const slowDown = (page: Page, pause: number | (() => number)): Promise<void> =>
  page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    server.onMessage(
      (text) => void setTimeout(() => socket.send(text), typeof pause === 'number' ? pause : pause()),
    );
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
export async function waitUntilLoaded(page: Page): Promise<void> {
  await page.waitForLoadState('networkidle');
  const standIns = '.active.loader, awaited-doctor, .panel-placeholder';
  await expect(page.locator(standIns).filter({ visible: true })).toHaveCount(0);
  await nextFrame(page);
}

let clickAtOnce: Locator['click'] | undefined;
let lastClick = 0;

/** Waits between two clicks, as people do: the client ignores a quick click on what has just appeared under the pointer. */
async function click(this: Locator, options?: Parameters<Locator['click']>[0]): Promise<void> {
  await wait(Math.max(0, lastClick + 750 - Date.now()));
  await clickAtOnce!.call(this, options);
  lastClick = Date.now();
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
    const locators: Locator = Object.getPrototypeOf(page.locator('html'));
    clickAtOnce ??= locators.click;
    locators.click = click;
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
