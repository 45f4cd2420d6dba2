import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Platform } from '../ddp/session';
import { MEGABYTE } from '../ddp/shapes';

export interface HttpExchange {
  platform: Platform;
  request: IncomingMessage;
  response: ServerResponse;
  url: URL;
}

/** Answers a request and says so, or leaves it to the next handler. */
export type RequestHandler = (exchange: HttpExchange) => boolean | Promise<boolean>;

/** The path in plain letters; one with a broken "%" stands as it is. */
export function plainPath({ pathname }: URL): string {
  try {
    return decodeURIComponent(pathname);
  } catch {
    return pathname;
  }
}

export function reply(response: ServerResponse, type: string, body: string | Buffer, status = 200): true {
  response.writeHead(status, { 'content-type': type }).end(body);
  return true;
}

/** The phone app's page has an origin of its own. No cookie comes from there: the address itself has to be enough. */
export function openToApp(response: ServerResponse): void {
  response.setHeader('access-control-allow-origin', '*');
  response.setHeader('access-control-expose-headers', 'etag');
}

export class TooLarge extends Error {}

/** What a request brings along, if it is no more than so many bytes. */
export async function bodyOf(request: IncomingMessage, most = MEGABYTE): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += (chunk as Buffer).length;
    if (size > most) throw new TooLarge();
    chunks.push(chunk as Buffer);
  }
  return Buffer.concat(chunks);
}
