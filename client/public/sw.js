// Keeps the client's page and the files that it has fetched, so that the client starts without a network.
// Under another name everything kept so far is discarded.
const CACHE = 'MSW V0.3';
const PAGE = '/';

const isHtml = (response) => (response.headers.get('content-type') ?? '').includes('html');
/** Files of questions, chats and doctors: the next person may use the same device. */
const PRIVATE = /^\/((media|cdn)\/([^/]+\/)?(questions|chats|temp)|doctors\/[^/]+\/(documents|invoices)|invoice|storage|testimonial)\//;
const isPrivate = (url, response) =>
  PRIVATE.test(new URL(url).pathname) ||
  (response.headers.get('cache-control') ?? '').includes('no-store');
const isCode = (url) => /\.(js|css)$/.test(new URL(url).pathname);
const hasHash = (url) => url.includes('?hash=');
const removeHash = (url) => url.split('?hash=')[0];
/** The build names files after their content; other addresses may tell it in their query. */
const isHashed = (url) => hasHash(url) || /^\/(media\/)?[^/]+-[\w-]{8}\.\w+$/.test(new URL(url).pathname);
/** The scripts and styles with which the page starts. */
const codeIn = (html) => [
  ...new Set([...html.matchAll(/(?:src|href)="([^":]+\.(?:js|css))"/g)].map(([, file]) => file)),
];

self.addEventListener('install', (event) => {
  self.skipWaiting();
  // Without a network the client is kept when it is next fetched.
  event.waitUntil(keepClient().catch(() => undefined));
});

self.addEventListener('activate', (event) => {
  self.clients.claim();
  event.waitUntil(discardOtherCaches());
});

self.addEventListener('fetch', (event) => {
  const { method, url } = event.request;
  // Nothing kept here can stand for an upload's answer, or for another site's.
  if (method === 'GET' && new URL(url).origin === self.location.origin) event.respondWith(answer(event));
});

/** The open page fetched what it started with before this worker could see it. */
async function keepClient() {
  const cache = await caches.open(CACHE);
  const page = await fetch(PAGE);
  if (!page.ok) return;
  const files = new Set(codeIn(await page.clone().text()));
  await keepPage(cache, page);
  // The set grows by what its files import.
  for (const file of files) {
    const response = await fetch(file);
    const imports = (await response.clone().text()).matchAll(/(?:from|import)\s*"\.\/([^"]+\.js)"/g);
    for (const [, name] of imports) files.add(`/${name}`);
    if (response.ok) await cache.put(file, response);
  }
}

async function discardOtherCaches() {
  const others = (await caches.keys()).filter((name) => name !== CACHE);
  await Promise.all(others.map((name) => caches.delete(name)));
}

/** The files of a new page must not fall to the clean-up after the old one. */
let pageIsKept = Promise.resolve();

async function answer(event) {
  const { request } = event;
  await pageIsKept;
  const cache = await caches.open(CACHE);
  const isPage = request.mode === 'navigate';
  const kept = await cache.match(isPage ? PAGE : request);
  const mayHaveChanged = isPage || (isCode(request.url) && !isHashed(request.url));
  if (kept && !mayHaveChanged && !isHtml(kept)) return kept;

  const isConnection = request.url.includes('/sockjs/');
  try {
    const response = await fetch(request);
    const mayKeep = response.status === 200 && response.type === 'basic' && !isPrivate(request.url, response);
    if (mayKeep && !isConnection) {
      const copy = response.clone();
      const stored = (isHtml(copy) ? keepPage(cache, copy) : keepFile(cache, request, copy)).catch(() => undefined);
      if (isHtml(copy)) pageIsKept = stored;
      event.waitUntil(stored);
    }
    return response;
  } catch (error) {
    if (isConnection) {
      const text = 'No connection to the server';
      return new Response(text, { status: 503, statusText: text, headers: { 'Content-Type': 'text/plain' } });
    }
    // Only the very file will do for a part of the client; for anything else there is the page.
    const substitute = kept ?? (isHashed(request.url) ? undefined : await cache.match(PAGE));
    if (!substitute) throw error;
    return substitute;
  }
}

/** Another version of the same file is of no more use. */
async function keepFile(cache, request, file) {
  if (hasHash(request.url)) {
    const versions = (await cache.keys()).filter(({ url }) => removeHash(url) === removeHash(request.url));
    await Promise.all(versions.map((version) => cache.delete(version)));
  }
  await cache.put(request, file);
}

/** A page that starts with other files is that of a new build: the files of the old one are of no more use. */
async function keepPage(cache, page) {
  const html = await page.clone().text();
  const oldPage = await cache.match(PAGE);
  if (oldPage && String(codeIn(await oldPage.text())) !== String(codeIn(html))) {
    const outdated = (await cache.keys()).filter(({ url }) => isCode(url));
    await Promise.all(outdated.map((request) => cache.delete(request)));
  }
  await cache.put(PAGE, page);
}
