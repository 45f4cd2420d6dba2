/*
 * Receives files that clients send by PUT to a signed address. The signature and the content type
 * are checked before the body is read, so a refused upload is never held in memory. A body over
 * the limit makes `bodyOf` throw `TooLarge`, which is left to the caller.
 */
import { VIDEO_MAX_ATTACHMENT_SIZE_MB } from '../../model/tables/question-kinds';
import { MEGABYTE } from '../ddp/shapes';
import { bodyOf, openToApp, reply, RequestHandler } from './request-handler';

const MAX_UPLOAD_BYTES = VIDEO_MAX_ATTACHMENT_SIZE_MB * MEGABYTE;
const UNKNOWN_TYPE = 'application/octet-stream';

export const uploads: RequestHandler = async ({ platform, request, response, url }) => {
  if (!url.pathname.startsWith('/upload/')) return false;
  openToApp(response);
  // A browser's preflight request comes before the PUT, so it is answered without a signature.
  if (request.method === 'OPTIONS') {
    response.setHeader('access-control-allow-methods', 'PUT');
    response.setHeader('access-control-allow-headers', 'content-type');
    return reply(response, 'text/plain', '');
  }
  const key = decodeURI(url.pathname.slice('/upload/'.length));
  const { files } = platform.services;
  const type = url.searchParams.get('type') ?? '';
  // A missing header and a missing `type` parameter both count as an empty string and therefore
  // match.
  const isAsSigned =
    files.isSigned(key, url.searchParams) && (request.headers['content-type'] ?? '') === type;
  if (request.method !== 'PUT' || !isAsSigned) return reply(response, 'text/plain', 'Forbidden', 403);

  const tag = files.receive(key, {
    type: type || UNKNOWN_TYPE,
    bytes: await bodyOf(request, MAX_UPLOAD_BYTES),
  });
  if (!tag) return reply(response, 'text/plain', 'Another file is there', 409);
  response.setHeader('etag', tag);
  return reply(response, 'text/plain', '');
};
