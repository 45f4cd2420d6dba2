/*
 * Answers `/outbox` with the messages of the outbox service as indented JSON that browsers must
 * not store.
 */
import { reply, RequestHandler } from './request-handler';

export const outbox: RequestHandler = ({ platform, response, url }) => {
  if (url.pathname !== '/outbox') return false;
  response.setHeader('cache-control', 'no-store');
  return reply(response, 'application/json', JSON.stringify(platform.services.outbox.messages, null, 2));
};
