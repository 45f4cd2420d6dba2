import type { IncomingMessage } from 'node:http';
import { newId } from '../../model/rules/new-id';
import type { Reader } from '../ddp/handlers';
import type { Language } from '../notifications/messages';
import type { HttpExchange } from './request-handler';

/** Cookies are shared by all ports of a host, and several platforms may run on one machine. */
const cookieOf = ({ host = '' }: IncomingMessage['headers']) => `visitor-${host.split(':')[1] ?? ''}`;

/** What the browser prefers to read. */
export const browserLanguage = ({ headers }: IncomingMessage): Language =>
  headers['accept-language']?.startsWith('en') ? 'en' : 'ro';

/** Names that are on their way to their browsers. */
const given = new WeakMap<IncomingMessage, string>();

function nameOf(request: IncomingMessage): string | undefined {
  const { headers } = request;
  const cookies = (headers.cookie ?? '').split('; ').map((cookie) => cookie.split('='));
  return cookies.find(([name]) => name === cookieOf(headers))?.[1] ?? given.get(request);
}

/**
 * The phone app sends no cookie, and the phone's own browser opens files for it: both are identified by their IP
 * address. `nameOf` cuts a cookie's value at "=", so that no cookie can pass for such an id.
 */
const placeOf = ({ socket }: IncomingMessage) => `at=${socket.remoteAddress}`;
/** Where Android and iOS open the app's own pages. */
const PHONE_APP = /^(https|app):\/\/localhost$/;

/** The browser that a request or a connection comes from. */
export const browserIdOf = (request: IncomingMessage): string | undefined =>
  nameOf(request) ?? (PHONE_APP.test(request.headers.origin ?? '') ? placeOf(request) : undefined);

/**
 * The cookie by which pictures and links know whose they are, for a browser that has none. It comes with the client's
 * page, and with the connection: another server may have delivered the page.
 */
export function browserIdCookie(request: IncomingMessage): string[] {
  if (browserIdOf(request)) return [];
  const name = newId(30);
  given.set(request, name);
  return [`${cookieOf(request.headers)}=${name}; Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax`];
}

/** Those who are signed in on the requesting browser's connections. What needs the cookie opens from no phone app. */
export function signedInUsers({ platform, request }: HttpExchange, { needsCookie = false } = {}): Reader[] {
  const browserIds = [nameOf(request), !needsCookie && placeOf(request)];
  return [...platform.sessions]
    .filter(({ visitor }) => visitor && browserIds.includes(visitor))
    .map((session): Reader => session.call())
    .filter(({ user }) => user);
}
