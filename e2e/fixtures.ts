import { randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { test as base, expect, FrameLocator, Locator, Page, WebSocketRoute } from '@playwright/test';
import { createPlatform, LocalPlatform } from '../platform/platform';
import { addDemoData, demoLogins } from '../platform/demo/demo-data';
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { PatientProfile, User, UserRole } from '../model/records/user';

export const screens = { phone: { width: 390, height: 844 }, desktop: { width: 1280, height: 720 } };

export const button = (within: Page | Locator | FrameLocator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: true });

export const openDialog = (page: Page): Locator => page.locator('dialog[open]');

export const clickInDialog = (page: Page, name: string | RegExp): Promise<void> =>
  button(openDialog(page), name).click();

export async function describePatient(page: Page, title: string, age = 44): Promise<void> {
  const form = openDialog(page);
  await form.getByLabel('Localitate').fill('Cluj-Napoca');
  await form.getByLabel('Vârstă').fill(`${age}`);
  await form.getByLabel('Sex').selectOption({ label: 'Femeie' });
  await form.getByLabel('Explică problema pe scurt').fill(title);
}

/** Moves the caret to the end of the text. On a Mac, the End key doesn't. */
export async function moveCaretToEnd(field: Locator): Promise<void> {
  await field.press('ControlOrMeta+A');
  await field.press('ArrowRight');
}

interface Fixtures {
  clientFolder: string;
  /** A local platform for this test, with demo data. Tests may read and change its records. */
  platform: LocalPlatform;
  signIn(who: UserRole | User, page?: Page): Promise<void>;
}

/** Returns the demo user that `signIn(role)` signs in. */
export function userOf({ data }: LocalPlatform, role: UserRole): User {
  const { email } = demoLogins.find((login) => login.role === role)!;
  return data.users.findOne(({ emails }) => emails?.[0]?.address === email)!;
}

export function changeDoctor(
  platform: LocalPlatform,
  change: Partial<DoctorProfile>,
  doctorId = userOf(platform, 'doctor')._id,
): void {
  platform.data.users.update(doctorId, ({ doctorProfile }) => ({
    doctorProfile: { ...doctorProfile!, ...change },
  }));
}

export function changePatient(platform: LocalPlatform, change: Partial<PatientProfile>): void {
  const { _id, patientProfile } = userOf(platform, 'patient');
  platform.data.users.update(_id, { patientProfile: { ...patientProfile!, ...change } });
}

export async function impersonate(page: Page, platform: LocalPlatform, { _id: userId }: User): Promise<void> {
  const own = await page.evaluate(() => JSON.parse(localStorage.getItem('login')!).token);
  const token = platform.services.credentials.issue(userId, 'login', own);
  await page.evaluate((login) => sessionStorage.setItem('login', login), JSON.stringify({ userId, token }));
  await page.reload();
}

/** Returns a list that collects the arguments of each call of the method. Use it before opening the page. */
export function callsOf(page: Page, method: string): unknown[][] {
  const calls: unknown[][] = [];
  page.on('websocket', (socket) =>
    socket.on('framesent', ({ payload }) => {
      const { method: called, params } = JSON.parse(String(payload));
      if (called === method) calls.push(params);
    }),
  );
  return calls;
}

export const refuseCalls = (page: Page, ...methods: string[]): Promise<void> =>
  page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      const { id, method: called } = JSON.parse(String(text));
      if (!methods.includes(called)) return server.send(text);
      socket.send(JSON.stringify({ msg: 'result', id, error: { error: 500 } }));
      socket.send(JSON.stringify({ msg: 'updated', methods: [id] }));
    });
  });

/** Delays each call of the method until the returned function is called. */
export function delayCalls({ methods }: LocalPlatform, method: string): () => void {
  const run = methods[method]!;
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  methods[method] = async (...args) => {
    await released;
    return run(...args);
  };
  return release;
}

/**
 * Disconnects the page after its first request for the method, before the response arrives. If `isReceived` is false,
 * the platform doesn't receive the request either.
 */
export function loseResponse(page: Page, method: string, { isReceived = true } = {}): Promise<void> {
  let isLost = false;
  return page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      if (isLost || JSON.parse(String(text)).method !== method) return server.send(text);
      isLost = true;
      if (isReceived) server.send(text);
      server.onMessage(() => undefined);
      setTimeout(() => socket.close(), 200);
    });
  });
}

/** Returns a function that disconnects the page while `work` runs. Call `prepareOffline` before opening the page. */
export async function prepareOffline(page: Page): Promise<(work: () => Promise<void>) => Promise<void>> {
  let isDown = false;
  const sockets = new Set<WebSocketRoute>();
  await page.routeWebSocket('**/websocket', (socket) => {
    if (isDown) return void socket.close({ code: 1011 });
    socket.connectToServer();
    sockets.add(socket);
  });
  return async (work) => {
    isDown = true;
    for (const socket of sockets) await socket.close({ code: 1011 });
    sockets.clear();
    await work();
    isDown = false;
  };
}

/** Delays each message from the platform by this many milliseconds. */
export const slowDown = (page: Page, pause: number | (() => number)): Promise<void> =>
  page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    server.onMessage(
      (text) => void setTimeout(() => socket.send(text), typeof pause === 'number' ? pause : pause()),
    );
  });

interface Asked {
  name: string;
  /** The first argument of the method call or subscription, or the id of the record. */
  about: unknown;
}

