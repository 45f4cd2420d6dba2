// The cache lets the client start without a network. A new name deletes the old cache.
const CACHE = 'MSW V0.3';
const PAGE = '/';

const isHtml = (response) => (response.headers.get('content-type') ?? '').includes('html');
/** Private files aren't cached, because other people may use the same device. */
const PRIVATE = /^\/((media|cdn)\/([^/]+\/)?(questions|chats|temp)|doctors\/[^/]+\/(documents|invoices)|invoices?|storage|testimonial)(\/|$)/;
const isPrivate = (url, response) =>
  PRIVATE.test(new URL(url).pathname) ||
  (response.headers.get('cache-control') ?? '').includes('no-store');
const isCode = (url) => /\.(js|css)$/.test(new URL(url).pathname);
const hasHash = (url) => url.includes('?hash=');
const removeHash = (url) => url.split('?hash=')[0];
/** True if the name or the query contains a hash of the file's content. */
const isHashed = (url) => hasHash(url) || /^\/(media\/)?[^/]+-[\w-]{8}\.\w+$/.test(new URL(url).pathname);
/** Returns the scripts and style sheets that the page loads. */
const codeIn = (html) => [
  ...new Set([...html.matchAll(/(?:src|href)="([^":]+\.(?:js|css))"/g)].map(([, file]) => file)),
];

self.addEventListener('install', (event) => {
  self.skipWaiting();
  // If this fails, the files are cached when the client next requests them.
  event.waitUntil(keepClient().catch(() => undefined));
});

self.addEventListener('activate', (event) => {
  self.clients.claim();
  event.waitUntil(discardOtherCaches());
});

self.addEventListener('fetch', (event) => {
  const { method, url } = event.request;
  // Uploads and requests to other sites aren't cached.
  if (method === 'GET' && new URL(url).origin === self.location.origin) event.respondWith(answer(event));
});

/** The open page loaded its files before this worker started, so load and cache them again. */
async function keepClient() {
  const cache = await caches.open(CACHE);
  const page = await fetch(PAGE);
  if (!page.ok) return;
  const files = new Set(codeIn(await page.clone().text()));
  await keepPage(cache, page);
  // The loop adds imported files to the set, and visits them too.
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

/** Caching a new page deletes the old page's files, so requests wait until the caching has finished. */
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
    // Offline, an uncached file is replaced by the cached page, unless its URL contains a hash.
    const substitute = kept ?? (isHashed(request.url) ? undefined : await cache.match(PAGE));
    if (!substitute) throw error;
    return substitute;
  }
}

async function keepFile(cache, request, file) {
  if (hasHash(request.url)) {
    const versions = (await cache.keys()).filter(({ url }) => removeHash(url) === removeHash(request.url));
    await Promise.all(versions.map((version) => cache.delete(version)));
  }
  await cache.put(request, file);
}

/** Caches the page. If the page belongs to a new build, deletes all cached scripts and style sheets. */
async function keepPage(cache, page) {
  const html = await page.clone().text();
  const oldPage = await cache.match(PAGE);
  if (oldPage && String(codeIn(await oldPage.text())) !== String(codeIn(html))) {
    const outdated = (await cache.keys()).filter(({ url }) => isCode(url));
    await Promise.all(outdated.map((request) => cache.delete(request)));
  }
  await cache.put(PAGE, page);
}
