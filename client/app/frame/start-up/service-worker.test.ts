// @ts-expect-error The worker is no module: its text runs below, in a scope of its own.
import workerCode from '../../../public/sw.js' with { loader: 'text' };

type Listener = (event: object) => void;

/**
 * In-memory cache for the worker. Keys are absolute URLs including the query, so `/` and the full
 * address of the start page mean the same entry, but `?hash=1` and `?hash=2` are two.
 */
class FakeCache {
  readonly entries = new Map<string, Response>();

  async match(request: string | Request) {
    // A response body can be read only once. Without the clone, a second match would return a body
    // that is already used up.
    return this.entries.get(addressOf(request))?.clone();
  }
  async put(request: string | Request, response: Response) {
    this.entries.set(addressOf(request), response);
  }
  async delete(request: Request) {
    return this.entries.delete(request.url);
  }
  async keys() {
    return [...this.entries.keys()].map((url) => ({ url }));
  }
}

const origin = 'https://app.example.ro';
const addressOf = (request: string | { url: string }) =>
  new URL(typeof request === 'string' ? request : request.url, origin).href;

/**
 * Maps paths to response bodies. `undefined` means offline: `fromNetwork` then throws, as the
 * browser's `fetch` does.
 */
let server: Record<string, string> | undefined;
const MARKED = '/report.png';
const PRIVATE = [
  '/media/800x600/questions/q1/1.png',
  '/cdn/temp/u1/1.mp4',
  '/doctors/d1/invoices/1.pdf-pdf',
  '/invoice/1',
];
let cacheNames: Map<string, FakeCache>;
/**
 * Paths that reached the server, without their query. Tests reset this list to see which answers
 * came from the cache alone.
 */
let requests: string[];
let listeners: Record<string, Listener>;

/**
 * The worker's `fetch`. A path that `server` lacks gets the status 404, and a path without a dot
 * counts as an HTML page. Offline attempts are not recorded in `requests`, because the error comes
 * first.
 */
async function fromNetwork(request: string | { url: string }): Promise<Response> {
  const url = new URL(addressOf(request));
  if (!server) throw new TypeError('Failed to fetch');
  requests.push(url.pathname);
  const body = server[url.pathname];
  const type = url.pathname.includes('.') ? 'application/octet-stream' : 'text/html; charset=utf-8';
  const response = new Response(body, {
    status: body === undefined ? 404 : 200,
    headers: { 'content-type': type, 'cache-control': url.pathname === MARKED ? 'no-store' : 'no-cache' },
  });
  return withType(response, url.origin === origin ? 'basic' : 'cors');
}

/**
 * A response built by the constructor has the type `default`, and the property is read-only, so it
 * is redefined on the object. The native `clone` would lose this type, hence the override that
 * applies it to each copy.
 */
function withType(response: Response, type: ResponseType): Response {
  const clone = () => withType(Response.prototype.clone.call(response), type);
  return Object.defineProperties(response, { type: { value: type }, clone: { value: clone } });
}

/**
 * Promises that the worker passes to `waitUntil`. Tests await them before they go offline or
 * inspect the cache, because the worker may still be writing to it after it has answered.
 */
let work: Promise<unknown>[];

/**
 * Calls the worker's listener and returns its answer, or `undefined` if it leaves the request to
 * the browser. As in a browser, `respondWith` must be called before the listener returns. Promises
 * from `waitUntil` are collected but not awaited here.
 */
async function dispatch(type: string, request?: object): Promise<Response | undefined> {
  let answer: Promise<Response> | undefined;
  listeners[type]!({
    request,
    waitUntil: (promise: Promise<unknown>) => void work.push(promise),
    respondWith: (promise: Promise<Response>) => (answer = promise),
  });
  return answer;
}

const get = async (path: string, mode = 'no-cors') =>
  (await dispatch('fetch', { method: 'GET', mode, url: addressOf(path) }))?.text();
const visit = (path: string) => get(path, 'navigate');

const pageOf = (build: string) =>
  `<link rel="modulepreload" href="/chunk-${build}.js"><script src="/main-${build}.js"></script>`;
/**
 * A build whose files refer to each other in different ways: the page names the main script and a
 * chunk, the main script imports `core` statically and `screen` dynamically. After installation,
 * `core` is expected to be available offline, but `screen` is not.
 */
const buildOf = (build: string) => ({
  '/': pageOf(build),
  '/conversations': pageOf(build),
  [`/main-${build}.js`]: `import{a}from"./core-${build}.js";import("./screen-${build}.js")`,
  [`/core-${build}.js`]: `core ${build}`,
  [`/screen-${build}.js`]: `screen ${build}`,
  [`/chunk-${build}.js`]: `chunk ${build}`,
});

beforeEach(async () => {
  requests = [];
  work = [];
  listeners = {};
  // A cache left by an earlier worker, which activation has to delete.
  cacheNames = new Map([['MSW V0.2', new FakeCache()]]);
  server = { ...buildOf('AAAAAAAA'), '/assets/gift.png': 'gift' };
  const caches = {
    open: async (name: string) => cacheNames.set(name, cacheNames.get(name) ?? new FakeCache()).get(name),
    keys: async () => [...cacheNames.keys()],
    delete: async (name: string) => cacheNames.delete(name),
  };
  const self = {
    location: { origin },
    clients: { claim: vi.fn() },
    skipWaiting: vi.fn(),
    addEventListener: (type: string, listener: Listener) => (listeners[type] = listener),
  };
  // Runs the worker's text as a function body. The parameters hide the globals of the same names,
  // so the worker registers its listeners in `listeners` and sees only the caches and network of
  // this test.
  new Function('self', 'caches', 'fetch', workerCode)(self, caches, fromNetwork);
  await dispatch('install');
  await dispatch('activate');
  await Promise.all(work);
});

