// Prerenders the first screens into index.html, and lists the files and server requests that each needs.
import { execFile } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { isDeepStrictEqual, promisify } from 'node:util';
import Beasties from 'beasties';

/** Modules to preload for the first URL of a visit. The page replaces `$1`, `$user` and `$token` with real values. */
const waysIn = [
  { address: '^/(?:doctors/overview)?$', example: '/', modules: ['directory/doctors'] },
  {
    address: '^/doctors/(?!(?:auto|dynamic|interpret-medical-test)$)([^/%(]+)$',
    example: '/doctors/$1',
    modules: ['directory/doctors', 'doctor-profile/doctor-profile'],
  },
  { address: '^/dr/([^/%]+)$', example: '/dr/$1', modules: ['doctor-profile/virtual-practice'] },
  { address: '^/login$', example: '/login', modules: ['accounts/signup-page'] },
  { address: '^/conversations$', example: '/conversations', modules: ['conversations/conversations-list'] },
  {
    address: '^/conversations/([^/%]+)$',
    example: '/conversations/$1',
    modules: ['conversation/conversation'],
  },
  { address: '^/doctors/', modules: ['directory/doctors'] },
  { address: '^/(?:login|signup)', modules: ['accounts/signup-page'] },
];
/**
 * The placeholders get recorded inside the requests, where the page can later swap in the
 * visitor's real values.
 */
const login = { userId: '$user', token: '$token' };

const widths = { '(max-width: 767px)': 390, '(min-width: 992px)': 1280 };
/**
 * Tablets get no picture of their own. They are visited to learn which requests differ at this
 * width.
 */
const tablet = { media: '(min-width: 768px) and (max-width: 991px)', width: 800 };
/**
 * The order matters: the first entry is Romanian on a narrow screen, and drawings are matched with
 * these entries by index.
 */
const pictures = ['ro', 'en'].flatMap((language) =>
  Object.entries(widths).map(([media, width]) => ({ language, media, width })),
);

export async function prerender(folder, page, outputs) {
  // The visits run as separate processes, so their number at one time is limited.
  const visit = withLimitedConcurrency((details) => firstVisit({ folder, ...details }));
  const prepared = await Promise.all(
    waysIn.map(async ({ address, example, modules }) => {
      const files = filesOf(modules, outputs);
      // A pattern without an example lists just its files, with no requests or drawings.
      if (!example) return { address, files, visitors: [] };
      // In this first round nothing is requested early, so it shows what the client asks for by
      // itself.
      const [user, visitor, onTablet] = await Promise.all(
        [{ login }, pictures[0], tablet].map((visitor) => visit({ address: example, ...visitor })),
      );
      // The methods called by a logged-in user serve as the list of those that visitors may
      // request early. Subscriptions are kept in any case.
      const asked = new Set(user.requests.map(({ method }) => method));
      for (const seen of [visitor, onTablet]) {
        // Leave out methods that only visitors call: `logToMeta` would report the build's own browser.
        seen.requests = seen.requests.filter(({ msg, method }) => msg === 'sub' || asked.has(method));
      }
      const [requests, userRequests] = [visitor, user].map((seen) =>
        asEarly(seen.requests, visitor.requests, onTablet.requests),
      );
      // The second round starts with the early requests in place. The logged-in visit's result is
      // dropped, but a failure there still stops the build. The remaining visits follow the order
      // of the pictures after the first.
      const [, ...visitors] = await Promise.all([
        visit({ address: example, login, early: userRequests }),
        ...pictures.slice(1).map((picture) => visit({ address: example, ...picture, early: requests })),
      ]);
      return {
        address,
        files,
        requests: JSON.stringify(requests),
        userRequests: JSON.stringify(userRequests),
        visitors: [visitor, ...visitors],
      };
    }),
  );

  // The index of a way in links its drawings to its row in the table, so both must come from the
  // same unfiltered list.
  const drawings = prepared.flatMap(({ visitors }, way) =>
    visitors.map(({ title, picture }, index) => {
      const { language, media } = pictures[index];
      return `<way-in data-way-in="${way} ${language}" data-media="${media}" data-title="${title}">${picture}</way-in>`;
    }),
  );
  // Screens share many styles, and the set keeps one copy of each.
  const styles = new Set(prepared.flatMap(({ visitors }) => visitors.flatMap((seen) => seen.styles)));
  const table = prepared.map(({ visitors, ...way }) => way);
  const client = /src="(\/main-[^"]+)"/.exec(page)[1];
  // Inserted text comes from functions, because a plain replacement string would give "$1" or "$&"
  // in it a special meaning.
  const filled = page
    // Preload the main file, because the client can't start without it.
    .replace(/<base [^>]+>/, (base) => `${base}<link rel="modulepreload" href="${client}" />`)
    .replace('waysIn = []', () => `waysIn = ${JSON.stringify(table)}`)
    .replace('</app>', () => `</app>${drawings.join('')}`)
    .replace('</head>', () => `<style>${[...styles].join('')}</style></head>`);
  // Inlines the styles of the prerendered screens. The page loads the whole style sheet later.
  const beasties = new Beasties({
    path: folder,
    publicPath: '/',
    preload: 'media',
    inlineFonts: true,
    reduceInlineStyles: false,
    logLevel: 'warn',
  });
  // The names are shortened before the styles are inlined, so selectors and elements change
  // together.
  const styled = await beasties.process(withShortNames(filled));
  // Wraps each screen in a script element, so that browsers parse only the displayed screen.
  return styled
    .replaceAll('<way-in', '<script type="text/html"')
    .replaceAll('</way-in>', '</script>')
    .replace('media="print"', 'media="print" disabled');
}

