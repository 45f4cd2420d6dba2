import { computed, linkedSignal, Signal } from '@angular/core';
import type { PublicationName, Publications } from '@model/contract/contract';
import type { SortOrder } from '@model/rules/sort-order';
import { Collection, Condition, Identified, liveQuery } from './collection';
import { subscribeTo } from './subscribe-to';

interface PageRequest<T extends Identified, N extends PublicationName> {
  publication: N;
  /** Which page of what is wanted; null: not known yet. */
  args: () => Parameters<Publications[N]> | null;
  records: Collection<T>;
  /** Needed only where something else than the page brings records of the same collection. */
  belongs?: Condition<T>;
  /** Needed only where a record can join the page that is shown. */
  order?: SortOrder<T>;
  /** How many records a page has. Needed only where something else than the page may hold a record of the list. */
  size?: number;
}

type RecordsPage<T> = Signal<readonly T[] | undefined> & {
  /** What is shown is the former page, and the next one is on its way. */
  readonly isFormer: Signal<boolean>;
};

/**
 * One page of a live list that is too long to be here as a whole, for as long as the calling component lives. The
 * former page stays in sight until the next one is here, or is refused. Undefined until the first has come.
 */
export function recordsPage<T extends Identified, N extends PublicationName>({
  publication,
  args,
  records,
  belongs,
  order,
  size,
}: PageRequest<T, N>): RecordsPage<T> {
  const subscription = subscribeTo(publication, args, { list: args });
  const here = liveQuery(records, belongs, order);
  const shown = linkedSignal<readonly T[] | undefined, readonly T[] | undefined>({
    source: () => (subscription.ready() ? here().slice(0, size) : undefined),
    computation: (page, before) => page ?? (subscription.isRefused() ? undefined : before?.value),
  });
  return Object.assign(shown, { isFormer: computed(() => !!shown() && !subscription.ready()) });
}
