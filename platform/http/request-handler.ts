import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Platform } from '../ddp/session';
import { MEGABYTE } from '../ddp/shapes';

export interface HttpExchange {
  platform: Platform;
  request: IncomingMessage;
  response: ServerResponse;
  url: URL;
}

/** Answers the request and returns true, or returns false to leave the request to the next handler. */
export type RequestHandler = (exchange: HttpExchange) => boolean | Promise<boolean>;

/** Returns the decoded path, or the original path if its encoding is invalid. */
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

/** Allows the phone app's page, which has a different origin, to read the response. */
export function openToApp(response: ServerResponse): void {
  response.setHeader('access-control-allow-origin', '*');
  response.setHeader('access-control-expose-headers', 'etag');
}

export class TooLarge extends Error {}

/** Returns the body of the request. Throws `TooLarge` if the body exceeds this number of bytes. */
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