/**
 * Gives each request the screen widths at which it is needed. One that the narrow visitor makes
 * but the tablet doesn't is excluded at 768 to 991 pixels; one that only the tablet makes is
 * limited to them. A request that just logged-in users make gets no condition. New ids follow the
 * final order: "early 0", "early 1".
 */
function asEarly(requests, usual, onTablet) {
  const among = (others) => (request) => others.some((other) => isSame(other, request));
  const [isUsual, isOnTablet] = [usual, onTablet].map(among);
  const isForOthers = (request) => isUsual(request) && !isOnTablet(request);
  return [
    ...requests.map((request) => ({
      ...request,
      media: isForOthers(request) ? `not all and ${tablet.media}` : undefined,
    })),
    ...onTablet
      .filter((request) => !isUsual(request))
      .map((request) => ({ ...request, media: tablet.media })),
  ].map((request, index) => ({ ...request, id: `early ${index}` }));
}
/**
 * Ids differ from visit to visit, so they are blanked before the comparison.
 */
const isSame = (one, other) => isDeepStrictEqual({ ...one, id: '' }, { ...other, id: '' });

function filesOf(modules, outputs) {
  const files = new Set(
    modules.map((module) => {
      const source = `client/app/${module}.ts`;
      // Built files have other names than their sources, so the holder is found through the inputs
      // listed for each output.
      const holder = Object.keys(outputs).find((file) => source in (outputs[file].inputs ?? {}));
      if (!holder) throw new Error(`No built file holds ${source}`);
      return holder;
    }),
  );
  // The loop also visits files that are added during the loop.
  for (const file of files) {
    const imports = outputs[file]?.imports ?? [];
    // Only static imports are followed, since dynamic ones load later. The set ignores files it
    // already holds, so circular imports end too.
    imports.filter(({ kind }) => kind === 'import-statement').forEach(({ path }) => files.add(path));
  }
  // The HTML page already loads the main file.
  return [...files].filter((file) => !file.startsWith('main-')).map((file) => `/${file}`);
}

async function firstVisit(details) {
  const script = fileURLToPath(new URL('record-startup.mjs', import.meta.url));
  // The recorded drawings and styles can exceed Node's default output limit, hence the larger
  // buffer.
  const { stdout } = await promisify(execFile)('node', [script, JSON.stringify(details)], { maxBuffer: 1e8 });
  return JSON.parse(stdout);
}

function withLimitedConcurrency(work) {
  // Each promise stands for one slot. A new item waits for the slot at the front and puts its own
  // promise at the back, so the number of slots stays the same: with 4 slots, the fifth item
  // starts after the first has finished.
  const free = Array.from({ length: availableParallelism() }, () => Promise.resolve());
  return (item) => {
    const result = free.shift().then(() => work(item));
    free.push(result);
    return result;
  };
}

function withShortNames(page) {
  const names = new Map();
  return page.replace(/_(ng\w+)-ng-c\d+/g, (name) => {
    // Numbers the names in base 36 in order of appearance: "o0" to "o9", then "oa". A repeated
    // name gets the same short one, which keeps styles tied to their elements.
    if (!names.has(name)) names.set(name, `o${names.size.toString(36)}`);
    return names.get(name);
  });
}
