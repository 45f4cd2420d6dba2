import { PlatformError } from '@model/ddp/messages';

/** The connection broke before the response arrived, so the server may have executed the request. */
export const CONNECTION_LOST = 'connection-lost';
/** The request has changed nothing on the server, and can be repeated. */
export const NOT_SENT = 'not-sent';

const reasons = {
  [CONNECTION_LOST]:
    'Conexiunea s-a întrerupt înainte să vină răspunsul. Verifică rezultatul înainte să încerci din nou.',
  [NOT_SENT]: 'Conexiunea cu serverul a fost întreruptă și nu s-a trimis nimic. Încearcă din nou.',
};

export class ConnectionError extends PlatformError {
  constructor(
    error: keyof typeof reasons,
    /** Resolves with false if records may be missing, or if the user has logged out. */
    readonly restored: () => Promise<boolean> = () => Promise.resolve(true),
  ) {
    super(error, reasons[error]);
  }
}

/** Creates the error for a request that wasn't sent, because records have changed since the click. */
export const recordsChanged = (): PlatformError =>
  new PlatformError(NOT_SENT, 'Datele s-au schimbat între timp. Verifică-le înainte să încerci din nou.');

const codeOf = (error: unknown) => (error as Partial<PlatformError> | undefined)?.error;

export const isOutcomeUnknown = (error: unknown): boolean => codeOf(error) === CONNECTION_LOST;
/** Returns false for `CONNECTION_LOST` and `NOT_SENT`, whose `reason` can be shown to users. */
export const isRefused = (error: unknown): boolean => !isOutcomeUnknown(error) && codeOf(error) !== NOT_SENT;

export function falseIfRefused(error: unknown): false {
  if (isRefused(error)) return false;
  throw error;
}

const TEMPORARY_ERRORS = ['500', 'too-many-requests'];
export const isTemporary = (error: unknown): boolean => TEMPORARY_ERRORS.includes(String(codeOf(error)));
export const isPermanentlyRefused = (error: unknown): boolean => isRefused(error) && !isTemporary(error);

/** After this number of retries, screens say that loading has failed. The client still repeats the request. */
export const RETRIES_BEFORE_FAILURE = 2;
/** Returns a delay in milliseconds that doubles with each retry. It varies, so that clients don't all retry at once. */
export const retryDelay = (retries: number, longest = 60_000, first = 2000): number =>
  Math.min(first * 2 ** retries, longest) * (0.75 + Math.random() / 2);

/** Resolves with false after a permanent error, and rejects after a temporary error. */
export const areCredentialsAccepted = (call: Promise<unknown>): Promise<boolean> =>
  call.then(
    () => true,
    (error) => {
      if (isPermanentlyRefused(error)) return false;
      throw error;
    },
  );

/** Repeats a request until the server responds, even if it was never sent. It may be executed several times. */
export async function retryUntilAnswered<T>(call: () => Promise<T>): Promise<T> {
  try {
    return await call();
  } catch (error) {
    if (!(error instanceof ConnectionError)) throw error;
    await error.restored();
    return retryUntilAnswered(call);
  }
}
