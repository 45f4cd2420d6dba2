export interface ErrorRecord {
  /** A fixed code that callers can compare. */
  error: string | number;
  reason?: string;
  details?: unknown;
  message?: string;
}

export type Fields = Record<string, unknown>;

export type ClientMessage =
  /** `session` is the id of the client's previous session. */
  | { msg: 'connect'; session?: string; version: '1'; support: ['1'] }
  | { msg: 'ping'; id?: string }
  | { msg: 'pong'; id?: string }
  | { msg: 'method'; id: string; method: string; params?: unknown[] }
  | { msg: 'sub'; id: string; name: string; params?: unknown[] }
  | { msg: 'unsub'; id: string };

export type RecordMessage =
  | { msg: 'added'; collection: string; id: string; fields?: Fields }
  | { msg: 'changed'; collection: string; id: string; fields?: Fields; cleared?: string[] }
  | { msg: 'removed'; collection: string; id: string };

export type ServerMessage =
  | { msg: 'connected'; session: string }
  | { msg: 'failed'; version: string }
  | { msg: 'ping'; id?: string }
  | { msg: 'pong'; id?: string }
  | { msg: 'result'; id: string; result?: unknown; error?: ErrorRecord }
  /** Sent after all record changes made by the method calls with these ids. */
  | { msg: 'updated'; methods: string[] }
  | { msg: 'ready'; subs: string[] }
  | { msg: 'nosub'; id: string; error?: ErrorRecord }
  /** The client's message can't be read, or came before the connection was established. */
  | { msg: 'error'; reason: string; offendingMessage?: unknown }
  | RecordMessage;

export class PlatformError extends Error implements ErrorRecord {
  constructor(
    readonly error: string | number,
    readonly reason?: string,
    readonly details?: unknown,
    message = reason ? `${reason} [${error}]` : `[${error}]`,
  ) {
    super(message);
    this.name = 'PlatformError';
  }
}