it('the client starts offline at any URL once the service worker is installed', async () => {
  expect([...cacheNames.keys()]).toEqual(['MSW V0.3']);
  server = undefined;
  expect(await visit('/conversations/q1')).toBe(pageOf('AAAAAAAA'));
  expect(await get('/chunk-AAAAAAAA.js')).toBe('chunk AAAAAAAA');
  expect(await get('/core-AAAAAAAA.js')).toBe('core AAAAAAAA');
});

it('offline, an uncached script fails to load instead of falling back to index.html', async () => {
  server = undefined;
  // The image was never requested, so the worker answers with the start page. A script must fail
  // instead, because HTML can't run as JavaScript.
  expect(await get('/assets/gift.png')).toBe(pageOf('AAAAAAAA'));
  await expect(get('/screen-AAAAAAAA.js')).rejects.toThrow();
});

it('uploads and requests to other sites bypass the service worker', async () => {
  const elsewhere = { method: 'GET', mode: 'cors', url: 'https://cdn.example.ro/a.png' };
  const upload = { method: 'PUT', mode: 'cors', url: addressOf('/upload/a.png') };
  expect([await dispatch('fetch', elsewhere), await dispatch('fetch', upload)]).toEqual([
    undefined,
    undefined,
  ]);
});

it('cached pages and scripts are requested from the server again unless their name contains a hash', async () => {
  server = { ...server, '/styles.css': 'old' };
  await get('/assets/gift.png');
  await get('/styles.css');
  await Promise.all(work);
  server = { ...server, '/assets/gift.png': 'new gift', '/styles.css': 'new', '/': 'new page' };
  requests = [];
  expect(await get('/assets/gift.png')).toBe('gift');
  expect(await get('/core-AAAAAAAA.js')).toBe('core AAAAAAAA');
  expect(await get('/styles.css')).toBe('new');
  expect(await visit('/')).toBe('new page');
  // The image and `core` are missing here, so they came from the cache without a request, even
  // though the server has a newer image.
  expect(requests).toEqual(['/styles.css', '/']);
});

it('opening the page of a new build removes the code of the old build from the cache', async () => {
  await get('/assets/gift.png');
  await Promise.all(work);
  // The new hash contains a hyphen and an underscore, so the worker has to recognise these
  // characters too. The server still has one chunk of the old build, as a page opened earlier may
  // request it.
  server = { ...buildOf('b-B_bbbb'), '/chunk-AAAAAAAA.js': 'chunk AAAAAAAA' };
  await visit('/conversations');
  await get('/chunk-AAAAAAAA.js');
  await get('/main-b-B_bbbb.js');
  await Promise.all(work);
  const kept = [...cacheNames.get('MSW V0.3')!.entries.keys()].map((url) => url.slice(origin.length));
  // The old main script and `core` are gone, while the image stays. The old chunk is there because
  // it was requested after the new page. The visit to `/conversations` adds no entry of its own.
  expect(kept.sort()).toEqual(['/', '/assets/gift.png', '/chunk-AAAAAAAA.js', '/main-b-B_bbbb.js']);
});

it('only the latest version of a file with a hash in its URL stays cached', async () => {
  for (const address of ['/assets/gift.png?hash=1', '/assets/gift.png?hash=2']) {
    await get(address);
    await Promise.all(work);
  }
  server = undefined;
  expect(await get('/assets/gift.png?hash=2')).toBe('gift');
  // The second address has replaced the first. The request fails rather than getting the start
  // page, unlike the image without a hash in the offline test above.
  await expect(get('/assets/gift.png?hash=1')).rejects.toThrow();
});

it('errors, private files and `no-store` responses are never cached', async () => {
  const secrets = [MARKED, ...PRIVATE];
  server = { ...server, ...Object.fromEntries(secrets.map((path) => [path, 'report'])) };
  await visit('/unknown');
  await get('/assets/unknown.png');
  for (const path of secrets) expect(await get(path)).toBe('report');
  await Promise.all(work);
  server = undefined;
  const answers = await Promise.all([
    visit('/unknown'),
    get('/assets/unknown.png'),
    ...secrets.map((path) => get(path)),
  ]);
  // The set reduces the seven answers to one value. A single cached report or error would add
  // another and fail the test.
  expect(new Set(answers)).toEqual(new Set([pageOf('AAAAAAAA')]));
});

it('offline, an attempt to connect to the server gets the HTTP status 503 from the service worker', async () => {
  server = undefined;
  // Uses `dispatch` directly, because `get` would drop the status.
  const response = await dispatch('fetch', { method: 'GET', mode: 'cors', url: addressOf('/sockjs/info') });
  expect([response?.status, await response?.text()]).toEqual([503, 'No connection to the server']);
});
