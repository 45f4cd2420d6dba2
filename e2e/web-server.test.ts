/*
 * Runs the platform behind a real nginx that is configured from the README's own examples, so that
 * the documented setup is what gets tested. The overridden platform fixture copies the client,
 * fills in its page's settings, makes a certificate, starts nginx in the test's output folder and
 * waits for it to answer. The tests then check, through nginx, pictures, forwarded headers,
 * compression, caching and link previews, the last also against a platform without nginx.
 */
import { execFileSync, spawn } from 'node:child_process';
import { subscribe, unsubscribe } from 'node:diagnostics_channel';
import { cpSync, readFileSync, writeFileSync } from 'node:fs';
import type { IncomingMessage } from 'node:http';
import { freePort } from '../platform/ddp/test-client';
import { addDemoData } from '../platform/demo/demo-data';
import { createPlatform } from '../platform/platform';
import { deployedPage } from '../scripts/deployed-page.mjs';
import { findProgram } from '../scripts/programs.mjs';
import { expect, test as base } from './fixtures';

const ADDRESS = 'https://app.example.ro/';

/** Returns the README's code block marked with this language, with some values replaced. */
function example(language: string, values: Record<string, string>): string {
  // The s flag lets the lazy group span lines, and it ends at the first closing fence, so the
  // first block in this language is used.
  const [, text = ''] =
    new RegExp(`\`\`\`${language}\n(.*?)\`\`\``, 's').exec(readFileSync('README.md', 'utf8')) ?? [];
  // Each value must be present before it is replaced, so a README edit that drops one fails here
  // instead of leaving nginx with an example address or port.
  return Object.entries(values).reduce((changed, [former, own]) => {
    expect(changed).toContain(former);
    return changed.replaceAll(former, own);
  }, text);
}

const test = base.extend({
  ignoreHTTPSErrors: true,
  /** A platform behind nginx, which serves the client. */
  platform: async ({ clientFolder, playwright }, use, info) => {
    const nginx = process.env.NGINX_PATH || findProgram('nginx');
    info.skip(!nginx, 'nginx is missing: install it, or name it in NGINX_PATH');
    const [port, plainPort, platformPort] = [await freePort(), await freePort(), await freePort()];
    const rootUrl = `https://localhost:${port}/`;
    // The platform listens on its own port but takes nginx's address as its root, which the
    // previews' links must carry.
    const platform = createPlatform({ port: platformPort, rootUrl, clientFolder });
    await addDemoData(platform);
    await platform.start();

    const folder = info.outputPath('site');
    cpSync(clientFolder, folder, { recursive: true });
    const page = readFileSync(`${folder}/index.html`, 'utf8');
    const settings = JSON.parse(example('json', { [ADDRESS]: rootUrl }));
    writeFileSync(`${folder}/index.html`, deployedPage(page, settings));
    const [key, certificate] = [info.outputPath('privkey.pem'), info.outputPath('fullchain.pem')];
    const names = ['-subj', '/CN=localhost', '-keyout', key, '-out', certificate];
    // The key has no passphrase, so nginx can start unattended; the certificate signs itself,
    // hence ignoreHTTPSErrors.
    execFileSync('openssl', ['req', '-x509', '-newkey', 'rsa:2048', '-nodes', ...names], { stdio: 'ignore' });
    const site = example('nginx', {
      'listen 80;': `listen ${plainPort};`,
      'listen 443 ': `listen ${port} `,
      // Use relative paths, because the test folder's full path may contain spaces.
      '/etc/ssl/kelvora/': '',
      '/srv/kelvora': 'site',
      '127.0.0.1:3000': `127.0.0.1:${platformPort}`,
      [ADDRESS]: rootUrl,
    });
    // Settings that are usually in nginx's main configuration.
    const types = 'text/html html; text/css css; text/javascript js; image/png png; image/svg+xml svg;';
    const folders = ['client_body', 'proxy', 'fastcgi', 'uwsgi', 'scgi'].map((of) => `${of}_temp_path temp;`);
    // With daemon off, the spawned process is nginx itself and kill() reaches it. User id 0 is
    // falsy and adds 'user root;', without which nginx started by root would give its workers
    // another account.
    const around = `daemon off; pid nginx.pid; error_log stderr crit; ${process.getuid?.() ? '' : 'user root;'} events {}
      http { types { ${types} } ${folders.join(' ')} access_log off; ${site} }`;
    writeFileSync(info.outputPath('nginx.conf'), around);
    const options = ['-p', info.outputPath(), '-e', 'stderr', '-c', 'nginx.conf'];
    const server = spawn(nginx!, options, { stdio: 'inherit' });
    const request = await playwright.request.newContext({ ignoreHTTPSErrors: true });
    // A refused connection counts as 0, so the poll goes on until nginx listens and serves the
    // page.
    const status = () =>
      request.get(rootUrl).then(
        (response) => response.status(),
        () => 0,
      );
    await expect.poll(status).toBe(200);
    await use(platform);
    server.kill();
    await platform.stop();
  },
});

