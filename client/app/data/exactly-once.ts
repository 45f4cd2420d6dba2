import { isOutcomeUnknown, NOT_SENT, ConnectionError } from './connection-errors';

export type Found<T> = T | null | undefined | false;

/** In ms: the server may go on with what the broken line had brought while the next one stands already. */
const PAUSES_BETWEEN_LOOKS = [2000, 3000, 5000];

/** What is being created, and may have to be looked for. */
const underWay = new Set<Promise<unknown>>();

/** Acts once it is known what became of it all: until then the records stay among which it would be found. */
export function whenLookupsEnd(act: () => void): void {
  if (underWay.size) void Promise.allSettled(underWay).then(() => whenLookupsEnd(act));
  else act();
}

/**
 * Runs a call that creates something on the platform. If its answer is lost, `lookUp` finds out on the next connection,
 * a few times, whether the thing exists: what it finds stands for the answer. If it finds nothing, nothing was created,
 * and the error says so. Screens needn't ask for it: `connection.call` does where `resultLookups` has the method.
 *
 * `lookUp` must tell this very thing from an earlier one. It runs with the user signed in again and all subscribed
 * records up to date, so that it may look among them too: also among those of a screen that the user has left meanwhile,
 * but not in its inputs. Until then the promise stays open: nobody can press again.
 */
export function exactlyOnce<T, F>(
  create: () => Promise<T>,
  lookUp: () => Found<F> | Promise<Found<F>>,
): Promise<T | F> {
  const outcome = createOrFind(create, lookUp);
  underWay.add(outcome);
  const end = () => void underWay.delete(outcome);
  outcome.then(end, end);
  return outcome;
}

async function createOrFind<T, F>(
  create: () => Promise<T>,
  lookUp: () => Found<F> | Promise<Found<F>>,
): Promise<T | F> {
  try {
    return await create();
  } catch (error) {
    if (!isOutcomeUnknown(error)) throw error;
    for (const pause of [0, ...PAUSES_BETWEEN_LOOKS]) {
      await new Promise((resolve) => setTimeout(resolve, pause));
      const found = await askWhenRestored(error as ConnectionError, lookUp).catch((refusal) => {
        console.warn('Not known whether it was created', refusal);
        throw error;
      });
      if (found) return found;
    }
    throw new ConnectionError(NOT_SENT);
  }
}

async function askWhenRestored<F>(
  { restored }: ConnectionError,
  lookUp: () => Found<F> | Promise<Found<F>>,
): Promise<Found<F>> {
  if (!(await restored())) throw new Error('Nobody is signed in any more');
  // The components' inputs follow the records with the next render, which is due before this.
  await new Promise((resolve) => setTimeout(resolve));
  try {
    return await lookUp();
  } catch (error) {
    if (error instanceof ConnectionError) return askWhenRestored(error, lookUp);
    throw error;
  }
}
