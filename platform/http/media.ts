/*
 * Serves pictures and stored files over HTTP. The handler first maps the decoded path to a storage
 * key through a table of addresses, and such a key must pass a rule for its folder before the file
 * is read. Other picture addresses look in the uploads first and then in the `media` folder on
 * disk, where SVG files can be rendered at a requested size and are kept in a map shared by all
 * requests. Both ways end in the same headers and in a reply that can send a part of the file.
 */
import type { ServerResponse } from 'node:http';
import { fileURLToPath } from 'node:url';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { Question } from '../../model/records/question';
import { visibleQuestion } from '../data/visible';
import { isAdmin, Reader } from '../ddp/handlers';
import { readWithin, typeOf } from './client-files';
import type { FileStorage, StoredFile } from './file-storage';
import { HttpExchange, openToApp, plainPath, reply, RequestHandler } from './request-handler';
import { signedInUsers } from './browser-id';

const pictures = fileURLToPath(new URL('../media', import.meta.url));

/** Returns an uploaded picture, or else a picture from `media/`. Names that end in ".png" also find SVG files. */
async function picture(files: FileStorage, path: string, size?: string): Promise<StoredFile | undefined> {
  // An uploaded picture wins over one on disk with the same name, and is returned as it is,
  // whatever size was requested.
  const uploaded = files.get(`pictures/${path}`);
  if (uploaded) return uploaded;
  for (const file of [path, path.replace(/\.png$/, '.svg')]) {
    const bytes = await readWithin(pictures, file);
    if (bytes)
      return size && file.endsWith('.svg') ? rendition(file, bytes, size) : { type: typeOf(file), bytes };
  }
  return undefined;
}

/**
 * Holds promises rather than finished pictures, so requests that arrive during a rendering wait
 * for it instead of starting another.
 */
const renditions = new Map<string, Promise<StoredFile>>();

/** Renders an SVG file at the requested size, because browsers are slow with many SVG pictures. */
function rendition(file: string, drawing: Buffer, size: string): Promise<StoredFile> {
  const render = async () => {
    // Each side is kept between 1 and 1000 pixels: "0x5000" gives 1 by 1000. The drawing is
    // stretched to fill both sides, so its proportions follow the request.
    const sides = size.split('x').map((side) => Math.min(Math.max(Number(side), 1), 1000));
    const [width, height] = sides as [number, number];
    const canvas = createCanvas(width, height);
    canvas.getContext('2d').drawImage(await loadImage(drawing), 0, 0, width, height);
    return { type: 'image/webp', bytes: await canvas.encode('webp') };
  };
  const name = `${size} ${file}`;
  if (!renditions.has(name)) renditions.set(name, render());
  return renditions.get(name)!;
}

/**
 * Each pattern covers the whole path, so replacing the match yields just the storage key:
 * "/media/chats/200x200/c1/a.jpg" becomes "chats/c1/a.jpg". The size is dropped, and the first
 * matching entry wins.
 */
const fileAddresses: [address: RegExp, key: string][] = [
  [/^\/media\/(questions|chats|temp)\/(?:(?:\d+x\d+|default)\/)?([^/]+\/[^/]+)$/, '$1/$2'],
  [/^\/cdn\/(temp\/[^/]+\/[^/]+)$/, '$1'],
  [/^\/doctors\/([^/]+\/(?:documents|invoices)\/[^/]+)-(?:pdf|image)$/, 'doctors/$1'],
  [/^\/doctors\/([^/]+\/documents)\/(?:pdf|image)\/document-([^/]+)\.\w+$/, 'doctors/$1/$2'],
  [/^\/storage\/(documents\/[^/]+)$/, '$1'],
  [/^\/testimonial\/([^/]+)\/([^/]+)$/, 'pictures/questions/$1/feedback/$2'],
];

/**
 * Folders that need no login. A folder that is neither here nor in `readers` is refused.
 */
const publicFolders = ['documents', 'pictures'];

/**
 * Rules by the first part of the key. The second part is the id of a question, a chat or a user,
 * depending on the folder.
 */
