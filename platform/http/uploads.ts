import { bodyOf, reply, RequestHandler } from './request-handler';

/** Takes files at their presigned addresses, as the file storage service does. */
export const uploads: RequestHandler = async ({ platform, request, response, url }) => {
  if (!url.pathname.startsWith('/upload/')) return false;
  const key = decodeURI(url.pathname.slice('/upload/'.length));
  const { files } = platform.services;
  if (request.method !== 'PUT' || !files.isSigned(key, url.searchParams)) {
    return reply(response, 'text/plain', 'Forbidden', 403);
  }
  const file = { type: url.searchParams.get('type')!, bytes: await bodyOf(request) };
  response.setHeader('etag', files.receive(key, file));
  return reply(response, 'text/plain', '');
};
