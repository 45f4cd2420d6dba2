/*
 * Gives tests a DDP client over a real WebSocket, with helpers that start a platform and sign a
 * user in. Incoming messages stay in one list in arrival order. A waiting method searches that
 * list from the start and sleeps until a new message or the end of the connection wakes it, so a
 * reply that arrives before anybody waits for it is still found. Requests carry ids from one
 * counter, by which their replies are told apart.
 */
import { AddressInfo, createServer } from 'node:net';
import { afterAll } from 'vitest';
import { WebSocket } from 'ws';
import type { MethodName, Methods, PublicationName, Publications } from '../../model/contract/contract';
import { parse, stringify } from '../../model/ddp/ejson';
import type { ClientMessage, Fields, ServerMessage } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import { newId } from '../../model/rules/new-id';
import { createPlatform, LocalPlatform, PlatformOptions } from '../platform';

/**
 * Port 0 lets the operating system choose. The promise resolves only after the probe server has
 * closed, so that the caller can bind the port.
 */
export const freePort = () =>
  new Promise<number>((resolve) => {
    const server = createServer().listen(0, '127.0.0.1', () => {
      const { port } = server.address() as AddressInfo;
      server.close(() => resolve(port));
    });
  });

export class TestClient {
  readonly received: ServerMessage[] = [];
  private lastId = 0;
  private wake: (() => void)[] = [];

  private constructor(
    private readonly rootUrl: string,
    private readonly cookie: string,
    private readonly socket: WebSocket,
  ) {
    // `splice(0)` empties the list before the waiters run; one that finds nothing adds itself
    // again for the next message.
    const lookAgain = () => this.wake.splice(0).forEach((look) => look());
    socket.on('message', (text) => {
      this.received.push(parse(String(text)) as ServerMessage);
      lookAgain();
    });
    // Closing wakes the waiters too, so that they throw instead of hanging.
    socket.on('close', lookAgain);
  }

  static async connect(rootUrl: string, language = 'ro'): Promise<TestClient> {
    // Browsers get this cookie with the client's page.
    const cookie = `visitor-${new URL(rootUrl).port}=${newId()}`;
    const address = new URL('websocket', rootUrl.replace('http', 'ws'));
    const socket = new WebSocket(address, { headers: { cookie, 'accept-language': language } });
    const client = new TestClient(rootUrl, cookie, socket);
    // The `error` listener stays attached after opening; without one, a later socket error would
    // be thrown as an unhandled event.
    await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject));
    client.send({ msg: 'connect', version: '1', support: ['1'] });
    await client.message('connected');
    return client;
  }

  async call<N extends MethodName>(
    method: N,
    ...params: Parameters<Methods[N]>
  ): Promise<ReturnType<Methods[N]>> {
    const id = this.nextId();
    this.send({ msg: 'method', id, method, params });
    // Either reply may come first, because both stay in `received`. A failed call also needs its
    // `updated` before the error is thrown.
    await this.message('updated', ({ methods }) => methods.includes(id));
    const { result, error } = await this.message('result', (message) => message.id === id);
    if (error) throw error;
    return result as ReturnType<Methods[N]>;
  }

  async subscribe<N extends PublicationName>(name: N, ...params: Parameters<Publications[N]>): Promise<void> {
    const id = this.nextId();
    this.send({ msg: 'sub', id, name, params });
    const refused = this.message('nosub', (message) => message.id === id).then(({ error }) => {
      throw error;
    });
    // When `ready` wins, `refused` stays pending and rejects once the connection closes. The race
    // has already attached a handler, so this causes no unhandled rejection.
    await Promise.race([this.message('ready', ({ subs }) => subs.includes(id)), refused]);
  }

  fetch(path: string, headers: Record<string, string> = {}): Promise<Response> {
    return fetch(this.rootUrl + path, { headers: { ...headers, cookie: this.cookie } });
  }

  /** Resolves once all messages that the platform has sent so far have arrived. */
  async settle(): Promise<void> {
    const id = this.nextId();
    this.send({ msg: 'ping', id });
    await this.message('pong', (message) => message.id === id);
  }

  /**
   * Replays the messages in order: `{a: 1, b: 2}` and then `{b: 3}` for the same id give `{a: 1,
   * b: 3}`, while a `removed` in between starts the record afresh.
   */
  records(collection: string): Map<string, Fields> {
    const records = new Map<string, Fields>();
    for (const message of this.received) {
      if (!('collection' in message) || message.collection !== collection) continue;
      if (message.msg === 'removed') records.delete(message.id);
      else records.set(message.id, { ...records.get(message.id), ...message.fields });
    }
    return records;
  }

  send(message: ClientMessage | string): void {
    this.socket.send(typeof message === 'string' ? message : stringify(message));
  }

  close(): void {
    this.socket.close();
  }

  get isClosed(): boolean {
    return this.socket.readyState >= WebSocket.CLOSING;
  }

  /**
   * Returns the earliest match, so callers that repeat a kind need an id in `matches`. The search
   * comes before the check for a closed connection, so a message received just before the end
   * still counts. There is no time limit.
   */
  private async message<Kind extends ServerMessage['msg']>(
    kind: Kind,
    matches: (message: ServerMessage & { msg: Kind }) => boolean = () => true,
  ): Promise<ServerMessage & { msg: Kind }> {
    for (;;) {
      for (const message of this.received) {
        const candidate = message as ServerMessage & { msg: Kind };
        if (message.msg === kind && matches(candidate)) return candidate;
      }
      if (this.isClosed) throw new Error(`The connection ended before "${kind}" came.`);
      await new Promise<void>((resolve) => this.wake.push(resolve));
    }
  }

  private nextId(): string {
    return String(++this.lastId);
  }
}

export async function startPlatform(options: Partial<PlatformOptions> = {}): Promise<LocalPlatform> {
  const platform = createPlatform({ port: await freePort(), clientFolder: 'dist/client', ...options });
  await platform.start();
  afterAll(() => platform.stop());
  return platform;
}

export async function signedIn({ data, services, rootUrl }: LocalPlatform, account: Partial<User>) {
  const { _id } = data.users.insert(account);
  const client = await TestClient.connect(rootUrl);
  const token = services.credentials.issue(_id, 'one-time-login');
  await client.call('login', { selector: { id: _id }, token });
  // `record` looks the user up at each call, so it shows changes made after the login.
  return { _id, client, record: () => data.users.get(_id)! };
}