/** Delays responses to these methods and subscriptions, and new records of these collections. */
export async function holdBack(page: Page, ...names: string[]) {
  const held: (Asked & { send: () => void })[] = [];
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    const asked = new Map<string, Asked>();
    socket.onMessage((text) => {
      const { msg, id, method, name = method, params } = JSON.parse(String(text));
      if (msg === 'method' || msg === 'sub') asked.set(id, { name, about: params[0] });
      server.send(text);
    });
    server.onMessage((text) => {
      const { msg, id, subs, collection } = JSON.parse(String(text));
      const send = () => socket.send(text);
      const answers: Record<string, Asked | undefined> = {
        added: { name: collection, about: id },
        ready: asked.get(subs?.[0]),
        result: asked.get(id),
      };
      const answer = answers[msg];
      if (answer && names.includes(answer.name)) held.push({ ...answer, send });
      else send();
    });
  });
  return {
    async release(name: string, about?: unknown) {
      const isMeant = (answer: (typeof held)[number]) =>
        answer.name === name && (about === undefined || answer.about === about);
      await expect.poll(() => held.some(isMeant)).toBe(true);
      for (const answer of held.filter(isMeant)) {
        held.splice(held.indexOf(answer), 1);
        answer.send();
      }
    },
  };
}

/**
 * Holds back the user's own record, except for the e-mail addresses. Returns the function that sends the rest. Use it
 * before opening the page.
 */
export async function holdBackOwnRecord(page: Page): Promise<() => Promise<void>> {
  let held: (() => void)[] | undefined;
  let isReady = false;
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    let [userId, subscription] = ['', ''];
    [held, isReady] = [[], false];
    socket.onMessage((text) => {
      const { msg, name, id } = JSON.parse(String(text));
      if (msg === 'sub' && name === 'user') subscription = id;
      server.send(text);
    });
    server.onMessage((text) => {
      const message = JSON.parse(String(text));
      const send = () => socket.send(JSON.stringify(message));
      const { emails, ...fields } = message.fields ?? {};
      if (emails) {
        userId = message.id;
        socket.send(JSON.stringify({ ...message, fields: { emails } }));
        Object.assign(message, { msg: 'changed', fields });
      }
      const isReadyMessage = message.subs?.includes(subscription);
      if (held && (isReadyMessage || message.id === userId)) held.push(send);
      else send();
      isReady ||= isReadyMessage;
    });
  });
  return async () => {
    await expect.poll(() => isReady).toBe(true);
    held!.forEach((send) => send());
    held = undefined;
  };
}

export function pdfWith(rest: string | Buffer): Buffer {
  const document = readFileSync('platform/demo/files/document.pdf');
  const end = document.subarray(document.lastIndexOf('startxref'));
  return Buffer.concat([document, Buffer.from(rest), end]);
}

/** Creates a file on the disk, which the browser reads faster than a buffer. */
export function savedFile(name: string, size: number): { path: string; bytes: Buffer } {
  const path = test.info().outputPath(name);
  const isDocument = name.endsWith('.pdf');
  const bytes = isDocument ? pdfWith(randomBytes(size - pdfWith('').length)) : randomBytes(size);
  writeFileSync(path, bytes);
  return { path, bytes };
}

/** Resolves after the next frame, when the layout is up to date. */
export const nextFrame = (page: Page): Promise<void> =>
  page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => window.setTimeout(resolve))));

export async function waitUntilLoaded(page: Page): Promise<void> {
  await page.waitForLoadState('networkidle');
  const undrawnRows = '[style*="min-height: var(--row-height)"]';
  const standIns = `.active.loader, awaited-doctor, .panel-placeholder, ${undrawnRows}`;
  await expect(page.locator(standIns).filter({ visible: true })).toHaveCount(0);
  await nextFrame(page);
}

let pause: Promise<void> | undefined;

/** Adds a pause between clicks, because the client ignores quick clicks on buttons that have just appeared. */
function addPauses(locators: Locator): void {
  for (const action of ['click', 'dblclick', 'check', 'uncheck'] as const) {
    const atOnce = locators[action];
    locators[action] = async function (this: Locator, options?: object) {
      await pause;
      await atOnce.call(this, options);
      // `nextFrame` fails if the click leaves the page.
      pause = nextFrame(this.page())
        .catch(() => undefined)
        .then(() => wait(750));
    };
  }
}

/** Each test worker starts with a port of its own. */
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
      // Wait until the first screen has replaced the prerendered page.
      await page.locator('#opening').waitFor({ state: 'hidden' });
      return response;
    };
    if (!pause) addPauses(Object.getPrototypeOf(page.locator('html')));
    pause ??= Promise.resolve();
    await use(page);
    // Close the client before its platform stops: a page that reconnects could disturb the next test.
    const leave = () => goto('about:blank', { timeout: 10_000 });
    // An attempt fails if the client opens another page at the same moment.
    if (info.status === info.expectedStatus && !page.isClosed())
      await expect(leave).toPass({ timeout: 60_000 });
  },
  baseURL: async ({ platform }, use) => use(platform.rootUrl),
  signIn: async ({ platform, page: ownPage }, use) =>
    use(async (who, page = ownPage) => {
      const { _id: userId } = typeof who === 'string' ? userOf(platform, who) : who;
      const token = platform.services.credentials.issue(userId, 'login');
      await page.addInitScript(
        ([key, login]) => {
          // Sign in only once: a logout in the test must last.
          if (sessionStorage.getItem('signed-in')) return;
          sessionStorage.setItem('signed-in', 'yes');
          localStorage.setItem(key!, login!);
        },
        ['login', JSON.stringify({ userId, token })],
      );
    }),
});

export { expect };
