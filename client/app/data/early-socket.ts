/*
 * Takes over a WebSocket that the page opened before this code ran, with the messages it has
 * received and the requests it has sent. `take` claims the socket, `idOf` gives a repeated request
 * the id it was first sent with, and `responsesTo` then returns the stored responses, so that the
 * request isn't sent twice. Responses are found only if they were passed to `keep` before.
 */
import { stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';

interface Begun {
  socket: WebSocket;
  received: MessageEvent<string>[];
  requests: EarlyRequest[];
}
type EarlyRequest = ClientMessage & { msg: 'method' | 'sub'; params: unknown[] };

/**
 * A method gets both `result` and `updated`, a subscription `ready` or `nosub`. One `updated` or
 * `ready` can name several requests.
 */
const isResponseTo = (id: string, message: ServerMessage): boolean =>
  ((message.msg === 'result' || message.msg === 'nosub') && message.id === id) ||
  (message.msg === 'updated' && message.methods.includes(id)) ||
  (message.msg === 'ready' && message.subs.includes(id));

export class EarlySocket {
  readonly socket: WebSocket;
  readonly received: readonly MessageEvent<string>[];
  private readonly requests: EarlyRequest[];
  private readonly ahead: Set<string>;
  private readonly responses: ServerMessage[] = [];

  private constructor({ socket, received, requests }: Begun) {
    this.socket = socket;
    this.received = received;
    // Copied because `idOf` removes entries.
    this.requests = [...requests];
    this.ahead = new Set(requests.map(({ id }) => id));
  }

  /** Returns the socket of the page's inline script, if the socket is usable. Works only once. */
  static take(address: URL): EarlySocket | undefined {
    const page = window as { earlySocket?: Begun };
    const begun = page.earlySocket;
    delete page.earlySocket;
    if (!begun) return undefined;
    if (begun.socket.url === address.href && begun.socket.readyState <= WebSocket.OPEN) {
      return new EarlySocket(begun);
    }
    begun.socket.close();
    return undefined;
  }

  idOf(name: string, params: unknown[]): string | undefined {
    const key = stringify([name, ...params]);
    const index = this.requests.findIndex(
      (request) =>
        stringify([request.msg === 'sub' ? request.name : request.method, ...request.params]) === key,
    );
    // Removes the request, so that two equal requests never share an id.
    return index < 0 ? undefined : this.requests.splice(index, 1)[0]!.id;
  }

  keep(message: ServerMessage): void {
    // Once every early request has been claimed, nothing more needs to be stored.
    if (this.ahead.size) this.responses.push(message);
  }

  /** Returns the responses so far if the page's inline script has already sent the message, otherwise undefined. */
  responsesTo(message: ClientMessage): ServerMessage[] | undefined {
    if (!('id' in message) || !message.id || !this.ahead.delete(message.id)) return undefined;
    // An empty array means that the request is out but unanswered, so it still must not be sent.
    return this.responses.filter((response) => isResponseTo(message.id!, response));
  }
}
