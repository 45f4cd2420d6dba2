/*
 * Builds the local server: HTTP and WebSocket on one port, working on the same data and services.
 * An HTTP request passes through a list of handlers until one takes it, and each WebSocket
 * connection gets a session that receives its messages. Creating the platform opens no port, so
 * data can be added before `start`, which also begins to watch scheduled events. `stop` ends both,
 * and the same object can be started again.
 */
import { createServer } from 'node:http';
import { WebSocketServer } from 'ws';
import { CredentialStore } from './accounts/credentials';
import { SocialLogins } from './accounts/social-logins';
import { createData } from './data/data';
import { newId } from '../model/rules/new-id';
import { terminateWhenUnresponsive, HEARTBEAT_TIMEOUT } from './ddp/heartbeat';
import { Platform, Session } from './ddp/session';
import { MEGABYTE } from './ddp/shapes';
import { cardPayment } from './http/card-payment';
import { clientFiles } from './http/client-files';
import { FileStorage } from './http/file-storage';
import { invoice, periodInvoices } from './http/invoice';
import { media } from './http/media';
import { outbox } from './http/outbox';
import { RequestHandler, TooLarge } from './http/request-handler';
import { publicSite } from './http/public-site';
import { socialLogin } from './http/social-login';
import { uploads } from './http/uploads';
import { videoCall } from './http/video-call';
import { browserLanguage, browserIdCookie, browserIdOf } from './http/browser-id';
import { fileMethods, methods, publications } from './methods/methods';
import { Outbox } from './notifications/outbox';
import { CardProcessor } from './payments/card-processor';
import { watchEvents } from './scheduled-events/events';
import { notifyOfMissedMessages } from './support-chat/missed';

export interface PlatformOptions {
  port: number;
  /** The public URL, if another server forwards requests to this platform. Ends in "/". */
  rootUrl?: string;
  clientFolder: string;
  /** Saves logins in this file, so that they survive a restart. */
  loginsFile?: string;
  /**
   * Clock for the services. Tests pass one that stands still.
   */
  now?: () => Date;
}

/**
 * `ws` closes a connection that sends a larger message.
 */
const MAX_MESSAGE_BYTES = 24 * MEGABYTE;

export type LocalPlatform = ReturnType<typeof createPlatform>;

export function createPlatform({
  port,
  rootUrl = `http://localhost:${port}/`,
  clientFolder,
  loginsFile,
  now = () => new Date(),
}: PlatformOptions) {
  const data = createData();
  const services = {
    rootUrl,
    credentials: new CredentialStore(now, loginsFile),
    socialLogins: new SocialLogins(now),
    outbox: new Outbox(now),
    files: new FileStorage(rootUrl, now),
    cardProcessor: new CardProcessor(rootUrl),
    now,
  };
  // `backend` puts the tables and services side by side in one object. They are the same
  // instances, so a change made through `data` is visible there too. `methods` is a copy, so
  // replacing a method on one platform doesn't affect another.
  const platform: Platform = {
    data,
    services,
    backend: { ...data, ...services },
    methods: { ...(methods as unknown as Platform['methods']) },
    fileMethods,
    publications: publications as unknown as Platform['publications'],
    sessions: new Set(),
  };
  const configuration = { ROOT_URL: rootUrl, DDP_DEFAULT_CONNECTION_URL: rootUrl };
  // The order counts, because the first handler that takes a request ends the search. The client's
  // files come last, after the handlers for particular purposes.
  const handlers: RequestHandler[] = [
    uploads,
    invoice,
    periodInvoices,
    outbox,
    socialLogin,
    cardPayment,
    videoCall,
    media,
    publicSite,
    clientFiles(clientFolder, configuration),
  ];

  const server = createServer(async (request, response) => {
    try {
      const url = new URL(request.url ?? '/', rootUrl);
      for (const handle of handlers) {
        // A handler that returns false must leave the response untouched, because the next one, or
        // the 404 below, will write it.
        if (await handle({ platform, request, response, url })) return;
      }
      response.writeHead(404).end();
    } catch (error) {
      // The connection is closed because the rest of the oversized body may not have been read.
      if (error instanceof TooLarge) return void response.writeHead(413, { connection: 'close' }).end();
      console.error(`${request.method} ${request.url} failed`, error);
      // If the failure comes after the headers have gone out, writing them again would throw, so
      // the response is just ended.
      if (!response.headersSent) response.writeHead(500);
      response.end();
    }
  });

  const sockets = new WebSocketServer({
    server,
    path: '/websocket',
    perMessageDeflate: { threshold: 1024 },
    maxPayload: MAX_MESSAGE_BYTES,
  });
  // Ignore errors of the HTTP server here, because `start` handles them.
  sockets.on('error', () => undefined);
  // The cookie has to travel with the handshake response, since messages on an open WebSocket
  // carry no headers.
  sockets.on('headers', (headers, request) => {
    headers.push(...browserIdCookie(request).map((cookie) => `Set-Cookie: ${cookie}`));
  });
  sockets.on('connection', (socket, request) => {
    const session = new Session(newId(), platform, socket, browserIdOf(request), browserLanguage(request));
    socket.on('message', (text) => session.receive(String(text)));
    socket.on('close', () => session.close());
    // A connection found dead may have lost messages for as long as the timeout, so the search for
    // missed ones starts that far back.
    terminateWhenUnresponsive(socket, request.socket, () =>
      notifyOfMissedMessages(platform.backend, session.id, new Date(now().getTime() - HEARTBEAT_TIMEOUT)),
    );
    // The socket closes itself after an error.
    socket.on('error', (error) => console.error('A connection broke', error));
  });

  // Undefined until the server listens, so `stop` also works if `start` never succeeded.
  let endEvents: (() => void) | undefined;
  return {
    ...platform,
    rootUrl,
    start: () =>
      new Promise<void>((resolve, reject) => {
        server.once('error', () => reject(new Error(`Port ${port} is in use.`)));
        // Accepts connections from this machine alone. Requests from elsewhere need another server
        // that forwards them.
        server.listen(port, '127.0.0.1', () => {
          endEvents = watchEvents(platform.backend);
          resolve();
        });
      }),
    /** Closes every connection and stops listening. The records stay for the next `start`. */
    stop: () =>
      new Promise<void>((resolve) => {
        // Scheduled events end first. `close` calls back only when no connection is left, and
        // `closeAllConnections` doesn't cover WebSockets, so both kinds are cut before it.
        endEvents?.();
        sockets.clients.forEach((socket) => socket.terminate());
        server.closeAllConnections();
        server.close(() => resolve());
      }),
  };
}
