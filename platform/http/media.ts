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

/** Uploaded profile pictures first, then the pictures of the demo data, drawn as SVG. */
async function picture(files: FileStorage, path: string, size?: string): Promise<StoredFile | undefined> {
  const uploaded = files.get(`pictures/${path}`);
  if (uploaded) return uploaded;
  for (const file of [path, path.replace(/\.png$/, '.svg')]) {
    const bytes = await readWithin(pictures, file);
    if (bytes)
      return size && file.endsWith('.svg') ? rendition(file, bytes, size) : { type: typeOf(file), bytes };
  }
  return undefined;
}

const renditions = new Map<string, Promise<StoredFile>>();

/** A drawing as the pixels that were asked for: browsers take much longer over a page of drawings. */
function rendition(file: string, drawing: Buffer, size: string): Promise<StoredFile> {
  const render = async () => {
    // Whoever asks for none gets a point, and nobody a picture larger than any screen needs.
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

/** The addresses of people's files, and the keys that these are stored under. */
const privateFiles: [address: RegExp, key: string][] = [
  [/^\/media\/(questions|chats|temp)\/(?:(?:\d+x\d+|default)\/)?([^/]+\/[^/]+)$/, '$1/$2'],
  // Videos come through the delivery network from the moment that they are uploaded.
  [/^\/cdn\/(temp\/[^/]+\/[^/]+)$/, '$1'],
  [/^\/doctors\/([^/]+\/(?:documents|invoices)\/[^/]+)-(?:pdf|image)$/, 'doctors/$1'],
  [/^\/doctors\/([^/]+\/documents)\/(?:pdf|image)\/document-([^/]+)\.\w+$/, 'doctors/$1/$2'],
  [/^\/storage\/(documents\/[^/]+)$/, '$1'],
  [/^\/testimonial\/([^/]+)\/([^/]+)$/, 'pictures/questions/$1/feedback/$2'],
];

/** Who may read the files of a folder, each told by whose they are: a question's, a chat's or a user's id. */
const readers: Record<string, (reader: Reader, ownerId: string) => boolean> = {
  questions(call, questionId) {
    const isReadable = (question: Question) => !!visibleQuestion(call, question);
    const question = call.questions.get(questionId);
    // A second opinion is asked for with the files of the first.
    const isCopied = ({ type }: Question) => type?.duplicateQuestionId === questionId;
    return (!!question && isReadable(question)) || call.questions.find(isCopied).some(isReadable);
  },
  chats: (call, chatId) => isAdmin(call) || call.chats.get(chatId)?.ownerId === call.userId,
  temp: (call, userId) => isAdmin(call) || userId === call.userId,
  doctors: (call, userId) => isAdmin(call) || userId === call.userId,
};

function mayRead(exchange: HttpExchange, key: string): boolean {
  const [folder = '', ownerId = ''] = key.split('/');
  const isReader = readers[folder];
  return !isReader || signedInUsers(exchange).some((call) => isReader(call, ownerId));
}

/** What a browser may show by itself; anything else that people uploaded is only ever saved. */
const isShown = (type: string) => /^(image\/(?!svg)|video\/|application\/pdf$)/.test(type);

/**
 * The media delivery network, and the files of questions, chats and doctors. Only drawings come in other sizes than
 * their own.
 */
export const media: RequestHandler = async (exchange) => {
  const { platform, request, response, url } = exchange;
  const { files } = platform.services;
  const path = plainPath(url);
  const [address, key] = privateFiles.find(([address]) => address.test(path)) ?? [];
  const delivered = /^\/(?:cdn|profile-picture)\/(?:filters:format\(\w+\)\/)?(?:(\d+x\d+)\/)?(.+)$/.exec(
    path,
  );
  if (!delivered && !address) return false;

  const privateKey = address && path.replace(address, key!);
  const file = privateKey
    ? mayRead(exchange, privateKey) && files.get(privateKey)
    : await picture(files, delivered![2]!, delivered![1]);
  if (!file) return reply(response, 'text/plain', 'Not found', 404);

  openToApp(response);
  // Medical files stay on no device: the next person may use the same one.
  response.setHeader('cache-control', privateKey ? 'no-store' : 'public, max-age=3600');
  // What people uploaded is shown, never run.
  response.setHeader('x-content-type-options', 'nosniff');
  response.setHeader('content-security-policy', "default-src 'none'; style-src 'unsafe-inline'; sandbox");
  if (privateKey && !isShown(file.type)) response.setHeader('content-disposition', 'attachment');
  return replyWithPart(response, file, request.headers.range);
};

/** Players ask for a part of a video at a time. */
function replyWithPart(response: ServerResponse, { type, bytes }: StoredFile, range = ''): true {
  response.setHeader('accept-ranges', 'bytes');
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  if (from === undefined) return reply(response, type, bytes);
  const start = Number(from);
  const end = Math.min(Number(to || Infinity), bytes.length - 1);
  if (start > end) {
    response.setHeader('content-range', `bytes */${bytes.length}`);
    return reply(response, 'text/plain', '', 416);
  }
  response.setHeader('content-range', `bytes ${start}-${end}/${bytes.length}`);
  return reply(response, type, bytes.subarray(start, end + 1), 206);
}
