import { readFile } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import { PRACTICE_USERNAME } from '../../model/tables/practice';
import { deployedPage } from '../../scripts/deployed-page.mjs';
import { plainPath, reply, RequestHandler } from './request-handler';
import { browserIdCookie } from './browser-id';

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.map': 'application/json',
};
const builtFile = /^\/(?:(?:assets|media)\/.+|[^/]+)\.\w+$/;
const compressible = /html|javascript|css|json|svg/;

const gzipped = promisify(gzip);

export const typeOf = (path: string): string => types[extname(path)] ?? 'application/octet-stream';

/** Returns the file's bytes, or undefined if the file doesn't exist or lies outside the folder. */
export async function readWithin(folder: string, path: string): Promise<Buffer | undefined> {
  const file = normalize(join(folder, path));
  if (!file.startsWith(normalize(`${folder}/`))) return undefined;
  return readFile(file).catch(() => undefined);
}

/** Serves the built client. Its routes all get `index.html`, filled in with this deployment's settings. */
export const clientFiles =
  (folder: string, configuration: { ROOT_URL: string }): RequestHandler =>
  async (exchange) => {
    const { request, response, url } = exchange;
    if (request.method !== 'GET' && request.method !== 'HEAD') return false;
    const path = plainPath(url);
    let body = path === '/' ? undefined : await readWithin(folder, path);
    if (!body && builtFile.test(path)) return reply(response, 'text/plain', 'Not found', 404);
    const type = body ? typeOf(path) : types['.html']!;
    if (!body) {
      response.setHeader('set-cookie', browserIdCookie(request));
      const page = await readWithin(folder, 'index.html');
      if (!page) return reply(response, 'text/plain', 'The client is being built. Reload in a moment.', 503);
      const filled: string = deployedPage(page.toString(), configuration);
      // Make the link preview of a practice page open that page instead of the home page.
      const [, practice = ''] = /^\/dr\/([^/]+)\/?$/.exec(path) ?? [];
      const start = `"og:url" content="${configuration.ROOT_URL}`;
      const isPractice = PRACTICE_USERNAME.test(practice.toLowerCase());
      body = Buffer.from(isPractice ? filled.replace(start, () => `${start}dr/${practice}`) : filled);
    }
    // A file whose name contains a hash of its content never changes, so browsers may cache it for a year.
    const isHashed = /^\/(media\/)?[^/]+-[\w-]{8}\.\w+$/.test(path);
    response.setHeader('cache-control', isHashed ? 'public, max-age=31536000, immutable' : 'no-cache');
    const accepted = String(request.headers['accept-encoding']);
    const packed = /\bbr\b/.test(accepted) && (await readWithin(folder, `${path}.br`));
    if (packed) {
      response.setHeader('content-encoding', 'br');
      body = packed;
    } else if (compressible.test(type) && /gzip/.test(accepted)) {
      response.setHeader('content-encoding', 'gzip');
      body = await gzipped(body);
    }
    return reply(response, type, body);
  };