const readers: Record<string, (reader: Reader, ownerId: string) => boolean> = {
  questions(call, questionId) {
    const isReadable = (question: Question) => !!visibleQuestion(call, question);
    const question = call.questions.get(questionId);
    // A second opinion's doctor may read the original files.
    const isCopied = ({ type }: Question) => type?.duplicateQuestionId === questionId;
    // A reader who can't see the question itself still gets the file if at least one copy of it is
    // visible to them.
    return (!!question && isReadable(question)) || call.questions.find(isCopied).some(isReadable);
  },
  chats: (call, chatId) => isAdmin(call) || call.chats.get(chatId)?.ownerId === call.userId,
  temp: (call, userId) => isAdmin(call) || userId === call.userId,
  doctors: (call, userId) => isAdmin(call) || userId === call.userId,
};

/**
 * For "chats/c1/a.jpg" the folder is "chats" and the owner id "c1". It is enough that one of the
 * signed-in users passes the rule.
 */
function mayRead(exchange: HttpExchange, key: string): boolean {
  const [folder = '', ownerId = ''] = key.split('/');
  const isReader = readers[folder];
  if (!isReader) return publicFolders.includes(folder);
  return signedInUsers(exchange).some((call) => isReader(call, ownerId));
}

/** True for types that browsers may display. Other private files are served as downloads. */
const isShown = (type: string) => /^(image\/(?!svg)|video\/|application\/pdf$)/.test(type);

export const media: RequestHandler = async (exchange) => {
  const { platform, request, response, url } = exchange;
  const { files } = platform.services;
  const path = plainPath(url);
  const [address, key] = fileAddresses.find(([address]) => address.test(path)) ?? [];
  // "/cdn/filters:format(webp)/300x200/a/b.png" gives the size "300x200" and the path "a/b.png";
  // the format is ignored. "/cdn/temp/u1/a.jpg" matches here too, but the private key is preferred
  // below, so its access rule still applies.
  const delivered = /^\/(?:cdn|profile-picture)\/(?:filters:format\(\w+\)\/)?(?:(\d+x\d+)\/)?(.+)$/.exec(
    path,
  );
  if (!delivered && !address) return false;

  const privateKey = address && path.replace(address, key!);
  // A refused reader gets the same 404 as for a missing file.
  const file = privateKey
    ? mayRead(exchange, privateKey) && files.get(privateKey)
    : await picture(files, delivered![2]!, delivered![1]);
  if (!file) return reply(response, 'text/plain', 'Not found', 404);

  openToApp(response);
  // Private files must not be cached, because several people may use the same device.
  response.setHeader('cache-control', privateKey ? 'no-store' : 'public, max-age=3600');
  // Uploaded files must never run scripts in the client's origin.
  response.setHeader('x-content-type-options', 'nosniff');
  response.setHeader('content-security-policy', "default-src 'none'; style-src 'unsafe-inline'; sandbox");
  if (privateKey && !isShown(file.type)) response.setHeader('content-disposition', 'attachment');
  return replyWithPart(response, file, request.headers.range);
};

/** Sends the file or, for example for video players, the requested range of bytes. */
function replyWithPart(response: ServerResponse, { type, bytes }: StoredFile, range = ''): true {
  response.setHeader('accept-ranges', 'bytes');
  // Only a single range with a start is recognised. Other forms, such as "bytes=-500", get the
  // whole file with status 200.
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  if (from === undefined) return reply(response, type, bytes);
  const start = Number(from);
  // With 1000 bytes, "bytes=200-" has an empty end, which becomes Infinity and then 999, so 800
  // bytes are sent.
  const end = Math.min(Number(to || Infinity), bytes.length - 1);
  // True for a start past the last byte, and for each range of an empty file, where `end` is -1.
  if (start > end) {
    response.setHeader('content-range', `bytes */${bytes.length}`);
    return reply(response, 'text/plain', '', 416);
  }
  response.setHeader('content-range', `bytes ${start}-${end}/${bytes.length}`);
  // The end of a range is inclusive, but that of `subarray` is exclusive, hence the added 1.
  return reply(response, type, bytes.subarray(start, end + 1), 206);
}