test('pictures load through nginx with the README’s configuration', async ({ page, platform, signIn }) => {
  const { _id } = platform.data.questions.findOne(({ files }) => files?.[0]?.uuid === 'ekg.png')!;
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  // An image that failed to load is also complete, but its natural width is 0.
  const isDrawn = (selector: string) =>
    page
      .locator(selector)
      .first()
      .evaluate((image: HTMLImageElement) => image.complete && image.naturalWidth > 0);
  await expect.poll(() => isDrawn('attachment-grid img')).toBe(true);
  await page.goto('/doctors/overview');
  await expect.poll(() => isDrawn('doctors-list doctor-portrait img')).toBe(true);
});

test('nginx sends the platform the user’s IP address and protocol, even if the browser claims others', async ({
  platform,
  request,
}) => {
  const received: unknown[] = [];
  const record = (event: unknown) => received.push((event as { request: IncomingMessage }).request.headers);
  // The platform runs in the test's process, so this channel reports the request as it arrives
  // from nginx. One expected element also means that exactly one request may arrive before
  // unsubscribing.
  subscribe('http.server.request.start', record);
  const headers = { 'x-forwarded-for': '203.0.113.1', 'x-forwarded-proto': 'http' };
  await request.get(`${platform.rootUrl}upload`, { headers });
  unsubscribe('http.server.request.start', record);
  expect(received).toMatchObject([{ 'x-forwarded-for': '127.0.0.1', 'x-forwarded-proto': 'https' }]);
});

test('nginx compresses and caches files with the README’s configuration', async ({
  clientFolder,
  platform,
  request,
}) => {
  const get = async (path: string) => {
    const response = await request.get(path, { headers: { 'accept-encoding': 'gzip' } });
    const { 'cache-control': cache, 'content-encoding': packing } = response.headers();
    return { status: response.status(), cache, packing, text: await response.text() };
  };
  const start = await get('/');
  expect(start).toMatchObject({ status: 200, cache: 'no-cache', packing: 'gzip' });
  const headers = (await request.head('/')).headers();
  expect(headers).toMatchObject({
    'access-control-allow-origin': '*',
    'access-control-expose-headers': 'Date',
  });
  const known = { 'if-modified-since': headers['last-modified']! };
  expect((await request.get('/', { headers: known })).status()).toBe(304);
  const [, file] = /src="(\/main-[^"]+)"/.exec(start.text)!;
  expect(await get(file!)).toMatchObject({
    status: 200,
    cache: expect.stringContaining('immutable'),
    packing: 'gzip',
  });
  // A missing file must not get the long-lived caching of an existing main file, or browsers could
  // keep the failure.
  expect(await get('/main-00000000.js')).toMatchObject({ status: 404, cache: undefined });
  expect(await get('/assets/gone.png')).toMatchObject({ status: 404 });

  const preview = async (path: string, name: string) =>
    new RegExp(`"og:${name}" content="([^"]*)"`).exec((await get(path)).text)![1];
  expect(await preview('/', 'url')).toBe(platform.rootUrl);
  expect(await preview('/', 'image')).toBe(`${platform.rootUrl}assets/kv-intro.png`);
  const ownPort = await freePort();
  const alone = createPlatform({ port: ownPort, rootUrl: platform.rootUrl, clientFolder });
  await alone.start();
  for (const practice of ['ana.pop', 'ana-pop', 'Ana-Pop.2/', 'ana-pop?source=x']) {
    // 'Ana-Pop.2/' gives 'Ana-Pop.2' and 'ana-pop?source=x' gives 'ana-pop': the preview's address
    // drops a closing slash and the query, whichever server answers.
    const [name] = practice.split(/[/?]/);
    for (const server of ['', `http://localhost:${ownPort}`]) {
      expect(await preview(`${server}/dr/${practice}`, 'url')).toBe(`${platform.rootUrl}dr/${name}`);
    }
  }
  await alone.stop();
  // The path decodes to a quote that would close the attribute, followed by a script element, so
  // the page must hold it escaped or not at all.
  expect((await get('/dr/%22%3E%3Cscript%3E')).text).not.toContain('"><script>');
});
