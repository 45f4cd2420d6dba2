import type { IncomingMessage } from 'node:http';
import { newId } from '../../model/rules/new-id';
import type { Reader } from '../ddp/handlers';
import type { Language } from '../notifications/messages';
import type { HttpExchange } from './request-handler';

/** The cookie's name contains the port, because browsers share cookies between all ports of a host. */
const cookieName = ({ host = '' }: IncomingMessage['headers']) => `visitor-${host.split(':')[1] ?? ''}`;

export const browserLanguage = ({ headers }: IncomingMessage): Language =>
  headers['accept-language']?.startsWith('en') ? 'en' : 'ro';

/** New browser ids, by the request that came without a cookie. */
const newIds = new WeakMap<IncomingMessage, string>();

function idInCookie(request: IncomingMessage): string | undefined {
  const { headers } = request;
  const cookies = (headers.cookie ?? '').split('; ').map((cookie) => cookie.split('='));
  return cookies.find(([name]) => name === cookieName(headers))?.[1] ?? newIds.get(request);
}

/** Returns an id for the phone app, which sends no cookies. The "=" keeps it distinct from ids in cookies. */
const idFromAddress = ({ socket }: IncomingMessage) => `at=${socket.remoteAddress}`;
/** The origin of the phone app's pages on Android and iOS. */
const PHONE_APP = /^(https|app):\/\/localhost$/;

/** Returns the id of the browser or phone app that has sent the request, if known. */
export const browserIdOf = (request: IncomingMessage): string | undefined =>
  idInCookie(request) ?? (PHONE_APP.test(request.headers.origin ?? '') ? idFromAddress(request) : undefined);

/** Returns the `set-cookie` header that identifies a new browser. Empty if the browser already has an id. */
export function browserIdCookie(request: IncomingMessage): string[] {
  if (browserIdOf(request)) return [];
  const name = newId(30);
  newIds.set(request, name);
  return [`${cookieName(request.headers)}=${name}; Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax`];
}

/** Returns users who are signed in with this browser or, unless `needsCookie` is set, with the phone app. */
export function signedInUsers({ platform, request }: HttpExchange, { needsCookie = false } = {}): Reader[] {
  const browserIds = [idInCookie(request), !needsCookie && idFromAddress(request)];
  return [...platform.sessions]
    .filter(({ visitor }) => visitor && browserIds.includes(visitor))
    .map((session): Reader => session.call())
    .filter(({ user }) => user);
}
