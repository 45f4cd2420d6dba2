import { fileURLToPath } from 'node:url';
import type { FileStorage, StoredFile } from './file-storage';
import { readWithin, typeOf } from './client-files';
import { plainPath, reply, RequestHandler } from './request-handler';

const pictures = fileURLToPath(new URL('../media', import.meta.url));

/** Uploaded profile pictures first, then the pictures of the demo data, drawn as SVG. */
async function picture(files: FileStorage, path: string): Promise<StoredFile | undefined> {
  const uploaded = files.get(`pictures/${path}`);
  if (uploaded) return uploaded;
  for (const file of [path, path.replace(/\.png$/, '.svg')]) {
    const bytes = await readWithin(pictures, file);
    if (bytes) return { type: typeOf(file), bytes };
  }
  return undefined;
}

/** The addresses of people's files, and the keys that these are stored under. */
const privateFiles: [address: RegExp, key: string][] = [
  [/^\/media\/(questions|chats|temp)\/(?:(?:\d+x\d+|default)\/)?([^/]+\/[^/]+)$/, '$1/$2'],
  [/^\/doctors\/([^/]+\/(?:documents|invoices)\/[^/]+)-(?:pdf|image)$/, 'doctors/$1'],
  [/^\/storage\/(documents\/[^/]+)$/, '$1'],
  [/^\/testimonial\/([^/]+)\/([^/]+)$/, 'pictures/questions/$1/feedback/$2'],
];

/** The media delivery network, and the files of questions, chats and doctors. Renditions are served as their originals. */
export const media: RequestHandler = async ({ platform, request, response, url }) => {
  const { files } = platform.services;
  const path = plainPath(url);
  const delivered = /^\/(?:cdn|profile-picture)\/(?:filters:format\(\w+\)\/)?(?:\d+x\d+\/)?(.+)$/.exec(path);
  const [address, key] = privateFiles.find(([address]) => address.test(path)) ?? [];
  if (!delivered && !address) return false;

  const file = delivered ? await picture(files, delivered[1]!) : files.get(path.replace(address!, key!));
  if (!file) return reply(response, 'text/plain', 'Not found', 404);
  // Players ask for a part of a video at a time.
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '') ?? [];
  // Medical files stay on no device: the next person may use the same one.
  response.setHeader('cache-control', address ? 'no-store' : 'public, max-age=3600');
  response.setHeader('accept-ranges', 'bytes');
  // What people uploaded is shown, never run.
  response.setHeader('x-content-type-options', 'nosniff');
  response.setHeader('content-security-policy', "default-src 'none'; style-src 'unsafe-inline'; sandbox");
  if (from === undefined) return reply(response, file.type, file.bytes);
  const end = Math.min(Number(to || Infinity), file.bytes.length - 1);
  response.setHeader('content-range', `bytes ${from}-${end}/${file.bytes.length}`);
  return reply(response, file.type, file.bytes.subarray(Number(from), end + 1), 206);
};
