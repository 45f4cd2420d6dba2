import { stringify } from '@model/ddp/ejson';
import type { ClientMessage, ServerMessage } from '@model/ddp/messages';

/** What the page leaves for the client: an open socket, what has come through it, and what was asked. */
interface Begun {
  socket: WebSocket;
  received: MessageEvent<string>[];
  questions: Question[];
}
type Question = ClientMessage & { msg: 'method' | 'sub'; params: unknown[] };

const isAnswerTo = (id: string, message: ServerMessage): boolean =>
  ((message.msg === 'result' || message.msg === 'nosub') && message.id === id) ||
  (message.msg === 'updated' && message.methods.includes(id)) ||
  (message.msg === 'ready' && message.subs.includes(id));

/**
 * The page has opened a line and asked the visit's first questions while the client was on its way. The client asks the
 * same a little later: then it gets the answers that are here already, and the others when they come.
 */
export class EarlySocket {
  readonly socket: WebSocket;
  readonly received: readonly MessageEvent<string>[];
  private readonly questions: Question[];
  /** The questions that the client hasn't come to yet. */
  private readonly ahead: Set<string>;
  private readonly answers: ServerMessage[] = [];

  private constructor({ socket, received, questions }: Begun) {
    this.socket = socket;
    this.received = received;
    // The page may have yet to send its own.
    this.questions = [...questions];
    this.ahead = new Set(questions.map(({ id }) => id));
  }

  /** Once, and only if it leads to the same server and still stands. */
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

  /** The id under which the page has asked this. Each question is had once. */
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

  /** What has come for this message already, if the page has sent it. */
  responsesTo(message: ClientMessage): ServerMessage[] | undefined {
    if (!('id' in message) || !message.id || !this.ahead.delete(message.id)) return undefined;
    return this.answers.filter((answer) => isAnswerTo(message.id!, answer));
  }
}
