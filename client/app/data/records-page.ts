import { computed, linkedSignal, Signal } from '@angular/core';
import type { PublicationName, Publications } from '@model/contract/contract';
import type { SortOrder } from '@model/rules/sort-order';
import { Collection, Condition, Identified, liveQuery } from './collection';
import { subscribeTo } from './subscribe-to';

interface PageRequest<T extends Identified, N extends PublicationName> {
  publication: N;
  /** Returns the subscription's arguments, or null to load nothing yet. */
  args: () => Parameters<Publications[N]> | null;
  records: Collection<T>;
  /** Selects the list's records. Needed if the collection also contains records of other lists. */
  belongs?: Condition<T>;
  order?: SortOrder<T>;
  /** The number of records per page. Needed if the collection may also contain records from other pages of the list. */
  size?: number;
}

type RecordsPage<T> = Signal<readonly T[] | undefined> & {
  /** True while new records are loading and the previous records are still visible. */
  readonly isFormer: Signal<boolean>;
};

/** Creates a live signal with one page of a long list. The old page stays visible while a new page is loading. */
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
