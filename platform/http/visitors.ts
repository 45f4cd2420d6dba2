import type { IncomingMessage } from 'node:http';
import { newId } from '../../model/rules/new-id';
import type { Reader } from '../ddp/handlers';
import type { Language } from '../notifications/messages';
import type { HttpExchange } from './request-handler';

/** Cookies are shared by all ports of a host, and several platforms may run on one machine. */
const cookieOf = ({ host = '' }: IncomingMessage['headers']) => `visitor-${host.split(':')[1] ?? ''}`;

/** What the browser prefers to read. */
export const languageOf = ({ headers }: IncomingMessage): Language =>
  headers['accept-language']?.startsWith('en') ? 'en' : 'ro';

/** Names that are on their way to their browsers. */
const given = new WeakMap<IncomingMessage, string>();

/**
 * The phone app has its pages with it, and shows no cookie, nor does the phone's own browser, which opens files for it:
 * both are known by where they are.
 */
const placeOf = ({ socket }: IncomingMessage) => `at ${socket.remoteAddress}`;
const isPhoneApp = ({ headers: { origin, host } }: IncomingMessage) =>
  !!origin && !origin.endsWith(`//${host}`);

/** The browser that a request or a connection comes from. */
export function visitorOf(request: IncomingMessage): string | undefined {
  const { headers } = request;
  const cookies = (headers.cookie ?? '').split('; ').map((cookie) => cookie.split('='));
  const name = cookies.find(([name]) => name === cookieOf(headers))?.[1] ?? given.get(request);
  return name ?? (isPhoneApp(request) ? placeOf(request) : undefined);
}

/**
 * The cookie by which pictures and links know whose they are, for a browser that has none. It comes with the client's
 * page, and with the connection: another server may have delivered the page.
 */
export function visitorCookie(request: IncomingMessage): string[] {
  if (visitorOf(request)) return [];
  const name = newId(30);
  given.set(request, name);
  return [`${cookieOf(request.headers)}=${name}; Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax`];
}

/** Those who are signed in on the requesting browser's connections. */
export function readersOf({ platform, request }: HttpExchange): Reader[] {
  const visitor = visitorOf(request) ?? placeOf(request);
  return [...platform.sessions]
    .filter((session) => session.visitor === visitor)
    .map((session): Reader => session.call())
    .filter(({ user }) => user);
}
