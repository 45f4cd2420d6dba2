import { PlatformError } from '@model/ddp/messages';

/** The connection broke before the answer: nobody here knows whether the platform has carried the call out. */
export const CONNECTION_LOST = 'connection-lost';
/** The call has not been carried out, and never will be. */
export const NOT_SENT = 'not-sent';

const reasons = {
  [CONNECTION_LOST]:
    'Conexiunea s-a întrerupt înainte să vină răspunsul. Verifică rezultatul înainte să încerci din nou.',
  [NOT_SENT]: 'Conexiunea cu serverul a fost întreruptă și nu s-a trimis nimic. Încearcă din nou.',
};

/** Why a call ended without an answer from the platform. */
export class ConnectionError extends PlatformError {
  constructor(
    error: keyof typeof reasons,
    /**
     * Resolves once a connection stands, the records are up to date and the user is signed in as before; with false if
     * that login has ended.
     */
    readonly restored: () => Promise<boolean> = () => Promise.resolve(true),
  ) {
    super(error, reasons[error]);
  }
}

const codeOf = (error: unknown) => (error as Partial<PlatformError> | undefined)?.error;

/** Whether a failed call may have been carried out all the same. */
export const isOutcomeUnknown = (error: unknown): boolean => codeOf(error) === CONNECTION_LOST;
/** What only asks has changed nothing, whatever became of its answer. */
export const asNotSent = (error: unknown): unknown =>
  isOutcomeUnknown(error) ? new ConnectionError(NOT_SENT) : error;
/** Whether the platform itself said no. */
export const isRefused = (error: unknown): boolean => !isOutcomeUnknown(error) && codeOf(error) !== NOT_SENT;

/** The platform had a fault, or too many have come at once. All else that it says against a proof of who one is counts. */
const CANT_TELL = ['500', 'too-many-requests'];
export const areCredentialsRejected = (error: unknown): boolean =>
  isRefused(error) && !CANT_TELL.includes(String(codeOf(error)));

/** Whether the platform takes this proof of who one is. */
export const areCredentialsAccepted = (proof: Promise<unknown>): Promise<boolean> =>
  proof.then(
    () => true,
    (error) => {
      if (areCredentialsRejected(error)) return false;
      throw error;
    },
  );

/** For questions, and for what may be done any number of times: a broken line only delays the answer. */
export async function retryUntilAnswered<T>(ask: () => Promise<T>): Promise<T> {
  try {
    return await ask();
  } catch (error) {
    if (error instanceof ConnectionError && (await error.restored())) return retryUntilAnswered(ask);
    throw error;
  }
}
