import { stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';

interface Begun {
  socket: WebSocket;
  received: MessageEvent<string>[];
  questions: EarlyRequest[];
}
type EarlyRequest = ClientMessage & { msg: 'method' | 'sub'; params: unknown[] };

const isAnswerTo = (id: string, message: ServerMessage): boolean =>
  ((message.msg === 'result' || message.msg === 'nosub') && message.id === id) ||
  (message.msg === 'updated' && message.methods.includes(id)) ||
  (message.msg === 'ready' && message.subs.includes(id));

export class EarlySocket {
  readonly socket: WebSocket;
  readonly received: readonly MessageEvent<string>[];
  private readonly questions: EarlyRequest[];
  private readonly ahead: Set<string>;
  private readonly answers: ServerMessage[] = [];

  private constructor({ socket, received, questions }: Begun) {
    this.socket = socket;
    this.received = received;
    this.questions = [...questions];
    this.ahead = new Set(questions.map(({ id }) => id));
  }

  /** Returns the socket of the page's inline script, if the socket is usable. Works only once. */
  static take(address: URL): EarlySocket | undefined {
    const page = window as { earlyLine?: Begun };
    const begun = page.earlyLine;
    delete page.earlyLine;
    if (!begun) return undefined;
    if (begun.socket.url === address.href && begun.socket.readyState <= WebSocket.OPEN) {
      return new EarlySocket(begun);
    }
    begun.socket.close();
    return undefined;
  }

  idOf(name: string, params: unknown[]): string | undefined {
    const key = stringify([name, ...params]);
    const index = this.questions.findIndex(
      (question) =>
        stringify([question.msg === 'sub' ? question.name : question.method, ...question.params]) === key,
    );
    return index < 0 ? undefined : this.questions.splice(index, 1)[0]!.id;
  }

  keep(message: ServerMessage): void {
    if (this.ahead.size) this.answers.push(message);
  }

  /** Returns the responses so far if the page's inline script has already sent the message, otherwise undefined. */
  responsesTo(message: ClientMessage): ServerMessage[] | undefined {
    if (!('id' in message) || !message.id || !this.ahead.delete(message.id)) return undefined;
    return this.answers.filter((answer) => isAnswerTo(message.id!, answer));
  }
}
