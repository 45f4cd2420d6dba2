import type { IncomingMessage } from 'node:http';
import { newId } from '../../model/rules/new-id';
import type { Reader } from '../ddp/handlers';
import type { Language } from '../notifications/messages';
import type { HttpExchange } from './request-handler';

/** The cookie's name contains the port, because browsers share cookies between all ports of a host. */
const cookieName = ({ host = '' }: IncomingMessage['headers']) => `visitor-${host.split(':')[1] ?? ''}`;

export const browserLanguage = ({ headers }: IncomingMessage): Language =>
  headers['accept-language']?.startsWith('en') ? 'en' : 'ro';

/** Ids of new browsers, whose first request has no cookie yet. */
const newIds = new WeakMap<IncomingMessage, string>();

function idInCookie(request: IncomingMessage): string | undefined {
  const { headers } = request;
  const cookies = (headers.cookie ?? '').split('; ').map((cookie) => cookie.split('='));
  return cookies.find(([name]) => name === cookieName(headers))?.[1] ?? newIds.get(request);
}

/** The phone app sends no cookies, so its network address serves as its id. */
const idFromAddress = ({ socket }: IncomingMessage) => `at=${socket.remoteAddress}`;
const PHONE_APP = /^(https|app):\/\/localhost$/;

export const browserIdOf = (request: IncomingMessage): string | undefined =>
  idInCookie(request) ?? (PHONE_APP.test(request.headers.origin ?? '') ? idFromAddress(request) : undefined);

/** Returns the `set-cookie` header that identifies a new browser. Empty if the browser already has an id. */
export function browserIdCookie(request: IncomingMessage): string[] {
  if (browserIdOf(request)) return [];
  const name = newId(30);
  newIds.set(request, name);
  return [`${cookieName(request.headers)}=${name}; Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax`];
}

export function signedInUsers({ platform, request }: HttpExchange, { needsCookie = false } = {}): Reader[] {
  const browserIds = [idInCookie(request), !needsCookie && idFromAddress(request)];
  return [...platform.sessions]
    .filter(({ visitor }) => visitor && browserIds.includes(visitor))
    .map((session): Reader => session.call())
    .filter(({ user }) => user);
}
