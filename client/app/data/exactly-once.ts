import { CONNECTION_LOST, isOutcomeUnknown, NOT_SENT, ConnectionError } from './connection-errors';

export type Found<T> = T | null | undefined | false;
type LookUp<T> = () => Found<T> | Promise<Found<T>>;

/** After a lost response, the client checks several times whether the server has executed the request. */
const LOOKUP_DELAYS_MS = [2000, 3000, 5000];

const unfinished = new Set<Promise<unknown>>();

/** Runs `act` once all requests that were passed to `trackSave` have ended. */
export function whenSavesEnd(act: () => void): void {
  if (unfinished.size) void Promise.allSettled(unfinished).then(() => whenSavesEnd(act));
  else act();
}

/** Makes `whenSavesEnd` wait for the request. */
export function trackSave(request: Promise<unknown>): void {
  unfinished.add(request);
  void Promise.allSettled([request]).then(() => unfinished.delete(request));
}

/**
 * Sends a request that must take effect only once. If the response gets lost, `lookUp` searches for the
 * result after the reconnect, and must ignore results of earlier requests. The promise rejects with
 * `NOT_SENT` if there is no result, and with `CONNECTION_LOST` if the search fails. `connection.call`
 * usually uses this function for the methods in `resultLookups`.
 */
export function exactlyOnce<T, F>(create: () => Promise<T>, lookUp: LookUp<F>): Promise<T | F> {
  const outcome = createOrFind(create, lookUp);
  trackSave(outcome);
  return outcome;
}

/** Repeats a request only if its response got lost. Use it only for requests that may be executed twice. */
export const repeatIfLost = <T extends object>(request: () => Promise<T>): Promise<T> =>
  exactlyOnce(request, request as LookUp<T>);

async function createOrFind<T, F>(create: () => Promise<T>, lookUp: LookUp<F>): Promise<T | F> {
  try {
    return await create();
  } catch (error) {
    if (!isOutcomeUnknown(error)) throw error;
    for (const pause of [0, ...LOOKUP_DELAYS_MS]) {
      await new Promise((resolve) => setTimeout(resolve, pause));
      const found = await lookUpWhenRestored(error as ConnectionError, lookUp).catch((refusal) => {
        console.warn('Not known whether it was created', refusal);
        // `false` stops an outer `exactlyOnce` from searching again.
        throw new ConnectionError(CONNECTION_LOST, async () => false);
      });
      if (found) return found;
    }
    throw new ConnectionError(NOT_SENT);
  }
}

async function lookUpWhenRestored<F>({ restored }: ConnectionError, lookUp: LookUp<F>): Promise<Found<F>> {
  if (!(await restored())) throw new Error('The records may be incomplete, or the user has logged out');
  await new Promise((resolve) => setTimeout(resolve));
  try {
    return await lookUp();
  } catch (error) {
    if (error instanceof ConnectionError) return lookUpWhenRestored(error, lookUp);
    throw error;
  }
}
