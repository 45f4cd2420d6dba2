import type { IncomingMessage } from 'node:http';
import { newId } from '../../model/rules/new-id';
import type { Reader } from '../ddp/handlers';
import type { HttpExchange } from './request-handler';

/** Cookies are shared by all ports of a host, and several platforms may run on one machine. */
const cookieOf = ({ host = '' }: IncomingMessage['headers']) => `visitor-${host.split(':')[1] ?? ''}`;

/** The browser that a request or a connection comes from, if it has had the client's page. */
export function visitorOf({ headers }: IncomingMessage): string | undefined {
  const cookies = (headers.cookie ?? '').split('; ').map((cookie) => cookie.split('='));
  return cookies.find(([name]) => name === cookieOf(headers))?.[1];
}

/** With the client's page each browser gets its name, by which pictures and links know whose they are. */
export function nameVisitor({ request, response }: HttpExchange): void {
  if (visitorOf(request)) return;
  const cookie = `${cookieOf(request.headers)}=${newId(30)}`;
  response.setHeader('set-cookie', `${cookie}; Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax`);
}

/** Those who are signed in on the requesting browser's connections, and whom the address itself names. */
export function readersOf({ platform, request, url }: HttpExchange): Reader[] {
  const visitor = visitorOf(request);
  const { backend } = platform;
  const userId = backend.credentials.redeem(url.searchParams.get('reader'), 'read-files');
  return [...platform.sessions]
    .filter((session) => visitor && session.visitor === visitor)
    .map((session): Reader => session.call())
    .concat({ ...backend, userId, user: backend.users.get(userId) })
    .filter(({ user }) => user);
}
