import { reply, RequestHandler } from './request-handler';

export const outbox: RequestHandler = ({ platform, response, url }) =>
  url.pathname === '/outbox' &&
  reply(response, 'application/json', JSON.stringify(platform.services.outbox.mails, null, 2));
